/*
 * Carries a thrown healing machine from its flight to its return to the pool. FixedUpdate moves it
 * along an arc until Fly meets ground that is flat enough; Land then registers it with Gameplay
 * and takes the position that the server has told, or sends its own if the owner plays on this
 * device. After that its health comes from the server's news and passes through SetHp, which calls
 * ResetModel below 1. The same object is thrown again later, so Initialize has to set back
 * whatever the last use has changed.
 */
#include "game/weapons/machine_heal.h"

#include <charconv>
#include <numbers>

#include "engine/data/lookup.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/pool_manager.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/skill_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/match/team_material.h"
#include "game/match/tell.h"
#include "game/weapons/hit_reports.h"

COMPONENT(MachineHeal, audioSource, flySpeed, gravity, maxSlopeAngle, speedDecreaseAfterCollision, model,
          ball, halo, highlightEffect, centerPoint, pointShowHpBar, pointShowDamage, capsuleCollider,
          healEffect)

namespace {

// The recovery of the skill at this level, rounded up: 1200.2 becomes 1201. Without a record of
// the skill it is 0.
int HealPool(int level) {
    const auto skill = GameData::SkillData.find(static_cast<int>(SkillType::Machine_Heal));
    if (skill == GameData::SkillData.end()) return 0;
    return static_cast<int>(
        std::ceil(skill->second->LevelInfo.at(level).Stats.at(SkillStatKey::Total_Hp_Recovery)));
}

}  // namespace

// ---- The throw

void MachineHeal::Initialize(const Ref<IPlayerInGameplay>& owner, int skillLevel, int machineId) {
    this->owner = owner;
    this->machineId = machineId;
    Hp = MaxHp = HealPool(skillLevel);
    OwnerName = owner->Nickname;
    TeamId = owner->TeamId;
    isOwnerLocal = owner->IsLocal();
    IsActive = isStopped = false;
    highlightEffect->isHighlighted = false;
    ball->SetActive(true);
    model->SetActive(false);
    model->SetLocalRotation({});
    capsuleCollider->SetEnabled(true);
    capsuleCollider->isTrigger = true;  // it is thrown from among people
    healEffect->SetActive(false);

    // A ReturnToPool still booked by ResetModel would take the machine away in the middle of its
    // new flight.
    CancelCalls(this);
    object->SetActive(true);
    // StartArc multiplies by this speed, so it has to be set first.
    currentSpeed = flySpeed.y;
    StartArc(object->Position(), object->Forward());
}

// The arc counts its time from its own start, so launchTime has to begin anew with each arc, after
// a bounce too.
void MachineHeal::StartArc(Vec3 from, Vec3 direction) {
    arc = {from, direction * currentSpeed, gravity};
    launchTime = Time::Now();
}

void MachineHeal::FixedUpdate() {
    // Three states: not stopped is in flight, stopped and active stands, stopped and not active
    // has fallen over and only waits for the pool.
    if (!isStopped) {
        Fly();
    } else if (IsActive) {
        BecomeSolidWhenFree();
        Hum();
    }
}

void MachineHeal::Fly() {
    // Taken from the time since the launch and not from the last position, so that errors of
    // single steps do not add up.
    const Vec3 next = arc.At(static_cast<float>(Time::Now() - launchTime));
    const Vec3 way = next - object->Position();
    // No way has no direction to face or to cast a ray along.
    if (Length(way) == 0) return;
    object->SetRotation(Look(way));
    const Hit hit =
        Physics::CastRay(object->Position(), way, Length(way), {.layers = MaskOf(MatchLayer::Ground)});
    if (!hit) {
        object->SetPosition(next);
    } else if (IsFlat(hit)) {
        Land(hit);
    } else {
        Bounce(hit);
    }
}

bool MachineHeal::IsFlat(const Hit& hit) const {
    constexpr float tolerance = 0.01f;
    // The angle between the normal and straight up: a normal.y of 0.5 is 60 degrees, too steep for
    // a maxSlopeAngle of 45. The clamp keeps a rounding error such as 1.0000001 from making acos
    // return NaN.
    const float slope = std::acos(std::clamp(hit.normal.y, -1.f, 1.f)) * 180 / std::numbers::pi_v<float>;
    return slope <= maxSlopeAngle + tolerance;
}

void MachineHeal::Bounce(const Hit& wall) {
    // With the default values 9 becomes 4.5, and the next bounce gives 3, because 2.25 lies below
    // the slowest speed.
    currentSpeed = std::clamp(currentSpeed * speedDecreaseAfterCollision, flySpeed.x, flySpeed.y);
    // Fly has just turned the object along its way, so its forward is the direction in which it
    // hit.
    StartArc(wall.point, Unit(Reflect(object->Forward(), wall.normal)));
}

// ---- On the ground

/// This device was told that it stands before it saw it fly.
bool MachineHeal::StandsAlready() const {
    // The id has to match as well, or an earlier machine of the same owner would count.
    const auto last = Lookup(Gameplay::Current->MachineHeals, OwnerName);
    return last && last->IsActive && last->machineId == machineId;
}

void MachineHeal::Land(const Hit& hit) {
    const bool hasOwnerLeft = !owner;
    if (hasOwnerLeft || StandsAlready()) return ReturnToPool();
    isStopped = IsActive = true;
    // A second back, so that nobody has to wait for the first healing.
    lastHealRequestTime = Time::Now() - 1;
    lastActiveSoundTime = Time::Now();
    ball->SetActive(false);
    model->SetActive(true);
    healEffect->SetActive(true);
    highlightEffect->isHighlighted = TeamId != Gameplay::Current->LocalTeamId;
    highlightEffect->color = OutlineOf(TeamId);
    highlightEffect->Refresh();
    object->SetPosition(hit.point);
    object->SetRotation(Look(Level(object->Forward())));
    // Before the server's position is applied: that may bring the health below 1, and ResetModel
    // then takes the machine off the register again.
    Gameplay::Current->RegisterMachineHeal(this);
    SoundManager::PlayOn(audioSource, SoundId::machine_heal_show);

    const auto told = Lookup(Gameplay::Current->MachineHealPositions, OwnerName);
    // The news came while it was still in flight here. There is nothing left to report then.
    if (told && told->I == machineId) return ApplyServerPosition(*told);
    if (!isOwnerLocal) return;
    Gameplay::Current->MachineHealPositions.erase(OwnerName);  // of his last one
    HitReports::Send(
        NetworkKey::PlaceMachineHeal,
        PlaceMachineHealRequest{.I = machineId, .P = CommonUtils::ParseVector3ToString(object->Position())});
}

void MachineHeal::BecomeSolidWhenFree() {
    if (!capsuleCollider->isTrigger) return;
    const float radius = capsuleCollider->radius;
    // The capsule runs between the centres of its two round ends: with radius 0.5 and height 2
    // they lie 0.5 and 1.5 above the ground. While a player stands in it, it stays a trigger, as a
    // solid one would hold him inside.
    const Capsule body{object->Position() + Vec3{0, radius, 0},
                       object->Position() + Vec3{0, capsuleCollider->height - radius, 0}, radius};
    if (!Physics::FindOverlap(body, {.layers = MaskOf(MatchLayer::PlayerMove)}))
        capsuleCollider->isTrigger = false;
}

void MachineHeal::Hum() {
    constexpr double seconds = 2;
    // Land sets the same clock, so the first hum comes two seconds after the landing sound.
    if (Time::Now() - lastActiveSoundTime < seconds) return;
    lastActiveSoundTime = Time::Now();
    SoundManager::PlayOn(audioSource, SoundId::machine_heal_active);
}

void MachineHeal::Update() {
    constexpr float degrees = 90;  // a second
    if (IsActive) halo->SetLocalRotation(halo->LocalRotation() * Turn({0, 1, 0}, degrees * Time::Delta()));
}

void MachineHeal::ResetModel() {
    IsActive = false;
    isStopped = true;
    healEffect->SetActive(false);
    model->SetLocalRotation(FromAngles({90, 0, 0}));
    capsuleCollider->SetEnabled(false);
    highlightEffect->isHighlighted = false;
    Gameplay::Current->UnregisterMachineHeal(this);
    // A second call starts the three seconds anew instead of booking a second return.
    CancelCalls(this);
    CallAfter(3, {this, &MachineHeal::ReturnToPool});
}

void MachineHeal::ReturnToPool() { PoolManager::ReturnPooledComponent(Ref<MachineHeal>(this)); }

// ---- What the server tells

void MachineHeal::ApplyServerPosition(const MachineHealPlacedNews& landed) {
    // News of another machine of the same owner must not move this one.
    if (landed.I != machineId) return;
    object->SetPosition(
        CommonUtils::ParseStringToVector3(landed.P, PositionParseSite::MachineHealSyncPosition));
    // The new place may be among players, so it has to wait again until it is free.
    capsuleCollider->isTrigger = true;
    MaxHp = landed.H;
    // With H at 8000 and U at 1500, 6500 are left.
    SetHp(MaxHp - landed.U);
    Gameplay::Current->MachineHealPositions.erase(OwnerName);
}

void MachineHeal::ApplyDamage(const std::string& hp, const Ref<IPlayerInGameplay>& shooter) {
    int left = 0;
    // Text that does not start with a number leaves 0, and the machine falls over.
    std::from_chars(hp.data(), hp.data() + hp.size(), left);
    const bool isOwnHit = shooter && shooter->IsLocal();
    if (isOwnHit && shooter->TeamId != TeamId)
        Tell(&GameplayUi::ShowHitIndicatorAt, pointShowDamage, Hp - left, false, false);
    SetHp(left);
}

void MachineHeal::ApplyHealResult(const Ref<IPlayerInGameplay>& healed, const MachineHealedNews& result) {
    healed->HealByMachine(result.HP);
    SetHp(result.HE);
}

void MachineHeal::SetHp(int hp) {
    Hp = hp;
    if (Hp < 1) ResetModel();
}

void MachineHeal::MarkHealRequest() { lastHealRequestTime = Time::Now(); }
// All who stand around it ask in the same frame, bots too: the first must not take the turn of the others.
bool MachineHeal::CanRequestHeal() const {
    const double since = Time::Now() - lastHealRequestTime;
    // Marked at 10.0, it still allows others at 10.0, refuses at 10.5 and allows again at 11.0.
    return since == 0 || since >= 1;
}
