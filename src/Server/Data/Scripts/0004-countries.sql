-- The score of a country: rounds that its players have won in teams.
CREATE TABLE country (id bigint PRIMARY KEY, rounds bigint NOT NULL);
