-- 1 while the members wait in a lobby. "listed" is now 0 for hidden, 1 for a match whose round ends soon, 2 for a lobby, 3 for other matches.
ALTER TABLE room ADD COLUMN lobby bigint NOT NULL DEFAULT 0;
