#pragma once

#include "game/data/reward_records.h"
#include "server/account.h"

struct Visit;

/// What a match may add to quests at most.
struct MatchDeeds {
    int kills = 0;
    int points = 0;
    bool isWon = false;
    double part = 1;  // of a whole match
};

/// What was earned and not taken, before other quests take their place.
void MailQuestGifts(Visit& visit);
void DrawQuests(Account& account);

/// Takes over what the client has counted, as far as such a match can have brought it.
void CountQuests(Account& account, const std::vector<Shared<DailyQuestInfo>>& counted,
                 const MatchDeeds& deeds);
