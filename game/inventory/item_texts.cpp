#include "game/inventory/item_texts.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/common/number_text.h"
#include "game/core/localize_system.h"
#include "game/data/data3.h"
#include "game/data/sheet_record.h"

std::string NumberText(float value, int decimals) { return RoundedText(value, 7, decimals); }

namespace {

constexpr auto percent = "<sup>%</sup>";

std::string UpText(float amount) { return std::to_string(std::lround(std::ceil(amount))); }

/// To the nearest whole number; nothing for zero.
std::string WholeText(float value) {
    const auto whole = std::lround(value);
    return whole == 0 ? "" : std::to_string(whole);
}

}  // namespace

std::string StatText::Colored(const std::string& color) const {
    return bonus.empty() ? Plain() : Format("{0} <color={1}>{2}</color>{3}", value, color, bonus, unit);
}

// What gets shorter has a bonus below zero, which is shown as what it saves.
StatText GetStatText(const Data3& item, const std::string& key, std::optional<float> bonus) {
    const bool isNone = (key == SheetRecordExtended::FS && item.FS <= 0) ||
                        (key == SheetRecordExtended::CR && item.CR <= 0) ||
                        (key == SheetRecordExtended::SS && item.SS <= 0);
    if (isNone) bonus.reset();  // grenades cannot have a shorter interval
    const auto text = [&](std::string value, const char* sign, const auto& amount, const char* unit) {
        return StatText{std::move(value), bonus ? Join("(", sign, amount(*bonus), ")") : "", unit};
    };
    const float damage = item.DM;
    const float accuracy = (2 - item.SS) * 50;
    if (key == SheetRecordExtended::DN)
        return text(
            std::to_string(item.DM), "+", [&](float b) { return UpText(b / 100 * damage); }, "");
    if (key == SheetRecordExtended::FS)
        return text(
            NumberText(item.FS), "-", [&](float b) { return NumberText(b / -100 * item.FS, 3); }, "");
    if (key == SheetRecordExtended::CD)
        return text(
            NumberText(item.CD), "-", [&](float b) { return NumberText(b / -100 * item.CD, 3); }, "s");
    if (key == SheetRecordExtended::CR) {
        return text(
            NumberText(item.CR), "+", [&](float b) { return NumberText(b / 100 * item.CR, 2); }, percent);
    }
    if (key == SheetRecordExtended::OC) return text(std::to_string(item.OC), "+", UpText, "");
    return text(
        WholeText(accuracy), "+", [&](float b) { return UpText(accuracy * b / -100); }, percent);
}

std::optional<float> FindBonus(const OrderedMap<std::string, float>& bonuses, const std::string& key) {
    const auto bonus = bonuses.find(key);
    return bonus == bonuses.end() ? std::nullopt : std::optional(bonus->second);
}

std::string GetRestoreText(const Data3& item) {
    const auto& data = item.DataSkillAndItem;
    const auto all = data.find(SkillStatKey::Total_Hp_Recovery);
    if (all != data.end()) return all->second < 1 ? "" : Format("{0} HP", NumberText(all->second));
    const auto amount = data.find(SkillStatKey::Hp_Recovery_Per_Time);
    const auto delay = data.find(SkillStatKey::Delay_Time_Per_Recovery);
    if (amount == data.end() || delay == data.end()) return "";
    return delay->second <= 1 ? Format("{0} HP/s", NumberText(amount->second))
                              : Format("{0} HP/{1}s", NumberText(amount->second), NumberText(delay->second));
}

std::string GetFlyingTimeText(const Data3& item) {
    const auto time = item.ParameterWing.find(WingParamKey::Countdown_Time);
    return time == item.ParameterWing.end() ? "" : NumberText(time->second);
}

std::string GetSubTypeText(const Data3& item) {
    return LocalizeSystem::GetTextByName(Format("Sub_Item_Type_{0}", NameOf(item.SubItemType)));
}

std::string GetBonusName(const std::string& key) {
    return LocalizeSystem::GetTextByName("RingGemStatsKey_" + key);
}
