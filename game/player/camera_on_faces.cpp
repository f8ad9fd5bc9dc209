// Nobody aims any more: the camera shows whoever has killed the player, and at the end his own hero, from the
// front.

#include "engine/time/time.h"
#include "game/match/gameplay.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"

namespace {

constexpr float headHeight = 0.2f;     // above the fire point
constexpr Vec3 eyeAtEnd{0, 0, -2.8f};  // from the head, as the view is turned
constexpr float tooNear = 1.2f;        // a wall before which one sees little of him
constexpr float inHisFace = 0.5f;

Vec3 WayToEye(Quat look, Vec3 eye) { return look * Vec3{eye.x, 0, eye.z} + Vec3{0, eye.y, 0}; }

}  // namespace

// Whoever turns does not throw the view about. The rig looks for walls where he will be in a moment, so that
// the view turns away and comes nearer in time, and leaps only out of his face.
void CameraFollowPlayer::FollowKiller() {
    const auto& killer = Gameplay::Current->LocalPlayerKiller;
    const auto& player = Gameplay::Current->LocalPlayer;
    if (!killer || !player || killer->LifeState != PlayerLifeState::Alive ||
        player->LifeState == PlayerLifeState::Die_By_Falling ||
        Gameplay::Current->State == GameplayState::GameOver)
        return;
    const Vec3 place = killer->FirePoint->Position(), eye = EyeWhenDead();
    const bool isOther = std::exchange(followTarget, killer->FirePoint) != killer->FirePoint;
    const float frame = std::max(Time::Delta(), 0.001f);
    const Vec3 velocity = isOther ? Vec3() : (place - object->Position()) * (1 / frame);
    const auto standAhead = [&](float seconds) { object->SetPosition(place + velocity * seconds); };
    const auto roomAt = [&](float yaw) { return RoomTo(WayToEye(FromAngles({0, yaw, 0}), eye)); };

    standAhead(0.3f);
    const float room = roomAt(currentAngles.y);
    const float yaw = FreeYaw(ToAngles(Look(-killer->RootTransform()->Forward())).y, eye);
    standAhead(0);
    if (isOther || std::max(roomAt(currentAngles.y), arm.value) < inHisFace) {
        currentAngles = {0, yaw};
        angleVelocity = {};
        arm = {cameraDistance};
    }
    const float goal = currentAngles.y + TurnBetween(currentAngles.y, yaw);
    const float patience = Mix(0.1f, 0.4f, std::min(room / Length(eye), 1.f));
    currentAngles.y = Follow(currentAngles.y, goal, angleVelocity.y, patience, Time::Delta());
    const float before = arm.value;
    for (const float seconds : foresight) {
        standAhead(seconds);
        const float reach = roomAt(currentAngles.y + angleVelocity.y * seconds);
        arm.Limit(Mix(before, reach, std::min(frame / seconds, 1.f)));
    }
    object->SetPosition(place);
    object->SetRotation(FromAngles({0, currentAngles.y, 0}));
}

// It goes round the hero on the side where there is more room; where there is none, it is there almost at
// once.
void CameraFollowPlayer::OnGameplayOver() {
    if (!IsLocalPlayerAlive()) return;
    showsHero = true;
    swing = {};
    eyeAtStart = {aside.value, rootLocalPositionDefault.y - headHeight, -arm.value};
    targetAngles = {0, FreeYaw(currentAngles.y + 180, eyeAtEnd)};
    const float otherWay = targetAngles.y - 360;
    if (RoomRound(otherWay) > RoomRound(targetAngles.y)) targetAngles.y = otherWay;
    constexpr float narrow = 1.3f, nearlyThere = 0.8f;
    if (std::min(arm.value, RoomRound(targetAngles.y)) > narrow) return;
    currentAngles = Mix(currentAngles, targetAngles, nearlyThere);
    eyeAtStart = eyeAtEnd;
    arm = {Length(eyeAtEnd)};
}

float CameraFollowPlayer::RoomRound(float yaw) const {
    float least = cameraDistance;
    for (const float share : {0.2f, 0.4f, 0.6f, 0.8f}) {
        const Quat look = FromAngles({0, Mix(currentAngles.y, yaw, share), 0});
        least = std::min(least, RoomTo(WayToEye(look, eyeAtEnd)));
    }
    return least;
}

// Before a wall the camera can't come to his face, so he turns to it.
void CameraFollowPlayer::SwingToFront() {
    const auto& hero = Gameplay::Current->LocalPlayer;
    const float yaw = hero->FacingAngles().y, turn = TurnBetween(yaw, targetAngles.y + 180);
    hero->SetLookAngles(0, yaw + turn * (1 - std::exp(-6 * Time::Delta())), 0);
    swing.Follow(1, 0.5f);
    const Vec2 angles = Mix(currentAngles, targetAngles, swing.value);
    object->SetPosition(followTarget->Position());
    const bool isBlocked = RoomTo(WayToEye(FromAngles({0, targetAngles.y, 0}), eyeAtEnd)) < tooNear;
    const float freeYaw = isBlocked ? FreeYaw(targetAngles.y, eyeAtEnd) : targetAngles.y;
    if (freeYaw != targetAngles.y) {  // he has come down beside a wall since
        eyeAtStart = Mix(eyeAtStart, eyeAtEnd, swing.value);
        currentAngles = angles;
        targetAngles.y = freeYaw;
        swing = {};
    }
    object->SetRotation(FromAngles({angles.x, angles.y, 0}));
    LookAtHead(Mix(eyeAtStart, eyeAtEnd, swing.value));
}

Vec3 CameraFollowPlayer::Head() const { return object->Position() + Vec3{0, headHeight, 0}; }

// The killer stands at the left then, where the interface leaves him free.
Vec3 CameraFollowPlayer::EyeWhenDead() const {
    return {-rootLocalPositionWhenDie.x, rootLocalPositionWhenDie.y - headHeight, -cameraDistance};
}

float CameraFollowPlayer::RoomTo(Vec3 way) const {
    const Hit wall = Physics::CastSphere(Head(), cameraCheckBackRadius, Unit(way), Length(way),
                                         {.layers = cameraCheckBackLayer, .triggers = true});
    return wall ? wall.distance : Length(way);
}

// By what leaves his head free.
bool CameraFollowPlayer::AreFeetHidden(Vec3 way) const {
    const Vec3 feet = Gameplay::Current->LocalPlayer->RootTransform()->Position() + Vec3{0, 0.2f, 0};
    const Vec3 aside = Unit(Cross({0, 1, 0}, way)) * 0.25f;
    const auto isHidden = [&](Vec3 foot) {
        return bool(
            Physics::CastLine(foot, Head() + way, {.layers = cameraCheckBackLayer, .triggers = true}));
    };
    return isHidden(feet - aside) || isHidden(feet + aside);
}

// A wall turns the view as little as it must.
float CameraFollowPlayer::FreeYaw(float yaw, Vec3 eye) const {
    constexpr float step = 30, enough = 0.9f;
    float best = yaw, most = 0;
    for (int i = 0; i < 12 && most < enough; ++i) {
        const float turned = yaw + step * static_cast<float>(i % 2 == 0 ? -i / 2 : (i + 1) / 2);
        const Vec3 way = WayToEye(FromAngles({0, turned, 0}), eye);
        const float room = RoomTo(way) / Length(eye) * (showsHero && AreFeetHidden(way) ? 0.5f : 1);
        if (room > most) most = room, best = turned;
    }
    return best;
}

// Where there is little room it comes nearer, and the head keeps its place in the picture.
void CameraFollowPlayer::LookAtHead(Vec3 eye) {
    const Vec3 way = WayToEye(object->Rotation(), eye);
    arm.Follow(Length(way), 0.3f);
    arm.Limit(RoomTo(way));
    rootTransform->SetPosition(Head() + Unit(way) * arm.value);
    mainCamera->object->SetLocalPosition({});
    mainCamera->object->SetLocalRotation({});
}
