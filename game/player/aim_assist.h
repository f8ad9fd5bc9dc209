#pragma once

#include "engine/physics/physics.h"
#include "game/data/rcd.h"

/// Pulls the view a little towards a target while the player aims: to the enemy under the crosshair, else to
/// the first one near the line of sight.
class AimAssist : public Component {
private:
    void OnCreated() override;
    void LateUpdate() override;

    struct Target {
        Ref<Object> point;
        int level = 0;  // of strength
    };
    Target Find();
    Target FindAimedEnemy() const;
    Target FindAhead();
    void OnStartNewGame();
    void ApplyUserSettings();
    const AAD* ProfileOf(SubItemType weapon) const;
    bool IsAiming() const;
    bool IsNear(Vec3 target) const;
    bool IsTargetVisible(Vec3 target) const;

    LayerMask aimAssistColliderLayer = 1, obstacleLayer = 1;

    bool isEnabled = false;
    Ref<Object> mainCamera;
    const AAD* currentProfile = nullptr;
    SubItemType currentSubType = SubItemType::None;
    std::vector<Hit> hits;
};
