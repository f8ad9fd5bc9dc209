/*
 * Declares the popup that presents the server's answer to an enhancement or gem combination. Show
 * chooses the view, the routines fill and reveal it over time, and Hide ends it and drops the
 * answer. The item, the line count and the permission to close are shared by all of these steps.
 */
#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/inventory/item_stage.h"
#include "game/ui/game_popup.h"

/// What an enhancement or a combination of gems has brought, as the last answer of the server says.
class UpgradeItemResultPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;
    void Click_BackgroundPopup() override;

private:
    void ShowBand(const Ref<Object>& band);
    Routine ShowLevelUpAsync();
    Routine ShowCombineGemSuccessAsync();
    Routine ShowCombineGemFailedAsync(std::vector<Shared<ItemRecord>> gems);
    void ShowContent();
    void ShowItemName();
    void LoadMissingDetails();
    void AddWeaponLines();
    void AddRingLines();
    void ClearLines(float width, float scale);
    void AddLine(const std::string& name, const std::string& before, const std::string& after);
    // Counts from the top and needs the lines to have been added before.
    void RevealLines(int count);
    std::string Changed(const std::string& text) const;
    static std::string RingStatName(const std::string& key);
    float DelayOfContent() const;
    void AllowClosing();

    Ref<Object> tapToClose;
    // In milliseconds, like the other whole-number delays here.
    int tapToCloseShowDelay = 1000;
    Ref<Object> upgradeItemSuccess;
    Ref<Object> upgradeItemFailed;
    Ref<Object> combineGemFailed;
    Ref<Object> gemReturn;
    std::vector<Ref<InventorySlotItem>> gemReturnSlots;
    Ref<Object> itemLevelUp;
    Ref<CanvasGroup> itemLevelUpContent;
    // Needs two entries, since DelayOfContent uses a yes or no as the index.
    std::vector<int> itemLevelUpContentDelayShow{0, 2500};  // low and medium quality, high and ultra
    float itemLevelUpContentFadeTime = 0.5f;
    Ref<Text> successTitleText;
    Ref<ItemStage> stage;
    Ref<Image> itemIcon;  // of what has no model
    Ref<Text> itemName;
    std::vector<Ref<Object>> itemGrades;
    int itemGradeShowDelay = 200;
    Ref<Object> itemStats;
    std::vector<Ref<Object>> itemStatStripes;  // below every other line
    // AddLine writes to them by position, so this order must be kept.
    std::vector<Ref<Text>> itemStatTexts;      // names, values before, arrows, values after
    std::string statBonusColor = "#37FE3C";
    int itemStatShowDelay = 100;

    // Set by Show; can be null after a combination that failed.
    Shared<ItemRecord> itemData;
    // Taps on the background do nothing until AllowClosing sets it.
    bool canClose = false;
    int lineCount = 0;
};
