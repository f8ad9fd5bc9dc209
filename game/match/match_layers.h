#pragma once

#include "engine/data/enumeration.h"
#include "engine/physics/collider.h"

/// What the colliders of a match stand for; templates know them by these names. A shot goes by the layer of
/// what it has hit.
ENUM(MatchLayer,
     Ground,       // the map, and all that has no layer
     Sky,          // ends a flight without a trace
     PlayerBody,   // the parts of a body that can be hit
     PlayerMove,   // the capsule that a player walks with
     HealMachine,  //
     Shield,       //
     Snare,        //
     Zone,         // water
     Thrown,       // rolls about and is in nobody's way
     Fallen,       // limp bodies, which stop nothing
     AimTarget,    // draws the view of those who aim, around enemies
     Scenery)      // what is seen of the map: only the camera minds it

template <class... Layer>
constexpr LayerMask MaskOf(Layer... layers) {
    return ((LayerMask(1) << static_cast<int>(layers)) | ...);
}

/// What stops a shot.
inline constexpr LayerMask shotLayers =
    MaskOf(MatchLayer::Ground, MatchLayer::Sky, MatchLayer::PlayerBody, MatchLayer::HealMachine,
           MatchLayer::Shield, MatchLayer::Snare);
