/*
 * Passes the position and rotation of its object to AudioDevice.
 */
#include "engine/sound/audio_listener.h"

#include "engine/sound/audio_device.h"

COMPONENT(AudioListener)

void AudioListener::LateUpdate() { AudioDevice::SetListener(object->Position(), object->Rotation()); }
