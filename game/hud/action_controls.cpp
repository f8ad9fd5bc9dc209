/*
 * Turns presses and drags on the controls into orders to the local player and the camera. The held
 * fire buttons are a sum of bits in Gameplay::Current, and the zoom mode kept there decides
 * whether the right button acts while it is held or when it is released. SetZoomMode carries a
 * change of zoom through to the player, the pictures, the sound and the camera. Two routines wait
 * across frames, one for the weapon and one for the end of a roll; LetGo stops them along with
 * everything held.
 */
#include "game/hud/action_controls.h"

#include "engine/time/time.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/player_status.h"
#include "game/match/gameplay.h"
#include "game/net/session_host.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/ui/ui_manager.h"

COMPONENT(ActionControls, moveJoystick, fireRotation, fireButtonLeft, specialButton, fireButtonNormalSprite,
          zoomButtonSprite, closeButtonSprite, zoomCrossHair, crosshairIcon, crosshairDot, crosshairIconColor,
          hitIndicator, aimPoint, Click_StartFire, Click_EndFire, Click_Zoom, BeginMovePlayer,
          UpdatePlayerVelocity, EndMovePlayer, PlayerStartRotate, OnPlayerRotate, PlayerEndRotate)

namespace {

// One bit for each side: both held make 3, and letting go of the left leaves 2.
constexpr int leftSide = 1, rightSide = 2;

/// The right fire button is held, and shoots when it is released.
bool AimsByButton() { return Gameplay::Current->CurrentZoomMode == ZoomMode::Zoom_Snap_Shoot; }

}  // namespace

SubItemType ActionControls::WeaponInHand() {
    const auto& player = Gameplay::Current->LocalPlayer;
    return player && player->CurrentWeapon ? player->CurrentWeapon->subItemType : SubItemType::None;
}

void ActionControls::ApplySettings() {
    const auto& settings = *UserSettingManager::Current;
    // A copy, so a changed setting counts only after ApplySettings has run again.
    zoomAndShootType = settings.ZoomAndShootType;
    fireRotation->RotationEnabled = settings.AllowFireAndRotate != UserSettingData::AllowFireAndRotate_Off;
    moveJoystick->SetMode(settings.FixedMovementJoystick == UserSettingData::FixedMovementJoystick_On
                              ? JoystickType::Fixed
                              : JoystickType::Floating);
}

void ActionControls::Reset() {
    LetGo();
    // Goes around SetZoomMode, which would return at once when nothing is zoomed, and would
    // otherwise play the sound and give orders to the player.
    ShowZoom(ZoomMode::None);
    Gameplay::Current->CurrentZoomMode = ZoomMode::None;
    aimPoint->object->Get<Image>()->color.a = 0;  // or it would fade now, where the last life has ended
    aimPoint->object->SetActive(false);
}

void ActionControls::LetGo() {
    // A shot or a return to the scope that still waits would otherwise go off after the controls
    // were let go.
    StopRoutines(this);
    SetFireButtonsHeld(0);
    Gameplay::Current->IsMoving = false;
}

// The marker of a hit takes the place of the crosshair.
void ActionControls::Update() {
    if (SessionHost::Instance->IsReconnecting()) return Pause();
    if (CanPlayerAct()) crosshairIcon->object->SetActive(!hitIndicator->IsActive());
}

// Nobody hears what the player does, nor when he ends it.
void ActionControls::Pause() {
    const auto& player = Gameplay::Current->LocalPlayer;
    if (!player || player->LifeState != PlayerLifeState::Alive) return;
    // Comes first: leaving the aimed zoom clears the held buttons and ends the fire itself, so the
    // next line does not end it twice. Update calls this on each frame of a reconnect, and the
    // later calls find no zoom and nothing held.
    SetZoomMode(ZoomMode::None);
    if (Gameplay::Current->FireButtonsHeld != 0) player->EndFire();
    player->StopMoveInput();
    LetGo();
}

// ---- Fire

void ActionControls::Click_StartFire(int fireSide) {
    if (!CanPlayerAct()) return RefusePress();
    if (fireSide == rightSide) {
        StopRoutines(this);  // the shot that waits is asked for anew
        // Kept apart from FireButtonsHeld, which is cleared when the scope closes although the
        // thumb may still be down.
        isThumbOnFire = true;
    }
    OnFireButtonPressed(fireSide);
    // The press may only have closed the scope, so the sum is read afterwards. While the button
    // aims, the tap is remembered at its release, in ShootAimed.
    const bool isHeld = Gameplay::Current->FireButtonsHeld != 0;
    if (isHeld && !AimsByButton()) Gameplay::Current->LocalPlayer->RememberTap();
}

void ActionControls::Click_EndFire(int fireSide) {
    // Cleared even when no match is playing, or LeaveScopeForRoll would take the thumb for still
    // pressed.
    if (fireSide == rightSide) isThumbOnFire = false;
    if (!IsMatchPlaying()) return;
    // The cast gives both branches one type; the routine goes on by itself after this call.
    AimsByButton() && fireSide == rightSide ? void(ShootAimed()) : OnFireButtonReleased(fireSide);
}

// When the weapon is not ready yet, the scope stays open until it is.
Routine ActionControls::ShootAimed() {
    // A copy and not a reference, since the player must stay valid through the frames of waiting.
    const auto player = Gameplay::Current->LocalPlayer;
    player->RememberTap();
    while (player->HasTap() && !(player->CanFire() && player->IsWeaponReady())) co_await NextFrame();
    // Reached when the weapon is ready, but also when the remembered tap is gone, so the button
    // does not stay held.
    OnFireButtonReleased(rightSide);
}

void ActionControls::OnFireButtonPressed(int fireSide) {
    const bool endsAfterShot = zoomAndShootType == UserSettingData::ZoomAndShootType_ZoomBackAfterShot;
    // The left button shows the closing picture here and only closes the scope; it is not counted
    // as held.
    if (fireSide == leftSide && endsAfterShot && AimsByButton()) return SetZoomMode(ZoomMode::None);
    if (fireSide == rightSide && Gameplay::Current->CurrentZoomMode == ZoomMode::None) {
        const auto& weapon = KindOf(WeaponInHand());
        // A scope opens at each setting, a drawn weapon aims this way only if the zoom ends with
        // the shot. When Click_Zoom has already opened a zoom, the press is just counted.
        if (weapon.attack == Attack::Scope || (weapon.isDrawn && endsAfterShot)) {
            SetZoomMode(ZoomMode::Zoom_Snap_Shoot);
        }
    }
    CountPress(fireSide);
}

void ActionControls::CountPress(int fireSide) {
    if (Gameplay::Current->FireButtonsHeld == 0) Gameplay::Current->LocalPlayer->StopWingFlight();
    // Set as a bit, so a side that is pressed twice still counts once.
    SetFireButtonsHeld(Gameplay::Current->FireButtonsHeld | fireSide);
}

void ActionControls::OnFireButtonReleased(int fireSide) {
    const auto& player = Gameplay::Current->LocalPlayer;
    if (fireSide == rightSide && AimsByButton()) {
        // Has to come before the scope closes, which ends the fire.
        player->StartFire(true);
        if (zoomAndShootType == UserSettingData::ZoomAndShootType_ZoomBackAfterShot)
            SetZoomMode(ZoomMode::None);
    }
    // Closing the scope above has already cleared the sum and called EndFire.
    if (Gameplay::Current->FireButtonsHeld == 0) return;
    // With both sides held, 3 without 2 leaves 1 and the fire goes on; only the last button ends
    // it.
    SetFireButtonsHeld(Gameplay::Current->FireButtonsHeld & ~fireSide);
    if (Gameplay::Current->FireButtonsHeld == 0) player->EndFire();
}

void ActionControls::SetFireButtonsHeld(int sum) {
    const bool wasHeld = Gameplay::Current->FireButtonsHeld != 0;
    Gameplay::Current->FireButtonsHeld = sum;
    // The times mark the change between nothing and something held; going from 1 to 3 touches
    // neither.
    if (wasHeld == (sum != 0)) return;
    (wasHeld ? Gameplay::Current->FireHoldEndTime : Gameplay::Current->FireHoldStartTime) = Time::Now();
}

// ---- Zoom

void ActionControls::Click_Zoom() {
    const bool hasScope = specialButton->object->IsActive();  // a key may be pressed without one
    if (!hasScope || !IsMatchPlaying()) return RefusePress();
    // Leaving the zoom comes before the test for flight, which only forbids entering it.
    if (Gameplay::Current->CurrentZoomMode != ZoomMode::None) return SetZoomMode(ZoomMode::None);
    const bool flies = Gameplay::Current->LocalPlayer->CurrentFlyState == FlyState::Fly_Forward;
    flies ? RefusePress(specialButton->object) : SetZoomMode(ZoomMode::Zoom_Hold);
}

void ActionControls::SetZoomMode(ZoomMode mode) {
    if (mode == Gameplay::Current->CurrentZoomMode) return;
    const auto& player = Gameplay::Current->LocalPlayer;
    const bool isZoomed = mode != ZoomMode::None;
    if (isZoomed) {
        player->SetAimIndicator(true);
    } else if (AimsByButton()) {
        SetFireButtonsHeld(0);
        player->EndFire();
    } else {
        player->SetAimIndicator(false);
    }
    ShowZoom(mode);
    SoundManager::PlaySfx(isZoomed ? SoundId::sniper_zoom_in : SoundId::sniper_zoom_out);
    // A bow only aims, but may have taken the place of a rifle.
    if (!isZoomed || !KindOf(WeaponInHand()).isDrawn) CameraFollowPlayer::Instance->SetZoom(isZoomed);
    // Written last, because AimsByButton above must still see the mode that is being left. Set
    // earlier, closing an aimed scope would no longer end the fire.
    Gameplay::Current->CurrentZoomMode = mode;
}

Routine ActionControls::LeaveScopeForRoll() {
    // Noted beforehand, as SetZoomMode changes the mode that AimsByButton reads.
    const bool wasAiming = AimsByButton() && isThumbOnFire;
    SetZoomMode(ZoomMode::None);
    if (!wasAiming) co_return;
    // At least one frame passes before the first look, since the spin may not have begun when this
    // is called.
    do co_await NextFrame();
    while (Gameplay::Current->LocalPlayer->IsSpinning);
    // A thumb that stayed down counts as a new press and can open the scope again; one lifted
    // during the roll leaves it closed.
    if (isThumbOnFire) OnFireButtonPressed(rightSide);
}

void ActionControls::ShowZoom(ZoomMode mode) {
    const bool isZoomed = mode != ZoomMode::None;
    // The same condition under which OnFireButtonPressed lets the left button close the scope; the
    // two have to change together.
    const bool leftCloses = mode == ZoomMode::Zoom_Snap_Shoot &&
                            zoomAndShootType == UserSettingData::ZoomAndShootType_ZoomBackAfterShot;
    zoomCrossHair->SetActive(isZoomed && KindOf(WeaponInHand()).attack == Attack::Scope);
    specialButton->sprite = isZoomed ? closeButtonSprite : zoomButtonSprite;
    fireButtonLeft->sprite = leftCloses ? closeButtonSprite : fireButtonNormalSprite;
    object->Get<PlayerStatus>()->ShowFireCooldownInScope(isZoomed);
}

// ---- Aim

// It fades, or it would flicker past each edge.
void ActionControls::SetAimPoint(bool visible, Vec2 position) {
    constexpr float seconds = 0.15f;
    // Turns a position counted from the corner into one from the centre: on a canvas of 1920 by
    // 1080 the point (960, 540) becomes (0, 0). While it fades out, the point stays where it was
    // last seen.
    if (visible) aimPoint->anchoredPosition = position - CanvasSize() * 0.5f;
    auto& opacity = aimPoint->object->Get<Image>()->color.a;
    // A frame of 0.03 seconds moves the opacity by 0.03 / 0.15 = 0.2.
    opacity = Toward(opacity, visible ? 1 : 0, Time::Delta() / seconds);
    aimPoint->object->SetActive(opacity > 0);
}

void ActionControls::SetCrosshairStyle(HpBarStyle style) {
    // The colours have to be listed in the order of the styles' values.
    crosshairIcon->color = crosshairDot->color = crosshairIconColor.at(static_cast<std::size_t>(style));
}

void ActionControls::PlayerStartRotate() { CameraFollowPlayer::Instance->PlayerStartRotate(); }
void ActionControls::OnPlayerRotate(Vec2 movement) {
    const Vec2 way = movement * UiManager::uiScale;  // as far on a phone with fewer pixels
    CameraFollowPlayer::Instance->OnPlayerRotate(way.x, way.y);
}
void ActionControls::PlayerEndRotate() { CameraFollowPlayer::Instance->PlayerEndRotate(); }

// ---- The way

void ActionControls::BeginMovePlayer() {
    if (!CanPlayerAct()) return;
    Gameplay::Current->IsMoving = true;
    Gameplay::Current->LocalPlayer->MarkMoveStart();
}

void ActionControls::UpdatePlayerVelocity(Vec2 direction) {
    if (!CanPlayerAct()) return;
    // The push may have begun when the player could not act yet, or LetGo may have ended the move
    // under a resting thumb; the start is made up for here.
    if (!Gameplay::Current->IsMoving) BeginMovePlayer();
    const float length = Length(direction);
    // Only the direction counts, not how far the stick is pushed: (3, 4) has length 5 and becomes
    // (0.6, 0.8). A tiny push gives zero instead of a division by almost nothing.
    const Vec2 way = length > 1e-5f ? direction * (1 / length) : Vec2();
    Gameplay::Current->LocalPlayer->SetMoveInput(way.x, way.y);
}

void ActionControls::EndMovePlayer() {
    if (!CanPlayerAct()) return;
    Gameplay::Current->IsMoving = false;
    Gameplay::Current->LocalPlayer->StopMoveInput();
}
