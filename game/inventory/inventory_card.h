#pragma once

#include "game/characters/character_information_sub_popup.h"
#include "game/inventory/item_information_sub_popup.h"
#include "game/inventory/worn_items.h"
#include "game/player/player_avatar_controller.h"

/// What the player can do with a thing.
struct ItemChoices {
    bool details = false, equip = false, takeOff = false;
};

/// The right side of the inventory: the hero, or one thing and what can be done with it.
class InventoryCard : public Component {
public:
    void SetHero(const Shared<CharacterRecord>& hero) { characterInformationSubPopup->SetData(hero); }
    void ShowHero();
    void ShowItem(const Shared<ItemRecord>& item, ItemChoices choices = {});
    void Offer(ItemChoices choices);
    /// Above the bar of several things.
    void MakeRoomForBar(bool isThere) {
        itemInformationSubPopup->PlaceAt(isThere ? itemPlaceAboveBar : itemPlace);
    }

private:
    Ref<WornItems> worn;
    Ref<PlayerAvatarController> playerAvatar;
    Ref<CharacterInformationSubPopup> characterInformationSubPopup;
    Ref<ItemInformationSubPopup> itemInformationSubPopup;
    Ref<RectTransform> itemPlace, itemPlaceAboveBar;
    Ref<Object> rightContentButtons;
    Ref<Object> infoCharacterButton, skillButton, detailItemButton, indicatorDetailButton, equipItemButton,
        removeItemEquippedButton;

    bool isHeroShown = false;
};
