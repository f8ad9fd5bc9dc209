#pragma once

#include "engine/canvas/image.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"

/// Jump, wings and roll: when they may be used, and the time until then.
class MoveButtons : public Component {
public:
    void Click_Jump() { Want(&MoveButtons::Jump, jumpCooldown); }
    void StartJumpCooldown();

    void Click_Fly() { Want(&MoveButtons::Fly, wingCooldown); }
    /// -1: that of the wing. A shorter one than the one that runs changes nothing.
    void StartWingCooldown(float seconds);
    void SetCooldownTimes(float flightSeconds, float wingCooldownSeconds);

    void Click_Spin() { Want(&MoveButtons::Spin, spinCountdown); }
    void StartSpinCooldown();

    /// For a new life.
    void Reset();
    void StopFlight();

private:
    void OnStarted() override;
    void Update() override;
    void OnDisabled() override { StopFlight(); }

    using Move = bool (MoveButtons::*)();  // false: not in this moment
    void Want(Move move, const Ref<Image>& cover);
    bool Jump();
    bool Fly();
    bool Spin();

    void StartFly();
    Routine CountFlight();
    void Click_CancelFly();
    void ResumeFlyForward();
    void ShowFly(bool canCancel);
    void EndJumpCooldown() { jumpCooldown->object->SetActive(false); }
    void EndWingCooldown() { wingCooldown->object->SetActive(false); }
    void EndSpinCooldown();

    static Tween CountDown(const Ref<Image>& cover, float seconds, Callback<> onEnd);

    Ref<Image> jumpCooldown;
    Ref<Object> flyButton;
    Ref<Image> flyIcon;
    Shared<Texture> flySprite, cancleFlySprite;
    Ref<Image> flyCountdown;
    Ref<Image> wingCooldown;
    Ref<Image> spinCountdown;

    Move wanted = nullptr;
    Ref<Object> wantedButton;
    double wantedUntil = 0;

    float flyDuration = 20;
    float wingCooldownDuration = 5;
    float wingCooldownTotal = 0;  // of the one that runs
    double takeOffTime = -1;
    bool isSpinBlocked = false;  // from the press until the end of the cooldown
    Tween jump, wing, flight, spin;
};
