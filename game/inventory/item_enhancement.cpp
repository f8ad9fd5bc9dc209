/*
 * Uses up weapons or rings to give experience to the panel's current item. ShowEnhanceTab asks the
 * server for the item's conditions if they are not at hand, and the reply calls it again to fill
 * the page. Taps change selectedMaterials, from which UpdateExpPreview works out gold, supplies
 * and expected gain. Once Click_EnhanceItem finds that everything can be paid, SendNextEnhance and
 * OnEnhanceReply take turns, one material per request, until none is left or the highest level is
 * reached. FinishEnhance then charges for the materials that were really used.
 */
#include "game/inventory/item_enhancement.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/user_setting_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/equipment.h"
#include "game/inventory/item_information_panel.h"
#include "game/inventory/shortage.h"
#include "game/inventory/upgrade_item_result_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/toast_manager.h"
#include "game/texts/tutorial.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/rewards.h"

COMPONENT(ItemEnhancement, panel, inventorySize, content, itemExpBg, itemExpBgColors, currentItemLevelBg,
          currentItemLevelText, nextItemLevelBg, nextItemLevelText, itemLevelBgPaints, currentItemExpText,
          currentItemExpSlider, minExpEnhanceSlider, maxExpEnhanceSlider, enhanceMaterialItems, buttonEnhance,
          Click_EnhanceItem)

namespace {

// Supply cells
constexpr std::size_t forWeapons = 0, forRings = 1, stabilizer = 2, transfuser = 3;

// For an item with a G of 3, others with 2 or 3 will do; an item below 2 finds none. Worn items
// pass here and are refused only when tapped.
bool IsMaterialFor(const ItemRecord& item, const ItemRecord& other) {
    return other.G >= 2 && other.G <= item.G && other.PIID != item.PIID;
}

/// The hero cannot use it, or has as many others of its kind as he can wear, all as good.
bool IsSpare(const ItemRecord& item) {
    // Pairs compare G first and REXP only on a tie, so (3, 0) beats (2, 900). Since equal counts
    // as good, two identical weapons are each spare because of the other.
    auto& hero = *NetworkManager::PlayerData;
    const auto isAsGood = [&](const auto& other) {
        return other->PIID != item.PIID && other->SubItemType == item.SubItemType &&
               std::pair(other->G, other->REXP) >= std::pair(item.G, item.REXP);
    };
    // A ring needs two others at least as good before it is spare, anything else one.
    const int wornAtOnce = item.MainItemType == MainItemType::Rings ? 2 : 1;
    return !item.ISE && (item.IsLockByClassType(hero) ||
                         std::ranges::count_if(ItemsOf(hero, item.InventoryTab), isAsGood) >= wornAtOnce);
}

}  // namespace

bool CallsForEnhancement(const ItemRecord& item) {
    auto& hero = *NetworkManager::PlayerData;
    // Once the tutorial is done this stays false, which also ends the special sorting in
    // ShowEnhanceTab.
    if (UserSettingManager::Current->IsTutorialEnhanceDone || item.UT != UnitType::WearsOut ||
        hero.CurrentCharacterLevel < RemoteConfigManager::Config->LOFEWR)
        return false;
    const int supply = item.MainItemType == MainItemType::Rings ? ringSupplyKind : weaponSupplyKind;
    const auto isToSpare = [&](const auto& other) { return IsMaterialFor(item, *other) && IsSpare(*other); };
    // Materials are looked for in the item's own tab, supplies in the Items tab.
    return std::ranges::any_of(ItemsOf(hero, item.InventoryTab), isToSpare) &&
           std::ranges::count(ItemsOf(hero, InventoryTab::Items), supply, &ItemRecord::SIID) > 0;
}

// This is a reference to the panel's pointer and follows it to another item. Whoever needs the
// same item later must copy it, as FinishEnhance does.
const Shared<ItemRecord>& ItemEnhancement::Item() const { return panel->currentItem; }
bool ItemEnhancement::IsRing() const { return Item()->MainItemType == MainItemType::Rings; }

// Runs twice for an item whose conditions are unknown: first to ask for them, then from
// OnEnhanceInfoReply to show the page.
void ItemEnhancement::ShowEnhanceTab() {
    const auto& item = Item();
    panel->stage->ShowEnhancement(*item);
    panel->HideCard();
    panel->materials->object->SetActive(false);
    selectedMaterials.clear();
    content->SetActive(false);
    if (item->IsMaxEnhanceLevel) return;
    // The conditions belong to one PIID. ForgetCondition sets the id to -1, so that the next visit
    // asks again.
    if (enhanceInfoItemId != item->PIID || !item->IsGetEnhanceInformation) {
        GameManager::ShowLoading(true);
        return NetworkManager::Instance->SendDataToServer(NetworkKey::EnhanceNeeds,
                                                          ItemDetailRequest{.Id = item->PIID},
                                                          {this, &ItemEnhancement::OnEnhanceInfoReply}, 5, 1);
    }
    content->SetActive(true);
    // This asks the material list whether it remembers earlier picks, before ShowMaterials builds
    // that list anew.
    SetupSupplyCells();
    std::vector<Shared<ItemRecord>> candidates;
    std::ranges::copy_if(panel->ItemsOf(item->InventoryTab), std::back_inserter(candidates),
                         [&](const auto& other) { return IsMaterialFor(*item, *other); });
    const bool isShownHow = CallsForEnhancement(*item);  // with the first one
    // False sorts before true, so spare items come first, then lower G, then less REXP: a spare
    // one with a G of 3 stands before a needed one with 2. The tutorial points at the first free
    // cell, so this order decides what a new player gives away.
    const auto loss = [](const auto& other) { return std::tuple(!IsSpare(*other), other->G, other->REXP); };
    if (isShownHow) std::ranges::stable_sort(candidates, {}, loss);
    panel->ShowMaterials(inventorySize, candidates, {this, &ItemEnhancement::OnMaterialCellAction});
    ShowExperience();
    if (isShownHow) {
        TutorialController::Instance->ShowSkipEnhance();
        CallAfter(0.1f, {this, &ItemEnhancement::ShowEnhanceTutorialMaterial});
    }
}

void ItemEnhancement::OnEnhanceInfoReply(int key, int result) {
    GameManager::ShowLoading(false);
    const auto& reply = NetworkManager::Instance->ItemDetailRespondData;
    if (result != 0 || !reply || !reply->Refit) {
        // Without conditions the page would stay empty, so the player is taken back to the
        // details.
        panel->ShowDetails();
        return NetworkManager::ShowErrorPopup(key, result);
    }
    Item()->UpdateEnhanceConditionInformation(*reply->Refit);
    // The id must be set before ShowEnhanceTab runs again, or it would send the same request over
    // and over.
    enhanceInfoItemId = Item()->PIID;
    ShowEnhanceTab();
}

void ItemEnhancement::ShowExperience() {
    const auto& item = *Item();
    const auto paint = [this](int level) {
        // Levels 1 to 5 give 0, 6 to 10 give 1, 11 to 15 give 2, and everything above stays at 3.
        // At level 10 the current badge thus has paint 1 and the next one paint 2.
        return itemLevelBgPaints.at(static_cast<std::size_t>(std::clamp((level - 1) / 5, 0, 3)));
    };
    const int level = item.CurrentEnhanceLevel;
    // A G beyond the list takes the last colour.
    itemExpBg->color = itemExpBgColors.at(std::min<std::size_t>(item.G, itemExpBgColors.size() - 1));
    currentItemLevelText->text = std::to_string(level);
    currentItemLevelBg->paint = paint(level);
    nextItemLevelText->text = std::to_string(level + 1);
    nextItemLevelBg->paint = paint(level + 1);
    // The lower bound of 1 keeps a target of 0 from dividing by zero.
    currentItemExpSlider->SetValue(static_cast<float>(item.CurrentExp) /
                                   static_cast<float>(std::max(item.TargetExpNextLevel, 1)));
    UpdateExpPreview();
}

// ---- What is chosen

void ItemEnhancement::SetupSupplyCells() {
    // The order must match the index constants above and the cells in enhanceMaterialItems.
    constexpr int kinds[] = {weaponSupplyKind, ringSupplyKind, stabilizerKind, transfuserKind};
    const bool goesOn = panel->materials->HasRemembered();
    for (std::size_t i = 0; i < enhanceMaterialItems.size(); ++i) {
        const auto& supply = enhanceMaterialItems[i];
        // The choice is read before Init, which may set it anew, and put back after it. It
        // survives only if the material list still remembers picks, as after a reconnect.
        const bool isChosen = goesOn && supply->IsSelected;
        supply->Init(kinds[i], {this, &ItemEnhancement::OnSupplyAction});
        supply->IsSelected |= isChosen;
    }
    // Of the first two cells only the one that suits the item is shown. FinishEnhance relies on
    // this and consumes nothing from the hidden one.
    enhanceMaterialItems[IsRing() ? forWeapons : forRings]->object->SetActive(false);
}

void ItemEnhancement::RecountSupplies() {
    // The content is shown only once the conditions are known, and CountCosts reads them without a
    // check. Recounting earlier would use a condition that may not be there.
    if (!object->IsActive() || !content->IsActive()) return;
    for (const auto& cell : enhanceMaterialItems) cell->Recount();
    UpdateExpPreview();
}

void ItemEnhancement::OnSupplyAction(SlotActionType, const Ref<EnhanceMaterialItem>& cell) {
    UpdateExpPreview();
    // For an optional supply the card follows whether it is selected; for a required one each tap
    // opens or closes the card.
    const bool isShown = cell->IsOptional() ? cell->IsSelected : !panel->IsCardShown();
    isShown ? panel->ShowCard(cell->Item, ItemInformationPanel::CardPlace::Supply) : panel->HideCard();
}

void ItemEnhancement::OnMaterialCellAction(SlotActionType action, const Ref<InventorySlotItem>& cell) {
    const auto chosen = std::ranges::find(selectedMaterials, cell);
    // Tapping a chosen cell takes it out again. Only the Remove action also closes its card;
    // otherwise the focus stays where it is.
    if (chosen != selectedMaterials.end()) {
        selectedMaterials.erase(chosen);
        cell->Refresh();
        if (action == SlotActionType::Remove) panel->ClearFocus();
        return UpdateExpPreview();
    }
    if (!cell->Item) return panel->ClearFocus();
    if (cell->Item->ISE) return ToastManager::Say(StringKey::Toast_item_equipped_cannot_enhance_material);
    selectedMaterials.push_back(cell);
    // The preview must be renewed after every change of the choice, because Click_EnhanceItem pays
    // by the goldCost it leaves behind.
    UpdateExpPreview();
    panel->Focus(cell, ItemInformationPanel::CardPlace::Material);
}

// Gold is summed by the G of each material, while supplies go by their number: 3 materials with an
// STN of 2 need 6. Everything is counted from zero, so it may be called as often as needed, and an
// empty choice costs nothing.
void ItemEnhancement::CountCosts() {
    const auto& condition = *Item()->EnhanceCondition;
    const int count = static_cast<int>(selectedMaterials.size());
    goldCost = 0;
    for (const auto& cell : selectedMaterials) goldCost += RemoteConfigManager::Config->EIC.at(cell->Item->G);
    enhanceMaterialItems[forWeapons]->SetRequiredCount(count * condition.STN);
    enhanceMaterialItems[forRings]->SetRequiredCount(count * condition.CON);
    enhanceMaterialItems[stabilizer]->SetRequiredCount(count * condition.LUN);
    enhanceMaterialItems[transfuser]->SetRequiredCount(count * condition.TLN);
}

void ItemEnhancement::UpdateExpPreview() {
    CountCosts();
    panel->ShowCost(goldCost);
    const auto& item = *Item();
    int base = 0, transferred = 0;
    for (const auto& cell : selectedMaterials) {
        base += RemoteConfigManager::Config->EBGI.at(cell->Item->G);
        transferred += cell->Item->REXP;
    }
    const auto share = [&](int gain) {
        // With 30 of 200 and a gain of 50 this is 0.4. A gain of 250 gives 1.4, which goes to the
        // slider as it is.
        return static_cast<float>(gain + item.CurrentExp) /
               static_cast<float>(std::max(item.TargetExpNextLevel, 1));
    };
    // Without materials there is no range to show, so both preview sliders go back to 0.
    if (selectedMaterials.empty()) {
        currentItemExpText->text = Format("EXP: {0}/{1}", item.CurrentExp, item.TargetExpNextLevel);
        minExpEnhanceSlider->SetValue(0);
        maxExpEnhanceSlider->SetValue(0);
        return;
    }
    // The gain is a range, not one number. The first slider shows its lower end, the second its
    // upper end, and the two optional supplies take part in working it out.
    const auto [least, most] = EnhanceGain(base, transferred, enhanceMaterialItems[stabilizer]->IsSelected,
                                           enhanceMaterialItems[transfuser]->IsSelected);
    currentItemExpText->text =
        Format("EXP: {0} (+{1} ~ {2})/{3}", item.CurrentExp, least, most, item.TargetExpNextLevel);
    minExpEnhanceSlider->SetValue(share(least));
    maxExpEnhanceSlider->SetValue(share(most));
}

// ---- Using it up

void ItemEnhancement::Click_EnhanceItem() {
    // A free cell means that there is something to choose and the player has not done so; without
    // one there is nothing to use at all.
    if (selectedMaterials.empty())
        return ToastManager::Say(panel->materials->FirstFreeCell()
                                     ? StringKey::Toast_no_material_selected
                                     : StringKey::Toast_not_enough_material_enhance);
    const auto gold = NetworkManager::PlayerData->G;
    if (gold < goldCost) return OfferMissing(ShopTab::Gold_Pack, goldCost - gold);
    // The pictures stand in the same order as the cells.
    constexpr const char* pictures[] = {"iron_bolt", "steel_bolt", "titan_bolt", "star_bolt"};
    for (std::size_t i = 0; i < enhanceMaterialItems.size(); ++i) {
        const auto& supply = enhanceMaterialItems[i];
        // The first supply that falls short ends the check, so only one offer opens at a time.
        if (!supply->HasEnough()) return OfferMissing(ShopTab::Supplies, supply->Missing(), pictures[i]);
    }
    StartEnhance();
}

void ItemEnhancement::StartEnhance() {
    GameManager::ShowLoading(true);
    usedMaterials.clear();
    auto& item = *Item();
    // Kept from before the first request, because every reply overwrites REXP and has the level
    // calculated anew.
    item.LastEnhanceLevel = item.CurrentEnhanceLevel;
    item.LastEnhanceEXP = item.REXP;
    item.LastEnhancePluses = item.EnhancePluses;
    SendNextEnhance();
}

// Sends the front of the list, and OnEnhanceReply takes away that same one. The list must not
// change or be reordered in between.
void ItemEnhancement::SendNextEnhance() {
    const auto isSelected = [this](std::size_t supply) {
        return static_cast<std::uint8_t>(enhanceMaterialItems[supply]->IsSelected);
    };
    NetworkManager::Instance->SendDataToServer(IsRing() ? NetworkKey::EnhanceRing : NetworkKey::EnhanceWeapon,
                                               EnhanceRequest{.Id = Item()->PIID,
                                                              .MId = selectedMaterials.front()->Item->PIID,
                                                              .FT = isSelected(transfuser),
                                                              .FL = isSelected(stabilizer)},
                                               {this, &ItemEnhancement::OnEnhanceReply}, 5, 1);
}

void ItemEnhancement::OnEnhanceReply(int key, int result) {
    // A reply that comes while nothing is awaited is ignored, for instance after the error branch
    // below has emptied the list.
    if (selectedMaterials.empty()) return;
    const auto reply = NetworkManager::Instance->EnhanceRespondData;
    if (result != 0 || !reply) {  // what has happened is only known to the server
        GameManager::ShowLoading(false);
        // The remaining materials move into the callback, which leaves the list empty and so shuts
        // out other replies. If the awaited reply still arrives, the callback puts them back and
        // handles it as if it had come in time.
        const auto goOn = [this, rest = std::exchange(selectedMaterials, {})](int key, int result) {
            GameManager::ShowLoading(true);
            selectedMaterials = rest;
            OnEnhanceReply(key, result);
        };
        return NetworkManager::ShowErrorPopup(
            key, result,
            TakeIfLate(key, result, &SessionData::EnhanceRespondData, {this, goOn},
                       {.onConfirm = &ChangeSceneManager::BackToStart}));
    }
    // The cell moves to the used ones before it is erased from the front.
    usedMaterials.push_back(selectedMaterials.front());
    selectedMaterials.erase(selectedMaterials.begin());
    const auto& material = usedMaterials.back()->Item;
    auto& item = *Item();
    // The used item leaves the player's list at once, after each reply, so an error later on does
    // not bring it back. The cell still holds the record, which therefore outlives its removal.
    std::erase(panel->ItemsOf(item.InventoryTab), material);
    material->IsDeleted = true;
    // The server's value replaces the old one and is not added to it. The level is derived from
    // it, so it must be set first.
    item.REXP = reply->RE;
    item.CalculateItemEnhanceLevel();
    // At the highest level the rest stays with the player.
    selectedMaterials.empty() || item.IsMaxEnhanceLevel ? FinishEnhance(reply) : SendNextEnhance();
}

void ItemEnhancement::FinishEnhance(const Shared<EnhanceReply>& reply) {
    GameManager::ShowLoading(false);
    // With 5 chosen and the highest level reached after 3, gold and supplies are counted for 3.
    // This has to happen before anything is consumed or paid.
    selectedMaterials = usedMaterials;
    CountCosts();  // of these alone
    auto& supplies = panel->ItemsOf(InventoryTab::Items);
    // This sorts the player's own list, not a copy, and ConsumeSelected then works on it in PIID
    // order.
    std::ranges::sort(supplies, {}, &ItemRecord::PIID);
    for (const auto& cell : enhanceMaterialItems) {
        if (cell->object->IsSwitchedOn()) cell->ConsumeSelected(supplies);
    }
    // A copy of the pointer, since the popup's callback below runs later and the panel may show
    // another item by then.
    const auto item = Item();
    item->RP = reply->PLU;
    item->UpdateData();
    NetworkManager::PlayerData->AddGold(-goldCost);
    panel->RefreshCurrencies();
    reply->GE = item;
    // An item at the highest level goes to the details, as ShowEnhanceTab has nothing to offer it.
    // Any other gets a fresh page with an empty choice.
    const auto showItem = [this, item] { item->IsMaxEnhanceLevel ? panel->ShowDetails() : ShowEnhanceTab(); };
    UiManager::Instance->ShowPopup<UpgradeItemResultPanel>({.loadPopupDone = {this, showItem}});
}

// ---- The first time

void ItemEnhancement::ShowEnhanceTutorialMaterial() {
    // This is called with a delay, and the player may have left the page meanwhile.
    if (!object->IsActive()) return;
    panel->materials->ScrollToStart();
    // The guide runs only if CallsForEnhancement found a spare item, and sorting has put the spare
    // ones first.
    const auto cell = panel->materials->FirstFreeCell();
    TutorialController::Instance->PointAt(cell->object, {252, 252}, StringKey::Click_selectItemEnhance, 0,
                                          {this, &ItemEnhancement::ShowEnhanceTutorialButton}, 0);
}

void ItemEnhancement::ShowEnhanceTutorialButton() {
    panel->materials->FirstFreeCell()->Click_Select();
    TutorialController::Instance->HideTutorials();
    TutorialController::Instance->PointAt(buttonEnhance->object, {508, 508}, StringKey::Click_enhanceButton,
                                          3, {this, &ItemEnhancement::FinishEnhanceTutorial}, 4);
}

void ItemEnhancement::FinishEnhanceTutorial() {
    // From now on CallsForEnhancement says no, so the indicator and the guide do not return.
    UserSettingManager::Current->IsTutorialEnhanceDone = true;
    TutorialController::Instance->HideSkipEnhance();
}
