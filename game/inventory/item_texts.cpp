/*
 * Turns the fields of an item into the short texts of item screens: weapon values with what
 * enhancement adds, healing, flying time and names. WeaponStatKeys tells which values a kind of
 * weapon has, FindBonus looks up the bonus of a key, and GetStatText joins value and bonus into a
 * StatText, which is then written plain or coloured. Healing and flying time give an empty text
 * when their data is missing.
 */
#include "game/inventory/item_texts.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/common/number_text.h"
#include "game/core/localize_system.h"
#include "game/data/data3.h"
#include "game/data/sheet_record.h"
#include "game/data/weapon_kinds.h"

std::string NumberText(float value, int decimals) { return RoundedText(value, 7, decimals); }

namespace {

constexpr auto percent = "<sup>%</sup>";

// Rounds up, so that a bonus of 0.2 still reads 1; lround only turns the result into a whole
// number.
std::string UpText(float amount) { return std::to_string(std::lround(std::ceil(amount))); }

/// To the nearest whole number; nothing for zero.
std::string WholeText(float value) {
    // Rounded before it is compared, so 0.4 gives an empty text as well.
    const auto whole = std::lround(value);
    return whole == 0 ? "" : std::to_string(whole);
}

}  // namespace

std::vector<std::string> WeaponStatKeys(SubItemType weapon) {
    switch (KindOf(weapon).attack) {
        case Attack::Blast:
            return {SheetRecordExtended::DN, SheetRecordExtended::CD, SheetRecordExtended::CR};
        case Attack::Blade:
            return {SheetRecordExtended::DN, SheetRecordExtended::FS, SheetRecordExtended::CR};
        default:
            return {SheetRecordExtended::DN, SheetRecordExtended::FS, SheetRecordExtended::CD,
                    SheetRecordExtended::CR, SheetRecordExtended::OC, SheetRecordExtended::SS};
    }
}

std::string StatText::Colored(const std::string& color) const {
    return bonus.empty() ? Plain() : Format("{0} <color={1}>{2}</color>{3}", value, color, bonus, unit);
}

// What gets shorter has a bonus below zero, which is shown as what it saves.
StatText GetStatText(const ItemRecord& item, const std::string& key, std::optional<float> bonus) {
    // The sign is fixed for each value, so amount has to give a number without a minus. A result
    // of exactly "0" drops the bonus, brackets and all.
    const auto text = [&](std::string value, const char* sign, const auto& amount, const char* unit) {
        const std::string added = bonus ? amount(*bonus) : "0";  // or so little that nobody feels it
        return StatText{std::move(value), added == "0" ? "" : Join("(", sign, added, ")"), unit};
    };
    const float damage = item.DM;
    // SS is a spread: 0 makes an accuracy of 100, 1 makes 50 and 2 makes 0.
    const float accuracy = (2 - item.SS) * 50;
    if (key == SheetRecordExtended::DN) {  // of all pellets, as those whom they hit count it
        const auto ofShot = [&](float bullet) {
            // Each pellet is rounded up before they are added: 12.3 with 8 pellets is 13 * 8 =
            // 104, not 99. An SBC below 1 counts as one pellet.
            return std::to_string(std::lround(std::ceil(bullet)) * std::max(item.SBC, 1));
        };
        return text(
            ofShot(damage), "+", [&](float b) { return ofShot(b / 100 * damage); }, "");
    }
    // The bonus is a percentage below zero: -10 on an FS of 2 is -10 / -100 * 2 = 0.2, shown as
    // "(-0.2)". CD works the same way.
    if (key == SheetRecordExtended::FS)
        return text(
            NumberText(item.FS), "-", [&](float b) { return NumberText(b / -100 * item.FS, 2); }, "");
    if (key == SheetRecordExtended::CD)
        return text(
            NumberText(item.CD), "-", [&](float b) { return NumberText(b / -100 * item.CD, 2); }, "s");
    if (key == SheetRecordExtended::CR) {
        return text(
            NumberText(item.CR), "+", [&](float b) { return NumberText(b / 100 * item.CR, 1); }, percent);
    }
    // This bonus is a count and is added as it is, unlike the percentages of the other keys.
    if (key == SheetRecordExtended::OC) return text(std::to_string(item.OC), "+", UpText, "");
    // Any key not named above ends here as accuracy. The bonus is a percentage of SS, and each 1
    // of SS is worth 50: an SS of 0.4 is an accuracy of 80, and a bonus of -25 adds 0.4 * -25 / -2
    // = 5.
    return text(  // enhancing takes away from the spread, which is small where the accuracy is high
        WholeText(accuracy), "+", [&](float b) { return UpText(item.SS * b / -2); }, percent);
}

std::optional<float> FindBonus(const OrderedMap<std::string, float>& bonuses, const std::string& key) {
    const auto bonus = bonuses.find(key);
    return bonus == bonuses.end() ? std::nullopt : std::optional(bonus->second);
}

std::string GetRestoreText(const ItemRecord& item) {
    const auto& data = item.DataSkillAndItem;
    const auto all = data.find(SkillStatKey::Total_Hp_Recovery);
    // The total goes before the rate. If it is there but below 1, the text is empty and the rate
    // is not tried.
    if (all != data.end()) return all->second < 1 ? "" : Format("{0} HP", NumberText(all->second));
    const auto amount = data.find(SkillStatKey::Hp_Recovery_Per_Time);
    const auto delay = data.find(SkillStatKey::Delay_Time_Per_Recovery);
    if (amount == data.end() || delay == data.end()) return "";
    // An amount of 20 with a delay of 3 reads "20 HP/3s".
    return delay->second <= 1 ? Format("{0} HP/s", NumberText(amount->second))
                              : Format("{0} HP/{1}s", NumberText(amount->second), NumberText(delay->second));
}

std::string GetFlyingTimeText(const ItemRecord& item) {
    const auto time = item.ParameterWing.find(WingParamKey::Countdown_Time);
    return time == item.ParameterWing.end() ? "" : NumberText(time->second);
}

std::string GetSubTypeText(const ItemRecord& item) {
    return LocalizeSystem::GetTextByName(Format("Sub_Item_Type_{0}", NameOf(item.SubItemType)));
}

std::string GetBonusName(const std::string& key) {
    return LocalizeSystem::GetTextByName("RingGemStatsKey_" + key);
}
