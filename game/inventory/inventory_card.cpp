/*
 * Switches the right side between the hero and one thing. isHeroShown remembers which of them is
 * up, so a repeated ShowHero refreshes just the stats. Each real switch ends in Offer, which
 * decides on the buttons.
 */
#include "game/inventory/inventory_card.h"

#include "game/inventory/item_enhancement.h"
#include "game/rewards/switching.h"

COMPONENT(InventoryCard, worn, playerAvatar, characterInformationSubPopup, itemInformationSubPopup, itemPlace,
          itemPlaceAboveBar, rightContentButtons, infoCharacterButton, skillButton, detailItemButton,
          indicatorDetailButton, equipItemButton, removeItemEquippedButton)

void InventoryCard::ShowHero() {
    characterInformationSubPopup->ShowEquipmentStats(worn->All());
    // The flag starts as false, so the first call goes through the whole switch, as does each one
    // after a thing was shown.
    if (std::exchange(isHeroShown, true)) return;
    itemInformationSubPopup->object->SetActive(false);
    SwitchAll({characterInformationSubPopup->object, infoCharacterButton, skillButton}, true);
    playerAvatar->ShowWeapons(worn->All(), true);
    Offer({});
}

void InventoryCard::ShowItem(const Shared<ItemRecord>& item, ItemChoices choices) {
    // Otherwise the next ShowHero would return early and leave the thing on the screen.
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
