/*
 * Draws one map of a mode as a card and passes itself to the callback on a tap; it does not mark
 * itself as chosen, which is left to whoever calls SetSelected.
 */
#include "game/rooms/map_element.h"

#include "game/data/game_data.h"
#include "game/ui/map_look.h"

COMPONENT(MapElement, selected, card, mapIcon, modeIcon, mapNameText, Click_SelectMap)

void MapElement::Setup(GameMode mode, int mapIndex, SelectCallback onSelect) {
    this->onSelect = std::move(onSelect);
    this->mapIndex = mapIndex;
    // A card that is set up again may still be enlarged and tilted from its last use.
    SetSelected(false);
    mapIcon->sprite = MapPicture(mode, mapIndex);
    modeIcon->sprite = Texture::Load(GameData::GameModeDatas[mode]->icon);
    mapNameText->text = MapName(mode, mapIndex);
    object->SetActive(true);
}

void MapElement::SetSelected(bool on) {
    selected->SetActive(on);
    const float size = on ? 1.06f : 1;
    card->SetLocalScale({size, size, 1});
    card->SetLocalRotation(FromAngles({0, 0, on ? 2.2f : 0}));
}

void MapElement::Click_SelectMap() { onSelect(this); }
