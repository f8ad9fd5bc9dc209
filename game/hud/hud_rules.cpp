/*
 * Answers whether the player may act, gives short signals for alarms and refused presses, and
 * converts points of the world and the screen size to canvas units by means of uiScale.
 */
#include "game/hud/hud_rules.h"

#include <numbers>

#include "engine/canvas/rect_transform.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/time/delayed_call.h"
#include "engine/time/tween.h"
#include "game/core/sound_manager.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "game/ui/ui_manager.h"

bool IsMatchPlaying() { return Gameplay::Current->IsPlaying(); }

bool CanPlayerAct() {
    const auto& player = Gameplay::Current->LocalPlayer;
    return IsMatchPlaying() && player && player->LifeState == PlayerLifeState::Alive;
}

// Each new alarm makes it last longer.
void Flash(const Ref<Object>& sign) {
    const auto place = sign->Get<RectTransform>();
    sign->SetActive(true);
    // An earlier call still waiting would switch the sign off too soon. Flashes at 0 s and 1 s
    // keep it on until 2.5 s.
    CancelCalls(place);
    CallAfter(1.5f, {place, [sign] { sign->SetActive(false); }});
}

void RefusePress() { SoundManager::PlaySfx(SoundId::click_button_failed); }

void RefusePress(const Ref<Object>& button) {
    RefusePress();
    const auto shake = [button](float share) {
        constexpr float widest = 18, swings = 2.5f;  // degrees
        // The swing shrinks to nothing as share reaches 1, so the button ends upright. Its first
        // peak, at a share of 0.1, is 18 * 0.9 = 16.2 degrees.
        const float swing = std::sin(share * swings * 2 * std::numbers::pi_v<float>);
        button->SetLocalRotation(FromAngles({0, 0, widest * (1 - share) * swing}));
    };
    Tween::Run({button, shake}, {.seconds = 0.4f});
}

bool WorldToCanvas(Vec3 point, Vec2& position) {
    const auto camera = Camera::Main();
    if (!camera) return false;
    const Vec3 pixel = camera->WorldToScreen(point);
    // Behind the camera the projection would give a misleading point, so position stays untouched.
    if (pixel.z <= 0) return false;
    position = Vec2{pixel.x, pixel.y} * UiManager::uiScale;
    return true;
}

Vec2 CanvasSize() { return Vec2{Screen::width, Screen::height} * UiManager::uiScale; }
