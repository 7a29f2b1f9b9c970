-- The database of a server before numbered scripts: three players, two of them friends, one friend request.
CREATE TABLE code (code text PRIMARY KEY, player text NOT NULL, proof text NOT NULL, holder text NOT NULL,
    until double precision NOT NULL);
CREATE TABLE computer (player text, computer text, sync text NOT NULL, revision bigint NOT NULL, PRIMARY KEY (player, computer));
INSERT INTO computer VALUES('01a2a4edd80b75a0be28944aadc7bc3c','727e4808289948fab81537e329e599f6','cf9603be6a7847bab6de5d8240a30ac5',1);
INSERT INTO computer VALUES('01a2a4edd8717db69b8062120a523eb0','46369cf02de2404a87c575c36cafcdbf','7cb46722cc9d4f0aab4fe1ddcc6fbd2a',1);
INSERT INTO computer VALUES('01a2a4edd8887ae59d941ec6446fcfdf','97e266626d75435cadcf1aa8f6bdb9b4','175e05a06caa4010a0ed24dfae1f41e1',1);
CREATE TABLE event (day text, name text, parameter text, value text, times bigint NOT NULL, PRIMARY KEY (day, name, parameter, value));
INSERT INTO event VALUES('2026-12-23','Shop','','',1);
CREATE TABLE friend (player text, friend text, PRIMARY KEY (player, friend));
INSERT INTO friend VALUES('01a2a4edd80b75a0be28944aadc7bc3c','01a2a4edd8717db69b8062120a523eb0');
INSERT INTO friend VALUES('01a2a4edd8717db69b8062120a523eb0','01a2a4edd80b75a0be28944aadc7bc3c');
CREATE TABLE inside (player text PRIMARY KEY, room text NOT NULL, server text NOT NULL);
CREATE TABLE letter (id bigint, receiver text, sender text NOT NULL, type bigint NOT NULL, text text NOT NULL, room text NOT NULL,
    cash bigint NOT NULL, gold bigint NOT NULL, diamonds bigint NOT NULL, sent double precision NOT NULL, PRIMARY KEY (receiver, id));
INSERT INTO letter VALUES(1150788814262833936,'01a2a4edd80b75a0be28944aadc7bc3c','01a2a4edd8887ae59d941ec6446fcfdf',0,'','',0,0,0,1798063380.804);
CREATE TABLE player (id text PRIMARY KEY, number bigint NOT NULL UNIQUE, name text NOT NULL, country bigint NOT NULL,
    kills bigint NOT NULL, counted double precision NOT NULL, revision bigint NOT NULL);
INSERT INTO player VALUES('01a2a4edd80b75a0be28944aadc7bc3c',538815,'Ann',4,321,1798063380.548,1);
INSERT INTO player VALUES('01a2a4edd8717db69b8062120a523eb0',469189,'Ben',0,0,1798063380.593,1);
INSERT INTO player VALUES('01a2a4edd8887ae59d941ec6446fcfdf',158010,'Cleo',0,0,1798063380.616,1);
CREATE TABLE presence (player text PRIMARY KEY, server text NOT NULL);
CREATE TABLE proof (proof text PRIMARY KEY, player text NOT NULL);
INSERT INTO proof VALUES('key:OF-ANN','01a2a4edd80b75a0be28944aadc7bc3c');
INSERT INTO proof VALUES('key:51218a1916b5d0bf440958b637999b829fdeaf0367723d8566a531c7e3da80ce','01a2a4edd8717db69b8062120a523eb0');
INSERT INTO proof VALUES('key:53c4318cf5d321965099af6587115e7a57ceed38676579e779ad6c8a66493541','01a2a4edd8887ae59d941ec6446fcfdf');
CREATE TABLE record (player text, name text, value text NOT NULL, revision bigint NOT NULL, PRIMARY KEY (player, name));
INSERT INTO record VALUES('01a2a4edd80b75a0be28944aadc7bc3c','name','Ann',1);
INSERT INTO record VALUES('01a2a4edd80b75a0be28944aadc7bc3c','country','4',1);
INSERT INTO record VALUES('01a2a4edd80b75a0be28944aadc7bc3c','kill','321',1);
INSERT INTO record VALUES('01a2a4edd80b75a0be28944aadc7bc3c','gold','900',1);
INSERT INTO record VALUES('01a2a4edd80b75a0be28944aadc7bc3c','uGn7','1',1);
INSERT INTO record VALUES('01a2a4edd8717db69b8062120a523eb0','name','Ben',1);
INSERT INTO record VALUES('01a2a4edd8887ae59d941ec6446fcfdf','name','Cleo',1);
CREATE TABLE room (name text PRIMARY KEY, server text NOT NULL, address text NOT NULL, players bigint NOT NULL,
    places bigint NOT NULL, listed bigint NOT NULL, mode text NOT NULL, skill bigint NOT NULL);
CREATE TABLE server (id text PRIMARY KEY, pulse double precision NOT NULL);
CREATE TABLE setting (name text PRIMARY KEY, value text NOT NULL);
INSERT INTO setting VALUES('home','68aa0209c4d543c6a549bb0ecfcc4649');
CREATE INDEX player_kills ON player (kills);
CREATE INDEX player_country ON player (country, kills);
CREATE INDEX player_name ON player (lower(name));
CREATE INDEX proof_player ON proof (player);
CREATE INDEX letter_sender ON letter (sender);
CREATE INDEX room_wanted ON room (mode, skill);
