/*
 * Runs the inventory page and passes the work on to its parts: dressing for things, wardrobe for
 * looks, actions for picking several, grid for the cells and card for the right side. Mode decides
 * whether a tap chooses one thing or picks it for an action. Choices gather in the parts until
 * CommitChanges saves them, and ways out such as Close or Visit first leave their next step with
 * changes. A tab is requested in OnTabChanged and drawn in ShowTab, which may come later.
 */
#include "game/inventory/inventory_panel.h"

#include "game/characters/change_character_panel.h"
#include "game/characters/character_information_panel.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/dressing.h"
#include "game/inventory/equipment.h"
#include "game/inventory/hero_gear.h"
#include "game/inventory/inventory_grid.h"
#include "game/inventory/inventory_tour.h"
#include "game/inventory/item_actions.h"
#include "game/inventory/item_information_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/inventory/tab_orders.h"
#include "game/inventory/wardrobe.h"
#include "game/lobby/main_menu_ui.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/game_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(InventoryPanel, tour, orders, changes, worn, wardrobe, dressing, actions, grid, card, gear,
          environments, playerAvatar, goldText, gemText, panelTitleText, cratesHint, tabGroup, indicatorTabs,
          sortItemButton, Click_DetailCharacter, Click_SkillCharacter, Click_ChangeCharacter,
          Click_DetailItem, Click_BuyGold, Click_BuyGem, Click_Background, Click_EquipItem,
          Click_RemoveItemEquipped, Click_SortItems)

// ---- Opening and closing

void InventoryPanel::OnCreated() {
    grid->Begin({this, &InventoryPanel::OnItemAction}, {this, &InventoryPanel::OnAvatarAction});
    if (environments) UiManager::PlaceStage(environments);
}

void InventoryPanel::OnEnabled() {
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {this, &InventoryPanel::OnCurrencyChanged});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &InventoryPanel::OnReconnected});
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetPostProcessingActive(false);
}

void InventoryPanel::OnDisabled() {
    // Mode is shared with other classes, such as HeroGear, so it must not outlive the open page.
    Mode = InventoryActionMode::None;
    GameEventHub::Unregister(GameEvent::Gold_Gem_Currency_Changed,
                             {this, &InventoryPanel::OnCurrencyChanged});
    GameEventHub::Unregister(GameEvent::Reconnect_Done, {this, &InventoryPanel::OnReconnected});
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetPostProcessingActive(true);
}

void InventoryPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    actions->End();
    orders->BeginWithFirstWay();
    // With no hero to compare with, LoadCharacter takes this one as new, and the grid forgets its
    // tabs even if the same hero was here before.
    character = nullptr;
    LoadCharacter();
    OnCurrencyChanged();
    gear->SetOpen(true);
    card->ShowHero();

    // The listeners have to be in place first, because selecting the default tab is what brings
    // the first ShowTab through OnTabChanged.
    tabGroup->SetListeners({this, &InventoryPanel::OnTabChanged},
                           [this](int tab) { return CanSelectTab(tab); });
    tabGroup->SelectDefaultTab();
    tour->Begin();
}

void InventoryPanel::OnRevealed(Any) {
    // The same record is still in use and the action under way goes on, so the amounts are all
    // that is renewed.
    if (character == NetworkManager::PlayerData && actions->GoOn()) return OnCurrencyChanged();
    const auto show = [this] {
        if (character != NetworkManager::PlayerData) LoadCharacter();
        OnCurrencyChanged();
        tabGroup->SelectTab(static_cast<int>(currentTab), true);
    };
    // A reconnect can bring a new record for the same hero. The pointers differ then, but the Id
    // shows that the picks still belong to him.
    if (character->Id == NetworkManager::PlayerData->Id) return actions->KeepPicksOver(show);
    actions->End();
    show();
}

/// What was asked before is never answered, and all that the character owns was loaded anew.
void InventoryPanel::OnReconnected() {
    // Old requests and orders go first, because OnRevealed below may load the hero and build on
    // what is left.
    changes->Forget();
    orders->Forget();
    if (UiManager::Instance->IsShowing<ConfirmSelectItemPopup>())
        UiManager::Instance->GetPopup<ConfirmSelectItemPopup>()->Hide(false);
    OnRevealed({});
}

void InventoryPanel::LoadCharacter() {
    // The old record is needed to compare Ids. The same hero keeps the grid's positions and
    // choices, and worn and wardrobe are told that it is him.
    const auto before = std::exchange(character, NetworkManager::PlayerData);
    const bool isSameHero = before && before->Id == character->Id;  // whose connection was lost
    if (!isSameHero) grid->Forget();
    orders->Load();
    worn->Load(character, isSameHero);
    wardrobe->Load(isSameHero);
    card->SetHero(character);
    const auto showChoices = [this, isSameHero] {  // of which the server does not know yet
        wardrobe->ShowOnHero();
        if (isSameHero) playerAvatar->ShowWeapons(worn->All(), true);
        dressing->ShowOnHero();
    };
    // Handed over as a callback, since the choices can be put on the avatar only once it is there.
    playerAvatar->LoadCharacter(character, {this, showChoices});
    ShowIndicators();
}

void InventoryPanel::ShowIndicators() {
    const auto& lit = SaveLoadData::Data.Indicator(character->Id).IsShowIndicatorInventoryTab;
    // The place in indicatorTabs is taken as the value of InventoryTab, so both have to keep the
    // same order.
    for (int i = 0; i < std::ssize(indicatorTabs); ++i)
        indicatorTabs[i]->SetActive(std::ranges::count(lit, static_cast<InventoryTab>(i)) > 0);
}

void InventoryPanel::OnCurrencyChanged() {
    // The event can come while no player is loaded; the old amounts stay then.
    if (!NetworkManager::PlayerData) return;
    goldText->text = CommonUtils::FormatAmount(NetworkManager::PlayerData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

// ---- Tabs

bool InventoryPanel::CanSelectTab(int) const {
    // The refusal tells the player why, so calling this merely to ask would show a message too.
    if (Mode != InventoryActionMode::Normal)
        ToastManager::Say(StringKey::Toast_cannot_change_tab_while_select_item);
    return Mode == InventoryActionMode::Normal;
}

void InventoryPanel::OpenTab(InventoryTab tab) {
    if (tab != currentTab) tabGroup->SelectTab(static_cast<int>(tab), true);
}

void InventoryPanel::OnTabChanged(int tab) {
    // Kept in a member because ShowTab takes no argument and may run later. Another tab requested
    // before that simply replaces this one.
    requestedTab = static_cast<InventoryTab>(tab);
    // currentTab still names the tab that is being left, which ShowTab will change.
    if (requestedTab != currentTab) orders->Save(currentTab, false);
    if (requestedTab == currentTab || !changes->AreThere()) {
        ShowTab();
    } else {
        changes->SetNext({this, &InventoryPanel::ShowTab});
    }
    auto& indicators = SaveLoadData::Data.Indicator(character->Id);
    // The mark goes out at once, even if ShowTab has to wait. When the last tab loses its mark,
    // the one for the whole inventory goes as well.
    std::erase(indicators.IsShowIndicatorInventoryTab, requestedTab);
    if (indicators.IsShowIndicatorInventoryTab.empty()) indicators.IsShowIndicatorInventory = false;
    if (tab >= 0 && tab < std::ssize(indicatorTabs)) indicatorTabs[tab]->SetActive(false);
}

void InventoryPanel::ShowTab() {
    currentTab = requestedTab;
    const bool isAvatar = currentTab == InventoryTab::Avatar;
    sortItemButton->SetActive(!isAvatar);
    gear->ShowStrip(!isAvatar);
    actions->ShowButtonsFor(currentTab);
    ShowTitle();
    // Both let go of their choices before Open gives the cells to another tab.
    dressing->Forget();
    wardrobe->Forget();
    // Looks get one cell each. Other tabs get a cell for each active place, so 3 things in 20
    // places make 20 cells, 17 of them empty.
    grid->Open(currentTab, isAvatar ? static_cast<int>(ItemsOf(*character, currentTab).size())
                                    : character->NumberInventorySlotActive[currentTab]);
    dressing->Draw();
    isAvatar ? wardrobe->Begin() : dressing->Begin();

    // The screen is logged in small letters: a tab named Wings becomes inventory_wings.
    std::string name(NameOf(currentTab));
    std::ranges::transform(name, name.begin(), ::tolower);
    FirebaseManager::LogScreen("inventory", "inventory_" + name);
}

void InventoryPanel::ShowTitle() {
    const auto name = LocalizeSystem::GetTextByName(Join("Main_Item_Type_", NameOf(currentTab)));
    const auto count = ItemsOf(*character, currentTab).size();
    // Three things in twenty places read as the name followed by (3/20).
    panelTitleText->text =
        Format("{0} ({1}/{2})", name, count, character->NumberInventorySlotActive[currentTab]);
    const bool isInCrates = currentTab == InventoryTab::Wings || currentTab == InventoryTab::Gems;
    cratesHint->SetActive(isInCrates && count == 0);
}

void InventoryPanel::Redraw() {
    // The action ends and the choice is dropped before the cells are drawn, so the page comes back
    // with the hero on its card.
    actions->End();
    dressing->Forget();
    dressing->Draw();
    card->ShowHero();
    ShowTitle();
    ShowIndicators();
    OnCurrencyChanged();
}

// ---- What is done with things

void InventoryPanel::OnItemAction(SlotActionType, const Ref<InventorySlotItem>& cell) {
    Mode == InventoryActionMode::Normal ? dressing->Choose(cell) : actions->Pick(cell);
}

void InventoryPanel::OnAvatarAction(SlotActionType, const Ref<AvatarSlotItem>& cell) {
    // The buttons ask dressing first and turn to wardrobe when it has nothing. A thing still
    // chosen there would be put on in place of the look.
    dressing->Forget();
    Mode == InventoryActionMode::Normal ? wardrobe->Choose(cell) : wardrobe->Pick(cell);
}

void InventoryPanel::Click_EquipItem() {
    const auto item = dressing->Chosen();
    // No chosen thing means that the button was meant for a look.
    if (!item) return wardrobe->WearChosen();
    if (item->MainItemType != MainItemType::Gems) return gear->SetOpen(true);  // the player taps a place
    const int level = RemoteConfigManager::Config->LOFSG;
    // Gems are put in on the other screen, so the level is checked before going there. If the
    // config says 10, a hero of level 9 gets the message and level 10 goes on.
    if (character->CurrentCharacterLevel < level)
        return ToastManager::Say(StringKey::Toast_level_open_feature_socket_gem, level);
    OpenCharacterInformation(item);
}

void InventoryPanel::Click_RemoveItemEquipped() {
    const auto item = dressing->Chosen();
    if (!item) return wardrobe->TakeOffChosen();
    item->MainItemType == MainItemType::Gems ? OpenCharacterInformation(item) : dressing->TakeOffChosen();
}

void InventoryPanel::Click_SortItems() {
    if (Mode != InventoryActionMode::Normal)
        return ToastManager::Say(
            StringKey::Toast_cannot_change_tab_while_select_item);  // the picks lie in their cells
    orders->Sort(currentTab);
    dressing->Draw();
}

// ---- Other screens

void InventoryPanel::LeaveFor(Callback<> action) {
    // The next step has to be known before CommitChanges, which ends by telling changes to go on.
    // Leaving saves through worn->Save, while Visit uses SaveChanges.
    changes->SetNext(std::move(action));
    CommitChanges(true);
}

void InventoryPanel::Visit(Callback<> screen) {
    changes->SetNext(std::move(screen));
    CommitChanges(false);
}

void InventoryPanel::CommitChanges(bool isLeaving) {
    // Returns before anything is saved again. A step set just before by LeaveFor or Visit is
    // already with changes.
    if (changes->IsPlayerWaiting()) return;  // it is being told already
    orders->Save(currentTab, true);
    isLeaving ? worn->Save() : worn->SaveChanges();
    wardrobe->Save();
    // Comes last, so that whatever the three saves have asked for is there before the next step is
    // considered.
    changes->GoOn();
}

// The player sees the screen until everything is saved.
void InventoryPanel::Close(bool animated) {
    LeaveFor({this, [this, animated] { GamePopup::Close(animated); }});
}

void InventoryPanel::Hide(Any result) {
    // The result is copied into the step, as it may run after this call has returned.
    LeaveFor({this, [this, result] { GamePopup::Hide(result); }});
}

/// Who is called away finds what is broken where it was, and can repair it.
void InventoryPanel::OnPauseChanged(bool paused) {
    if (paused) CommitChanges(false);
}

/// With one of its pages, or a gem to put in or take out.
void InventoryPanel::OpenCharacterInformation(Any wish) {
    if (Mode != InventoryActionMode::Normal) Redraw();  // things may be used up there
    const auto panel = UiManager::Instance->GetPopup<CharacterInformationPanel>();
    // Instead of opening that screen a second time, this page hides and hands the wish back as its
    // result.
    if (panel && panel->IsOpen()) return Hide(wish);  // the player has come from there
    Visit({this, [wish] { UiManager::Instance->ShowPopup<CharacterInformationPanel>({.data = wish}); }});
}

void InventoryPanel::Click_DetailCharacter() { OpenCharacterInformation(CharacterInfoTab::Detail); }

void InventoryPanel::Click_SkillCharacter() { OpenCharacterInformation(CharacterInfoTab::Skill); }

void InventoryPanel::Click_ChangeCharacter() {
    // Picks belong to the hero who is about to be left, so the action ends first.
    if (Mode != InventoryActionMode::Normal) Redraw();
    LeaveFor({this, [] { UiManager::Instance->ShowPopup<ChangeCharacterPanel>(); }});
}

void InventoryPanel::Click_DetailItem() {
    const auto item = dressing->Chosen();
    if (!item) return LeaveFor({});
    // The step holds the thing itself, because the choice may have changed by the time it runs.
    Visit({this, [this, item] {
               UiManager::Instance->ShowPopup<ItemInformationPanel>(
                   {.data = item, .closeCallback = {this, &InventoryPanel::OnItemInformationClosed}});
           }});
}

/// Things may have been used up there, and what is chosen moves up.
void InventoryPanel::OnItemInformationClosed() {
    // With another record in place, the chosen thing belongs to the old one; OnRevealed is where
    // the new one gets loaded.
    if (character != NetworkManager::PlayerData) return;
    const auto item = dressing->Chosen();
    // The thing is fetched first and looked up again afterwards, as its SEQ may have changed. If
    // it moves from 5 to 4, cell index 3 is noted and CellToBeginWith returns to it. A thing that
    // was used up is not noted.
    orders->CloseGaps();
    const bool isThere = item && std::ranges::count(ItemsOf(*character, currentTab), item) > 0;
    if (const auto cell = isThere ? grid->CellOf(*item) : nullptr) grid->NoteChoice(*cell);
}

// Goes to the shop without LeaveFor or Visit, so no saving is started here.
void InventoryPanel::Click_BuyGold() { MonetizationPopup::Open(ShopTab::Gold_Pack); }

void InventoryPanel::Click_BuyGem() { MonetizationPopup::Open(ShopTab::Gem_Top_Up); }
