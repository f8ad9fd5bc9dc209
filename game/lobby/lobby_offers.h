#pragma once

#include "game/shop/moneti_icon_lobby.h"

using CharacterRecord = struct Data2;

/// The offers beside the hero take turns, and make room for those of the next day.
class LobbyOffers : public Component {
public:
    void ChooseOffers();
    /// From the first ones on.
    void BeginAgain();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void ShowIconMoneti();
    void TurnOffers();
    void OnNewOffers(int key, int resultCode);

    std::vector<Ref<MonetiIconLobby>> monetiIconLobbySpawn;

    std::vector<Shared<OfferRecord>> offers;
    static inline std::size_t offerRotationIndex = 0;
};
