#pragma once

#include "game/inventory/gem_combining.h"
#include "game/inventory/item_enhancement.h"
#include "game/inventory/item_information_sub_popup.h"
#include "game/inventory/item_stage.h"
#include "game/inventory/material_list.h"
#include "game/inventory/weapon_skin_tab.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

ENUM(ItemInfoTab, Detail, Enhance, Weapon_Parts_Upgrade, Weapon_Skin, Weapon_Decompose, Gem_Combine)

/// One weapon, ring or gem of the hero, and what can be done with it.
///     UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = item, .closeCallback = ...});
class ItemInformationPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;
    void Close(bool animated) override;
    void Click_BackgroundPopup() override;
    void Click_ChangeItem(int step);
    void Click_EquipItem();
    void Click_BuyGold();
    void Click_BuyGem();
    /// True: the player is asked whether he leaves what he has painted.
    bool AskForPaint(Callback<> leave);

    // For its tabs

    enum class CardPlace { Detail, Material, Supply, Gem };
    void ShowCard(const Shared<ItemRecord>& item, CardPlace place);
    void HideCard();
    bool IsCardShown() const { return itemInformationSubPopup->object->IsSwitchedOn(); }
    /// The card of a material, which becomes the focused one.
    void Focus(const Ref<InventorySlotItem>& cell, CardPlace place);
    void ClearFocus();
    /// Where the mark is.
    void ShowMaterials(const Ref<RectTransform>& mark, const std::vector<Shared<ItemRecord>>& candidates,
                       const InventorySlotItem::Action& onAction);
    /// Red when the hero has less gold.
    void ShowCost(int gold);
    void RefreshCurrencies();
    void ShowDetails() { tabGroup->SelectDefaultTab(); }
    std::vector<Shared<ItemRecord>>& ItemsOf(InventoryTab tab) const;

    Shared<ItemRecord> currentItem;
    Ref<MaterialList> materials;
    Ref<ItemStage> stage;

private:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void SetItem(const Shared<ItemRecord>& item);
    void OfferTabs();
    bool CanSelectTab(int tab);
    void OnTabChanged(int tab);
    void ShowTitle();
    void ShowDetailTab();
    void UpdateIndicators();
    void Reload();
    void BeginAnew(const Shared<ItemRecord>& item);
    void OnSelectCharacterReply(int key, int result);

    Ref<Text> goldText;
    Ref<Text> gemText;
    Ref<Image> panelIcon;
    std::vector<Shared<Texture>> panelIconSprites;  // weapons, rings, gems
    Ref<Text> panelTitleText;
    Ref<TabGroup> tabGroup;
    std::vector<Ref<Object>> tabContents;
    Ref<ItemInformationSubPopup> itemInformationSubPopup;
    std::vector<Ref<RectTransform>> itemInformationSubPopupPositions;  // by CardPlace
    Ref<Object> price;
    Ref<Text> costText;
    Color costColor;
    Color shortCostColor;
    Ref<Object> previousItemButton;
    Ref<Object> nextItemButton;
    Ref<Object> equipButton;
    Ref<ItemEnhancement> enhancement;
    Ref<GemCombining> combining;
    Ref<WeaponSkinTab> weaponSkins;
    Ref<Object> indicatorEnhance;
    Ref<Object> indicatorWpSkin;
    std::vector<Ref<RectTransform>> stagePlaces;  // of the model: among details, enhanced, painted

    int cost = 0;
    int currentItemIndex = 0;
    ItemInfoTab currentTab = ItemInfoTab::Detail;
};
