/*
 * Keeps the current turning rate, taken from the sensor when one is open and otherwise from held
 * arrow keys, along with the sensor's error at rest. Read does the work while rawEvents still
 * holds the frame's events; Rate and UnbiasedRate only return what it stored.
 */
#include "engine/input/gyroscope.h"

#include <SDL.h>

#include "engine/input/key.h"
#include "engine/input/raw_event.h"

namespace {

SDL_Sensor* sensor = nullptr;
bool isOn = false;
Vec3 rate, bias, keys;

// None: -1.
int FindSensor() {
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return -1;
    // Searches from the last sensor down, so the index ends at -1 when none fits.
    int index = SDL_NumSensors() - 1;
    while (index >= 0 && SDL_SensorGetDeviceType(index) != SDL_SENSOR_GYRO) --index;
    return index;
}

void FollowKeys() {
    constexpr float speed = 0.8f;
    for (const auto& event : rawEvents) {
        const bool isDown = event.kind == RawEvent::Kind::KeyDown;
        if (!isDown && event.kind != RawEvent::Kind::KeyUp) continue;
        const float turn = isDown ? speed : 0;
        if (event.key == Key::Up) keys.x = turn;
        if (event.key == Key::Down) keys.x = -turn;
        if (event.key == Key::Left) keys.y = turn;
        if (event.key == Key::Right) keys.y = -turn;
    }
}

// The sensor's axes stay with the upright phone.
Vec3 AsHeld(Vec3 turn) {
    // In landscape a turn of 1, 0, 0 becomes 0, 1, 0, and flipped 0, -1, 0.
    switch (SDL_GetDisplayOrientation(0)) {
        case SDL_ORIENTATION_LANDSCAPE:
            return {-turn.y, turn.x, turn.z};
        case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
            return {turn.y, -turn.x, turn.z};
        default:
            return turn;
    }
}

}  // namespace

// Only phones have no arrow keys.
bool Gyroscope::IsThere() { return !SDL_HasScreenKeyboardSupport() || FindSensor() >= 0; }

void Gyroscope::SetOn(bool on) {
    // Setting the same state again must not open the sensor twice.
    if (std::exchange(isOn, on) == on) return;
    if (on) {
        if (const int index = FindSensor(); index >= 0) sensor = SDL_SensorOpen(index);
    } else if (sensor) {
        SDL_SensorClose(std::exchange(sensor, nullptr));
    }
}

Vec3 Gyroscope::Rate() { return rate; }
Vec3 Gyroscope::UnbiasedRate() { return rate - bias; }

void Gyroscope::Read() {
    // Runs even when switched off, so that no release is missed and a key does not seem held
    // later.
    FollowKeys();
    rate = isOn ? keys : Vec3();
    if (!sensor) return;
    float values[3] = {};
    SDL_SensorUpdate();
    SDL_SensorGetData(sensor, values, 3);
    rate = AsHeld({values[0], values[1], values[2]});
    constexpr float still = 0.05f;  // faster than this is the player
    // Only near rest does the bias drift slowly towards the rate, so real turns hardly spoil it.
    if (Length(rate - bias) < still) bias = Mix(bias, rate, 0.01f);
}
