/*
 * Runs the sheet of the played hero: its detail, skill and gem pages all show one record,
 * characterData, taken from NetworkManager::PlayerData. Show and OnReconnected both end in
 * OnRevealed, which takes the record, fills the pages through ShowHero, picks a tab through
 * ShowPage and then brings back a planned skill or a chosen gem. CanSelectTab decides whether a
 * tab may open, and OnTabChanged switches the parts and clears the choices. A planned skill level
 * holds up an animated close, a change of tab and a change of hero for as long as
 * AskForPlannedSkill returns true.
 */
#include "game/characters/character_information_panel.h"

#include "game/characters/change_character_panel.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_equip_gem_popup.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(CharacterInformationPanel, environment, classBands, goldText, gemText, totalSkillPointText,
          panelTitleText, tabGroup, indicatorSkill, indicatorGem, tabDetails, playerAvatar, gear,
          characterInformationSubPopup, itemInformationSubPopup, tabSkill, skillPointsSource,
          allSkillsLearned, skillElements, skillInformationSubPopup, upgradeSkillButton, resetSkillButton,
          tabGem, heroFace, gemSocketItems, gemInformationSubPopup, gemBagTitle, gemsSource,
          inventoryGemContent, inventorySlotItemTemplate, hpStatText, regenStatText, defStatText, vitStatText,
          armorStatText, pierceStatText, Click_UpgradeSkill, Click_ResetSkill, Click_BuyGold, Click_BuyGem,
          Click_ChangeCharacter, Click_GoToInventory, Click_Background)

// ---- Opening and closing

void CharacterInformationPanel::Open(CharacterInfoTab tab) {
    // The tab travels as the popup's data and reaches OnRevealed as its wish.
    UiManager::Instance->ShowPopup<CharacterInformationPanel>({.data = tab});
}

void CharacterInformationPanel::OnCreated() {
    gear->Begin({this, &CharacterInformationPanel::OnEquipSlotAction});
    // Serves only as the pattern from which RefreshGemInventory clones its slots, so it is not
    // shown itself.
    inventorySlotItemTemplate->object->SetActive(false);
    if (environment) UiManager::PlaceStage(environment);
    // Registered once and not tied to being enabled, unlike the currency listener; that is why
    // OnReconnected asks first whether the panel is open.
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &CharacterInformationPanel::OnReconnected});
}

void CharacterInformationPanel::OnEnabled() {
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed,
                           {this, &CharacterInformationPanel::OnCurrencyChanged});
    // The amounts may have changed while it was disabled and not listening.
    OnCurrencyChanged();
}

void CharacterInformationPanel::OnDisabled() {
    GameEventHub::Unregister(GameEvent::Gold_Gem_Currency_Changed,
                             {this, &CharacterInformationPanel::OnCurrencyChanged});
}

void CharacterInformationPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // Asked before GamePopup::Show, since afterwards the top popup may be this one.
    isOpenedFromInventory = bool(GetTop().As<InventoryPanel>());
    GamePopup::Show(hidePrevious, data, std::move(onClosed), false);
    // An opening starts afresh. Without these resets OnRevealed would take the last visit's tab,
    // skill and gem for something to bring back when the hero is the same.
    currentTab = CharacterInfoTab::Detail;
    selectedSkillElement = nullptr;
    DeselectGemSlot();
    OnRevealed(data);
}

/// Whoever has bought gold for a skill, or lost his connection, comes back to it and to the level that he has
/// planned, or to his gem. A gem that he has chosen elsewhere waits for its socket.
void CharacterInformationPanel::OnRevealed(Any wish) {
    // The old record is kept just long enough to compare ids: a reload brings a new record for the
    // same hero, and only then may his choices be restored.
    const auto before = std::exchange(characterData, NetworkManager::PlayerData);
    if (!characterData) return;
    const bool isSameHero = before && before->Id == characterData->Id;
    const auto skill = isSameHero ? selectedSkillElement : nullptr;
    // Level and gem are read before ShowHero, which fills the skills again and clears the chosen
    // gem.
    const int plannedLevel = skill ? skill->PendingLevel : 0;
    const auto wantedGem = wish.As<ItemRecord>();
    // A gem that comes with the wish goes before one chosen here earlier, and it does not depend
    // on the hero being the same.
    const auto gem = wantedGem ? wantedGem : isSameHero && selectedGemSlot ? selectedGemSlot->Item : nullptr;
    ShowHero();
    const auto wanted = wish.As<CharacterInfoTab>();
    ShowPage(wantedGem ? CharacterInfoTab::Gem : wanted ? *wanted : currentTab);
    // ShowPage may have fallen back to the first page, so currentTab is asked again. A hero below
    // LOFSG who arrives with a gem lands on Detail, and nothing is chosen.
    if (skill && currentTab == CharacterInfoTab::Skill) PlanSkill(skill, plannedLevel);
    if (gem && currentTab == CharacterInfoTab::Gem) ChooseGem(gem->PIID);
}

void CharacterInformationPanel::ShowHero() {
    panelTitleText->text = characterData->N;
    // CID counts from 1: CID 2 lights classBands[1] and turns the others off.
    for (int i = 0; i < std::ssize(classBands); ++i) classBands[i]->SetActive(i == characterData->CID - 1);
    for (const auto& camera : environment->GetAllBelow<Camera>()) camera->Refresh();  // it shows the last one
    characterInformationSubPopup->SetData(characterData);
    OnCurrencyChanged();
    DeselectEquipSlot();
    gear->Show(characterData->WE);
    FillSkills();
    // Cleared before the sockets and slots get new contents, so that no selection or card is left
    // from the old ones.
    DeselectGems();
    FillSockets();
    RefreshEquipmentStats();
    RefreshGemInventory();
    ShowIndicators();
}

void CharacterInformationPanel::Close(bool animated) {
    // Only an animated close asks about a planned level, and a true answer keeps the panel open. A
    // close without animation goes through at once.
    if (!animated || !AskForPlannedSkill()) GamePopup::Close(animated);
}

void CharacterInformationPanel::OnCurrencyChanged() {
    // Enabling can bring us here before OnRevealed has taken a record.
    if (!NetworkManager::PlayerData || !characterData) return;
    goldText->text = CommonUtils::FormatAmount(characterData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

void CharacterInformationPanel::FailRequest(int key, int resultCode) {
    NetworkManager::ShowErrorPopup(key, resultCode,
                                   ConfirmPopupData{.onConfirm = &ChangeSceneManager::BackToStart});
}

/// All that the hero has was loaded anew. A question would be about what he had before.
void CharacterInformationPanel::OnReconnected() {
    if (!IsOpen()) return;
    const std::vector<Ref<GamePopup>> questions{UiManager::Instance->GetPopup<ConfirmUpgradeSkillPopup>(),
                                                UiManager::Instance->GetPopup<ConfirmEquipGemPopup>()};
    for (const auto& question : questions) {
        if (question && question->IsOpen()) question->Hide(nullptr);
    }
    // While another popup covers it nothing is filled now. When it is active, the current tab is
    // passed as the wish so that the player stays on his page.
    if (object->IsActive()) OnRevealed(currentTab);
}

// ---- The pages

/// What is not open yet, or has no page, leads to the first one.
void CharacterInformationPanel::ShowPage(CharacterInfoTab tab) {
    // Set before SelectTab, so that the choice made below can reach OnTabChanged.
    tabGroup->SetListeners({this, &CharacterInformationPanel::OnTabChanged},
                           [this](int index) { return CanSelectTab(index); });
    const bool isPage = tab == CharacterInfoTab::Skill || tab == CharacterInfoTab::Gem;
    // CanSelectTab also tells the player why not, so a wish for a locked page shows the toast and
    // then Detail.
    if (isPage && CanSelectTab(static_cast<int>(tab))) {
        tabGroup->SelectTab(static_cast<int>(tab), true);
    } else {
        tabGroup->SelectTab(static_cast<int>(CharacterInfoTab::Detail), true);
    }
}

bool CharacterInformationPanel::CanSelectTab(int tab) {
    // Stands before the levels, so even a tab without a level limit is refused while a planned
    // level is being asked about.
    if (AskForPlannedSkill()) return false;
    const auto& config = *RemoteConfigManager::Config;
    const auto isOpen = [this](int level, TextKey refusal) {
        // The level itself is enough: if 10 is asked for, 9 is refused and 10 passes.
        if (characterData->CurrentCharacterLevel >= level) return true;
        ToastManager::Say(refusal, level);
        return false;
    };
    switch (static_cast<CharacterInfoTab>(tab)) {
        case CharacterInfoTab::Skill:
            return isOpen(config.LOFCS, StringKey::Toast_level_open_feature_skill);
        case CharacterInfoTab::Gem:
            return isOpen(config.LOFSG, StringKey::Toast_level_open_feature_socket_gem);
        default:
            return true;
    }
}

void CharacterInformationPanel::OnTabChanged(int tab) {
    currentTab = static_cast<CharacterInfoTab>(tab);
    const bool isSkill = currentTab == CharacterInfoTab::Skill, isGem = currentTab == CharacterInfoTab::Gem;
    // Whatever is neither skill nor gem counts as detail, so a value without a page still shows
    // something.
    const bool isDetail = !isSkill && !isGem;
    for (const auto& part : tabDetails) part->SetActive(isDetail);
    for (const auto& camera : environment->GetAllBelow<Camera>())
        camera->Refresh();  // it shows the last page
    tabSkill->SetActive(isSkill);
    tabGem->SetActive(isGem);
    // Choices do not outlive a change of tab; OnRevealed therefore picks its gem only after
    // ShowPage.
    DeselectGems();
    DeselectEquipSlot();
    if (isDetail) {
        playerAvatar->LoadCharacter(characterData, {});
        gear->SetOpen(true);
    } else if (isSkill) {
        if (!skillElements.empty()) SelectSkill(skillElements.front());
        // The skill dot stays as long as CanLearn says that there is something to learn, while the
        // gem dot goes as soon as its page is seen.
        if (!CanLearn()) ClearIndicator(&IndicatorData::IsShowIndicatorCharacterSkill);
    } else {
        heroFace->Show(*characterData);
        ClearIndicator(&IndicatorData::IsShowIndicatorCharacterGem);
    }
    std::string name(NameOf(currentTab));
    // Lower case for the log: Skill is logged as character_information_skill.
    std::ranges::transform(name, name.begin(), ::tolower);
    FirebaseManager::LogScreen("character_information", "character_information_" + name);
}

// Kept by hero id, so one hero's dots do not touch another's. Needs characterData.
IndicatorData& CharacterInformationPanel::Indicators() const {
    return SaveLoadData::Data.Indicator(characterData->Id);
}

void CharacterInformationPanel::ShowIndicators() {
    indicatorSkill->SetActive(Indicators().IsShowIndicatorCharacterSkill);
    indicatorGem->SetActive(Indicators().IsShowIndicatorCharacterGem);
}

/// The dot in the lobby goes with the last one of the pages.
void CharacterInformationPanel::ClearIndicator(bool IndicatorData::*page) {
    // The page comes as a pointer to member, so one body serves both dots. If the skill flag is
    // cleared while the gem flag is still set, IsShowIndicatorCharacter stays.
    auto& indicators = Indicators();
    indicators.*page = false;
    if (!indicators.IsShowIndicatorCharacterSkill && !indicators.IsShowIndicatorCharacterGem)
        indicators.IsShowIndicatorCharacter = false;
    ShowIndicators();
}

// ---- What he wears

void CharacterInformationPanel::OnEquipSlotAction(SlotActionType, const Ref<InventorySlotEquip>& slot) {
    // With nothing chosen, a click goes on and an empty slot then ends at the next check. With one
    // chosen, only a different, filled slot takes over; the same slot or an empty one deselects.
    const bool isAnother = !selectedEquipSlot || (slot->Item && slot != selectedEquipSlot);
    if (!isAnother) return DeselectEquipSlot();
    if (!slot->Item) return;
    if (selectedEquipSlot) selectedEquipSlot->Deselect();
    selectedEquipSlot = slot;
    slot->Select();
    characterInformationSubPopup->object->SetActive(false);
    itemInformationSubPopup->object->SetActive(true);
    itemInformationSubPopup->ShowItem(slot->Item);
}

// Brings the hero's card back in place of the item's. Works with nothing chosen too, so ShowHero
// and OnTabChanged call it without asking.
void CharacterInformationPanel::DeselectEquipSlot() {
    if (selectedEquipSlot) selectedEquipSlot->Deselect();
    selectedEquipSlot = nullptr;
    characterInformationSubPopup->object->SetActive(true);
    itemInformationSubPopup->object->SetActive(false);
}

// ---- Buttons

void CharacterInformationPanel::Click_BuyGold() { MonetizationPopup::Open(ShopTab::Gold_Pack); }

void CharacterInformationPanel::Click_BuyGem() { MonetizationPopup::Open(ShopTab::Gem_Top_Up); }

void CharacterInformationPanel::Click_ChangeCharacter() {
    if (AskForPlannedSkill()) return;
    currentTab = CharacterInfoTab::Detail;  // with which the next hero begins
    UiManager::Instance->ShowPopup<ChangeCharacterPanel>();
}

void CharacterInformationPanel::Click_GoToInventory() {
    // If the inventory was on top when this opened, closing leads back to it, and no second one
    // has to be shown.
    isOpenedFromInventory ? Close(true) : UiManager::Instance->ShowPopup<InventoryPanel>();
}

void CharacterInformationPanel::Click_Background() {
    if (currentTab == CharacterInfoTab::Gem) {
        DeselectGems();
    } else if (selectedEquipSlot) {
        DeselectEquipSlot();
    }
}
