/*
 * Turns a bot's aim, picks the weapon in its hands and fires it. Read has to come first, since it
 * finds the weapon indices and distances that BeginLife and the fight rely on. FaceTarget or
 * LookAhead then moves the aim a little with each call, and TryFire shoots along that aim rather
 * than straight at the target, so it waits until the two nearly agree. In a fight, weapons change
 * through ChangeWeapon, which sets weaponReadyTime; firing and the next change both wait for it.
 */
#include "game/bots/bot_weapons.h"

#include "engine/data/random.h"
#include "engine/physics/physics.h"
#include "engine/time/time.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/core/firebase_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/match/match_layers.h"
#include "game/weapons/character_weapon_in_gameplay.h"

COMPONENT(BotWeapons, aimVisualize, groundLayer)

namespace {

bool IsForCloseCombat(const WeaponKind& kind) {
    return kind.isForNearTargets || kind.attack == Attack::Blade;
}

}  // namespace

void BotWeapons::OnCreated() {
    bot = object->Get<BotController>();
    brain = object->Get<BotBrain>();
}

// The strafe distance is multiplied in place, so a second call would scale it again. From 2 it
// becomes 4 with one weapon for near targets, and 1.6 if the bot is also a beginner.
void BotWeapons::Read() {
    for (const auto& weapon : bot->Weapons) {
        const auto& kind = KindOf(weapon->subItemType);
        // A missing entry is only reported; BotTuning::HitProbability then answers 0.5.
        if (!brain->Tuning().HitProbabilities.contains(weapon->subItemType)) {
            const auto text = "Not contains key: " + std::to_string(static_cast<int>(weapon->subItemType));
            FirebaseManager::LogErrorWithKey("Bot hitProbability", text, "", "", 1);
        }
        if (kind.isMain) MainWeaponIndex = weapon->WeaponIndex;
        if (!IsForCloseCombat(kind)) continue;
        // With several close weapons the last one in the list sets the index, the shield flag and
        // the range.
        CloseWeaponIndex = weapon->WeaponIndex;
        CloseWeaponIsShield = bool(weapon->ShieldPoint());
        distanceRangeClose = weapon->Item->RE;
        if (kind.isForNearTargets) strafeDistance_Close *= 2;
    }
    if (brain->Tuning().noobMode) strafeDistance_Close *= 0.4f;
    DrawAimFollowSpeed();
}

void BotWeapons::BeginLife() {
    CloseCombatMode = false;
    // The aim starts ahead of the body, so MoveAim has a direction to turn from.
    aim = bot->CenterPosition() + object->Forward() * 5;
    for (const auto& weapon : bot->Weapons) weapon->object->SetActive(false);
    // Not by ChangeWeapon, which would refuse a weapon whose index is already current or a change
    // that comes too early.
    if (!bot->Weapons.empty()) TakeInHand(MainWeaponIndex, true);
}

// ---- Where it looks

void BotWeapons::FaceTarget(Vec3 target) {
    TurnTo(target);
    MoveAim(target, AimFollowSpeed);
}

void BotWeapons::LookAhead() {
    const Vec3 way = bot->Movement()->Way();
    if (way != Vec3()) {
        // Walking forgets the view, so a sniper looks for a new one at its next stop. While it
        // stands the view is kept, which saves casting the rays again.
        lookout = {};
    } else if (brain->IsSniper() && lookout == Vec3()) {
        lookout = FindLongestView();
    }
    const Vec3 ahead = way != Vec3() ? way : lookout != Vec3() ? lookout : object->Forward();
    const Vec3 point = bot->CenterPosition() + ahead * 5;
    TurnTo(point);
    MoveAim(point, 3);
}

void BotWeapons::TurnToAim() {
    // The marker's place is read before the turn and written back after it, so that only the body
    // turns.
    const Vec3 place = aimVisualize->Position();
    TurnTo(place);
    aimVisualize->SetPosition(place);
}

/// Of some directions towards the middle of the map.
Vec3 BotWeapons::FindLongestView() const {
    constexpr float widest = 80, step = 20;  // degrees
    // The middle of the map is taken to be the world's origin.
    const Vec3 eye = bot->CenterPosition(), middle = Unit(-Level(eye));
    Vec3 best = middle;
    float farthest = 0;
    for (float angle = -widest; angle <= widest; angle += step) {
        const Vec3 way = Turn({0, 1, 0}, angle) * middle;
        const Hit wall = Physics::CastRay(eye, way, 100, {.layers = groundLayer});
        const float distance = wall ? wall.distance : 100;
        // Of equally long views the first one stays: if all are open to 100, the one at -80
        // degrees wins.
        if (distance > farthest) farthest = distance, best = way;
    }
    return best;
}

void BotWeapons::TurnTo(Vec3 point) {
    constexpr float turning = 3;
    const Vec3 way = Level(point - object->Position());
    // A point straight above or below gives no direction to turn to.
    if (Length(way) < 0.01f) return;
    // The cap keeps a long frame from turning past the goal: at 0.02 seconds it turns 6% of the
    // rest, from a third of a second on all of it.
    object->SetRotation(Mix(object->Rotation(), Look(way), std::min(turning * Time::Delta(), 1.f)));
}

// Round itself, also to what is behind it: straight ways lead through its body, which would bend for them.
void BotWeapons::MoveAim(Vec3 point, float speed) {
    const float share = std::min(speed * Time::Delta(), 1.f);
    const Vec3 eye = bot->CenterPosition(), from = aim - eye, to = point - eye;
    // Direction and distance are blended apart. With a share of 0.1, an aim 5 away that goes to a
    // point 15 away is 6 away after this step.
    aim = eye + Mix(Look(from), Look(to), share) * Vec3{0, 0, Mix(Length(from), Length(to), share)};
    aimVisualize->SetPosition(aim);
}

void BotWeapons::DrawAimFollowSpeed() {
    AimFollowSpeed = Random::Between(brain->Tuning().AimFollowSpeedMin, brain->Tuning().AimFollowSpeedMax);
}

// ---- What it holds

// Nobody waits for an empty weapon while another one is loaded; while none is, it loads the one in its hands.
void BotWeapons::UpdateCloseCombat() {
    if (!bot->CurrentWeapon) return;
    constexpr double shortest = 0.8;  // else it juggles them before an enemy at the edge of their reach
    // A loaded weapon stays for 0.8 seconds after it is ready; an empty one skips this wait.
    if (bot->CurrentWeapon->Ammo > 0 && Time::Now() < weaponReadyTime + shortest) return;
    const auto& target = brain->Target();
    // Who steps to and fro at the border does not make it change weapons all the time.
    const float reach = distanceRangeClose * (CloseCombatMode ? 1.4f : 1.f);
    // With a range of 3, close combat starts at 3 and ends beyond 4.2.
    const bool isNear = target && reach >= target->FlatDistance;
    CloseCombatMode = isNear && bot->Weapons[CloseWeaponIndex]->Ammo > 0;
    if (CloseCombatMode) {
        ChangeWeapon(CloseWeaponIndex);
    } else if (CurrentWeaponIndex == CloseWeaponIndex || bot->CurrentWeapon->Ammo < 1) {
        // Coming from the close weapon it takes the main one even if that is empty. An empty
        // ranged weapon stays in hand when no other is loaded.
        SelectRangedWeapon(CurrentWeaponIndex == CloseWeaponIndex);
    }
}

void BotWeapons::RaiseShield() {
    if (CloseWeaponIsShield) ChangeWeapon(CloseWeaponIndex);
}

void BotWeapons::SelectRangedWeapon(bool usesMain) {
    for (const auto& weapon : bot->Weapons) {
        // List order decides, not the main weapon. If the first loaded one is already in hand,
        // ChangeWeapon does nothing.
        if (weapon->Ammo > 0 && !IsForCloseCombat(KindOf(weapon->subItemType)))
            return ChangeWeapon(weapon->WeaponIndex);
    }
    if (usesMain) ChangeWeapon(MainWeaponIndex);
}

// It finishes one change before the next: its targets may come and go in between.
void BotWeapons::ChangeWeapon(int index) {
    const bool isOther = index != CurrentWeaponIndex && index < std::ssize(bot->Weapons);
    // A refused change is dropped, not queued; the caller has to ask again.
    if (!isOther || bot->LifeState != PlayerLifeState::Alive || Time::Now() < weaponReadyTime) return;
    // This comes first, because the lines below read the new weapon from bot->CurrentWeapon.
    TakeInHand(index, false);
    bot->CurrentWeapon->OnEquip();
    const int milliseconds =
        RCD::ForWeapon(RemoteConfigManager::Config->TLFCW, bot->CurrentWeapon->subItemType);
    weaponReadyTime = Time::Now() + milliseconds / 1000.0;
}

void BotWeapons::TakeInHand(int index, bool isSkipAnimationChangeWeapon) {
    CurrentWeaponIndex = index;
    bot->Hold(bot->Weapons[index], isSkipAnimationChangeWeapon);
    constexpr float unlimited = 100;
    const auto& weapon = bot->CurrentWeapon;
    const float range = weapon->Item->RE;
    // Scoped weapons, and those whose data give practically no range, count as reaching 100.
    WeaponRange = KindOf(weapon->subItemType).attack == Attack::Scope || range <= 0.1f ? unlimited : range;
    keepDistance = RCD::ForWeapon(RemoteConfigManager::Config->BKDFW, weapon->subItemType);
}

// ---- How it shoots

bool BotWeapons::TryFire() {
    // True means only that nothing blocks the way, not that a shot was fired: turning, changing
    // and reloading return it too. Since those are tested before the rays, false comes only from a
    // bot that could shoot now.
    const auto& target = brain->Target();
    const auto& weapon = bot->CurrentWeapon;
    if (!target || !weapon || bot->IsSpinning) return true;
    const Vec3 eye = bot->CenterPosition(), way = target->Position - eye;
    constexpr float nearlyAhead = 0.94f;  // within 20 degrees: nobody shoots before he has turned round
    if (Dot(Unit(aim - eye), Unit(way)) < nearlyAhead) return true;
    if (Time::Now() < weaponReadyTime || weapon->Ammo < 1 || !weapon->CanShoot()) return true;
    // In close combat neither walls nor friends are checked.
    if (!CloseCombatMode) {
        if (!HasClearShot(target->Position)) return false;
        // This second ray follows the present aim, not the line to the target, and stops short of
        // it: for a target 10 away it tests 9.5.
        constexpr float near = 0.5f;  // what lies beside him
        // Its aim may still be on its way round a corner.
        if (Physics::CastRay(eye, Unit(aim - eye), Length(way) - near, {.layers = groundLayer})) return true;
    }
    Shoot();
    return true;
}

/// Neither a wall nor a friend is in between.
bool BotWeapons::HasClearShot(Vec3 target) const {
    const Vec3 eye = bot->CenterPosition(), way = target - eye;
    if (Physics::CastLine(eye, target, {.layers = groundLayer})) return false;
    constexpr float width = 0.25f;  // a burst spreads
    // Only the first body met counts, and the bot's own is left out. A body that belongs to no
    // player does not block.
    const Hit body = Physics::CastSphere(eye, width, Unit(way), Length(way),
                                         {.layers = MaskOf(MatchLayer::PlayerBody), .except = object});
    const auto player = body ? body.collider->object->GetAbove<IPlayerInGameplay>() : nullptr;
    return !player || player->TeamId != bot->TeamId;
}

void BotWeapons::Shoot() {
    // A copy, not a reference: SelectRangedWeapon below may put another weapon into
    // bot->CurrentWeapon, while the rest still deals with the one that fired.
    const auto weapon = bot->CurrentWeapon;
    const auto& kind = KindOf(weapon->subItemType);
    bot->PlayShot();
    DrawAimFollowSpeed();
    // About every second scoped shot sends a sniper on to another place.
    if (kind.attack == Attack::Scope && brain->IsSniper() && Random::Between(0.f, 1.f) < 0.5f)
        brain->MoveToNextGuardPoint();

    const auto shot = weapon->ShootBot(0, AimWithError());
    // Without directions nothing was fired, so there is no sound and no reload.
    if (shot.directions.empty()) return;
    if (shot.sound) bot->PlayClip(*shot.sound, shot.sound->audioClipDefault, shot.sound->volumeDefault);
    weapon->OnOutOfAmmo();
    if (weapon->Ammo < 1 && !CloseCombatMode) SelectRangedWeapon(false);
    // After a change this already acts on the new weapon.
    StopShooting();
    // The reload is shown only if the empty weapon is still in hand, as when no other one is
    // loaded.
    if (weapon == bot->CurrentWeapon && weapon->Ammo < 1)
        bot->Animation()->PlayReload(weapon->subItemType, weapon->ReloadDuration);
}

Vec3 BotWeapons::AimWithError() const {
    const auto& tuning = brain->Tuning();
    const auto kind = bot->CurrentWeapon->subItemType;
    // At a probability of 0.8, four shots in five go exactly along the aim. As the aim trails
    // behind the target, even these can miss one that moves.
    if (Random::Between(0.f, 1.f) <= tuning.HitProbability(kind)) return aim;
    return aim + tuning.DrawAimError() * KindOf(kind).botError;
}

void BotWeapons::StopShooting() {
    const auto& weapon = bot->CurrentWeapon;
    if (!weapon) return;
    bot->Animation()->SetAiming(false);
    bot->Animation()->PlayShoot(weapon->subItemType, false, 0, 1, weapon->weaponStyle);
}
