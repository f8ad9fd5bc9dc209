// What a bot does besides: it dodges, and shows what skills have done to it.
#include "engine/data/random.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/bots/bot_controller.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"

// ---- Dodging

Routine BotController::DodgeRoutine() {
    // The first pass does not wait; each later one waits for the pause drawn in the pass before.
    // In flight no new pause is drawn: the old one is waited out again until the bot is down.
    float pause = 0;
    while (LifeState == PlayerLifeState::Alive) {
        co_await Seconds(pause);
        if (IsFlying()) {
            co_await NextFrame();
            continue;
        }
        pause = Random::Between(botConfig.ARMN, botConfig.ARMX);
        const float chance = Random::Between(0.f, 1.f);
        if (currentState == BotState::Fighting) {
            // NearWall rules out the jump; otherwise the odds are even.
            chance < 0.5f || NearWall ? Spin(false) : Jump();
        } else if (currentState != BotState::Patrol) {
            chance < 0.9f ? Spin(true) : Jump();
        }
    }
}

void BotController::Spin(bool isVertical) {
    if (CloseCombatMode) return;
    // The hint is used up even when the checks below refuse the spin.
    NearWall = false;
    constexpr float sameHeight = 2;
    // This compares heights only: with the bot at 0 and its target at 3 there is no spin. Without
    // a target it is false, and SpinRoutine gives up instead.
    const bool isFar =
        CurrentTarget && std::abs(CurrentTarget->Position.y - object->Position().y) > sameHeight;
    if (IsFlying() || SpinDelay || isFar || LifeState != PlayerLifeState::Alive) return;
    SpinRoutine(isVertical || currentState == BotState::Chase_Enemy);
}

Task<> BotController::SpinRoutine(bool isVertical) {
    const bool isForward = ApproachSign >= 0 || currentState == BotState::Chase_Enemy;
    // The way is in the bot's own axes, z ahead and x to the right. The angle gives the animation
    // the same direction: 0 ahead, -180 back, 90 right, -90 left.
    const Vec3 way =
        isVertical ? Vec3{0, 0, isForward ? 1.f : -1.f} : Vec3{StrafeSide >= 0 ? 1.f : -1.f, 0, 0};
    const int angle = isVertical ? (isForward ? 0 : -180) : (StrafeSide >= 0 ? 90 : -90);
    const auto place = FindFreePoint(object->Rotation() * way, 5);
    // Leaving here also skips the chance of a jump at the end.
    if (!place || !CurrentTarget) co_return;
    // A fighting bot spins only to where the ground layer does not hide its target; a chasing one
    // goes regardless.
    const bool seesTarget = !Physics::CastLine(*place, CurrentTarget->Position, {.layers = groundLayer});
    if (currentState == BotState::Chase_Enemy || (currentState == BotState::Fighting && seesTarget)) {
        // IsSpinning lasts for the half second of the dash and keeps BotWeapons::TryFire from
        // shooting. SpinDelay lasts a second longer, so the next spin can start 1.5 seconds after
        // this one at the earliest.
        SpinDelay = IsSpinning = true;
        DashToPoint(*place);
        animationController->SetSpinning(true, static_cast<float>(angle));
        co_await Seconds(0.5f);
        animationController->SetSpinning(false, static_cast<float>(angle));
        IsSpinning = false;
        co_await Seconds(1);
        SpinDelay = false;
    }
    // This is reached with or without a dash; after one it comes 1.5 seconds later.
    if (Random::Between(0.f, 1.f) <= 0.3f) Jump();
}

std::optional<Vec3> BotController::FindFreePoint(Vec3 direction, float distance) const {
    const Hit wall = Physics::CastRay(CenterPosition(), direction, distance, {.layers = groundLayer});
    if (!wall) return CenterPosition() + direction * distance;
    // Of a distance of 5, a wall nearer than 1 leaves no room, while one at 3 gives the point
    // where the ray meets it.
    return wall.distance < distance * 0.2f ? std::nullopt : std::optional(wall.point);
}

void BotController::DashToPoint(Vec3 point) {
    if (botAgent->IsOnLink()) return;
    botAgent->speed = NetworkManager::PlayerData->RO;
    botAgent->acceleration = 100;
    SetDestination(point);
    // The delay equals the half second that SpinRoutine shows the spin; without this call the dash
    // speed would stay.
    CallAfter(0.5f, {this, &BotController::RestoreRunSpeed});
}

// ---- Buffs and debuffs. Each kind runs once; another one begins anew.

void BotController::ApplyBuff(BuffType type, float value) {
    EndBuff(type);
    // What the value means depends on the type: hit points for Tenacity, seconds for Gallop,
    // shield points for Shield. Weaken and Poison ignore it.
    switch (type) {
        case BuffType::Debuff_Weaken_Point:
            PlaySound(SoundId::use_skill_weak_point);
            buffRoutines[type] = ShowFor(3, playerEffects->weakenFx);
            break;
        case BuffType::Debuff_Poison:
            buffRoutines[type] = PoisonRoutine();
            break;
        case BuffType::Buff_Tenacity:
            SetHp(value);
            // Exactly half is not low enough: with a MaxHp of 100 the effect shows at 49 but not
            // at 50.
            PlayerEffects::Show(playerEffects->tenacityFx, Hp < static_cast<float>(MaxHp) / 2);
            break;
        case BuffType::Buff_Gallop:
            buffRoutines[type] = GallopRoutine(value);
            break;
        case BuffType::Buff_Shield:
            MaxShieldHp = static_cast<int>(value);
            ShieldHp = static_cast<float>(MaxShieldHp);
            PlaySound(SoundId::use_skill_shield);
            buffRoutines[type] = ShieldRoutine();
            break;
        default:
            break;
    }
}

Routine BotController::ShowFor(float seconds, Ref<Object> effect) {
    PlayerEffects::Restart(effect);
    co_await Seconds(seconds);
    PlayerEffects::Show(effect, false);
}

Routine BotController::PoisonRoutine() {
    PlayerEffects::Restart(playerEffects->poisonFx);
    // The end is tested before each sound, so it plays at about 0, 2, 4, 6, 8 and 10 seconds. This
    // routine only shows and sounds the poison; it takes no hit points.
    for (const double end = Time::RealNow() + 12; Time::RealNow() < end;) {
        PlaySound(SoundId::use_skill_poison);
        co_await Seconds(2);
    }
    PlayerEffects::Show(playerEffects->poisonFx, false);
}

Routine BotController::GallopRoutine(float seconds) {
    PlayerEffects::Show(playerEffects->gallopFx, true);
    botAgent->speed = RemoteConfigManager::Config->MGS;
    co_await Seconds(seconds);
    PlayerEffects::Show(playerEffects->gallopFx, false);
    RestoreRunSpeed();
}

Routine BotController::ShieldRoutine() {
    PlayerEffects::Restart(playerEffects->gunnerShieldFx);
    co_await Seconds(10);
    // The time limit holds even if ShieldHp is not used up by then.
    LoseShield();
}
