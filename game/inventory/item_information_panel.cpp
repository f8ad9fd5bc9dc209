/*
 * Shows one item of the player in a popup with tabs for details, enhancement, patterns and
 * combining gems. A chosen tab must first pass CanSelectTab, then OnTabChanged arranges the shared
 * stage, material list and price and lets the page fill them. The pages reach the card, the list
 * and the cost through this panel, which holds the current item for them. After a reconnect Reload
 * looks up the same item by PIID and either lets painting go on or opens the page again. Paint
 * that is not saved is asked about before the page is left or the popup closes with animation.
 */
#include "game/inventory/item_information_panel.h"

#include "engine/data/format.h"
#include "game/characters/character_information_panel.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/character_records.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/equipment.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/network_error_code.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/place_like.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(ItemInformationPanel, materials, stage, goldText, gemText, panelIcon, panelIconSprites,
          panelTitleText, tabGroup, tabContents, itemInformationSubPopup, itemInformationSubPopupPositions,
          price, costText, costColor, shortCostColor, previousItemButton, nextItemButton, equipButton,
          enhancement, combining, weaponSkins, indicatorEnhance, indicatorWpSkin, stagePlaces,
          Click_ChangeItem, Click_EquipItem, Click_BuyGold, Click_BuyGem, Click_BackgroundPopup)

namespace {

// Shows the reason and yields false, so that a check can end with it, as in level >= needed ||
// Refuse(...).
bool Refuse(const std::string& reason) {
    ToastManager::Show(reason);
    return false;
}

bool Refuse(TextKey reason) { return Refuse(LocalizeSystem::GetText(reason)); }
bool Refuse(TextKey reason, int level) { return Refuse(Format(LocalizeSystem::GetText(reason), level)); }

}  // namespace

void ItemInformationPanel::OnCreated() {
    // This handler stays from creation to destruction, so a change of character is noticed while
    // the popup is disabled too. The events in OnEnabled are heard only while it is enabled.
    NetworkManager::Instance->AddResponseHandler(NetworkKey::SelectCharacter,
                                                 {this, &ItemInformationPanel::OnSelectCharacterReply});
}

void ItemInformationPanel::OnDestroyed() {
    // The network manager may be gone already when everything shuts down.
    if (!NetworkManager::Instance) return;
    NetworkManager::Instance->RemoveResponseHandler(NetworkKey::SelectCharacter,
                                                    {this, &ItemInformationPanel::OnSelectCharacterReply});
}

void ItemInformationPanel::OnEnabled() {
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &ItemInformationPanel::Reload});
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed,
                           {this, &ItemInformationPanel::RefreshCurrencies});
    // Changes of the currencies were not heard while the panel was disabled.
    RefreshCurrencies();
}

void ItemInformationPanel::OnDisabled() {
    GameEventHub::Unregister(GameEvent::Reconnect_Done, {this, &ItemInformationPanel::Reload});
    GameEventHub::Unregister(GameEvent::Gold_Gem_Currency_Changed,
                             {this, &ItemInformationPanel::RefreshCurrencies});
}

// What the server has told may not hold any more, and all items were loaded anew.
void ItemInformationPanel::Reload() {
    RefreshCurrencies();
    enhancement->ForgetCondition();
    const auto& items = ItemsOf(currentItem->InventoryTab);
    const auto same =
        std::ranges::find(items, currentItem->PIID, [](const auto& item) { return item->PIID; });
    // The item no longer exists, so there is nothing left to show.
    if (same == items.end()) return Hide(nullptr);
    const auto& painter = WeaponSkinManager::Instance;
    // If the painter can go on with the new record, the page stays as it is and only the pointer
    // is exchanged. Otherwise the page is opened again.
    if (!painter || !painter->GoOnPainting(*same)) return BeginAnew(*same);
    currentItem = *same;
}

/// On the same page, with the same materials. A pattern that was chosen there is worn.
void ItemInformationPanel::BeginAnew(const Shared<ItemRecord>& item) {
    // Kept before SetItem, which sends the tab group back to the details.
    const auto tab = currentTab;
    const bool isShownHow = CallsForEnhancement(*item);  // with nothing chosen
    // The choice must be remembered before the tab is selected, since ShowEnhanceTab clears it. It
    // is left out when the tutorial will run, which starts with nothing chosen.
    if (tab == ItemInfoTab::Enhance && !isShownHow) materials->Remember(enhancement->Chosen());
    if (tab == ItemInfoTab::Gem_Combine) materials->Remember(combining->Chosen());
    SetItem(item);
    // Switched off first, so that OnTabChanged switches the page on afresh instead of finding it
    // already active.
    tabContents.at(static_cast<std::size_t>(tab))->SetActive(false);
    tabGroup->SelectTab(static_cast<int>(tab), true);
    // The tab may be refused now, for instance if the item has reached its highest level. Then the
    // details are shown.
    if (tabGroup->CurrentIndex() != static_cast<int>(tab)) ShowDetails();
}

void ItemInformationPanel::OnSelectCharacterReply(int, int result) {
    if (result == 0) enhancement->ForgetCondition();
}

void ItemInformationPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, data, std::move(onClosed), false);
    // Without a current item SetItem offers the tabs anew, even if the last item was of the same
    // type and G.
    currentItem = nullptr;
    SetItem(data.As<ItemRecord>());
    tabGroup->SetListeners({this, &ItemInformationPanel::OnTabChanged},
                           [this](int tab) { return CanSelectTab(tab); });
    ShowDetails();
}

void ItemInformationPanel::OnRevealed(Any result) {
    GamePopup::OnRevealed(std::move(result));
    // This compares pointers, not PIIDs: the list may have been loaded anew or the item used up
    // while another popup was on top. Reload sorts out which of the two it was.
    if (std::ranges::count(ItemsOf(currentItem->InventoryTab), currentItem) == 0) return Reload();
    enhancement->RecountSupplies();
    // A gem may be another one by now, or worn.
    ShowTitle();
    if (currentTab == ItemInfoTab::Detail) ShowDetailTab();
}

void ItemInformationPanel::Close(bool animated) {
    // Only an animated close asks about paint; any other closes at once.
    if (!animated || !AskForPaint({this, [this] { Close(true); }})) GamePopup::Close(animated);
}

// True means that a question is open and the caller must stop. On confirmation leave finishes what
// the caller wanted; if the player declines, nothing more happens.
bool ItemInformationPanel::AskForPaint(Callback<> leave) {
    const auto painter = WeaponSkinManager::Instance;
    if (!painter || !painter->HasUnsavedPaint()) return false;
    const auto giveUp = [painter, leave] {
        // The paint is given up before leave(), because leave comes back through this same check.
        painter->Click_Canncel();
        leave();
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = LocalizeSystem::GetText(StringKey::Confirm_exit_custom_layout),
                                  .onConfirm = {this, giveUp},
                                  .showCancelButton = true},
         .isHideLastPopup = false});
    return true;
}

// Returns the player's own list, not a copy, so sorting it or erasing from it, as the enhancement
// page does, changes what he has.
std::vector<Shared<ItemRecord>>& ItemInformationPanel::ItemsOf(InventoryTab tab) const {
    return ::ItemsOf(*NetworkManager::PlayerData, tab);
}

void ItemInformationPanel::RefreshCurrencies() {
    // Currencies may be refreshed before there is a player.
    if (!NetworkManager::PlayerData) return;
    goldText->text = CommonUtils::FormatAmount(NetworkManager::PlayerData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
    ShowCost(cost);  // the hero may be able to pay it now
}

// ---- The item

void ItemInformationPanel::SetItem(const Shared<ItemRecord>& item) {
    // The tabs depend only on type and G, so stepping between like items leaves them alone.
    const bool isOther =
        !currentItem || currentItem->MainItemType != item->MainItemType || currentItem->G != item->G;
    currentItem = item;
    if (isOther) OfferTabs();
    tabGroup->SetCurrentTab(static_cast<int>(ItemInfoTab::Detail), true);
    UpdateIndicators();
}

void ItemInformationPanel::OfferTabs() {
    const auto offer = [this](std::size_t icon, std::vector<ItemInfoTab> tabs) {
        std::vector<int> visible;
        for (const auto tab : tabs) visible.push_back(static_cast<int>(tab));
        tabGroup->ShowTabs(visible);
        panelIcon->sprite = panelIconSprites.at(icon);
    };
    using enum ItemInfoTab;
    switch (currentItem->MainItemType) {
        case MainItemType::Gems:
            return offer(2, {Detail, Gem_Combine});
        case MainItemType::Rings:
            return offer(1, {Detail, Enhance});
        case MainItemType::Weapons:
            // Weapons with a G below 2 can neither be enhanced nor painted, so they have only the
            // details.
            return currentItem->G < 2 ? offer(0, {Detail}) : offer(0, {Detail, Enhance, Weapon_Skin});
        // Other types keep the tabs and the icon that were there before.
        default:
            return;
    }
}

void ItemInformationPanel::UpdateIndicators() {
    const auto& patterns = NetworkManager::PlayerData->ST;
    // Rings can call for enhancement too, but only weapons get the mark. Both marks are hidden on
    // the page they lead to.
    indicatorEnhance->SetActive(currentItem->MainItemType == MainItemType::Weapons &&
                                currentTab != ItemInfoTab::Enhance && CallsForEnhancement(*currentItem));
    indicatorWpSkin->SetActive(
        currentTab != ItemInfoTab::Weapon_Skin && !UserSettingManager::Current->IsTutorialWpSkin &&
        std::ranges::any_of(patterns, [this](const auto& texture) { return texture->GR == currentItem->G; }));
}

void ItemInformationPanel::Click_ChangeItem(int step) {
    const auto& items = ItemsOf(currentItem->InventoryTab);
    // The index comes from the last ShowDetailTab. At 4 in a list of 5, a step of 1 gives 5 and is
    // ignored.
    const int next = currentItemIndex + step;
    if (next < 0 || next >= std::ssize(items)) return;
    SetItem(items[next]);
    ShowDetailTab();
}

// ---- Its pages

bool ItemInformationPanel::CanSelectTab(int tab) {
    // Tapping the painting tab again does not leave it and asks nothing.
    const bool leavesPaint = tabGroup->CurrentIndex() == static_cast<int>(ItemInfoTab::Weapon_Skin) &&
                             tab != tabGroup->CurrentIndex();
    // The change is refused for now. If the player gives up the paint, the tab is selected again
    // and passes through all the checks below.
    if (leavesPaint && AskForPaint({this, [this, tab] { tabGroup->SelectTab(tab, false); }})) return false;
    const auto& config = *RemoteConfigManager::Config;
    const int level = NetworkManager::PlayerData->CurrentCharacterLevel;
    const auto& preview = stage->itemPreview;
    switch (static_cast<ItemInfoTab>(tab)) {
        case ItemInfoTab::Gem_Combine:
            return level >= config.LOFCG ||
                   Refuse(StringKey::Toast_level_open_feature_combine_gem, config.LOFCG);
        case ItemInfoTab::Weapon_Skin:
            // Without a preview, or with a G of 1, the tap is ignored without a message; a preview
            // without a weapon skin gets one.
            if (!preview || currentItem->G == 1) return false;
            return preview->weaponSkin || Refuse(StringKey::Error_Code_60);
        case ItemInfoTab::Enhance:
            if (!preview) return false;
            // The first check that fails gives the message: things that expire, then the highest
            // level, then the level of the hero.
            if (currentItem->UT == UnitType::Expires)
                return Refuse(StringKey::Toast_cannot_enhance_item_duration_by_time);
            if (currentItem->IsMaxEnhanceLevel) return Refuse(StringKey::Toast_item_max_level_enhance);
            return level >= config.LOFEWR ||
                   Refuse(StringKey::Toast_level_open_feature_enhance_weapon, config.LOFEWR);
        default:
            return true;
    }
}

void ItemInformationPanel::OnTabChanged(int tab) {
    const auto wanted = static_cast<ItemInfoTab>(tab);
    // Selecting the same tab again, as BeginAnew does, keeps the scroll position.
    if (std::exchange(currentTab, wanted) != wanted) materials->ScrollToStart();  // all pages share it
    // The contents are indexed by the tab's number, so their order must follow ItemInfoTab.
    for (int i = 0; i < std::ssize(tabContents); ++i) tabContents[i]->SetActive(i == tab);
    stage->object->SetActive(currentTab != ItemInfoTab::Gem_Combine);
    stage->ShowGround(currentTab != ItemInfoTab::Weapon_Skin);
    price->SetActive(false);  // it comes with the materials
    switch (currentTab) {
        case ItemInfoTab::Enhance:
            // The places are in order: 0 for the details, 1 for enhancing, 2 for painting.
            // Combining gems hides the stage and needs none.
            PlaceLike(stage->object->Get<RectTransform>(), stagePlaces.at(1));
            stage->LeanForward(false);
            enhancement->ShowEnhanceTab();
            break;
        case ItemInfoTab::Weapon_Skin:
            PlaceLike(stage->object->Get<RectTransform>(), stagePlaces.at(2));
            weaponSkins->ShowWeaponSkinTab();
            break;
        case ItemInfoTab::Gem_Combine:
            combining->ShowGemCombineTab();
            break;
        default:
            ShowDetailTab();
    }
    UpdateIndicators();
    std::string name(NameOf(currentTab));
    std::ranges::transform(name, name.begin(), ::tolower);
    FirebaseManager::LogScreen("item_information", "item_information_" + name);
}

void ItemInformationPanel::ShowTitle() {
    currentItem->GetItemNameAndDescription();
    panelTitleText->text = currentItem->ItemName;
}

void ItemInformationPanel::ShowDetailTab() {
    ShowTitle();
    materials->object->SetActive(false);
    // Forgets remembered materials, so that they are not chosen again on a page opened later.
    materials->Remember({});
    equipButton->SetActive(currentItem->MainItemType == MainItemType::Gems && !currentItem->ISE);
    ShowCard(currentItem, CardPlace::Detail);
    const auto& items = ItemsOf(currentItem->InventoryTab);
    // An item that is not found gets the size of the list as its index, which hides both arrows.
    // In a list of 3, index 0 shows only the next one and index 2 only the previous one.
    currentItemIndex = static_cast<int>(std::ranges::find(items, currentItem) - items.begin());
    previousItemButton->SetActive(currentItemIndex > 0 && currentItemIndex < std::ssize(items));
    nextItemButton->SetActive(currentItemIndex + 1 < std::ssize(items));
    PlaceLike(stage->object->Get<RectTransform>(), stagePlaces.at(0));
    stage->LeanForward(true);
    stage->Show(currentItem);
}

// ---- For the pages

void ItemInformationPanel::ShowCard(const Shared<ItemRecord>& item, CardPlace place) {
    itemInformationSubPopup->PlaceAt(itemInformationSubPopupPositions.at(static_cast<std::size_t>(place)));
    itemInformationSubPopup->ShowItem(item);
    // The stage is covered only by cards of materials and supplies; HideCard uncovers it again.
    stage->Cover(place == CardPlace::Material || place == CardPlace::Supply);
}

void ItemInformationPanel::HideCard() {
    itemInformationSubPopup->object->SetActive(false);
    stage->Cover(false);
}

void ItemInformationPanel::Focus(const Ref<InventorySlotItem>& cell, CardPlace place) {
    materials->Focus(cell);
    ShowCard(cell->Item, place);
}

void ItemInformationPanel::ClearFocus() {
    materials->ClearFocus();
    HideCard();
}

// One material list serves several pages, so each passes its own mark for the place and its own
// callback for taps.
void ItemInformationPanel::ShowMaterials(const Ref<RectTransform>& mark,
                                         const std::vector<Shared<ItemRecord>>& candidates,
                                         const InventorySlotItem::Action& onAction) {
    materials->object->SetActive(true);
    price->SetActive(true);
    PlaceLike(materials->object->Get<RectTransform>(), mark);
    materials->Build(candidates, onAction);
}

void ItemInformationPanel::ShowCost(int gold) {
    // Kept so that RefreshCurrencies can colour the same price again when the gold changes. Having
    // exactly enough keeps the normal colour.
    cost = gold;
    costText->text = CommonUtils::FormatNumber(gold);
    costText->color = NetworkManager::PlayerData->G < gold ? shortCostColor : costColor;
}

// ---- Buttons

void ItemInformationPanel::Click_BackgroundPopup() {
    GamePopup::Click_BackgroundPopup();
    // On these pages the card belongs to a tapped cell and goes with a tap beside it. On the
    // details page it shows the item itself and stays.
    if (currentTab == ItemInfoTab::Enhance || currentTab == ItemInfoTab::Gem_Combine) ClearFocus();
}

void ItemInformationPanel::Click_EquipItem() {
    if (currentItem->MainItemType == MainItemType::Gems)
        UiManager::Instance->ShowPopup<CharacterInformationPanel>({.data = currentItem});
}

void ItemInformationPanel::Click_BuyGold() { MonetizationPopup::Open(ShopTab::Gold_Pack); }

void ItemInformationPanel::Click_BuyGem() { MonetizationPopup::Open(ShopTab::Gem_Top_Up); }
