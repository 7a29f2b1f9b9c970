-- The character that a player wears and its texture, for the portraits of friends.
ALTER TABLE player ADD COLUMN outfit text NOT NULL DEFAULT '';
