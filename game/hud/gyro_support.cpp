/*
 * Reads the gyroscope after each frame's updates and turns the camera by it, as the user's mode
 * and sensitivities allow. The settings switch both the sensor and this component, so LateUpdate
 * does not run while the mode is off.
 */
#include "game/hud/gyro_support.h"

#include "engine/input/gyroscope.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/player/camera_follow_player.h"

COMPONENT(GyroSupport, gyroThreshold)

void GyroSupport::OnCreated() {
    // Returns before registering, so a later change of settings cannot enable it on a phone
    // without a gyroscope.
    if (!Gyroscope::IsThere()) return SetEnabled(false);
    ApplySettings();
    GameEventHub::Register(GameEvent::User_Setting_Data_Changed, {this, &GyroSupport::ApplySettings});
}

void GyroSupport::OnDestroyed() { Gyroscope::SetOn(false); }

void GyroSupport::ApplySettings() {
    const auto& settings = *UserSettingManager::Current;
    gyroMode = settings.GyroMode;
    verticalSensitivity = settings.VerticalSensGyro;
    horizontalSensitivity = settings.HorizontalSensGyro;
    Gyroscope::SetOn(gyroMode != UserSettingData::GyroMode_Off);
    SetEnabled(gyroMode != UserSettingData::GyroMode_Off);
}

void GyroSupport::LateUpdate() {
    if (gyroMode == UserSettingData::GyroMode_OnFire && Gameplay::Current->FireButtonsHeld == 0) return;
    const Vec3 rate = Gyroscope::Rate(), unbiased = Gyroscope::UnbiasedRate();
    const float pitch = Input(rate.x, unbiased.x, horizontalSensitivity);
    const float yaw = -Input(rate.y, unbiased.y, verticalSensitivity);
    // At 30 frames a second this is 2, so each frame turns twice as far.
    const float time = Time::Delta() * 60;  // the sensitivities are meant for 60 frames a second
    if (pitch != 0 || yaw != 0) CameraFollowPlayer::Instance->OnPlayerRotate(yaw * time, pitch * time);
}

float GyroSupport::Input(float rate, float unbiased, float sensitivity) const {
    if (std::abs(rate) < gyroThreshold) return 0;
    // With threshold 0.05, sensitivity 2 and an unbiased rate of -0.25 this gives 2 * 0.2 * -1 =
    // -0.4.
    return sensitivity * (std::abs(unbiased) - gyroThreshold) * (unbiased < 0 ? -1.0f : 1.0f);
}
