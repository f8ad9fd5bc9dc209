/*
 * Lists for RECORD the fields that bring a returning device up to date.
 */
#include "game/data/match_state_records.h"

#include "engine/data/record.h"

RECORD(FighterState, Name, Kills, Deaths, Assists, Points, Health, IsProtected)
RECORD(MatchStateReply, Fighters, Score1, Score2, Machines, Snares, Zone, ZoneOwner, Flags)
RECORD(EnemiesGoneNews, Victory)
