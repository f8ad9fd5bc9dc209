/*
 * Turns presses of the jump, wing and roll buttons into moves of the local player, and draws the
 * cooldowns over those buttons. A press is kept as a pointer to a member function, which Update
 * tries again until it succeeds or its time runs out. The moves themselves check the state of the
 * player and their own cooldown. A cooldown is a tween that empties a cover image; for jump and
 * wings the running tween is also what blocks the move, while the roll has a flag.
 */
#include "game/hud/move_buttons.h"

#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/action_controls.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"

COMPONENT(MoveButtons, jumpCooldown, flyButton, flyIcon, flySprite, cancleFlySprite, flyCountdown,
          wingCooldown, spinCountdown, Click_Jump, Click_Fly, Click_Spin)

void MoveButtons::OnStarted() {
    for (const auto& cover : {jumpCooldown, flyCountdown, wingCooldown, spinCountdown}) {
        cover->object->SetActive(false);
    }
    ShowFly(false);
}

// The cover is filled and runs empty, but hiding it is left to onEnd. Callers keep the returned
// tween to ask whether it still runs, or to kill it.
Tween MoveButtons::CountDown(const Ref<Image>& cover, float seconds, Callback<> onEnd) {
    cover->object->SetActive(true);
    cover->fillAmount = 1;
    return Tween::To(cover, &Image::fillAmount, 0, {.seconds = seconds, .onEnd = std::move(onEnd)});
}

void MoveButtons::Reset() {
    wanted = nullptr;
    jump.Kill();
    EndJumpCooldown();
    spin.Kill();
    EndSpinCooldown();
    StopFlight();
    flyButton->SetActive(Gameplay::Current->LocalPlayer->HasWing);
    // A new life does not begin with ready wings: -1 starts their whole cooldown, however much of
    // an old one is left.
    StartWingCooldown(-1);
}

void MoveButtons::Want(Move move, const Ref<Image>& cover) {
    // A second press replaces the first, so at most one move waits.
    wanted = move;
    wantedButton = cover->object->Parent();
    wantedUntil = Time::Now() + pressPatience;
    Update();
}

// He may land, or come out of a roll, a moment after the press.
void MoveButtons::Update() {
    if (!wanted) return;
    // The move is tried before the deadline is looked at, so it gets a last chance when its
    // patience ends. While the player can't act, the press is refused at once instead of waiting.
    const bool isDone = CanPlayerAct() && (this->*wanted)();
    if (!isDone && CanPlayerAct() && Time::Now() < wantedUntil) return;
    wanted = nullptr;
    if (!isDone) RefusePress(wantedButton);
}

// ---- Jump

bool MoveButtons::Jump() {
    const auto& player = Gameplay::Current->LocalPlayer;
    if (player->IsSpinning || player->IsSpurting || player->IsTransferLocked || jump.IsRunning())
        return false;
    if (player->CurrentFlyState != FlyState::Idle) {
        ResumeFlyForward();
        return true;
    }
    // Whoever stays in the air is not refused: his thumb may be on its way to the wings.
    if (!player->IsGrounded()) return Time::Now() >= wantedUntil;
    player->Jump();
    return true;
}

void MoveButtons::StartJumpCooldown() {
    jump.Kill();
    jump =
        CountDown(jumpCooldown, RemoteConfigManager::Config->CJAJBE, {this, &MoveButtons::EndJumpCooldown});
}

// ---- Wings

void MoveButtons::SetCooldownTimes(float flightSeconds, float wingCooldownSeconds) {
    if (flightSeconds > 0) flyDuration = flightSeconds;
    if (wingCooldownSeconds > 0) wingCooldownDuration = wingCooldownSeconds;
}

void MoveButtons::ShowFly(bool canCancel) {
    flyIcon->object->SetActive(true);
    flyIcon->sprite = canCancel ? cancleFlySprite : flySprite;
    flyIcon->color = canCancel ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1};
}

bool MoveButtons::Fly() {
    constexpr double doubleTap = 0.35;  // would end the flight that it has begun
    const auto& player = Gameplay::Current->LocalPlayer;
    if (!player->HasWing || player->IsSpinning || player->IsDashing) return false;
    switch (player->CurrentFlyState) {
        case FlyState::Fly_Up:
        case FlyState::Fly_Forward:
            // A second tap that comes too early is ignored but still counts as done, so the button
            // does not show a refusal.
            if (Time::Now() - takeOffTime > doubleTap) Click_CancelFly();
            break;
        case FlyState::Fly_Down:
            ResumeFlyForward();
            break;
        case FlyState::Idle:
            // False keeps the press waiting, so one made shortly before the wings are ready still
            // takes off.
            if (wing.IsRunning()) return false;
            StartFly();
            break;
        default:
            break;
    }
    return true;
}

void MoveButtons::StartFly() {
    Gameplay::Current->LocalPlayer->StartFly();
    takeOffTime = Time::Now();
    // StopFlight also stops the routines of this component, so it must come before CountFlight
    // starts the new one.
    StopFlight();
    ShowFly(true);
    CountFlight();
}

Routine MoveButtons::CountFlight() {
    // The flight time starts to run only with the forward flight; the rise is not counted.
    co_await Until([] { return Gameplay::Current->LocalPlayer->CurrentFlyState == FlyState::Fly_Forward; });
    flight = CountDown(flyCountdown, flyDuration,
                       {this, [this] {
                            flyIcon->object->SetActive(false);  // until he has landed and the wing cools down
                            Gameplay::Current->LocalPlayer->EndFly();
                        }});
}

void MoveButtons::StopFlight() {
    StopRoutines(this);
    flight.Kill();
    flyCountdown->object->SetActive(false);
}

void MoveButtons::Click_CancelFly() {
    const auto& player = Gameplay::Current->LocalPlayer;
    player->FlyDown();
    if (player->CurrentFlyState == FlyState::Fly_Down) ShowFly(false);
    // While he merely sinks, the countdown goes on, so resuming the flight brings no fresh time.
    if (player->CurrentFlyState != FlyState::Fly_End) return;
    StopFlight();
    flyIcon->object->SetActive(false);
}

void MoveButtons::ResumeFlyForward() {
    const auto& player = Gameplay::Current->LocalPlayer;
    player->ResumeFlyForward();
    if (player->CurrentFlyState == FlyState::Fly_Forward) ShowFly(true);
}

void MoveButtons::StartWingCooldown(float seconds) {
    const auto& player = Gameplay::Current->LocalPlayer;
    if (!player || !player->HasWing) return;
    // What is left is read from the cover: 0.4 of a total of 5 seconds is 2 seconds, so a call
    // with 1 changes nothing and one with 3 starts anew.
    const float remaining = wing.IsRunning() ? wingCooldown->fillAmount * wingCooldownTotal : 0;
    if (seconds > 0 && seconds < remaining) return;
    StopFlight();
    ShowFly(false);
    wing.Kill();
    wingCooldownTotal = seconds > 0 ? seconds : wingCooldownDuration;
    wing = CountDown(wingCooldown, wingCooldownTotal, {this, &MoveButtons::EndWingCooldown});
}

// ---- Roll

bool MoveButtons::Spin() {
    if (!Gameplay::Current->LocalPlayer->CanAct() || isSpinBlocked) return false;
    object->Get<ActionControls>()->LeaveScopeForRoll();
    // The cover stands full from the press on and begins to run only with StartSpinCooldown;
    // EndSpinCooldown frees the button.
    isSpinBlocked = true;
    spinCountdown->object->SetActive(true);
    spinCountdown->fillAmount = 1;
    Gameplay::Current->LocalPlayer->Spin();
    return true;
}

void MoveButtons::StartSpinCooldown() {
    spin.Kill();
    isSpinBlocked = true;
    spin = CountDown(spinCountdown, RemoteConfigManager::Config->SCD, {this, &MoveButtons::EndSpinCooldown});
}

void MoveButtons::EndSpinCooldown() {
    isSpinBlocked = false;
    spinCountdown->object->SetActive(false);
}
