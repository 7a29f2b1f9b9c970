-- Progress is kept as entries that merge. All values of a player's old record become one entry, which the player's game replaces.
CREATE TABLE progress (player text PRIMARY KEY, entries text NOT NULL);
INSERT INTO progress SELECT player, '{"old:' || player || '":{"r":' || max(revision) || ',"t":"'
    || string_agg(name || '=' || replace(replace(value, '\', '\\'), '"', '\"'), '\n') || '"}}' FROM record GROUP BY player;
DROP TABLE record;
DROP TABLE computer;
