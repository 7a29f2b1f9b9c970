-- The address at which players reach a server's rooms.
ALTER TABLE server ADD COLUMN address text NOT NULL DEFAULT '';
