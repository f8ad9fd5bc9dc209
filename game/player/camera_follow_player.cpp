/*
 * Carries the camera behind the player's shoulder, keeps it out of walls and finds what the
 * crosshair points at. The rig sits at the fire point and turns, the root holds the shoulder
 * offset, and the camera hangs back by the arm. Turning input moves targetAngles; LateUpdate eases
 * currentAngles after them, places shoulder and camera, and casts the aim ray last, from the final
 * pose. That hit goes to Gameplay, where AutoShoot reads it. Before the match the rig circles the
 * map instead, and a scope puts the eye into the rig itself.
 */
#include "game/player/camera_follow_player.h"

#include <numbers>

#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/match/tell.h"
#include "game/player/cam_shake.h"
#include "game/player/local_player_controller.h"
#include "game/player/recoil_cam.h"
#include "game/ui/ui_manager.h"

COMPONENT(CameraFollowPlayer, mainCamera, aimPoint, rootTransform, rootLocalPositionDefault,
          rootLocalPositionWhenDie, cameraCheckBackRadius, checkPoint, angleLookUpDownLimit, shootLayer,
          groundLayer, cameraCheckBackLayer, bPoint, cPoint, shootAngleDistance, autoRotateAngleSpeed,
          autoMoveBackSpeed, autoMoveBackRange, distanceBlur)

namespace {

// In metres from the camera; RaycastAim also answers with a point this far away when nothing is
// hit.
constexpr float farthestShot = 1000;

// The camera keeps so far from an edge behind which it would lose so much of its distance.
constexpr float edgeMargin = 0.05f, edgeLoss = 0.3f;

// The player's own body is never in the way.
Ref<Object> OwnBody() {
    const auto& player = Gameplay::Current->LocalPlayer;
    return player ? player->object : nullptr;
}

// -180 to 180
float Signed(float degrees) { return degrees < 180 ? degrees : degrees - 360; }

}  // namespace

void CameraFollowPlayer::OnCreated() {
    Instance = this;
    ClearAim();
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &CameraFollowPlayer::OnStartNewGame});
    GameEventHub::Register(GameEvent::Local_Player_Die, {this, &CameraFollowPlayer::OnLocalPlayerDie});
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &CameraFollowPlayer::OnGameplayOver});
    GameEventHub::Register(GameEvent::User_Setting_Data_Changed,
                           {this, &CameraFollowPlayer::ApplyUserSettings});
}

void CameraFollowPlayer::OnStarted() {
    const auto& config = *RemoteConfigManager::Config;
    rootTransform->SetPosition(object->ToWorld(rootLocalPositionDefault));
    mainCamera->fieldOfView = config.CFZR[0];
    cameraDefaultLocalPosition = mainCamera->object->LocalPosition();
    cameraDistance = std::abs(cameraDefaultLocalPosition.z);
    const Vec3 check = checkPoint->LocalPosition();
    // The check starts one radius ahead of the shoulder, as in RoomBehind; RoomFrom takes that
    // radius off again.
    checkPoint->SetLocalPosition({check.x, check.y, cameraCheckBackRadius});

    PlaceFarthestTarget();
    ApplyUserSettings();
    IntroOrbitRoutine();
}

// What flies in an arc reaches as far as a look from the shoulder meets the ground, if it does.
void CameraFollowPlayer::PlaceFarthestTarget() {
    const auto& config = *RemoteConfigManager::Config;
    const float nearest = bPoint->LocalPosition().z, farthest = static_cast<float>(config.MRABAAS);
    const float ahead = nearest - cameraDistance, height = rootLocalPositionDefault.y;
    // With a height of 2 and 10 m ahead the look falls by 11.3 degrees; less a shootAngleDistance
    // of 5 that is 6.3, which meets the ground after about 18 m. At 0 or below it never does, and
    // the farthest distance counts.
    const float pitch = std::atan2(height, ahead) * 180 / std::numbers::pi_v<float> - shootAngleDistance;
    const float reach = pitch > 0 ? height / std::tan(pitch * std::numbers::pi_v<float> / 180) : farthest;
    // The inner max keeps the upper bound from falling below the lower one, for which std::clamp
    // is undefined.
    cPoint->SetLocalPosition(
        {0, cPoint->LocalPosition().y, std::clamp(reach, nearest, std::max(nearest, farthest))});
}

void CameraFollowPlayer::ApplyUserSettings() {
    const auto& settings = *UserSettingManager::Current;
    rotateScopeSpeed = settings.RotateShootWithScopeSpeed / 3.5f;
    rotateNormalSpeed = settings.RotateNormalSpeed / 3.5f;
    rotateShootSpeed = settings.RotateShootSpeed / 3.5f;
    const float transferSpeed = RemoteConfigManager::Config->CRST;
    // Without a positive value in the config the normal speed serves here too.
    rotateTransferSpeed = transferSpeed > 0 ? transferSpeed : rotateNormalSpeed;
    SoftenDistance();
}

// What lies behind the map; a scope shows all of it.
void CameraFollowPlayer::SoftenDistance() {
    mainCamera->blur = UserSettingManager::Current->PostProcessing != 0 && !isScoped ? distanceBlur : 0;
}

// ---- Before the match it goes round the map.

Routine CameraFollowPlayer::IntroOrbitRoutine() {
    for (float movedBack = 0;;) {
        if (Gameplay::Current->IsPlaying() || isBound) co_return;
        co_await NextFrame();
        object->SetPosition(Turn({0, 1, 0}, autoRotateAngleSpeed) * object->Position());
        object->LookAt({});
        // The way back stays below the range: with steps of 0.5 and a range of 2 it ends at 1.5,
        // since the next step would reach 2. The circling goes on.
        if (movedBack + autoMoveBackSpeed >= autoMoveBackRange) continue;
        movedBack += autoMoveBackSpeed;
        object->SetPosition(object->ToWorld({0, 0, -autoMoveBackSpeed}));
    }
}

void CameraFollowPlayer::OnStartNewGame() {
    // LateUpdate waits for isBound and then needs followTarget and the angles, so binding comes
    // first.
    BindLocalPlayer();
    isBound = true;
}

void CameraFollowPlayer::BindLocalPlayer() {
    const auto& player = Gameplay::Current->LocalPlayer;
    followTarget = player->FirePoint;
    object->SetRotation(Look(player->RootTransform()->Forward()));
    object->SetPosition(followTarget->Position());
    const Vec3 angles = ToAngles(object->Rotation());
    // Angles come as 0 to 360: a look 10 degrees up arrives as 350 and would be clamped to the
    // wrong limit without Signed.
    const float pitch = std::clamp(Signed(angles.x), angleLookUpDownLimit.x, angleLookUpDownLimit.y);
    // Both are set alike and the velocity is cleared, so that the view does not swing in from an
    // earlier direction.
    currentAngles = targetAngles = {pitch, angles.y};
    angleVelocity = {};
    showsHero = false;
    lift = {rootLocalPositionDefault.y};
    aside = {rootLocalPositionDefault.x};  // not where it has watched the killer from
    arm = {cameraDistance};
    // CalmDistance renews one entry in each frame, so what was measured elsewhere would otherwise
    // count for some frames.
    roomBeside.fill(cameraDistance);
    // Rig, angles and glides must be set by now, as the casts start from them.
    UpdateShoulderOffset();
    UpdateCameraDistance();
}

void CameraFollowPlayer::OnLocalPlayerDie() {
    // UpdateAimRay does nothing for a dead player, so the last hit would stay as it was.
    ClearAim();
    fieldOfViewTween.Kill();
}

void CameraFollowPlayer::ClearAim() {
    Gameplay::Current->AimHit = {};
    Gameplay::Current->IsAimOnEnemy = false;
}

// ---- Each frame

bool CameraFollowPlayer::IsLocalPlayerAlive() const {
    const auto& player = Gameplay::Current->LocalPlayer;
    return player && player->LifeState == PlayerLifeState::Alive;
}

void CameraFollowPlayer::LateUpdate() {
    const auto state = Gameplay::Current->State;
    if (!isBound || (state != GameplayState::Playing && state != GameplayState::GameOver)) return;
    if (!IsLocalPlayerAlive()) {
        // The rig stays where the player fell for a second before it goes to the killer.
        // FollowLocalPlayer keeps lastAliveTime fresh until then.
        if (Time::Now() - lastAliveTime >= 1) FollowKiller();
        LookAtHead(EyeWhenDead());
    } else if (showsHero) {
        SwingToFront();
    } else {
        FollowLocalPlayer();
    }
    if (isScoped) {
        // SetZoom has put the root at the rig, so with no offset of its own the camera looks from
        // the fire point.
        mainCamera->object->SetLocalPosition({});
        mainCamera->object->SetLocalRotation({});
    } else {
        UpdateAimFieldOfView();
        ClearView();
    }
    // This needs the final pose of the camera, so it comes after all that moves it.
    UpdateAimRay();
}

void CameraFollowPlayer::FollowLocalPlayer() {
    const auto& player = Gameplay::Current->LocalPlayer;
    const float smoothTime = UserSettingManager::Current->RotateAcceleration;
    // targetAngles may jump with the input; currentAngles glide after them. The velocity is kept
    // between frames, and ViewIn uses it to look ahead.
    const Vec3 angles = Follow(Vec3{currentAngles.x, currentAngles.y, 0}, {targetAngles.x, targetAngles.y, 0},
                               angleVelocity, smoothTime, Time::Delta());
    currentAngles = {angles.x, angles.y};
    followTarget = player->FirePoint;
    object->SetRotation(FromAngles(angles));
    player->SetLookAngles(angles.x, angles.y, 0);
    object->SetPosition(followTarget->Position() + Vec3{0, player->LookLift(), 0});
    player->FaceAimPoint(aimPoint);
    lastAliveTime = Time::Now();
    // The two calls below would carry the eye from the scope back to the shoulder.
    if (isScoped) return;
    UpdateShoulderOffset();
    UpdateCameraDistance();
}

// Neither the hero nor who stands behind him hides the fight.
void CameraFollowPlayer::ClearView() {
    const Vec3 eye = mainCamera->object->Position(), seen = object->Position();
    const auto& hero = Gameplay::Current->LocalPlayer;
    if (hero && !showsHero) hero->FadeBefore(eye, rootTransform->LocalPosition().x);
    for (const auto& [name, player] : Gameplay::Current->Players) {
        // For the one whom the rig follows, such as the killer, the eye stands for both points.
        if (player && player != Gameplay::Current->LocalPlayer)
            player->ClearView(eye, player->FirePoint == followTarget ? eye : seen);
    }
}

void CameraFollowPlayer::UpdateAimFieldOfView() {
    const auto& config = *RemoteConfigManager::Config;
    const float normal = config.CFZR[0], aiming = config.CFZR[1];
    // A value of 0 or less in the config turns this zoom off.
    if (aiming <= 0) return;
    const bool isAiming = Gameplay::Current->FireButtonsHeld > 0 && Gameplay::Current->LocalPlayer &&
                          Gameplay::Current->LocalPlayer->IsHoldingGun();
    const double since =
        Time::Now() - (isAiming ? Gameplay::Current->FireHoldStartTime : Gameplay::Current->FireHoldEndTime);
    const float share = std::clamp(static_cast<float>(since) / config.ZSIOT, 0.f, 1.f);
    // It mixes from the current value with a growing share: with ZSIOT at 0.2, 0.05 s after the
    // press the view goes a quarter of what is left in this frame, and from 0.2 s on it is there.
    mainCamera->fieldOfView = Mix(mainCamera->fieldOfView, isAiming ? aiming : normal, share);
}

// Whoever flies is past bunting and awnings at once: the camera passes them, too, instead of leaping.
LayerMask CameraFollowPlayer::Obstacles() const {
    // LocalPlayer must exist here; there is no check.
    const bool flies = Gameplay::Current->LocalPlayer->CurrentFlyState != FlyState::Idle;
    return flies ? cameraCheckBackLayer & ~MaskOf(MatchLayer::Scenery) : cameraCheckBackLayer;
}

// How far the shoulder may go towards its offset before it meets a wall.
float CameraFollowPlayer::ReachSideways(Vec3 from, Vec3 way, float offset) const {
    const float side = offset < 0 ? -1.f : 1.f;
    const Hit wall = Physics::CastSphere(from, cameraCheckBackRadius, way * side, std::abs(offset),
                                         {.layers = Obstacles(), .triggers = true});
    // With an offset of 0.6, a radius of 0.2 and a wall met after 0.5 the result is 0.3, and for
    // -0.6 it is -0.3. The max keeps it from crossing to the other side. FollowCeiling uses the
    // same cast upwards.
    return wall ? side * std::max(wall.distance - cameraCheckBackRadius, 0.f) : offset;
}

void CameraFollowPlayer::UpdateShoulderOffset() {
    Vec3 offset = rootLocalPositionDefault;
    const Vec3 rig = object->Position();
    // The height is settled first, because the casts to the side and to the back start from it.
    FollowCeiling();
    offset.y = lift.value;
    offset.x = ReachSideways(rig + Vec3{0, offset.y, 0}, object->Rotation() * Vec3{1, 0, 0}, offset.x);
    FollowRoom(offset.y);
    // FollowRoom may have let the shoulder glide out farther than this frame has room for; the
    // measured reach has the last word.
    aside.Limit(offset.x);
    offset.x = aside.value;
    rootTransform->SetPosition(object->Position() + followTarget->Rotation() * offset);
}

// It ducks before what the player runs under or brushes, and rises softly behind that.
void CameraFollowPlayer::FollowCeiling() {
    const float usual = rootLocalPositionDefault.y, before = lift.value;
    const auto reach = [&](Vec3 head) { return ReachSideways(head, {0, 1, 0}, usual); };
    // Rising is tried first; the steps below take back what the surroundings do not allow.
    lift.Follow(usual, 0.2f);
    // Past an awning it stays low until the camera is past it too.
    const auto room = [this](float height) { return RoomBehind(ViewIn(0, height), aside.value); };
    // With the arm at 3 and as much room at the old height, the lift is undone if the new height
    // leaves less than 2.7. Room beyond the arm does not count, since the camera does not use it.
    if (lift.value > before && room(lift.value + edgeMargin) < std::min(room(before), arm.value) - edgeLoss)
        lift = {before};
    // Each look ahead takes a share of the way that fits the time left. At 0.4 s ahead and a frame
    // of 0.02 s the share is 0.05: from 1.5 towards a ceiling at 1.1 the limit is 1.48.
    for (const float seconds : foresight)
        lift.Limit(Mix(before, reach(ViewIn(seconds, 0).head), std::min(Time::Delta() / seconds, 1.f)));
    // The ceiling above the head right now counts in full, without a glide.
    lift.Limit(reach(object->Position()));
}

// In a moment, if the player goes on like this.
CameraFollowPlayer::View CameraFollowPlayer::ViewIn(float seconds, float height) const {
    // Speed and turning are carried on in a straight line; walls that would stop the player are
    // not considered.
    const Vec3 way = Gameplay::Current->LocalPlayer->Velocity() * seconds;
    const Vec3 angles = Vec3{currentAngles.x, currentAngles.y, 0} + angleVelocity * seconds;
    return {object->Position() + way + Vec3{0, height, 0}, FromAngles(angles)};
}

// It begins a little before the shoulder, or a wall that touches this would not be noticed.
float CameraFollowPlayer::RoomFrom(Vec3 check, Vec3 back) const {
    const Hit wall =
        Physics::CastSphere(check, cameraCheckBackRadius, back, cameraDistance + cameraCheckBackRadius,
                            {.layers = Obstacles(), .triggers = true});
    // With a radius of 0.2 and a wall met after 1.7 the room is 1.5, counted from the shoulder and
    // not from the start of the cast.
    return wall ? wall.distance - cameraCheckBackRadius : cameraDistance;
}

// The room behind the shoulder, as if the player had turned by this much.
float CameraFollowPlayer::RoomBehind(const View& view, float shoulder, float turn) const {
    return RoomFrom(view.head + view.look * Vec3{shoulder, 0, cameraCheckBackRadius},
                    Turn({0, 1, 0}, turn) * (view.look * Vec3{0, 0, -1}));
}

// In a narrow place it stays nearer, so that turning moves it less.
float CameraFollowPlayer::CalmDistance(const View& view) {
    constexpr std::array turns = {-32.f, 32.f, -16.f, 16.f};
    constexpr float nearest = 3.4f;
    nextLook = (nextLook + 1) % turns.size();
    // One direction is cast in each frame, so all of them are renewed every four frames.
    roomBeside[nextLook] = RoomBehind(view, aside.value, turns[nextLook]);
    // If the narrowest of them has 3.8 m that is the goal, if it has 2 m the goal is 3.4. Walls
    // directly behind are left to the limits on the arm.
    return std::max(std::ranges::min(roomBeside), nearest);
}

// Shoulder and camera glide out where there is room, and in before walls that the player runs or turns to.
void CameraFollowPlayer::FollowRoom(float height) {
    // Each look ahead below blends from these values, not from what the glides have become in
    // between.
    const float oldAside = aside.value, oldArm = arm.value;
    const View now = ViewIn(0, height);
    // Only the room the camera really uses is compared, so losing space beyond the arm does not
    // hold the shoulder back.
    const float room = std::min(RoomBehind(now, oldAside), oldArm);
    aside.Follow(rootLocalPositionDefault.x, 0.2f);
    // Past a corner the shoulder stays in until the camera is past it too.
    if (RoomBehind(now, aside.value + edgeMargin) < room - edgeLoss) aside = {oldAside};
    arm.Follow(CalmDistance(now), 0.3f);
    for (const float seconds : foresight) {
        const View then = ViewIn(seconds, height);
        const float share = std::min(Time::Delta() / seconds, 1.f);
        const float reach = ReachSideways(then.head, then.look * Vec3{1, 0, 0}, rootLocalPositionDefault.x);
        aside.Limit(Mix(oldAside, reach, share));
        // The cast starts from where the shoulder will be by then: the nearer of its present
        // offset and the reach at that moment.
        arm.Limit(Mix(oldArm, RoomBehind(then, std::min(aside.value, reach)), share));
    }
}

// Whatever came unforeseen brings it nearer at once: it never looks through a wall. A blow throws it against
// none.
void CameraFollowPlayer::UpdateCameraDistance() {
    const auto room = [this] { return RoomFrom(checkPoint->Position(), checkPoint->Forward()); };
    // The room is measured again once the shake is at rest, so that the arm is not cut short by a
    // place the shake alone had caused.
    if (room() < arm.value) {
        Tell(&CamShake::Rest);
        arm.Limit(room());
    }
    const Vec3 usual = cameraDefaultLocalPosition;
    mainCamera->object->SetLocalPosition({usual.x, usual.y, -arm.value});
    mainCamera->object->SetLocalRotation({});
}

void CameraFollowPlayer::Glide::Follow(float goal, float seconds) {
    // The :: is needed because the member of the same name hides the free function.
    value = ::Follow(value, goal, velocity, seconds, Time::Delta());
}

void CameraFollowPlayer::Glide::Limit(float most) {
    // Assigning a whole new Glide drops the velocity too, so it starts again from rest at the
    // limit.
    if (most < value) *this = {most};
}

void CameraFollowPlayer::UpdateAimRay() {
    if (!IsLocalPlayerAlive()) return;
    Gameplay::Current->AimHit = FindAim(mainCamera->object->Forward());
    Hit block;
    if (Gameplay::Current->AimHit) {
        const Vec3 muzzle = Gameplay::Current->LocalPlayer->FirePoint->Position();
        // The camera may see past a corner that the muzzle does not. If this line ends on another
        // surface than the aim, the HUD gets the place where the shot would stop.
        block = Physics::CastLine(muzzle, Gameplay::Current->AimHit.point,
                                  {.layers = groundLayer, .except = OwnBody()});
    }
    const bool isBlocked = block && !block.IsOnSameSurface(Gameplay::Current->AimHit);
    const Vec3 pixel = isBlocked ? mainCamera->WorldToScreen(block.point) : Vec3();
    Tell(&GameplayUi::SetAimPoint, isBlocked, Vec2{pixel.x, pixel.y} * UiManager::uiScale);
}

// ---- What others ask of it

void CameraFollowPlayer::PlayerStartRotate() {
    if (Gameplay::Current->IsPlaying()) Gameplay::Current->IsRotating = true;
}

void CameraFollowPlayer::PlayerEndRotate() { Gameplay::Current->IsRotating = false; }

void CameraFollowPlayer::OnPlayerRotate(float dx, float dy) {
    if (!Gameplay::Current->IsPlaying()) return;
    Gameplay::Current->IsRotating = true;
    const auto& player = Gameplay::Current->LocalPlayer;
    const bool holdsBow =
        player && player->CurrentWeapon && KindOf(player->CurrentWeapon->subItemType).isDrawn;
    // The first that fits wins: a transfer lock goes before the scope, and the scope before a held
    // fire button. A drawn bow does not turn at scope speed even when zoomed.
    const float speed = player && player->IsTransferLocked ? rotateTransferSpeed
                        : Gameplay::Current->CurrentZoomMode != ZoomMode::None && !holdsBow ? rotateScopeSpeed
                        : Gameplay::Current->FireButtonsHeld != 0                           ? rotateShootSpeed
                                                                  : rotateNormalSpeed;
    targetAngles.y += speed * dx;
    // Pitch grows downwards, so dy is subtracted. Only pitch has limits; yaw runs on past 360.
    targetAngles.x = std::clamp(targetAngles.x - speed * dy, angleLookUpDownLimit.x, angleLookUpDownLimit.y);
}

// The eye goes from the shoulder to the head, and still sees in the middle what it saw there.
Vec2 CameraFollowPlayer::TurnForScope() const {
    constexpr float nearest = 2;  // beside a wall it would turn far
    // This casts from the camera, so it has to run while that is still at the shoulder.
    const Vec3 way = RaycastAim(aimPoint->Position()) - object->Position();
    if (Length(way) < nearest) return {};
    const Vec3 view = ToAngles(Look(way));
    // Signed makes 358 into -2, in the range in which the current pitch is kept.
    return {Signed(view.x) - currentAngles.x, TurnBetween(currentAngles.y, view.y)};
}

void CameraFollowPlayer::SetZoom(bool on) {
    const auto& config = *RemoteConfigManager::Config;
    const auto& player = Gameplay::Current->LocalPlayer;
    // The turn is made only on a change, so repeated calls do not add up. It is remembered in
    // scopeTurn: a turn of 4 degrees on the way in is taken back by -4 on the way out, while what
    // the player turned in between stays.
    if (on != isScoped) {
        const Vec2 turn = on ? TurnForScope() : Vec2();
        currentAngles = currentAngles + turn - scopeTurn;
        targetAngles = targetAngles + turn - scopeTurn;
        scopeTurn = turn;
    }
    isScoped = on;
    SoftenDistance();
    Gameplay::Current->ZoomState = CameraZoomState::None;
    // An old tween would go on narrowing the view, and its end would report Zoom for a scope that
    // is no longer up.
    fieldOfViewTween.Kill();
    mainCamera->fieldOfView = config.CFZR[0];
    if (player) player->SetRenderersVisible(!on);
    if (!on && !IsLocalPlayerAlive()) arm = {cameraDistance};  // else the view would go out through his body
    if (!on) return;
    rootTransform->SetLocalPosition({});
    // An arm of 0 also lets the camera glide back from the head to the shoulder when the scope is
    // left.
    arm = {};
    const float seconds = player && player->CurrentWeapon ? player->CurrentWeapon->ZoomTime : 0;
    // AutoShoot waits for the Zoom state set at the end of this before it looks for targets
    // through the scope.
    fieldOfViewTween = Tween::To(
        mainCamera, &Camera::fieldOfView, config.CFZR[2],
        {.seconds = seconds, .onEnd = {this, [] { Gameplay::Current->ZoomState = CameraZoomState::Zoom; }}});
}

void CameraFollowPlayer::Shake(int preset, float amount, float /*extra*/) {
    // For a blow the amount is the distance that AddShake expects, so a smaller one shakes more; a
    // shot ignores it.
    if (preset == ShakeByBlow) Tell(&CamShake::AddShake, amount, true);
    if (preset == ShakeByShot) Tell(&RecoilCam::Fire);
}

Vec3 CameraFollowPlayer::RaycastAim(Vec3 target) const {
    const Vec3 from = mainCamera->object->Position(), way = Unit(target - from);
    const Hit hit = FindAim(way);
    return hit ? hit.point : from + way * farthestShot;
}

// Who stands between the camera and the hero is not meant.
Hit CameraFollowPlayer::FindAim(Vec3 way) const {
    const Vec3 eye = mainCamera->object->Position();
    // The ray starts level with the hero, measured along the look. If he is 3 m ahead it is 997 m
    // long, and something met after 9 m is reported at 12 m, as seen from the eye. The max keeps
    // the start from falling behind the camera.
    const float hero = std::max(Dot(object->Position() - eye, way), 0.f);
    Hit hit = Physics::CastRay(eye + way * hero, way, farthestShot - hero,
                               {.layers = shootLayer, .except = OwnBody()});
    hit.distance += hero;
    return hit;
}

Vec3 CameraFollowPlayer::GetAimPointFrom(Vec3 from) const { return RaycastAim(aimPoint->Position()) - from; }

Vec3 CameraFollowPlayer::GetAimTargetPoint(Vec3 from, float speed, float gravity) const {
    // Beyond cPoint, which PlaceFarthestTarget has set, the arc is aimed at that point instead of
    // the hit.
    const bool isInReach =
        Gameplay::Current->AimHit && Gameplay::Current->AimHit.distance <= cPoint->LocalPosition().z;
    const Vec3 target = isInReach ? Gameplay::Current->AimHit.point : cPoint->Position();
    Vec3 velocity;
    const bool reaches = CommonUtils::TryGetBallisticVelocity(from, target, speed, velocity, gravity);
    // If no arc of this speed gets there, the result is the straight way to the aim point.
    return reaches ? velocity : aimPoint->Position() - from;
}

void CameraFollowPlayer::SteerTowards(Vec3 eulerAngles, float fraction) {
    // Only the target moves; FollowLocalPlayer brings the view after it. From a pitch of 10
    // towards 20 a fraction of 0.25 gives 12.5, and 1 or more goes the whole way.
    const float share = std::clamp(fraction, 0.f, 1.f);
    const float pitch = std::clamp(Signed(eulerAngles.x), angleLookUpDownLimit.x, angleLookUpDownLimit.y);
    targetAngles.x += share * (pitch - targetAngles.x);
    targetAngles.y += share * TurnBetween(targetAngles.y, eulerAngles.y);
}

void CameraFollowPlayer::ProjectAimHitPoint(Vec3 point) {
    const auto& view = *mainCamera->object;
    const Vec3 from = view.Position(), forward = view.Forward();
    // Looking along z from the origin, a point at (1, 0, 20) becomes (0, 0, 20). The distance in
    // AimHit is left alone, and the next UpdateAimRay of a living player replaces it all.
    Gameplay::Current->AimHit.point = from + forward * Dot(point - from, forward);
}
