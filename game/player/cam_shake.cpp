/*
 * Turns blows into a trauma value that scales a noise-driven offset of the node and fades with
 * time; at rest the node glides back to its place.
 */
#include "game/player/cam_shake.h"

#include "engine/time/time.h"

RECORD(CamShakeData, traumaMult, traumaMag, traumaRotMag, traumaDepthMag, traumaDecay)
COMPONENT(CamShake, data, maxDis, extra)

void CamShake::AddShake(float distance, bool accumulate) {
    if (isShaking) {
        if (accumulate) lastAdded += extra;
        trauma = lastAdded;
        return;
    }
    // With maxDis at 4 a blow 1 m away adds 0.75, one at 4 m or more nothing.
    lastAdded = 1 - std::clamp(distance / maxDis, 0.f, 1.f);
    trauma += lastAdded;
}

void CamShake::Rest() {
    object->SetLocalPosition({});
    object->SetLocalRotation({});
}

void CamShake::Update() {
    const float seconds = Time::Delta();
    isShaking = trauma > 0;
    if (!isShaking) {
        const Vec3 place = object->LocalPosition() * (1 - std::min(seconds, 1.f));
        object->SetLocalPosition(place);
        object->SetLocalRotation(FromAngles(place * data.traumaRotMag));
        return;
    }
    noiseTime += data.traumaMult * seconds * std::pow(trauma, 0.3f);
    const auto sway = [&](float lane) { return (Noise(lane, noiseTime) - 0.5f) * 2; };
    const Vec3 place = Vec3{sway(1), sway(10), data.traumaDepthMag * sway(100)} * (data.traumaMag * trauma);
    object->SetLocalPosition(place);
    object->SetLocalRotation(FromAngles(place * data.traumaRotMag));
    // The 0.3 lets trauma reach 0 instead of creeping towards it: at a decay of 1.3 it loses 1.69
    // a second at 1, and still 0.39 near 0.
    trauma = std::clamp(trauma - seconds * data.traumaDecay * (trauma + 0.3f), 0.f, 1.f);
}
