/*
 * Reads the media volume at the start and in every third frame; ApplyVolume turns it into a single
 * pause of the SoundManager, pushed when isMuted becomes true and popped when it becomes false.
 */
#include "game/startup/device_volume_manager.h"

#include "engine/device/device.h"
#include "engine/time/time.h"
#include "game/core/sound_manager.h"

COMPONENT(DeviceVolumeManager)

void DeviceVolumeManager::OnCreated() {
    if (Instance) return object->Destroy();
    Instance = this;
    object->KeepAcrossScenes();
}

void DeviceVolumeManager::OnStarted() { ApplyVolume(GetOutputVolume()); }

void DeviceVolumeManager::Update() {
    if (Time::Frame() % 3 == 0) ApplyVolume(GetOutputVolume());
}

float DeviceVolumeManager::GetOutputVolume() { return Device::MediaVolume(); }

void DeviceVolumeManager::ApplyVolume(float volume) {
    constexpr float silent = 0.1f, touched = 0.001f;
    constexpr int skippedChanges = 3;  // whoever turns the volume up is not done with the first step
    if (volume == lastVolume) return;
    lastVolume = volume;
    // While muted, three changed readings above touched are passed over: after 0, the readings
    // 0.2, 0.3 and 0.4 change nothing, and 0.5 pops the pause.
    if (volume > touched && isMuted && unmuteSkipCount < skippedChanges) {
        ++unmuteSkipCount;
        return;
    }
    const bool mutes = volume <= silent;
    if (mutes) unmuteSkipCount = 0;
    if (mutes == isMuted) return;
    isMuted = mutes;
    if (!SoundManager::Instance) return;
    mutes ? SoundManager::Instance->PushPause() : SoundManager::Instance->PopPause();
}
