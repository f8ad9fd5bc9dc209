#pragma once

#include "engine/time/routine.h"

/// Silences the game while the phone's media volume is at or near zero.
class DeviceVolumeManager : public Component {
public:
    static inline Ref<DeviceVolumeManager> Instance;

    /// From 0 to 1; -1 when the device does not tell, and then nothing changes.
    static float GetOutputVolume();
    void ApplyVolume(float volume);
    bool IsVolumeMuted() const { return isMuted; }

private:
    void OnCreated() override;
    void OnStarted() override;
    void Update() override;

    bool isMuted = false;
    float lastVolume = -1;
    int unmuteSkipCount = 0;
};
