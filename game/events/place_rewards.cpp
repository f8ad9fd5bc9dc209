/*
 * Finds what a place brings and turns a reward into a picture and an amount. The lookup by period
 * and category narrows the ranking config down to one set of bands and hands it to the lookup by
 * place, which the race popup calls directly with its own tiers. Nothing is remembered between
 * calls.
 */
#include "game/events/place_rewards.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/data/item_look.h"
#include "game/net/network_manager.h"

static SubItemType KindOf(const PrizeRecord& reward) {
    return SubTypeOf(static_cast<MainItemType>(reward.itemType), reward.subType);
}

// The starts are sorted here, so the bands may be kept in any order. With starts 1, 4 and 11,
// place 5 finds 11 as the first larger start and steps back to 4; place 0 has nothing to step back
// to and takes the band of 11.
RewardList FindRewards(const RankingConfigReply::PlaceRewards& bands, int rank) {
    std::vector<int> starts;
    for (const auto& [start, rewards] : bands) starts.push_back(start);
    if (starts.empty()) return {};
    std::ranges::sort(starts);
    const auto next = std::ranges::upper_bound(starts, rank);
    return bands.at(next == starts.begin() ? starts.back() : *std::prev(next));
}

RewardList FindRewards(RankingPeriod period, RankCategory category, int rank) {
    const auto& config = NetworkManager::Instance->RankingConfigRespondData;
    if (!config) return {};
    const auto ofPeriod = config->rewardsConfig.find(period);
    if (ofPeriod == config->rewardsConfig.end()) return {};
    const auto bands = ofPeriod->second.find(category);
    return bands == ofPeriod->second.end() ? RewardList() : FindRewards(bands->second, rank);
}

// 99 gives 0, 100 and 9999 give 1, 10000 gives 2.
int ScoreLayout(int firstScore) { return firstScore > 9999 ? 2 : firstScore >= 100 ? 1 : 0; }

// The comparison itself is the layout: 9999 gives 1, 10000 gives 0.
int RewardLayout(const RewardList& firstRewards) {
    return firstRewards.empty() ? -1 : firstRewards[0]->unit < 10000;
}

bool IsMoney(const PrizeRecord& reward) {
    return KindOf(reward) == SubItemType::Gold_Currency || KindOf(reward) == SubItemType::Gem_Currency;
}

Shared<Texture> PictureOf(const PrizeRecord& reward, const Shared<Texture>& gold,
                          const Shared<Texture>& gem) {
    if (KindOf(reward) == SubItemType::Gold_Currency) return gold;
    if (KindOf(reward) == SubItemType::Gem_Currency) return gem;
    return Texture::Load(ItemLook(reward.resource)->ItemIcon);
}

// Money is asked for first, so its unitType has no say.
std::string AmountOf(const PrizeRecord& reward, std::string_view counted) {
    if (IsMoney(reward)) return CommonUtils::FormatNumber(reward.unit);
    if (reward.unitType == UnitType::WearsOut) return "1";
    if (reward.unitType == UnitType::Expires) return CommonUtils::FormatSecondsLeft(reward.unit, true);
    return Format(counted, reward.unit);
}
