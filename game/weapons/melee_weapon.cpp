/*
 * Carries out a blow: it shows the trail and the sound at once, then a frame later looks for
 * everyone in reach and reports the hits. StrikeAsync goes through the players and, for the local
 * owner, the healing machines of the match. Reaches settles distance, angle and walls, and
 * FindCover then settles whether a shield takes the blow. A remote blow is only replayed, without
 * a search for victims.
 */
#include "game/weapons/melee_weapon.h"

#include <numbers>

#include "engine/physics/physics.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/sound_manager.h"
#include "game/data/match_records.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/hit_reports.h"
#include "game/weapons/machine_heal.h"

COMPONENT(MeleeWeapon, slash)

void MeleeWeapon::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) {
    CharacterWeaponInGameplay::Initialize(owner, item, index);
    attackRange = item->RS;
    // A blow takes nothing from Ammo, so this one round stays.
    MagazineSize = Ammo = 1;
}

WeaponShot MeleeWeapon::ShootLocal(int) {
    static constexpr Vec3 nowhere[1];  // others need to hear of the blow, not of its direction
    StrikeAsync();
    PlaySlash();
    return {nowhere, SoundManager::Find(shootSound)};
}

Shared<SoundData> MeleeWeapon::ReplayRemoteShot(const Ref<Object>&, std::span<const Vec3>, int) {
    PlaySlash();
    return SoundManager::Find(shootSound);
}

void MeleeWeapon::PlaySlash() {
    constexpr double seconds = 0.4;
    // A new blow during the trail moves its end, so the trail goes on without a gap.
    slashEnd = Time::Now() + seconds;
}

void MeleeWeapon::Update() {
    if (slash) slash->SetEnabled(Time::Now() < slashEnd);
}

Task<> MeleeWeapon::StrikeAsync() {
    MarkShot();
    co_await NextFrame();
    // The owner may have gone during the frame of waiting, so he is tested only now.
    if (!owner || !HitReports::AreSentFor(*owner)) co_return;
    StrikePlayers();
    // Bots do not strike machines.
    if (owner->IsLocal()) StrikeMachines();
}

void MeleeWeapon::StrikePlayers() const {
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player == owner || player->LifeState != PlayerLifeState::Alive) continue;
        if (!Reaches(player)) continue;
        const Vec3 target = player->CenterPosition();
        // A shield in between takes the whole blow: TellHit is not called. One of the same team
        // also covers, but then only the effect is prepared.
        if (const Hit cover = FindCover(target)) {
            if (player->TeamId != owner->TeamId) {
                HitReports::TellStopped(-1, "", player->Nickname, BodyPart::Shield);
                player->PlayHitReaction();
            }
            PrepareEffect(cover);
        } else {
            TellHit(*player, HitKind::Plain);
            // This line only finds the point and the normal for the effect; the hit has been told
            // already.
            PrepareEffect(Physics::CastLine(
                AttackOrigin(), target,
                {.layers = MaskOf(MatchLayer::PlayerMove), .except = owner->RootTransform()}));
        }
    }
}

void MeleeWeapon::StrikeMachines() const {
    for (const auto& [name, machine] : Gameplay::Current->MachineHeals) {
        if (machine && machine->IsActive && Reaches(machine->CenterPosition(), false))
            HitReports::TellMachineHit(*owner, *machine, WeaponIndex, -1, AttackOrigin());
    }
}

Vec3 MeleeWeapon::AttackOrigin() const { return owner->CenterPosition(); }

bool MeleeWeapon::Reaches(const Ref<IPlayerInGameplay>& player) const {
    // Only the local owner has a crosshair on this device, so a bot never gets the benefit of the
    // aimed player.
    const bool isAimedAt = owner->IsLocal() && player == Gameplay::Current->AimedPlayer;
    return Reaches(player->CenterPosition(), isAimedAt);
}

// The crosshair lies beside the player: to bring it onto somebody close by, he turns far past him. Whoever is
// nearer than it lies can never be brought there.
bool MeleeWeapon::Reaches(Vec3 target, bool isAimedAt) const {
    constexpr float beside = 0.95f;  // metres
    const Vec3 way = target - AttackOrigin();
    // Somebody 0.8 away is met at 100 degrees to the side; at 1.5 he is not, unless he is aimed
    // at.
    const float widest = Length(way) < beside ? 120 : 60;  // degrees to each side
    if (Length(way) > attackRange) return false;
    // The clamp below is needed because rounding can push this a little past 1, where acos gives
    // NaN.
    const float cosine = Dot(Unit(way), owner->CenterPoint->Forward());
    const float angle = std::acos(std::clamp(cosine, -1.f, 1.f)) * 180 / std::numbers::pi_v<float>;
    // Being aimed at replaces only the angle; range and walls still count. Two centres in the same
    // place have no direction between them, so that passes as ahead.
    const bool isAhead = isAimedAt || Length(way) < 1e-5f || angle <= widest + 1e-3f;
    return isAhead && !Physics::CastLine(AttackOrigin(), target, {.layers = MaskOf(MatchLayer::Ground)});
}

Hit MeleeWeapon::FindCover(Vec3 target) const {
    return Physics::CastLine(AttackOrigin(), target,
                             {.layers = MaskOf(MatchLayer::Shield), .except = object});
}

void MeleeWeapon::TellHit(const IPlayerInGameplay& victim, HitKind kind) const {
    const Vec3 target = victim.CenterPosition();
    HitReports::TellPlayerHit(*owner, victim,
                              {.W = WeaponIndex,
                               .I = -1,
                               .SP = CommonUtils::ParseVector3ToString(target),
                               .B = BodyPart::Whole,
                               .D = Length(target - AttackOrigin()),
                               .F = kind});
}

// The animation of the blow shows it when it arrives.
void MeleeWeapon::PrepareEffect(const Hit& hit) const {
    // An empty hit has no point to show, so the line cast above may miss without harm.
    if (hit && EffectController::Instance)
        EffectController::Instance->PlayMeleeHitPlayer(hit.point, hit.normal, IsKnife(), true);
}
