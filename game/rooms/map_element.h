#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/data/protocol_enumerations.h"

/// A map to choose, as a postcard.
class MapElement : public Component {
public:
    using SelectCallback = Callback<Ref<MapElement>>;

    void Setup(GameMode mode, int mapIndex, SelectCallback onSelect);
    void SetSelected(bool on);
    void Click_SelectMap();

    int MapIndex() const { return mapIndex; }  // in the list of its mode

private:
    Ref<Object> selected;
    Ref<Object> card;  // which is lifted while it is chosen
    Ref<Image> mapIcon;
    Ref<Image> modeIcon;
    Ref<Text> mapNameText;

    int mapIndex = 0;
    SelectCallback onSelect;
};
