/*
 * Gives a rocket its changing speed and width, both read from the remote config, and its
 * explosion.
 */
#include "game/weapons/rocket.h"

#include "game/data/remote_config_manager.h"

COMPONENT(Rocket)

namespace {

// From x to y between the seconds z and w.
float Ramp(const Vec4& ramp, float seconds) {
    // A ramp of {1, 0.5, 0, 2} gives 0.75 after one second, and stays at 0.5 from the second
    // second on.
    return Mix(ramp.x, ramp.y, std::clamp((seconds - ramp.z) / (ramp.w - ramp.z), 0.f, 1.f));
}

}  // namespace

float Rocket::TimeScale(float seconds) const { return Ramp(RemoteConfigManager::Config->RUTS, seconds); }

Hit Rocket::Sweep(Vec3 direction, float length, const Ref<Object>& except) const {
    const float radius = Ramp(RemoteConfigManager::Config->RRCPB, SecondsInFlight());
    // Bodies go first, so one found in this sweep wins over anything the second would meet.
    const Hit body = SweepBodies(direction, length, radius, except);
    return body ? body : SweepAll(direction, length, bulletRadius, except);
}

void Rocket::ExplodeAt(Vec3 point) {
    Stop();
    object->SetPosition(point);
    Explode();
}
