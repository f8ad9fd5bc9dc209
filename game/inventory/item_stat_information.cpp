/*
 * Fills one row of an item card; itemStatsKey chooses which value the row tells. Show calls Draw,
 * which writes title and text and answers whether the item has such a value, and hides the row if
 * not. Visible rows are counted in the shared VisibleRowCount, so the stripes alternate only when
 * rows are drawn in the order in which they stand. A thing that expires within the hour leaves its
 * time in lastHour, from which Show starts a countdown.
 */
#include "game/inventory/item_stat_information.h"

#include "engine/data/format.h"
#include "engine/text/rich_text.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/data/data3.h"
#include "game/data/game_data.h"
#include "game/data/sheet_record.h"
#include "game/inventory/item_texts.h"
#include "game/texts/item_details.h"
#include "game/texts/item_information_sub_popup.h"

COMPONENT(ItemStatInformation, background, itemStatsKey, statTitleText, statText, statTextDefaultColor,
          statTextWarningColor, gradeColors, statBonusColor, classIcon)

void ItemStatInformation::Show(const Shared<ItemRecord>& item) {
    // The row may have shown another item, whose countdown would go on writing over the new text.
    countdown.Stop();
    // Only DrawDurability sets this, so a value left from the last item would start a countdown on
    // a row that needs none.
    lastHour = {};
    const bool isShown = Draw(*item);
    object->SetActive(isShown);
    if (!isShown) return;
    ++VisibleRowCount;
    // The first, third and fifth visible rows have it. Hidden rows have returned above and do not
    // shift the pattern.
    background->SetEnabled(VisibleRowCount % 2 == 1);
    // Something already expired leaves zero or less here, and its text stays as Draw wrote it.
    if (lastHour > TimeSpan()) countdown = StatCountdownRoutine(lastHour);
}

void ItemStatInformation::SetTitle(TextKey key) { statTitleText->text = LocalizeSystem::GetText(key); }

void ItemStatInformation::SetText(std::string text, bool isWarning) {
    statText->text = std::move(text);
    statText->color = isWarning ? statTextWarningColor : statTextDefaultColor;
}

bool ItemStatInformation::DrawWeaponStat(const ItemRecord& item, const std::string& key) {
    // The row hides when its key does not matter to this kind of weapon: a blade has DN, FS and
    // CR, so the rows of OC and SS hide.
    if (!item.IsWeapon || std::ranges::count(WeaponStatKeys(item.SubItemType), key) == 0) return false;
    SetStat(item, key);
    return true;
}

void ItemStatInformation::SetStat(const ItemRecord& item, const std::string& key) {
    SetText(GetStatText(item, key, FindBonus(item.EnhancePluses, key)).Colored(statBonusColor));
}

bool ItemStatInformation::Draw(ItemRecord& item) {
    // Written first, because DrawDurability and DrawCooldown put a more exact title over it.
    statTitleText->text =
        itemStatsKey == ItemStatsKey::Description
            ? ""
            : LocalizeSystem::GetTextByName(Format("ItemStatsKey_{0}", NameOf(itemStatsKey)));
    switch (itemStatsKey) {
        case ItemStatsKey::Class:
            return DrawClass(item);
        case ItemStatsKey::Level:
            SetText(std::to_string(item.LV));
            return item.LV > 0;
        case ItemStatsKey::Critical:
            return DrawWeaponStat(item, SheetRecordExtended::CR);
        case ItemStatsKey::Fire_Speed:
            return DrawWeaponStat(item, SheetRecordExtended::FS);
        case ItemStatsKey::Accuracy:
            return DrawWeaponStat(item, SheetRecordExtended::SS);
        case ItemStatsKey::Bullet:
            return DrawWeaponStat(item, SheetRecordExtended::OC);
        case ItemStatsKey::Durability:
            return DrawDurability(item);
        case ItemStatsKey::Bonus:
            return DrawBonus(item);
        case ItemStatsKey::Cooldown:
            return DrawCooldown(item);
        case ItemStatsKey::Effective_Time: {
            const auto duration = item.DataSkillAndItem.find(SkillStatKey::Duration);
            if (item.MainItemType != MainItemType::Items || duration == item.DataSkillAndItem.end())
                return false;
            SetText(NumberText(duration->second) + "s");
            return true;
        }
        case ItemStatsKey::Description:
            SetText(item.ItemDescription);
            return !item.ItemDescription.empty();
        case ItemStatsKey::Shared_By:
            // A nickname is free text: tags in it would otherwise be read as markup.
            SetText(EscapeTags(item.NicknameCharacterShare));
            return !item.NicknameCharacterShare.empty();
        default:
            return false;
    }
}

bool ItemStatInformation::DrawClass(const ItemRecord& item) {
    const auto user = GameData::ClassDatas.find(static_cast<int>(item.ClassType));
    if (!item.IsWeapon || item.ClassType == ClassType::All || user == GameData::ClassDatas.end())
        return false;
    classIcon->sprite = Texture::Load(user->second->classIconSprite);
    return true;
}

bool ItemStatInformation::DrawCooldown(const ItemRecord& item) {
    // A cooldown of a thousandth or less counts as none.
    constexpr float none = 0.001f;
    const bool isConsumable = item.MainItemType == MainItemType::Items;
    if (item.CD > none && (item.IsWeapon || isConsumable)) {
        SetTitle(item.IsWeapon ? StringKey::ItemStatsKey_Cooldown_Weapon
                               : StringKey::ItemStatsKey_Cooldown_Item);
        SetStat(item, SheetRecordExtended::CD);
        return true;
    }
    // Wings keep their cooldown among their own parameters and not in CD. Weapons and consumables
    // without a cooldown also get here, and hide.
    const auto rest = item.ParameterWing.find(WingParamKey::Cooldown_Time);
    if (item.MainItemType != MainItemType::Wings || rest == item.ParameterWing.end()) return false;
    SetTitle(StringKey::ItemStatsKey_Cooldown_Item);
    SetText(NumberText(rest->second) + "s");
    return true;
}

bool ItemStatInformation::DrawBonus(const ItemRecord& item) {
    if (item.MainItemType != MainItemType::Rings && item.MainItemType != MainItemType::Gems) return false;
    // Grades count from 1 and colours from 0, so grade 3 takes index 2. Grade 0 takes the first
    // colour, and a grade above the last takes the last. gradeColors has to hold at least one.
    const auto& color = gradeColors.at(std::clamp<std::size_t>(item.G, 1, gradeColors.size()) - 1);
    std::string lines;
    const auto add = [&](const std::string& key, int value) {
        const auto plus = FindBonus(item.EnhancePluses, key);
        // A value of 12 with an enhancement of 3 reads "+12 (+3)"; the bracket stands outside the
        // grade's colour.
        lines += Format("{0}<sprite=\"sprite_assets\" name=\"{1}\"><color={2}> {3}: +{4}</color>{5}",
                        lines.empty() ? "" : "\n", key, color, GetBonusName(key), value,
                        plus ? Format(" (+{0})", NumberText(*plus)) : "");
    };
    for (const auto& [key, value] : item.ItemPluses) add(key, value);
    // A bonus that comes from enhancement alone still gets a line, as +0 with its amount in
    // brackets. Keys of ItemPluses are passed over, or they would appear twice.
    for (const auto& [key, value] : item.EnhancePluses) {
        if (!item.ItemPluses.contains(key)) add(key, 0);
    }
    SetText(lines);
    return true;
}

// ---- What it still can take

bool ItemStatInformation::DrawDurability(ItemRecord& item) {
    if (item.UT == UnitType::WearsOut) {
        SetTitle(StringKey::ItemStatsKey_Durability_Numeric);
        SetText(Format("{0}/100", item.DUR), item.DUR < 1);
        return true;
    }
    if (item.UT != UnitType::Expires) return false;
    SetTitle(StringKey::ItemStatsKey_Durability_Expiry_Date);
    // Comes first, since both the text and the countdown start from ExpiredDayRemain. This is why
    // the item cannot be const here.
    item.UpdateExpiredDayRemain();
    ShowRemaining(item.ExpiredDayRemain);
    // With an hour or more left the text stands still until the row is shown again.
    if (item.ExpiredDayRemain.TotalHours() < 1) lastHour = item.ExpiredDayRemain;
    return true;
}

void ItemStatInformation::ShowRemaining(TimeSpan remaining) {
    if (remaining <= TimeSpan()) {
        SetText(LocalizeSystem::GetText(StringKey::Item_expired), true);
    } else if (remaining.TotalDays() >= 1) {
        SetText(Format(LocalizeSystem::GetText(StringKey::Expiry_date_remain_more_day), remaining.Days()));
    } else if (remaining.TotalSeconds() > 60) {
        // Used from just above one minute up to a day: 61 seconds are 0 hours and 1 minute.
        // StatCountdownRoutine changes its pace at the same limit of 60 seconds, so the two have
        // to change together.
        SetText(Format(LocalizeSystem::GetText(StringKey::Expiry_date_remain_one_day), remaining.Hours(),
                       remaining.Minutes()));
    } else {
        // Rounded up, so that 0.4 seconds read "1s" and "0s" is not shown while time remains.
        SetText(Format("{0}s", std::lround(std::ceil(remaining.TotalSeconds()))));
    }
}

Routine ItemStatInformation::StatCountdownRoutine(TimeSpan remaining) {
    constexpr double minute = 60;
    for (;;) {
        ShowRemaining(remaining);
        // Checked after the text is written, so that the row says that the thing has expired
        // before the routine ends.
        if (remaining <= TimeSpan()) co_return;
        // While minutes are shown, one step a minute is enough; the last minute runs by frames.
        // From 150 seconds it waits twice, down to 90 and 30, and then counts each frame.
        if (remaining.TotalSeconds() > minute) {
            co_await Seconds(minute);
            remaining = remaining - TimeSpan::FromSeconds(minute);
        } else {
            co_await NextFrame();
            remaining = remaining - TimeSpan::FromSeconds(Time::Delta());
        }
    }
}
