/*
 * Shows the outcome of an enhancement or of a gem combination, read from the last answer that
 * NetworkManager holds. Show picks one of four courses: a short band over the open screen, a level
 * gained, a gem made, or gems given back. The last three are routines that reveal their parts step
 * by step and end in AllowClosing. The table of stats is built with ClearLines, then AddLine for
 * each row, then RevealLines with a growing count; lineCount ties these together.
 */
#include "game/inventory/upgrade_item_result_panel.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/item_look.h"
#include "game/data/sheet_record.h"
#include "game/inventory/item_details.h"
#include "game/inventory/item_texts.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/change_character_panel.h"
#include "game/texts/item_details.h"
#include "game/texts/upgrade_item_result_panel.h"
#include "game/weapons/item_icon.h"

COMPONENT(UpgradeItemResultPanel, tapToClose, tapToCloseShowDelay, upgradeItemSuccess, upgradeItemFailed,
          combineGemFailed, gemReturn, gemReturnSlots, itemLevelUp, itemLevelUpContent,
          itemLevelUpContentDelayShow, itemLevelUpContentFadeTime, successTitleText, stage, itemIcon,
          itemName, itemGrades, itemGradeShowDelay, itemStats, itemStatStripes, itemStatTexts, statBonusColor,
          itemStatShowDelay, Click_BackgroundPopup, Click_DefaultClosePopup)

namespace {

// The whole-number delays of the fields are milliseconds: 2500 becomes 2.5 seconds.
constexpr double inSeconds = 0.001;
constexpr float lineHeight = 72;  // of all columns, whatever their letters

std::string NameOfStat(const std::string& key) {
    static const std::map<std::string, TextKey> names = {
        {SheetRecordExtended::DN, StringKey::ItemStatsKey_Damage},
        {SheetRecordExtended::FS, StringKey::ItemStatsKey_Fire_Speed},
        {SheetRecordExtended::CD, StringKey::ItemStatsKey_Cooldown_Weapon},
        {SheetRecordExtended::CR, StringKey::ItemStatsKey_Critical},
        {SheetRecordExtended::OC, StringKey::ItemStatsKey_Bullet},
        {SheetRecordExtended::SS, StringKey::ItemStatsKey_Accuracy}};
    // A key outside the map throws, so each key that WeaponStatKeys can give needs an entry above.
    // The text is looked up anew on each call, only the keys are kept.
    return LocalizeSystem::GetText(names.at(key));
}

// With a value of 12, a bonus of 3 reads "12 (+3)"; without a bonus it is just "12".
std::string WithBonus(int value, std::optional<float> bonus) {
    return bonus ? Format("{0} (+{1})", value, NumberText(*bonus)) : std::to_string(value);
}

}  // namespace

void UpgradeItemResultPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // The panel may be shown again, so the state and views of the last result are cleared before a
    // new one is chosen.
    canClose = false;
    lineCount = 0;
    for (const auto& view :
         {tapToClose, upgradeItemSuccess, upgradeItemFailed, combineGemFailed, itemLevelUp})
        view->SetActive(false);
    const auto answer = NetworkManager::Instance->EnhanceRespondData;
    itemData = answer->GE;
    // A negative RE leads to the two gem courses. There the item can be null, so the level is
    // compared only after this test has passed.
    const bool isEnhancement = answer->RE >= 0;
    const bool isNewLevel = isEnhancement && itemData->LastEnhanceLevel < itemData->CurrentEnhanceLevel;
    const bool isSmallResult = isEnhancement && !isNewLevel;
    // A small result leaves the previous screen open, because its band runs across it. The wish to
    // dim is not followed; false is passed in each case.
    GamePopup::Show(hidePrevious && !isSmallResult, std::move(data), std::move(onClosed), false);
    if (isSmallResult) {
        // The level is the same here, so the points decide: from 40 to 55 is a success, 40 to 40 a
        // failure.
        ShowBand(itemData->LastEnhanceEXP < itemData->REXP ? upgradeItemSuccess : upgradeItemFailed);
    } else if (isNewLevel) {
        ShowLevelUpAsync();
    } else if (itemData && itemData->SIID != 0) {
        ShowCombineGemSuccessAsync();
    } else {
        // No item, or one with SIID 0, means that the combination brought nothing.
        ShowCombineGemFailedAsync(answer->MaterialItems);
    }
}

void UpgradeItemResultPanel::Hide(Any result) {
    // A band left before its 1.4 seconds are over still has its Close waiting, which would shut
    // the next showing.
    CancelCalls(this);
    // Show reads the answer without a test for null, so a new one must be stored before the panel
    // is shown again.
    NetworkManager::Instance->EnhanceRespondData = nullptr;
    GamePopup::Hide(std::move(result));
}

void UpgradeItemResultPanel::Click_BackgroundPopup() {
    if (canClose) Close(true);
}

void UpgradeItemResultPanel::AllowClosing() {
    tapToClose->SetActive(true);
    canClose = true;
}

// It runs across the open screen and leaves by itself, or at a tap.
void UpgradeItemResultPanel::ShowBand(const Ref<Object>& band) {
    constexpr float seconds = 1.4f;
    band->SetActive(true);
    CallAfter(seconds, {this, [this] { Close(true); }});
}

// ---- An item that has become better

float UpgradeItemResultPanel::DelayOfContent() const {
    // The comparison is the index: below high quality it takes entry 0, from high upwards entry 1.
    // With the default values that is no wait or 2.5 seconds.
    const bool isSlow = UserSettingManager::Current->GraphicQuality >= UserSettingData::GraphicQuality_High;
    return static_cast<float>(itemLevelUpContentDelayShow.at(isSlow) * inSeconds);
}

void UpgradeItemResultPanel::ShowContent() {
    itemLevelUpContent->object->SetActive(true);
    // Made transparent before the fade begins, as an earlier showing has left it opaque.
    itemLevelUpContent->alpha = 0;
    Tween::To(itemLevelUpContent, &CanvasGroup::alpha, 1, {.seconds = itemLevelUpContentFadeTime});
    // Marks and stats stay hidden until the routine that called this lights them.
    for (const auto& mark : itemGrades) mark->SetActive(false);
    itemStats->SetActive(false);
}

void UpgradeItemResultPanel::ShowItemName() {
    stage->Show(itemData);
    // The picture stands in only where the stage has no preview to show.
    itemIcon->object->SetActive(!ItemLook(itemData->ResourceAssetId)->HavePreview);
    itemIcon->sprite = ItemIcon(*itemData);
    // Has to stay ahead of the reading of ItemName.
    itemData->GetItemNameAndDescription();
    itemName->text = itemData->ItemName;
}

Routine UpgradeItemResultPanel::ShowLevelUpAsync() {
    itemLevelUp->SetActive(true);
    itemLevelUpContent->object->SetActive(false);
    co_await Seconds(DelayOfContent());
    ShowContent();
    successTitleText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level_full), itemData->CurrentEnhanceLevel);
    ShowItemName();
    // The smaller number wins: grade 7 with 5 marks lights 5. Here they appear all at once, for a
    // new gem one after the other.
    for (int i = 0; i < std::min<int>(itemData->G, itemGrades.size()); ++i) itemGrades[i]->SetActive(true);
    ClearLines(856, 1);
    // Other types add no lines. The loop below then does not run, and the table stays hidden.
    if (itemData->MainItemType == MainItemType::Weapons) AddWeaponLines();
    if (itemData->MainItemType == MainItemType::Rings) AddRingLines();
    // The count of visible lines starts at 1, while all lines have already been written.
    for (int i = 1; i <= lineCount; ++i) {
        RevealLines(i);
        co_await Seconds(itemStatShowDelay * inSeconds);
    }
    co_await Seconds(tapToCloseShowDelay * inSeconds);
    AllowClosing();
}

Routine UpgradeItemResultPanel::ShowCombineGemSuccessAsync() {
    itemLevelUp->SetActive(true);
    itemLevelUpContent->object->SetActive(false);
    // The request starts before the wait, so that loading and the delay run side by side. The
    // routine goes on when both are done.
    LoadMissingDetails();
    co_await Seconds(DelayOfContent());
    co_await Until([this] { return itemData->IsGetSecondaryInformation; });
    ShowContent();
    successTitleText->text = LocalizeSystem::GetText(StringKey::Success_title);
    ShowItemName();
    for (int i = 0; i < std::min<int>(itemData->G, itemGrades.size()); ++i) {
        itemGrades[i]->SetActive(true);
        co_await Seconds(itemGradeShowDelay * inSeconds);
    }
    // Narrower but larger: 620 times 1.35 is 837, about the width of 856 that the level-up table
    // has.
    ClearLines(620, 1.35f);
    // A gem has no values before, so the second column and the arrow stay empty.
    for (const auto& [key, value] : itemData->ItemPluses)
        AddLine(RingStatName(key), "", Changed(Format("+{0}", value)));
    for (int i = 1; i <= lineCount; ++i) {
        RevealLines(i);
        co_await Seconds(itemStatShowDelay * inSeconds);
    }
    co_await Seconds(tapToCloseShowDelay * inSeconds);
    AllowClosing();
}

void UpgradeItemResultPanel::LoadMissingDetails() {
    if (itemData->IsGetSecondaryInformation) return;
    GameManager::ShowLoading(true);
    LoadItemDetails(itemData, {this, [this](bool isKnown) {
                                   GameManager::ShowLoading(false);
                                   if (isKnown) return;
                                   // Without details there is nothing to show, so the panel gives
                                   // way to the error.
                                   Close(true);
                                   NetworkManager::ShowErrorPopup(NetworkKey::ItemDetail,
                                                                  NetworkManager::ServerNotRespondCode);
                               }});
}

// The gems are taken by value, because the routine still needs them after its first wait, when the
// answer they came from may have been dropped by Hide.
Routine UpgradeItemResultPanel::ShowCombineGemFailedAsync(std::vector<Shared<ItemRecord>> gems) {
    combineGemFailed->SetActive(true);
    gemReturn->SetActive(false);
    co_await Seconds(0.5);
    for (std::size_t i = 0; i < gemReturnSlots.size(); ++i) {
        // Slots beyond the gems get null: 3 gems in 5 slots leave the last two empty. The slots
        // are filled while their parent is still hidden.
        const auto gem = i < gems.size() ? gems[i] : nullptr;
        gemReturnSlots[i]->Init(static_cast<int>(i), gem, {}, ItemInformationMode::Material_Enhance);
    }
    gemReturn->SetActive(true);
    co_await Seconds(tapToCloseShowDelay * inSeconds);
    AllowClosing();
}

// ---- What has changed, line by line

/// Few lines can be larger.
void UpgradeItemResultPanel::ClearLines(float width, float scale) {
    lineCount = 0;
    itemStats->Get<RectTransform>()->size.x = width;
    itemStats->SetLocalScale(Vec3{1, 1, 1} * scale);
    for (const auto& column : itemStatTexts) {
        column->text = "";
        // Line height is relative to the letters: size 36 gets 2, size 48 gets 1.5, and both make
        // 72. So the rows of all columns stay level.
        column->lineHeight = lineHeight / column->fontSize;
    }
}

void UpgradeItemResultPanel::AddLine(const std::string& name, const std::string& before,
                                     const std::string& after) {
    const std::string arrow = before.empty() ? "" : R"(<sprite="sprite_assets" name="arrow">)";
    const std::string* texts[] = {&name, &before, &arrow, &after};
    // Each column gets its line break even when its text is empty, otherwise later rows would slip
    // upwards in that column. At least four columns are needed, or at throws.
    for (std::size_t i = 0; i < std::size(texts); ++i)
        itemStatTexts.at(i)->text += (lineCount == 0 ? "" : "\n") + *texts[i];
    ++lineCount;
}

void UpgradeItemResultPanel::RevealLines(int count) {
    constexpr float margins = 78;
    itemStats->SetActive(true);
    // The height follows all lines, not the visible ones, so the frame does not grow during the
    // reveal: 4 lines give 78 + 288 = 366.
    itemStats->Get<RectTransform>()->size.y = margins + lineHeight * static_cast<float>(lineCount);
    for (const auto& column : itemStatTexts) column->maxLines = count;
    for (int i = 0; i < std::ssize(itemStatStripes); ++i) itemStatStripes[i]->SetActive(i * 2 < count);
}

std::string UpgradeItemResultPanel::Changed(const std::string& text) const {
    return Format("<color={0}>{1}</color>", statBonusColor, text);
}

void UpgradeItemResultPanel::AddWeaponLines() {
    for (const auto& key : WeaponStatKeys(itemData->SubItemType)) {
        const auto text = [&](const auto& bonuses) {
            return GetStatText(*itemData, key, FindBonus(bonuses, key)).Plain();
        };
        const auto before = text(itemData->LastEnhancePluses), after = text(itemData->EnhancePluses);
        // The finished texts are compared, so a stat that reads the same as before gets no colour.
        AddLine(NameOfStat(key), before, after == before ? after : Changed(after));
    }
}

std::string UpgradeItemResultPanel::RingStatName(const std::string& key) {
    return Format(R"(<sprite="sprite_assets" name="{0}"> {1})", key, GetBonusName(key));
}

void UpgradeItemResultPanel::AddRingLines() {
    const auto add = [this](const std::string& key, int value) {
        const auto last = FindBonus(itemData->LastEnhancePluses, key);
        const auto current = FindBonus(itemData->EnhancePluses, key);
        const auto after = WithBonus(value, current);
        // A bonus that is new has no last value and counts as changed; a missing one is never
        // coloured.
        AddLine(RingStatName(key), WithBonus(value, last),
                current && current != last ? Changed(after) : after);
    };
    for (const auto& [key, value] : itemData->ItemPluses) add(key, value);
    // A bonus may fall on a stat that the ring does not have by itself. It gets a line with the
    // base value 0, as in "0 (+5)"; the test keeps the others from appearing twice.
    for (const auto& [key, bonus] : itemData->EnhancePluses) {
        if (!itemData->ItemPluses.contains(key)) add(key, 0);
    }
}
