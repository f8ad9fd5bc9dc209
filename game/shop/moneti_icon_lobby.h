#pragma once

#include "engine/object/object.h"
#include "game/data/shop_records.h"

/// An offer of the shop in the lobby. Without the shop it has no picture and stays hidden.
class MonetiIconLobby : public Component {
public:
    void UpdateIcon(Shared<Data7> offer) { shopItemData = std::move(offer); }

    Shared<Data7> shopItemData;
};
