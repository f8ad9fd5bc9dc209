#include "tests/hud_player.h"

#include "engine/data/random.h"
#include "engine/navigation/navigation.h"
#include "game/bots/patrol_setup.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay_controller.h"
#include "game/match/match_layers.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"

void HudPlayer::Play(float seconds, std::optional<Vec3> goal) {
    constexpr float reaction = 0.3f;  // seconds
    const auto& hero = GameplayController::LocalPlayer;
    const auto& camera = CameraFollowPlayer::Instance;
    const auto& hud = GameplayUi::Instance;
    if (!hero || hero->LifeState != PlayerLifeState::Alive || !camera || !hud) {
        isFiring_ = false;
        way_.clear();
        return;
    }
    const auto target = FindTarget();
    seenFor_ = target ? seenFor_ + seconds : 0;
    Aim(seconds);
    const bool fires = seenFor_ > reaction;
    if (fires != std::exchange(isFiring_, fires))
        fires ? hud->OnFireButtonPressed(1) : hud->OnFireButtonReleased(1);

    if (target) way_.clear();
    const Vec3 look =
        target ? target->CenterPosition() - camera->mainCamera->object->Position() : ChooseWay(seconds, goal);
    Vec3 angles = ToAngles(Look(look));
    if (target) angles = angles + Vec3{error_.x, error_.y, 0};
    camera->SteerTowards(angles, std::min(seconds * 10, 1.f));
    const auto stick = hud->object->GetBelow<VariableJoystick>();
    if (!stick) return;
    if (!GameplayUi::IsMoving) stick->onBeginDragCallback();
    stick->Lean(target ? Vec2{side_, 0.3f} : Vec2{0, 1});
}

void HudPlayer::Rest() {
    const auto& hud = GameplayUi::Instance;
    if (!hud) return;
    if (std::exchange(isFiring_, false)) hud->OnFireButtonReleased(1);
    const auto stick = hud->object->GetBelow<VariableJoystick>();
    if (stick && GameplayUi::IsMoving) stick->onEndDragCallback();
}

/// The nearest enemy in view.
Ref<IPlayerInGameplay> HudPlayer::FindTarget() const {
    constexpr float farthest = 40;
    const auto& hero = GameplayController::LocalPlayer;
    const Vec3 eye = hero->CenterPosition();
    const Vec3 ahead = CameraFollowPlayer::Instance->mainCamera->object->Forward();
    Ref<IPlayerInGameplay> target;
    float nearest = farthest;
    for (const auto& [name, player] : GameplayController::Players) {
        if (player->TeamId == hero->TeamId || player->LifeState != PlayerLifeState::Alive) continue;
        const Vec3 there = player->CenterPosition();
        const float distance = Length(there - eye);
        if (distance >= nearest || Dot(Unit(there - eye), ahead) < 0.5f ||
            Physics::CastLine(eye, there, {.layers = MaskOf(MatchLayer::Ground)}))
            continue;
        nearest = distance;
        target = player;
    }
    return target;
}

/// He steps from side to side, and misses a little.
void HudPlayer::Aim(float seconds) {
    constexpr float misses = 2;  // degrees
    strafeFor_ -= seconds;
    if (strafeFor_ > 0) return;
    strafeFor_ = Random::Between(0.5f, 1.2f);
    side_ = -side_;
    error_ = Random::InUnitCircle() * misses;
}

Vec3 HudPlayer::ChooseWay(float seconds, std::optional<Vec3> goal) {
    const Vec3 place = GameplayController::LocalPlayer->object->Position();
    replanIn_ -= seconds;
    if (way_.empty() || replanIn_ <= 0) {
        way_ = Navigation::FindPath(place,
                                    goal ? *goal : PatrolSetup::Instance->GetRandomGlobalPoint()->Position());
        replanIn_ = goal ? 1 : 8;
    }
    while (!way_.empty() && Length(Level(way_.front() - place)) < 0.7f) way_.erase(way_.begin());
    return way_.empty() ? CameraFollowPlayer::Instance->mainCamera->object->Forward()
                        : Level(way_.front() - place);
}
