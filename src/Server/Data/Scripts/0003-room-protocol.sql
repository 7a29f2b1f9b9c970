-- Only clients with the same protocol number can play together. "listed" is now 0 for hidden, 1 for a lobby, 2 for a match that is played.
ALTER TABLE room ADD COLUMN protocol bigint NOT NULL DEFAULT 0;
