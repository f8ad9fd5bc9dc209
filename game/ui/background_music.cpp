#include "game/ui/background_music.h"

#include "engine/time/time.h"

COMPONENT(BackgroundMusic)

void BackgroundMusic::OnCreated() {
    source = object->Get<AudioSource>();
    volume = std::exchange(source->volume, 0);
}

void BackgroundMusic::OnEnabled() { playing.push_back(this); }

void BackgroundMusic::OnDisabled() {
    std::erase(playing, this);
    share = source->volume = 0;
}

void BackgroundMusic::Update() {
    constexpr float secondsOfChange = 0.6f;
    const float step = Time::RealDelta() / secondsOfChange;
    share = std::clamp(share + (playing.back() == this ? step : -step), 0.f, 1.f);
    source->volume = volume * share;
    if (share == 0) return source->Pause();
    if (!source->IsPlaying()) source->Play();
}
