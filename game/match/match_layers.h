#pragma once

#include "engine/physics/collider.h"

/// What the colliders of a match stand for: the numbers that scene files give as their `layer`. A shot goes
/// by the layer of what it has hit.
enum class MatchLayer {
    Ground,       // 0: the map, and all that has no layer
    Sky,          // 1: ends a flight without a trace
    PlayerBody,   // 2: the parts of a body that can be hit
    PlayerMove,   // 3: the capsule that a player walks with
    HealMachine,  // 4
    Shield,       // 5
    Snare,        // 6
    Zone,         // 7: water
    Thrown,       // 8: rolls about and is in nobody's way
    Fallen,       // 9: limp bodies, which stop nothing
    AimTarget,    // 10: draws the view of those who aim, around enemies
};

template <class... Layer>
constexpr LayerMask MaskOf(Layer... layers) {
    return ((LayerMask(1) << static_cast<int>(layers)) | ...);
}

/// What stops a shot.
inline constexpr LayerMask shotLayers =
    MaskOf(MatchLayer::Ground, MatchLayer::Sky, MatchLayer::PlayerBody, MatchLayer::HealMachine,
           MatchLayer::Shield, MatchLayer::Snare);
