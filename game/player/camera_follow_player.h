#pragma once

#include <array>

#include "engine/draw/camera.h"
#include "engine/physics/physics.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "game/match/player_in_gameplay.h"

/// Looks over the shoulder of the local player: the rig stands at its fire point and is turned by its drags,
/// the camera hangs behind and comes nearer where there are walls. It also finds what the player aims at.
class CameraFollowPlayer : public Component {
public:
    static inline Ref<CameraFollowPlayer> Instance;

    void PlayerStartRotate();
    void OnPlayerRotate(float dx, float dy);
    void PlayerEndRotate();
    /// The view through a scope.
    void SetZoom(bool on);

    static constexpr int ShakeByShot = 0, ShakeByBlow = 5;
    /// The amount of a blow is its distance. Other presets do nothing.
    void Shake(int preset, float amount, float extra = 0);

    /// Where a shot from the camera towards the target lands.
    Vec3 RaycastAim(Vec3 target) const;
    /// From there to what the player aims at.
    Vec3 GetAimPointFrom(Vec3 from) const;
    /// How to launch what flies in an arc; gravity is negative.
    Vec3 GetAimTargetPoint(Vec3 from, float speed, float gravity) const;

    // For the aiming aids
    void SteerTowards(Vec3 eulerAngles, float fraction);
    /// Moves AimHit onto the line of sight, as deep as the point.
    void ProjectAimHitPoint(Vec3 point);

    /// Puts the rig behind the local player, when it has come into the match.
    void BindLocalPlayer();

    Ref<Camera> mainCamera;
    Ref<Object> aimPoint;

private:
    void OnCreated() override;
    void OnStarted() override;
    void LateUpdate() override;

    Routine IntroOrbitRoutine();
    void OnStartNewGame();
    void OnLocalPlayerDie();
    void PlaceFarthestTarget();
    void ApplyUserSettings();
    void SoftenDistance();
    Vec2 TurnForScope() const;

    void FollowLocalPlayer();
    void ClearView();
    void UpdateAimFieldOfView();
    void UpdateShoulderOffset();
    void UpdateCameraDistance();
    Hit FindAim(Vec3 way) const;
    void UpdateAimRay();
    bool IsLocalPlayerAlive() const;
    void ClearAim();

    // An eye is where the camera would like to be: beside, above and behind the head.
    void FollowKiller();
    void OnGameplayOver();
    void SwingToFront();
    void LookAtHead(Vec3 eye);
    Vec3 Head() const;
    Vec3 EyeWhenDead() const;
    float RoomTo(Vec3 way) const;
    bool AreFeetHidden(Vec3 way) const;
    float FreeYaw(float yaw, Vec3 eye) const;
    float RoomRound(float yaw) const;

    /// Above the hero, where the way to the shoulder begins, and how he looks.
    struct View {
        Vec3 head;
        Quat look;
    };
    View ViewIn(float seconds, float height) const;
    void FollowCeiling();
    LayerMask Obstacles() const;
    float ReachSideways(Vec3 from, Vec3 way, float offset) const;
    float RoomFrom(Vec3 check, Vec3 back) const;
    float RoomBehind(const View& view, float shoulder, float turn = 0) const;
    float CalmDistance(const View& view);
    void FollowRoom(float height);

    /// Seconds ahead in which it looks for walls: the nearer one is, the faster it comes in.
    static constexpr std::array foresight{0.05f, 0.1f, 0.2f};

    struct Glide {
        float value = 0, velocity = 0;
        void Follow(float goal, float seconds);
        void Limit(float most);
    };

    // The rig turns; below it lie the shoulder, the nodes of shake and recoil, and the camera.
    Ref<Object> rootTransform;
    Vec3 rootLocalPositionDefault{0.45f, 0.4f, 0};
    Vec3 rootLocalPositionWhenDie{-0.45f, 0.4f, 0};
    float cameraCheckBackRadius = 0.05f;
    Ref<Object> checkPoint;              // looks back from the shoulder
    Vec2 angleLookUpDownLimit{-65, 65};  // above 0 looks down
    LayerMask shootLayer = allLayers, groundLayer = 1, cameraCheckBackLayer = 1;
    Ref<Object> bPoint, cPoint;  // nearest and farthest target of what flies in an arc
    float shootAngleDistance = 17.5f;
    float autoRotateAngleSpeed = 0.02f, autoMoveBackSpeed = 0.1f, autoMoveBackRange = 10;  // each frame
    float distanceBlur = 0;  // with post-processing

    bool isBound = false;
    Ref<Object> followTarget;  // the fire point of the local player, or of its killer
    double lastAliveTime = 0;
    Vec2 currentAngles, targetAngles;  // pitch and yaw; the yaw grows with each turn
    Vec3 angleVelocity;
    Vec3 cameraDefaultLocalPosition;
    float cameraDistance = 0;           // where there is room
    Glide arm;                          // from the shoulder to the camera
    Glide aside, lift;                  // from the hero to the shoulder
    std::array<float, 4> roomBeside{};  // if the player turned; one is looked at in each frame
    std::size_t nextLook = 0;
    bool showsHero = false;  // from the front; a match that was cancelled has no such end
    Glide swing;             // there, from 0 to 1
    Vec3 eyeAtStart;

    bool isScoped = false;
    Vec2 scopeTurn;  // of the view, for the eye at the scope
    Tween fieldOfViewTween;
    float rotateScopeSpeed = 0, rotateNormalSpeed = 0, rotateShootSpeed = 0, rotateTransferSpeed = 0;
};
