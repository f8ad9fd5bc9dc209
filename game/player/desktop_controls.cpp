/*
 * Turns keys and mouse into the calls that the HUD's buttons and stick would make. Update reads
 * the frame's raw events twice: first for the directions and Escape, whatever the state of the
 * match, then, only while it is played and no popup is open, for presses and the turning of the
 * view. In between it captures or frees the mouse and moves the stick. Keys whose press was passed
 * on stay in heldKeys until their release, so that LetGo can release them when play is
 * interrupted.
 */
#include "game/player/desktop_controls.h"

#include "engine/device/device.h"
#include "engine/draw/window.h"
#include "engine/input/key.h"
#include "engine/input/raw_event.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/skill_button.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay.h"
#include "game/match/tell.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/ui/game_popup.h"

COMPONENT(DesktopControls, keyLabels)

namespace {

// What the buttons of the HUD call.
struct Binding {
    int key;
    const char* press;
    const char* release;
};
constexpr Binding bindings[] = {
    {Key::MouseLeft, "Click_StartFire(1)", "Click_EndFire(1)"},
    {Key::MouseRight, "Click_StartFire(2)", "Click_EndFire(2)"},
    {Key::MouseMiddle, "Click_Zoom", nullptr},
    {' ', "Click_Jump", nullptr},
    {Key::LeftShift, "Click_Spin", nullptr},
    {'f', "Click_Fly", nullptr},
    {'r', "Click_ReloadAmmo", nullptr},
    {'q', "Click_SwitchWeaponByDoubleTap", nullptr},
};
constexpr std::string_view skillKeys = "ecxz";

}  // namespace

void DesktopControls::Update() {
    if (!GameplayUi::Instance) return;
    for (const auto& event : rawEvents) {
        if (event.kind == RawEvent::Kind::KeyUp) HoldDirection(event.key, false);
        if (event.kind != RawEvent::Kind::KeyDown || event.isRepeated) continue;
        HoldDirection(event.key, true);
        if (event.key != Key::Escape || GamePopup::GetTop()) continue;
        isFreed = !isFreed;
        // A direction still held has to be pressed afresh after this, since repeated events are
        // skipped above.
        up = down = left = right = false;
    }
    const bool isPlaying = Gameplay::Current->IsPlaying() && !GamePopup::GetTop();
    Capture(isPlaying && !isFreed);
    const auto& hero = Gameplay::Current->LocalPlayer;
    Walk(isPlaying && hero && hero->LifeState == PlayerLifeState::Alive);
    // Capture lets go only when its state changes. With the mouse already freed it returns early,
    // so keys pressed since then are released here.
    if (!isPlaying) return LetGo();

    Vec2 movement;
    for (const auto& event : rawEvents) {
        if (event.kind == RawEvent::Kind::MouseTurned) movement = movement + event.position;
        if (event.kind == RawEvent::Kind::KeyDown && !event.isRepeated) {
            heldKeys.insert(event.key);
            Press(event.key, true);
        }
        // A key that went down while a popup was open is not in the set, so its release calls
        // nothing.
        if (event.kind == RawEvent::Kind::KeyUp && heldKeys.erase(event.key) > 0) Press(event.key, false);
    }
    Look(movement);
}

void DesktopControls::Capture(bool on) {
    if (std::exchange(isCaptured, on) == on) return;
    if (!on) LetGo();
    if (!Window::IsOpen()) return;
    Window::CaptureMouse(on);
    const bool hasKeys = on && Device::Platform() == DevicePlatform::Desktop;
    for (const auto& label : keyLabels) {
        if (label) label->SetActive(hasKeys);
    }
}

// What is released while a popup is open or the mouse is free, nobody tells here.
void DesktopControls::LetGo() {
    if (heldKeys.empty() || !GameplayUi::Instance) return;
    GameplayUi::Instance->CancelToggle(true);  // a skill that is being aimed is dropped
    // The set is emptied before the calls, so a call that leads back here finds nothing to release
    // a second time.
    for (const int key : std::exchange(heldKeys, {})) Press(key, false);
}

void DesktopControls::HoldDirection(int key, bool isDown) {
    if (key == 'w' || key == Key::Up) up = isDown;
    if (key == 's' || key == Key::Down) down = isDown;
    if (key == 'a' || key == Key::Left) left = isDown;
    if (key == 'd' || key == Key::Right) right = isDown;
}

void DesktopControls::Press(int key, bool isDown) {
    // The 1 key selects slot 0, the 9 key slot 8. Their release goes on and matches nothing below.
    if (key >= '1' && key <= '9' && isDown) return GameplayUi::Instance->SelectSlot(key - '1', false);
    // The place in skillKeys is the button's index among those below the HUD: c is 1, the second
    // button.
    if (const auto number = skillKeys.find(static_cast<char>(key)); number != skillKeys.npos && key > 0) {
        const auto buttons = GameplayUi::Instance->object->GetAllBelow<SkillButton>();
        if (number >= buttons.size() || !buttons[number]->object->IsActive()) return;
        return buttons[number]->object->Call(isDown ? "Click_UseSkill" : "Release_UseSkill");
    }
    for (const auto& binding : bindings) {
        const char* call = isDown ? binding.press : binding.release;
        if (binding.key == key && call) GameplayUi::Instance->object->Call(call);
    }
}

// The stick on the screen leans with the keys, also with those that are held while the hero comes to life.
void DesktopControls::Walk(bool canWalk) {
    // Opposite keys cancel out: left and right together give 0, while w and d give (1, 1).
    const Vec2 way{static_cast<float>(right - left), static_cast<float>(up - down)};
    const Vec2 next = canWalk ? way : Vec2();
    // If the match says nobody is moving though a direction is held, the stick is leaned again,
    // even with the same keys.
    const bool isOn = Gameplay::Current->IsMoving || next == Vec2();
    if (std::exchange(walking, next) == next && isOn) return;
    const auto stick = GameplayUi::Instance->object->GetBelow<VariableJoystick>();
    if (!stick) return;
    if (next == Vec2()) return stick->Release();
    if (!Gameplay::Current->IsMoving) stick->onBeginDragCallback();
    stick->Lean(next);
}

// While the mouse rests, a finger may turn the view.
void DesktopControls::Look(Vec2 movement) {
    constexpr float ofAFinger = 0.6f;  // a mouse goes farther
    const bool wasLooking = std::exchange(isLooking, movement != Vec2());
    if (!isLooking) {
        // Told once, in the first frame in which the mouse rests.
        if (wasLooking) Tell(&CameraFollowPlayer::PlayerEndRotate);
        return;
    }
    Tell(&CameraFollowPlayer::OnPlayerRotate, movement.x * ofAFinger, movement.y * ofAFinger);
}
