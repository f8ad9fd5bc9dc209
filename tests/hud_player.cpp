/*
 * Plays the hero through the camera, the buttons and the stick of the HUD. Play leads through each
 * frame: it looks for an enemy, lets Aim and IsReady prepare the shot, works the fire button, and
 * then turns and moves the hero towards the enemy or along the path from ChooseWay. Between frames
 * it remembers how long somebody has been in view, the side step, the error of aim, the path and
 * whether the fire button is held. These run on the seconds passed in, so they must be the true
 * length of the frame.
 */
#include "tests/hud_player.h"

#include "engine/data/random.h"
#include "engine/navigation/navigation.h"
#include "game/bots/patrol_setup.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/action_controls.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"

void HudPlayer::Play(float seconds, std::optional<Vec3> goal) {
    constexpr float reaction = 0.3f;  // seconds
    const auto& hero = Gameplay::Current->LocalPlayer;
    const auto& camera = CameraFollowPlayer::Instance;
    const auto& hud = GameplayUi::Instance;
    if (!hero || hero->LifeState != PlayerLifeState::Alive || !camera || !hud) {
        // With nobody to play, only the memory is cleared. Fire is pressed anew when he lives
        // again.
        isFiring_ = false;
        way_.clear();
        return;
    }
    const auto target = FindTarget();
    // Counts the time with anybody in view: another target does not start the reaction again, but
    // a frame without one does.
    seenFor_ = target ? seenFor_ + seconds : 0;
    Aim(seconds, target);
    // IsReady is asked even when nobody is in view, because it also puts the scope away.
    const bool isReady = IsReady(bool(target)), fires = seenFor_ > reaction && isReady;
    // The button is called only when the state changes, not in each frame.
    if (fires != std::exchange(isFiring_, fires))
        hud->object->Call(fires ? "Click_StartFire(1)" : "Click_EndFire(1)");

    // The old path starts where he was before the fight, so a new one is planned afterwards.
    if (target) way_.clear();
    const Vec3 look =
        target ? target->CenterPosition() - camera->mainCamera->object->Position() : ChooseWay(seconds, goal);
    Vec3 angles = ToAngles(Look(look));
    // The narrower the view, the smaller the error. If CFZR[0] is 60 and the view is 15, two
    // degrees become half a degree; otherwise he would miss widely through a scope.
    const float zoom = camera->mainCamera->fieldOfView / RemoteConfigManager::Config->CFZR[0];
    if (target) angles = angles + Vec3{error_.x, error_.y, 0} * zoom;
    // Turns by a share of the way that grows with the frame: a sixth at 60 frames a second, all of
    // it from 0.1 seconds on.
    camera->SteerTowards(angles, std::min(seconds * 10, 1.f));
    const auto stick = hud->object->GetBelow<VariableJoystick>();
    if (!stick) return;
    // The stick has to be taken hold of before it can lean.
    if (!Gameplay::Current->IsMoving) stick->onBeginDragCallback();
    stick->Lean(target ? Vec2{side_, 0.3f} : Vec2{0, 1});
}

void HudPlayer::Rest() {
    const auto& hud = GameplayUi::Instance;
    if (!hud) return;
    if (std::exchange(isFiring_, false)) hud->object->Call("Click_EndFire(1)");
    const auto stick = hud->object->GetBelow<VariableJoystick>();
    if (stick && Gameplay::Current->IsMoving) stick->onEndDragCallback();
}

/// The nearest enemy in view.
Ref<IPlayerInGameplay> HudPlayer::FindTarget() const {
    constexpr float farthest = 40;
    const auto& hero = Gameplay::Current->LocalPlayer;
    const Vec3 eye = hero->CenterPosition();
    const Vec3 ahead = CameraFollowPlayer::Instance->mainCamera->object->Forward();
    Ref<IPlayerInGameplay> target;
    float nearest = farthest;
    for (const auto& [name, player] : Gameplay::Current->Players) {
        // The comparison of teams leaves out the hero himself too.
        if (player->TeamId == hero->TeamId || player->LifeState != PlayerLifeState::Alive) continue;
        const Vec3 there = player->CenterPosition();
        const float distance = Length(there - eye);
        // Half is the cosine of 60 degrees, so he sees that far to each side. The line through the
        // ground is cast last, only for those near enough and in view.
        if (distance >= nearest || Dot(Unit(there - eye), ahead) < 0.5f ||
            Physics::CastLine(eye, there, {.layers = MaskOf(MatchLayer::Ground)}))
            continue;
        nearest = distance;
        target = player;
    }
    return target;
}

/// He steps from side to side, and misses a little.
void HudPlayer::Aim(float seconds, const Ref<IPlayerInGameplay>& target) {
    constexpr float misses = 2;  // degrees
    strafeFor_ -= seconds;
    // Side, error and weapon are kept for 0.5 to 1.2 seconds, so that he does not tremble or
    // change weapons in each frame. The time starts at zero, so the first call chooses at once.
    if (strafeFor_ > 0) return;
    strafeFor_ = Random::Between(0.5f, 1.2f);
    side_ = -side_;
    error_ = Random::InUnitCircle() * misses;
    if (target)
        TakeWeaponFor(Length(target->CenterPosition() - Gameplay::Current->LocalPlayer->CenterPosition()));
}

void HudPlayer::TakeWeaponFor(float distance) {
    // Kinds with the distance from which they are used, in rising preference: the last one that he
    // has and that fits wins. At distance 3 a pistol beats a knife, but a shotgun beats both; at
    // 20 an SMG goes before a sniper.
    static constexpr std::pair<SubItemType, float> choices[] = {
        {SubItemType::Knife, 0},   {SubItemType::Pistol, 2}, {SubItemType::Sniper, 15},
        {SubItemType::Shotgun, 0}, {SubItemType::SMG, 5},    {SubItemType::Machinegun, 0},
    };
    const auto slots = GameplayUi::Instance->object->Get<ItemSlots>();
    int best = -1;
    for (const auto& [kind, from] : choices) {
        const int weapon = distance >= from ? slots->FindWeapon(kind) : -1;
        if (weapon >= 0) best = weapon;
    }
    if (best >= 0) GameplayUi::Instance->SelectSlot(slots->SlotOfWeapon(best), false);
}

/// With a rifle he looks through the scope, and waits until the enemy is in its middle.
bool HudPlayer::IsReady(bool seesEnemy) {
    const auto& hud = GameplayUi::Instance;
    const auto& weapon = Gameplay::Current->LocalPlayer->CurrentWeapon;
    const bool hasScope = weapon && KindOf(weapon->subItemType).attack == Attack::Scope;
    const bool isZoomed = Gameplay::Current->CurrentZoomMode != ZoomMode::None;
    // The scope is put away when the enemy is lost or the weapon has none.
    if (isZoomed && !(hasScope && seesEnemy)) hud->SetZoomNone();
    if (!hasScope) return true;
    if (!isZoomed && seesEnemy) hud->object->Get<ActionControls>()->Click_Zoom();
    // Zooming in takes time, so the press above does not make him ready at once.
    return Gameplay::Current->ZoomState == CameraZoomState::Zoom && Gameplay::Current->IsAimOnEnemy;
}

Vec3 HudPlayer::ChooseWay(float seconds, std::optional<Vec3> goal) {
    const Vec3 place = Gameplay::Current->LocalPlayer->object->Position();
    replanIn_ -= seconds;
    // A goal may move, so the path to it is planned anew each second. Without one he keeps his
    // random point for 8 seconds, or until he gets there.
    if (way_.empty() || replanIn_ <= 0) {
        way_ = Navigation::FindPath(place,
                                    goal ? *goal : PatrolSetup::Instance->GetRandomGlobalPoint()->Position());
        replanIn_ = goal ? 1 : 8;
    }
    while (!way_.empty() && Length(Level(way_.front() - place)) < 0.7f) way_.erase(way_.begin());
    // Points nearer than 0.7 are done with; height does not count, so slopes do not hold him up.
    // If no path is left he runs straight ahead, and plans again in the next frame.
    return way_.empty() ? CameraFollowPlayer::Instance->mainCamera->object->Forward()
                        : Level(way_.front() - place);
}
