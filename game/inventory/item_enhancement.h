#pragma once

#include "engine/canvas/slider.h"
#include "game/inventory/enhance_material_item.h"

class ItemInformationPanel;
using EnhanceReply = struct Respond10;

/// New players are led to where things are enhanced, once they have all that it takes.
bool CallsForEnhancement(const ItemRecord& item);

/// The page where weapons and rings gain experience from others, which are used up one by one.
class ItemEnhancement : public Component {
public:
    void ShowEnhanceTab();
    /// The server may have another answer now.
    void ForgetCondition() { enhanceInfoItemId = -1; }
    /// The supplies may have changed while another screen was open.
    void RecountSupplies();
    const std::vector<Ref<InventorySlotItem>>& Chosen() const { return selectedMaterials; }
    void Click_EnhanceItem();

private:
    void OnEnhanceInfoReply(int key, int result);
    void ShowExperience();
    void SetupSupplyCells();
    void OnMaterialCellAction(SlotActionType action, const Ref<InventorySlotItem>& cell);
    void OnSupplyAction(SlotActionType action, const Ref<EnhanceMaterialItem>& cell);
    void CountCosts();
    void UpdateExpPreview();
    void StartEnhance();
    void SendNextEnhance();
    void OnEnhanceReply(int key, int result);
    void FinishEnhance(const Shared<EnhanceReply>& reply);
    bool IsRing() const;
    const Shared<ItemRecord>& Item() const;

    void ShowEnhanceTutorialMaterial();
    void ShowEnhanceTutorialButton();
    void FinishEnhanceTutorial();

    Ref<ItemInformationPanel> panel;
    Ref<RectTransform> inventorySize;
    Ref<Object> content;  // all that needs an answer of the server first
    Ref<Shape> itemExpBg;
    std::vector<Color> itemExpBgColors;  // by grade
    Ref<Shape> currentItemLevelBg;
    Ref<Text> currentItemLevelText;
    Ref<Shape> nextItemLevelBg;
    Ref<Text> nextItemLevelText;
    std::vector<Paint> itemLevelBgPaints;  // up to level 5, 10, 15, above
    Ref<Text> currentItemExpText;
    Ref<Slider> currentItemExpSlider;
    Ref<Slider> minExpEnhanceSlider;
    Ref<Slider> maxExpEnhanceSlider;
    std::vector<Ref<EnhanceMaterialItem>> enhanceMaterialItems;  // for weapons, for rings, two that may help
    Ref<RectTransform> buttonEnhance;

    std::vector<Ref<InventorySlotItem>> selectedMaterials;
    std::vector<Ref<InventorySlotItem>> usedMaterials;  // since the player has begun to enhance
    int goldCost = 0;
    std::int64_t enhanceInfoItemId = -1;  // whose condition the server has told last
};
