/*
 * Ties the saved count to the server day on which it was set; on any other day it reads as zero.
 * The day itself is held only in memory.
 */
#include "game/core/matches_today.h"

#include "game/core/save_load_data.h"
#include "game/core/session_data.h"

static DateTime dayOfMatches;

int MatchesToday() {
    return dayOfMatches == SessionData::GetServerTime().Date() ? SaveLoadData::Data.TotalMatchInDay : 0;
}

void SetMatchesToday(int matches) {
    dayOfMatches = SessionData::GetServerTime().Date();
    SaveLoadData::Data.TotalMatchInDay = matches;
}
