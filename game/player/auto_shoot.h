#pragma once

#include "engine/physics/physics.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"

/// Fires for the player: guns while an enemy is under the crosshair, blades while one stands near, launchers
/// and scoped rifles once at an enemy near the line of sight.
class AutoShoot : public Component {
public:
    static constexpr int order = -2;  // before the player, who shoots while the button is held

private:
    void OnCreated() override;
    void Update() override;

    void OnStartNewGame();
    void OnLocalPlayerDie();
    void ApplyUserSettings();
    void SelectBehaviour();

    void NoBehaviour() {}
    void GunBehaviour();
    void MeleeBehaviour();
    void SniperBehaviour();
    void LauncherBehaviour();

    void Press();
    void Release();
    void ReleaseWhenLost();
    void FireOnce();
    void ForgetTarget();

    bool IsAimedEnemyInRange() const;
    float ReachTo(const Ref<IPlayerInGameplay>& enemy) const;
    bool IsInView(const IPlayerInGameplay& enemy) const;
    void SearchTarget();
    bool IsLockHeld() const;
    bool IsTargetSeen() const;
    void SetCone(Vec2 shape);
    bool IsInCone(Vec3 point) const;

    LayerMask groundLayerMask = 1;

    SubItemType currentSubType = SubItemType::None;
    void (AutoShoot::*behaviour)() = &AutoShoot::NoBehaviour;
    float fireRange = 0;
    float shotDelay = 0.15f;
    double lastTriggerTime = never;
    ZoomMode lastZoomMode = ZoomMode::None;
    Ref<IPlayerInGameplay> lockedTarget;
    bool isAutoFiring = false;  // it holds the fire button or has locked a target

    // A cone around the line of sight; its tip lies behind the camera.
    float coneAngle = 0;
    float coneStart = 0;  // along the line of sight

    static constexpr double never = -200;
};
