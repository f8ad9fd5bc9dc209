/*
 * Words a change in the race for the player and stores the new value in the saved data, so that
 * the next notice can compare with it. Each kind of event picks its text and the field that
 * remembers it; other events change nothing.
 */
#include "game/events/race_notice.h"

#include "engine/data/format.h"
#include "game/common/big_number_formatter.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/texts/race.h"

std::string TakeRaceNotice(const RankChangeNotice& notice) {
    constexpr auto upArrow = R"(<sprite="sprite_assets" name="muiten" color=#62E700> )";
    constexpr auto downArrow = R"(<sprite="sprite_assets" name="muiten" color=#FE1C1C> )";
    auto& saved = SaveLoadData::Data;
    const auto points = BigNumberFormatter::Format(notice.value, 10000);
    // The values are copied on the call and the text is made before the field is overwritten. With
    // 8 remembered and 5 in the notice, the text gets 8, the arrow and 5, and only then is 5
    // stored.
    const auto tell = [&](int& remembered, TextKey key, auto... values) {
        const auto text = Format(LocalizeSystem::GetText(key), values...);
        remembered = notice.value;
        return text;
    };
    switch (notice.noticeType) {
        case GameEvent::Rank_Change_Up:
            return tell(saved.lastRankRace, StringKey::Change_Rank_RaceUp, saved.lastRankRace, upArrow,
                        notice.value);
        case GameEvent::Rank_Change_Down:
            return tell(saved.lastRankRace, StringKey::Change_Rank_RaceDown, saved.lastRankRace, downArrow,
                        notice.value);
        case GameEvent::Score_Change_Up:
            // The text gets the shortened points, while the field keeps the plain number.
            // Race_Top_10 writes to the same field, and Race_Top_1 shares the other one with
            // Score_Change_Down.
            return tell(saved.distancePreviousPointRace, StringKey::Next_Point_Up, points, notice.aboveRank);
        case GameEvent::Score_Change_Down:
            return tell(saved.distanceNextPointRace, StringKey::Next_Point_Down, points);
        case GameEvent::Race_Top_1:
            return tell(saved.distanceNextPointRace, StringKey::Race_Top_1, notice.value);
        case GameEvent::Race_Top_10:
            return tell(saved.distancePreviousPointRace, StringKey::Race_Top_10, notice.value,
                        notice.aboveRank);
        default:
            return "";
    }
}
