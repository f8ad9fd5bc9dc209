#pragma once

#include "game/match/gameplay.h"
#include "game/net/network_manager.h"

/// Begins a match with a new Gameplay, and ends it. The other components of content/Gameplay/Match.prefab
/// carry it on, each with a task of its own.
class GameplayController : public Component {
public:
    static inline Ref<GameplayController> Instance;  // none outside a match

    static void Disconnect();

    // ---- What the server tells, to whoever carries on the match. Nobody hears of it once the match is over.

    void AddNetworkHandlers(NetworkManager::HandlersByKey handlers);
    void UnregisterNetworkHandlers();

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    void OnLeftMatch();
    void OnMatchResult();
    void OnMatchCancelled();

    std::vector<NetworkManager::HandlersByKey> networkHandlers;
};
