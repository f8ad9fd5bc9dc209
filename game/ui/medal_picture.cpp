/*
 * Picks titles and pictures for medals and rankings out of tables, and answers with nothing where
 * a table has no entry.
 */
#include "game/ui/medal_picture.h"

#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/texts/ranking.h"

Shared<Texture> MedalPicture(int starPoints) {
    const auto& medals = GameData::VarnokMedalIcons;
    auto medal = medals.find(GameData::GetMedalIndex(starPoints));
    // An index without an icon falls back to the icon of 0.
    if (medal == medals.end()) medal = medals.find(0);
    return medal == medals.end() ? nullptr : Texture::Load(medal->second);
}

std::string TitleOf(RankCategory category) {
    constexpr TextKey titles[] = {StringKey::Top_Winner, StringKey::Top_Score, StringKey::Top_MVP,
                                  StringKey::Top_Kill};
    const auto place = static_cast<std::size_t>(category);
    // The place is unsigned, so a negative category turns huge and fails this test too.
    return place < std::size(titles) ? LocalizeSystem::GetText(titles[place]) : "";
}

std::string MedalOf(const AchievementRecord& rank) {
    constexpr int lowest = 4;
    const auto icons = GameData::RankAchiveIcons.find(rank.rankType);
    if (icons == GameData::RankAchiveIcons.end()) return "";
    // Places from 4 on share one icon: rank 3 looks up 3, rank 9 looks up 4.
    const auto icon = icons->second.find(std::min(rank.rank, lowest));
    return icon == icons->second.end() ? "" : icon->second;
}
