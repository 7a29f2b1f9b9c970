-- Invitations are removed with their room.
CREATE INDEX letter_room ON letter (room);
