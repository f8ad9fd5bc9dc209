/*
 * Lets an arrow stick to what it hits instead of exploding there, while the update of ArcBullet
 * goes on watching the fuse. Each hit handler places the arrow, makes it a child of the target and
 * may then tell the others, which happens only on the device that shot it. The replay methods
 * stick it at a given local point, unless it has stopped already.
 */
#include "game/weapons/arrow.h"

#include "game/common/common_utils.h"
#include "game/core/sound_manager.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/player/player_controller_attacked.h"
#include "game/weapons/hit_reports.h"
#include "game/weapons/machine_heal.h"

COMPONENT(Arrow, bombEffect, audioSource)

void Arrow::StartFlight() {
    // StickTo sets the full size, so each flight has to begin by making it small again.
    bombEffect->SetLocalScale({0.5f, 0.5f, 0.5f});
    ArcBullet::StartFlight();
}

float Arrow::TimeScale(float) const { return RemoteConfigManager::Config->BUTS; }

// Whoever stands behind a shield or a thin wall is safe.
Hit Arrow::Sweep(Vec3 direction, float length, const Ref<Object>& except) const {
    const Hit hit = SweepAll(direction, length, bulletRadius, except);
    // The sweep for bodies, with a radius of its own, runs only when the first one finds nothing.
    return hit ? hit : SweepBodies(direction, length, RemoteConfigManager::Config->RBCPB, except);
}

void Arrow::StickTo(const Ref<Object>& target) {
    Stop();
    bombEffect->SetLocalScale({1, 1, 1});
    // As a child it follows a moving target, and its local position now counts from that target.
    object->SetParentInPlace(target);
}

void Arrow::PlaySound() const { SoundManager::PlayOn(audioSource, SoundId::arrow_shoot_ground); }

// The others let it stick at the same place.
void Arrow::Tell(const std::string& name, std::uint8_t part) const {
    if (!IsFromThisDevice()) return;
    // Has to come after StickTo, since the local position means the place on the target only then.
    HitReports::TellStopped(BulletId, CommonUtils::ParseVector3ToString(object->LocalPosition()), name, part);
}

void Arrow::OnHitObstacle() {
    object->SetPosition(lastHit.point);
    StickTo(lastHit.collider->object);
    PlaySound();
}

void Arrow::OnHitPlayerBody() {
    object->SetPosition(lastHit.point);
    StickTo(lastHit.collider->object);
    if (const auto victim = PlayerControllerAttacked::PlayerOf(lastHit.collider))
        Tell(victim->Nickname, victim->GetBodyPartIndex(lastHit.collider));
}

void Arrow::OnHitHealMachine() {
    OnHitObstacle();
    const auto machine = lastHit.collider->object->GetAbove<MachineHeal>();
    // The arrow sticks to a friend's machine too, but nothing is told of it.
    if (machine && !IsFriend(machine->TeamId)) Tell(machine->OwnerName, BodyPart::Machine);
}

void Arrow::OnHitShield() {
    object->SetPosition(lastHit.point);
    // It hangs on the parent of the shield's collider, not on the collider's own object as with
    // other hits.
    StickTo(lastHit.collider->object->Parent());
    PlaySound();
    if (const auto holder = PlayerControllerAttacked::PlayerOf(lastHit.collider))
        Tell(holder->Nickname, BodyPart::ShieldWithoutDamage);
}

void Arrow::ReplayHitPlayer(const Ref<Collider>& bodyPart, Vec3 point) {
    // The arrow flies on this device as well and may have stuck by itself; then it keeps its
    // place.
    if (isStopped) return;
    StickTo(bodyPart->object);
    object->SetLocalPosition(point);
}

void Arrow::ReplayHitObject(const Ref<Object>& target, Vec3 point) {
    if (isStopped) return;
    StickTo(target);
    // Follows StickTo because the point is given in the coordinates of the target.
    object->SetLocalPosition(point);
    PlaySound();
}
