/*
 * Works out what players gain and pay: the reward of a match, the draw from a crate, the bonuses
 * of enhanced items, and prices. The functions keep nothing between calls, and the tables come in
 * with the catalogue. RewardForMatch and ExperienceFactorText share ExperienceFactor, so that the
 * player reads the same factor that he is paid by.
 */
#include "rules/rewards.h"

#include <cmath>
#include <numeric>

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/data/sheet_record.h"

namespace {

constexpr int pointsForGold = 5;
constexpr int starsForBestPlayer = 3;

bool IsBestPlayer(GameOverResult result) {
    return result == GameOverResult::Win_MVP || result == GameOverResult::Draw_MVP ||
           result == GameOverResult::Lose_SVP || result == GameOverResult::Draw_SVP;
}

// The table of rewards is asked for the plain outcome; the stars for the best player are added
// afterwards.
GameOverResult WithoutBestPlayer(GameOverResult result) {
    switch (result) {
        case GameOverResult::Win_MVP:
            return GameOverResult::Win;
        case GameOverResult::Lose_SVP:
            return GameOverResult::Lose;
        case GameOverResult::Draw_MVP:
        case GameOverResult::Draw_SVP:
            return GameOverResult::Draw;
        default:
            return result;
    }
}

}  // namespace

MatchReward RewardForMatch(const Catalogue& catalogue, GameOverResult outcome, int points,
                           std::int64_t goldLeftToday, int matchesToday) {
    // A copy, so that the changes below stay out of the catalogue.
    MatchReward reward = *catalogue.matchRewards.at(WithoutBestPlayer(outcome));
    reward.Outcome = outcome;
    // 23 points add 4 gold. A row of 100 gold then makes 104, but with 60 left for today it pays
    // 60. Negative points take nothing away, and a negative rest of the day counts as 0, which
    // also keeps the bounds of the clamp in order.
    reward.Gold = static_cast<int>(std::clamp<std::int64_t>(reward.Gold + std::max(points, 0) / pointsForGold,
                                                            0, std::max<std::int64_t>(goldLeftToday, 0)));
    if (IsBestPlayer(outcome)) reward.Stars += starsForBestPlayer;
    reward.Experience =
        static_cast<int>(std::lround(static_cast<float>(reward.Experience) * ExperienceFactor(matchesToday)));
    return reward;
}

// The bounds belong to the better side: 10 still gives 2, and 11 gives 1.5.
float ExperienceFactor(int matchesToday) {
    return matchesToday <= 10 ? 2 : matchesToday <= 20 ? 1.5f : matchesToday <= 30 ? 1 : 0.5f;
}

std::string ExperienceFactorText(int matchesToday) {
    return matchesToday <= 40 ? CommonUtils::FormatFloat(ExperienceFactor(matchesToday)) : "";
}

Shared<BoxContent> OpenBox(const Catalogue& catalogue, int box) {
    const auto found = catalogue.boxes.find(box);
    if (found == catalogue.boxes.end()) return {};
    const auto& contents = found->second;
    const auto add = [](float sum, const auto& content) { return sum + content->Weight; };
    // The weights need no fixed sum. With weights 1 and 3, a draw of 0.5 takes the first thing,
    // and a draw of 2 is still 1 after the first and so takes the second.
    float draw = Random::Between(0.f, std::accumulate(contents.begin(), contents.end(), 0.f, add));
    for (const auto& content : contents) {
        draw -= content->Weight;
        if (draw < 0) return content;
    }
    // Rounding can leave the draw at 0 or a little above after the last weight. The last thing is
    // given then, so a crate must hold at least one.
    return contents.back();
}

// Builds "name=value;name=value". Things other than weapons gain 8 percent of each plus per level,
// rounded up, but no less than the level itself: at level 4, a plus of 60 gains 20, and one of 5
// gains 4 instead of 2.
std::string EnhanceBonuses(const ItemRecord& item, int level) {
    std::string bonuses;
    const auto add = [&](const std::string& name, int value) {
        // A bonus of 0 is left out, as FS is at level 1, where half the level rounds down to
        // nothing.
        if (value != 0) bonuses += Join(bonuses.empty() ? "" : ";", name, "=", std::to_string(value));
    };
    if (item.IT == static_cast<int>(MainItemType::Weapons)) {
        // Stronger and luckier; faster to fire and to reload, and with closer shots. Each as far as it has
        // that.
        add(SheetRecordExtended::DN, level);
        if (item.CR > 0) add(SheetRecordExtended::CR, level * 2);
        if (item.FS > 0) add(SheetRecordExtended::FS, -(level / 2));
        if (item.CD > 0) add(SheetRecordExtended::CD, -level);
        if (item.SS > 0) add(SheetRecordExtended::SS, -level * 2);
        if (item.OC > 1) add(SheetRecordExtended::OC, level / 5);
    } else {
        // Each level is seen and felt, also of what begins small.
        for (const auto& [name, value] : item.ItemPluses)
            add(name,
                std::max(level, static_cast<int>(std::ceil(static_cast<float>(value * level) * 0.08f))));
    }
    return bonuses;
}

// With G 3, five units of a counted thing bring 150, and anything else brings 1500.
int SellPrice(const ItemRecord& item) {
    const bool isCounted = item.IT == static_cast<int>(MainItemType::Items);
    return item.G * (isCounted ? item.UN * 10 : 500);
}

// Each point of DUR below 100 costs 7.5 times G, and one percent more for each level above the
// first. At level 1 with G 2 and DUR 90 that is 150; at DUR 100 or more it is 0.
int RepairPrice(const ItemRecord& item) {
    const float base = 7.5f + static_cast<float>(item.CurrentEnhanceLevel - 1) * 0.01f * 7.5f;
    return static_cast<int>(std::ceil(base * static_cast<float>(item.G) *
                                      static_cast<float>(std::clamp(100 - item.DUR, 0, 100))));
}

// The stabilizer raises the shares of `base`, the transfuser those of `transferred`. Each share is
// cut to a whole number before the sum. Without either, 100 and 50 give at least 20 + 25 = 45 and
// at most 100 + 40 = 140.
std::pair<int, int> EnhanceGain(int base, int transferred, bool hasStabilizer, bool hasTransfuser) {
    const auto share = [](int amount, float part) {
        return static_cast<int>(static_cast<float>(amount) * part);
    };
    return {share(base, hasStabilizer ? 0.4f : 0.2f) + share(transferred, hasTransfuser ? 0.7f : 0.5f),
            share(base, hasStabilizer ? 1.5f : 1.f) + share(transferred, hasTransfuser ? 1.f : 0.8f)};
}
