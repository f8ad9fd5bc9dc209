/*
 * Kicks the view with each shot and brings it back. Fire sets a target away from rest; each Update
 * draws that target back to rest and lets the applied angles chase it, so the view rises softly
 * and sinks again.
 */
#include "game/player/recoil_cam.h"

#include "engine/data/random.h"
#include "engine/time/time.h"

COMPONENT(RecoilCam)
RECORD(RecoilData, recoilX, recoilY, recoilZ, recoilScale, snappiness_Hipfire, firerate)

namespace {

// Compares squared lengths, which saves a root: 1e-10 stands for a distance of 1e-5.
bool Differ(Vec3 a, Vec3 b) { return Dot(a - b, a - b) >= 1e-10f; }

// Leads the direction along an arc and the length straight.
Vec3 MixAlongArc(Vec3 from, Vec3 to, float share) {
    const float fromLength = Length(from), toLength = Length(to);
    const float length = Mix(fromLength, toLength, share);
    if (fromLength < 1e-5f || toLength < 1e-5f) return Mix(from, to, share);
    const Vec3 a = from / fromLength, b = to / toLength;
    const float angle = std::acos(std::clamp(Dot(a, b), -1.f, 1.f));
    // For directions that are equal or opposite the division below would be by almost nothing.
    if (std::sin(angle) < 1e-4f) return Mix(from, to, share);
    return (a * std::sin((1 - share) * angle) + b * std::sin(share * angle)) * (length / std::sin(angle));
}

}  // namespace

void RecoilCam::OnCreated() {
    Instance = this;
    restAngles = ToAngles(object->LocalRotation());
}

void RecoilCam::Fire() {
    snappiness = data.snappiness_Hipfire;
    const float y = Random::Between(-data.recoilY, data.recoilY);
    const float z = Random::Between(-data.recoilZ, data.recoilZ);
    returnTimer = 0;
    // The kick replaces the target instead of adding to it, so quick shots do not pile up.
    kickTarget = Vec3{data.recoilX, y, z} * data.recoilScale;
}

// Its times count in physics steps, one a frame.
void RecoilCam::Update() {
    if (Differ(kickTarget, restAngles)) {
        returnTimer += Time::fixedStep;
        // The share grows with the time since the shot. With steps of 0.02 and a firerate of 0.1
        // it is 0.2, 0.4 and so on, and the fifth step reaches rest.
        const float share = data.firerate > 0 ? std::min(returnTimer / data.firerate, 1.f) : 1;
        kickTarget = Mix(kickTarget, restAngles, share);
    }
    if (Differ(appliedAngles, kickTarget)) {
        const float share = std::clamp(snappiness * Time::fixedStep, 0.f, 1.f);
        appliedAngles = MixAlongArc(appliedAngles, kickTarget, share);
    }
    object->SetLocalRotation(FromAngles(appliedAngles));
}
