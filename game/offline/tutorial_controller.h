#pragma once

#include "engine/data/math.h"
#include "engine/object/callback.h"

/// Leads new players by the hand. It shows nothing yet.
class TutorialController {
public:
    static void ShowHighlight(Vec3 /*position*/, Vec2 /*size*/, const std::string& /*tooltip*/,
                              int /*tooltipPosition*/, const Callback<>& /*click*/, int /*shape*/) {}
    static void HideTutorials() { isOutgameTutorialShowing = false; }
    static void ShowSkipLobbyAutoMatch() {}
    static void HideSkipLobbyAutoMatch() {}
    static void ShowSkipLobbyInventory() {}
    static void HideSkipLobbyInventory() {}
    static void ShowLobbyVarnokRoadHint() {}
    static void HideLobbyVarnokRoadHint() {}

    static inline bool isOutgameTutorialShowing = false;  // over the screens of the lobby
    static inline bool isLobbyTutorialAllowed = true;
    static inline bool isLobbyVarnokRoadHintShown = false;
};
