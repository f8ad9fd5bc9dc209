/*
 * Sets up an audio source from the game's sound table when created, then starts it on enabling if
 * playOnEnable is set.
 */
#include "game/ui/auto_play_sound.h"

#include "game/core/sound_manager.h"
#include "game/data/game_data.h"

COMPONENT(AutoPlaySound, audioSource, audioMixerGroupDefault, soundPlayType, playOnEnable, isPlayLoop)

void AutoPlaySound::OnCreated() {
    if (!audioSource) audioSource = object->Get<AudioSource>();
    if (!audioSource) audioSource = object->Add<AudioSource>();
    if (!audioMixerGroupDefault.empty()) audioSource->group = audioMixerGroupDefault;
    // Starting is left to PlaySound, which first checks whether sound effects are on.
    audioSource->playOnEnable = false;
    audioSource->loop = isPlayLoop;
    audioSource->isSpatial = true;

    const auto known = GameData::SoundDatas.find(soundPlayType);
    // An unknown type keeps the blank soundData made in the header, so PlaySound never meets a
    // null pointer there.
    if (known == GameData::SoundDatas.end() || !known->second) return;
    soundData = known->second;
    audioSource->clip = soundData->audioClipDefault;
    audioSource->volume = soundData->volumeDefault;
    audioSource->minDistance = 1;
    audioSource->maxDistance = soundData->maxDistanceCanHear;
}

void AutoPlaySound::OnEnabled() {
    if (playOnEnable) PlaySound();
}

void AutoPlaySound::PlaySound() {
    if (!SoundManager::IsSoundEffectOn || soundData->soundType == SoundId::None) return;
    if (isPlayLoop) return audioSource->Play();
    audioSource->PlayOneShot(soundData->audioClipDefault, soundData->volumeDefault);
}
