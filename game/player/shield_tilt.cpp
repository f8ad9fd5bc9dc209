/*
 * Tilts a shield with each hit and lets it swing back. Hit raises the angles by a step and starts
 * ComeBack, which mixes them back to the configured rest; Turn keeps the angles even while another
 * weapon hangs here untilted.
 */
#include "game/player/shield_tilt.h"

#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"

COMPONENT(ShieldTilt)

void ShieldTilt::OnCreated() { angles = RemoteConfigManager::Config->SLAB; }

void ShieldTilt::SetHoldsShield(bool holds) {
    holdsShield = holds;
    comingBack.Stop();
    Turn(RemoteConfigManager::Config->SLAB);
}

void ShieldTilt::Hit(bool isOwn) {
    const Vec4 step = RemoteConfigManager::Config->SSP;  // x a step, and the least tilt; y the most
    const auto tilt = [&](float angle) {
        // With a step of 5 and a most of 20, 0 becomes 5 and 18 becomes 20. The max keeps the
        // bounds in order, as clamp demands.
        return std::clamp(angle + step.x, step.x, std::max(step.x, step.y));
    };
    Turn(isOwn ? Vec3{angles.x, tilt(angles.y), tilt(angles.z)}
               : Vec3{tilt(angles.x), angles.y, tilt(angles.z)});
    // A return still running would pull against the new one. The new one starts from the angles
    // just set, so Turn comes first.
    comingBack.Stop();
    comingBack = ComeBack();
}

Routine ShieldTilt::ComeBack() {
    const Vec3 from = angles, rest = RemoteConfigManager::Config->SLAB;
    const double start = Time::Now();
    const double seconds = RemoteConfigManager::Config->SRT;
    for (double since = 0; since < seconds; since = Time::Now() - start) {
        Turn(Mix(from, rest, static_cast<float>(since / seconds)));
        co_await NextFrame();
    }
    // Ends exactly at rest, also when the configured time is 0 and the loop never runs.
    Turn(rest);
}

void ShieldTilt::Turn(Vec3 newAngles) {
    angles = newAngles;
    object->SetLocalRotation(holdsShield ? FromAngles(angles) : Quat());
}
