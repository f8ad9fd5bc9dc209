/*
 * Runs a thrown snare from its reset to its return to the pool. Initialize starts an arc that
 * Update follows through Fly; at the ground Land registers the snare and has Arm called after a
 * delay, and an explosion gives the object back. Only the owner's device reports the landing,
 * watches for enemies and reports the explosion. The server's position may be known before the
 * snare has landed here; it then waits in SnarePositions under the owner's name, and snareId tells
 * whether it belongs to this throw.
 */
#include "game/weapons/snare.h"

#include "engine/data/lookup.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/pool_manager.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/match/team_material.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/hit_reports.h"

COMPONENT(Snare, flySpeed, gravity, snareRenderers, highlightEffect, pointShowHpBar, boxCollider,
          warningEffect, particle_explosionRadius, damageRadius)

static constexpr float near = 3, far = 6;  // where enemies trigger it, and where they see it

void Snare::OnCreated() {
    // A copy for this snare, as its opacity and team picture must not show on others that use the
    // same material.
    material = Share(Material(*snareRenderers.at(0)->Materials().at(0)));
    material->switches += " DITHERED";
    for (const auto& renderer : snareRenderers) renderer->SetMaterial(material);
}

// ---- The throw

void Snare::Initialize(const Ref<IPlayerInGameplay>& owner, int snareId) {
    // A pooled object may still carry its last throw, so state, visibility and material are set
    // anew here.
    this->owner = owner;
    this->snareId = snareId;
    OwnerName = owner->Nickname;
    TeamId = owner->TeamId;
    isOwnerLocal = owner->IsLocal();
    isEnemy = TeamId != Gameplay::Current->LocalTeamId;
    IsActive = isStopped = isFalling = false;
    boxCollider->SetActive(false);
    warningEffect->SetActive(false);
    object->SetActive(true);
    highlightEffect->isHighlighted = isEnemy;
    highlightEffect->color = OutlineOf(TeamId);
    highlightEffect->intensity = 1;
    material->Set("_Opacity", 1);
    material->Set("_AlbedoTexture", TeamMaterial(TeamId)->GetTexture("_MainTex"));
    for (const auto& renderer : snareRenderers) renderer->castsShadow = !isEnemy;  // it would give it away
    throwPosition = object->Position();
    StartArc(object->Forward() * flySpeed);
}

void Snare::StartArc(Vec3 velocity) {
    arc = {object->Position(), velocity, gravity};
    launchTime = Time::Now();
}

void Snare::Update() {
    if (!Gameplay::Current->IsPlaying()) return;
    if (isEnemy) HideFromFar();
    if (!isStopped) {
        Fly();
    } else if (IsActive && isOwnerLocal) {
        LookForEnemies();
    }
}

// Straight ahead at first; from its greatest distance on, or where the map ends in the air, it drops.
void Snare::Fly() {
    // The place follows from the time since launch, and the ray covers the whole step, so that a
    // slow frame does not carry the snare through the ground.
    const Vec3 next = arc.At(static_cast<float>(Time::Now() - launchTime));
    const Vec3 way = next - object->Position();
    // Without a step there is no direction to cast or look along.
    if (Length(way) == 0) return;
    // While it falls the sky no longer counts, or meeting it again would start the fall anew.
    const auto stops = isFalling ? MaskOf(MatchLayer::Ground) : MaskOf(MatchLayer::Ground, MatchLayer::Sky);
    if (const Hit hit = Physics::CastRay(object->Position(), way, Length(way), {.layers = stops})) {
        const bool isGround = hit.collider->layer == static_cast<int>(MatchLayer::Ground);
        return isGround ? Land(hit) : Drop();
    }
    object->SetPosition(next);
    // LieOn has set it level for the fall; turning it along its way would point it downwards.
    if (isFalling) return;
    object->SetRotation(Look(way));
    if (Length(next - throwPosition) >= RemoteConfigManager::Config->MRDS) Drop();
}

void Snare::Drop() {
    isFalling = true;
    LieOn({0, 1, 0});
    StartArc({});
}

// ---- Where it lies

void Snare::LieOn(Vec3 up) {
    // Keeps the heading but takes out its part along up, which must have length 1. Facing (0,
    // -0.6, 0.8) on level ground leaves (0, 0, 0.8). A snare that faces almost straight along up
    // has no heading left and gets one across it.
    const Vec3 forward = object->Forward();
    const Vec3 along = forward - up * Dot(forward, up);
    object->SetRotation(Look(Length(along) > 0.01f ? along : Cross(up, {1, 0, 0}), up));
}

/// This device was told that it lies there before it saw it fly.
bool Snare::LiesAlready() const {
    const auto last = Lookup(Gameplay::Current->Snares, OwnerName);
    return last && last != this && last->snareId == snareId;
}

void Snare::Land(const Hit& ground) {
    const bool hasOwnerLeft = !owner;
    if (hasOwnerLeft || LiesAlready()) return PoolManager::ReturnPooledComponent(Ref<Snare>(this));
    isStopped = true;
    object->SetPosition(ground.point);
    LieOn(ground.normal);
    pointShowHpBar->Parent()->SetRotation({});
    CallAfter(1, {this, &Snare::Arm});
    Gameplay::Current->RegisterSnare(this);

    const auto told = Lookup(Gameplay::Current->SnarePositions, OwnerName);
    // The server has already told where this throw lies, so its place wins and nothing is sent.
    if (told && told->I == snareId) return ApplyServerPosition(*told);
    if (!isOwnerLocal) return;
    Gameplay::Current->SnarePositions.erase(OwnerName);  // of his last one
    HitReports::Send(NetworkKey::PlaceSnare,
                     PlaceSnareRequest{.I = snareId,
                                       .P = CommonUtils::ParseVector3ToString(ground.point),
                                       .R = CommonUtils::ParseVector3ToString(ground.normal)});
}

void Snare::ApplyServerPosition(const SnarePlacedNews& landed) {
    if (landed.I != snareId) return;
    object->SetPosition(CommonUtils::ParseStringToVector3(landed.P, PositionParseSite::SnareSyncPosition1));
    // The normal went through text, which may have rounded it, and LieOn needs a length of 1.
    LieOn(Unit(CommonUtils::ParseStringToVector3(landed.R, PositionParseSite::SnareSyncPosition2)));
    Gameplay::Current->SnarePositions.erase(OwnerName);
}

void Snare::Arm() {
    IsActive = true;
    boxCollider->SetActive(true);
    warningEffect->SetActive(true);
    highlightEffect->isHighlighted = isEnemy;
}

void Snare::HideFromFar() {
    const auto& self = Gameplay::Current->LocalPlayer;
    if (!self) return;
    const float distance = Length(self->CenterPosition() - object->Position());
    // Up to a distance of 3 share is 0, from 6 on it is 1. At 4 it is 1/3, so the outline's
    // intensity becomes 2/3 and the opacity 1/3.
    const float share = std::clamp((distance - near) / (far - near), 0.f, 1.f);
    highlightEffect->intensity = 1 - share;
    material->Set("_Opacity", (1 - share) / 2);
    warningEffect->SetActive(IsActive && distance <= far);
}

void Snare::LookForEnemies() {
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player->LifeState != PlayerLifeState::Alive || player->TeamId == TeamId) continue;
        // One enemy is enough, and after Deactivate the snare has gone back to its pool, so the
        // loop must end here.
        if (Length(player->CenterPosition() - object->Position()) <= near) return Deactivate();
    }
}

// ---- The end

// Back in its pool nothing may arm or find it.
void Snare::OnDisabled() {
    // Arm may still be waiting; if the snare were thrown again before then, it would be armed in
    // flight.
    CancelCalls(this);
    IsActive = false;
    Gameplay::Current->UnregisterSnare(this);
}

void Snare::Deactivate() {
    if (!IsActive) return;
    // Cleared first, so that a second call finds nothing to explode.
    IsActive = false;
    Explode();
}

// Here it may have landed later, and not be armed yet.
bool Snare::HasId(std::int64_t id) {
    if (id != snareId) return false;
    Explode();
    return true;
}

void Snare::Explode() {
    // Sent from one device, so that the explosion is reported once; the others only show the
    // effect. The owner may have left by now.
    if (isOwnerLocal && owner) {
        HitReports::TellExplosion(*owner,
                                  {.center = object->Position(),
                                   .radius = damageRadius,
                                   .weapon = noWeapon,
                                   .cover = {HitKind::BySnare, HitKind::BesideSnare, HitKind::BehindGround},
                                   .reachesMachines = false});
        HitReports::Send(NetworkKey::RemoveSnare, RemoveSnareRequest{.Id = snareId});
    }
    Tell(&EffectController::PlayUltimateExplosion, Ref<Object>(object), particle_explosionRadius, nullptr,
         SoundId::bullet_explosion);
    // Comes last, as the report and the effect still need the snare where it lies.
    PoolManager::ReturnPooledComponent(Ref<Snare>(this));
}
