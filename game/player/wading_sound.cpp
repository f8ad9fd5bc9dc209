/*
 * Fades the sound beside it in while the object moves faster than the slowest pace, and out
 * otherwise; a full fade takes a quarter of a second.
 */
#include "game/player/wading_sound.h"

#include "engine/sound/audio_source.h"
#include "engine/time/time.h"

COMPONENT(WadingSound)

void WadingSound::Update() {
    constexpr float slowest = 0.5f;  // metres a second
    constexpr float change = 4;      // of the volume in a second
    const Vec3 place = object->Position();
    // The limit is scaled by the frame's length: at 60 frames a second it is about 8 millimetres a
    // frame.
    const bool wades = Length(Level(place - std::exchange(lastPlace, place))) > slowest * Time::Delta();
    const auto sound = object->Get<AudioSource>();
    sound->volume = Toward(sound->volume, wades ? 1 : 0, change * Time::Delta());
}
