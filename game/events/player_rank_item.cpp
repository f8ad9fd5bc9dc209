/*
 * Fills a row of a ranking, or shows it as a place without a player. SetData lets PlaceRow do the
 * common part and then corrects it for somebody who has no place or was only added to the list, so
 * the order of its steps matters. Texts for those outside the ranking come from the ranking
 * config.
 */
#include "game/events/player_rank_item.h"

#include "game/data/game_data.h"
#include "game/data/ranking_records.h"
#include "game/net/network_manager.h"

COMPONENT(PlayerRankItem, categoryIcons, content, nullData)

/// What stands in place of a number beside somebody below the last place, such as "100+".
static std::string OutsideText(RankingPeriod period) {
    // Until the config has come, somebody without a place gets an empty text.
    const auto& config = NetworkManager::Instance->RankingConfigRespondData;
    if (!config) return "";
    switch (period) {
        case RankingPeriod::DAILY:
            return config->outTopDaily;
        case RankingPeriod::WEEKLY:
            return config->outTopWeekly;
        case RankingPeriod::MONTHLY:
            return config->outTopMonthly;
    }
    return "";
}

void PlayerRankItem::SetData(const RankingPlaceRecord& entry, int scoreLayout, int rewardLayout,
                             RankingPeriod period, RankCategory category, const RewardList& rewards) {
    content->SetActive(true);
    nullData->SetActive(false);
    ShowPlayer(entry.characterName, entry.characterID);
    ShowScore(entry.score, scoreLayout, rewardLayout, rewards);
    // As an unsigned number a negative category becomes huge, so one comparison keeps out both
    // ends.
    if (const auto kind = static_cast<std::size_t>(category); kind < categoryIcons.size())
        ShowScoreIcon(categoryIcons[kind]);
    // Rank 0 means no place.
    const bool isRanked = entry.rank != 0, hasOnlyBeenAdded = entry.score == 0 && entry.isLocalPlayerAdded;
    // Has to follow ShowScore, which would switch the reward on again.
    if (!isRanked || hasOnlyBeenAdded) reward->SetActive(false);

    const auto medals = GameData::RankAchiveIcons.find(period);
    // Somebody added with rank 2 and score 0 gets a plain "2" instead of the medal.
    const bool hasMedal = entry.rank >= 1 && entry.rank <= 3 && !hasOnlyBeenAdded;
    if (hasMedal && medals != GameData::RankAchiveIcons.end() && medals->second.contains(entry.rank)) {
        ShowPlace(Texture::Load(medals->second.at(entry.rank)));
    } else {
        ShowPlace(isRanked ? std::to_string(entry.rank) : OutsideText(period));
    }
    object->SetActive(true);
}

void PlayerRankItem::ShowReward(const PrizeRecord& reward) {
    PlaceRow::ShowReward(reward, AmountOf(reward, "{0}"));
}

// Both backgrounds are reset, since the row may have carried the highlight of the player's own.
void PlayerRankItem::SetEmpty() {
    Bg2->SetActive(false);
    Bg1->SetActive(true);
    content->SetActive(false);
    nullData->SetActive(true);
}
