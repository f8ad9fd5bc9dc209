/*
 * Counts the seconds since activation and dims the decal by them.
 */
#include "game/weapons/auto_fade_decal.h"

#include "engine/time/time.h"

COMPONENT(AutoFadeDecal, decalProjector, showTime, fadeTime)

void AutoFadeDecal::OnCreated() {
    if (!decalProjector) decalProjector = object->Get<DecalProjector>();
}

void AutoFadeDecal::OnEnabled() {
    seconds = 0;
    decalProjector->fadeFactor = 1;
}

void AutoFadeDecal::Update() {
    seconds += Time::Delta();
    const float fading = seconds - showTime;
    // With the defaults, 2.25 seconds give 1 - 0.25 / 1 = 0.75; a fadeTime of 0 never reaches the
    // division.
    if (fading > 0) decalProjector->fadeFactor = fading < fadeTime ? 1 - fading / fadeTime : 0;
}
