/*
 * Holds the one OpenAL device with its context and replaces it when it vanishes. Open and
 * OpenInMemory choose a device and leave the rest to Begin, which raises opened on success. Number
 * gives that count, so what was made for an earlier device can be told from what belongs to this
 * one.
 */
#include "engine/sound/audio_device.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/log/log.h"
#include "engine/time/time.h"

namespace {
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
int opened = 0;
bool isLost = false;  // and no other one is there yet

// On failure Close clears whatever half exists, so that Number gives 0. While a lost device is
// being replaced the log stays quiet, or each attempt would add a line.
void Begin(const ALCint* wishes) {
    context = device ? alcCreateContext(device, wishes) : nullptr;
    if (!context || !alcMakeContextCurrent(context)) {
        if (!isLost) LogInfo("there is no sound device: the game is silent");
        return AudioDevice::Close();
    }
    ++opened;
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    alDopplerFactor(0);
}

bool IsConnected() {
    // No device counts as disconnected, and one that lacks the extension as connected.
    ALCint isConnected = device != nullptr;
    if (device && alcIsExtensionPresent(device, "ALC_EXT_disconnect"))
        alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    return isConnected;
}
}  // namespace

void AudioDevice::Open() {
    if (device) return;
    device = alcOpenDevice(nullptr);
    constexpr ALCint wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};  // a big fight does not clip
    Begin(wishes);
}

void AudioDevice::OpenInMemory() {
    device = alcLoopbackOpenDeviceSOFT(nullptr);
    constexpr ALCint wishes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                 ALC_FLOAT_SOFT,           ALC_FREQUENCY,   rate,
                                 ALC_OUTPUT_LIMITER_SOFT,  ALC_FALSE,       0};
    Begin(wishes);
}

std::vector<float> AudioDevice::Listen(float seconds) {
    // Half a second gives 22050 frames and so 44100 floats, left and right in turn.
    const int count = static_cast<int>(seconds * rate);
    std::vector<float> samples(count * 2);
    alcRenderSamplesSOFT(device, samples.data(), count);
    return samples;
}

void AudioDevice::Close() {
    if (context) {
        // A context should not be current when it is destroyed, and it must go before its device.
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
    }
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
}

int AudioDevice::Number() { return context ? opened : 0; }

void AudioDevice::Follow() {
    constexpr double pause = 1;  // seconds
    static double next = 0;
    // Where no device was there to begin with, there is nothing to follow; a lost one is looked
    // for once a second.
    if ((!IsThere() && !isLost) || Time::RealNow() < next) return;
    next = Time::RealNow() + pause;
    if (IsConnected()) return;
    if (!std::exchange(isLost, true)) LogInfo("the sound device has gone");
    Close();
    Open();
    // Stays set until a device opens, so that the search goes on.
    isLost = !IsThere();
}

void AudioDevice::Pause(bool isPaused) {
    if (!IsThere() || !alcIsExtensionPresent(device, "ALC_SOFT_pause_device")) return;
    const char* name = isPaused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(device, name))(device);
}

// Here z points forward, there backward.
void AudioDevice::SetListener(Vec3 position, Quat rotation) {
    // Kept without a device too, so that Ears stays right.
    ears = position;
    if (!IsThere()) return;
    const Vec3 forward = rotation * Vec3{0, 0, 1}, up = rotation * Vec3{0, 1, 0};
    // Looking along (0, 0, 1) becomes (0, 0, -1) there.
    const float axes[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    alListenerfv(AL_ORIENTATION, axes);
}
