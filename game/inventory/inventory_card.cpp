#include "game/inventory/inventory_card.h"

#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/rewards/switching.h"

COMPONENT(InventoryCard, worn, playerAvatar, characterInformationSubPopup, itemInformationSubPopup, itemPlace,
          itemPlaceAboveBar, rightContentButtons, infoCharacterButton, skillButton, detailItemButton,
          indicatorDetailButton, equipItemButton, removeItemEquippedButton)

namespace {

/// New players are led to where things are enhanced.
bool CallsForEnhancement(const ItemRecord& item) {
    return !UserSettingManager::Current->IsTutorialEnhanceDone && item.G >= 2 &&
           item.UT == UnitType::WearsOut &&
           NetworkManager::PlayerData->CurrentCharacterLevel >= RemoteConfigManager::Config->LOFEWR;
}

}  // namespace

void InventoryCard::ShowHero() {
    characterInformationSubPopup->ShowEquipmentStats(worn->All());
    if (std::exchange(isHeroShown, true)) return;
    itemInformationSubPopup->object->SetActive(false);
    SwitchAll({characterInformationSubPopup->object, infoCharacterButton, skillButton}, true);
    playerAvatar->ShowWeapons(worn->All(), true);
    Offer({});
}

void InventoryCard::ShowItem(const Shared<ItemRecord>& item, ItemChoices choices) {
    isHeroShown = false;
    SwitchAll({characterInformationSubPopup->object, infoCharacterButton, skillButton}, false);
    itemInformationSubPopup->ShowItem(item);
    indicatorDetailButton->SetActive(CallsForEnhancement(*item));
    Offer(choices);
}

void InventoryCard::Offer(ItemChoices choices) {
    detailItemButton->SetActive(choices.details);
    equipItemButton->SetActive(choices.equip);
    removeItemEquippedButton->SetActive(choices.takeOff);
    rightContentButtons->SetActive(false);  // so that those that are left come in anew
    rightContentButtons->SetActive(true);
}
