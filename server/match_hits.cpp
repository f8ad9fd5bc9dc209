// Who moves where, who shoots, and whom that hurts.

#include "engine/data/text.h"
#include "game/data/match_records.h"
#include "game/data/skill_records.h"
#include "game/data/sync_special_key.h"
#include "game/data/weapon_kinds.h"
#include "rules/quests.h"
#include "server/match.h"
#include "server/match_start.h"
#include "server/tables.h"

namespace {

// Judges what each client tells of moves, falls, shots and hits, and changes the fighters only as
// far as it believes it. Fire gives a gun its bullets, or a blade a fresh blow, before hits are
// reported. HitPlayer then asks HasHit, lets Hurt work out the damage, and Suffer writes it to the
// victim and calls Die if it killed him. A deadly fall with a hit behind it joins that path at
// Suffer. Whether the match is won is asked last, after everybody has been told.
constexpr float blastPush = 6;  // metres

// A weapon whose SBC is 0 still counts one bullet for each shot, or Fire would add none.
int BulletsOf(const ItemRecord& weapon) { return std::max<int>(weapon.SBC, 1); }

bool IsVector(std::string_view text) {
    constexpr float longest = 10'000;
    Vec3 vector;
    // A length that is not a number fails this comparison too, so it is refused like one that is
    // too long.
    return ReadPlace(text, vector) && Length(vector) < longest;
}

/// What the others cannot read they cannot replay: they would go on seeing him where he was.
bool IsReadable(std::string_view rotation, std::string_view motion) {
    // A motion has two vectors, and only the first may be empty: "&0/1/0" passes, while "0/1/0"
    // has one part and fails.
    const auto parts = Parts(motion, '&', Empty::Kept);
    return IsVector(rotation) && parts.size() == 2 && (parts[0].empty() || IsVector(parts[0])) &&
           IsVector(parts[1]);
}

/// It hurts all who are near. Only explosives do.
bool IsBlast(const HitPlayerRequest& hit, const ItemRecord& weapon) {
    return hit.B == BodyPart::None && weapon.DR > 0;
}

}  // namespace

// ---- Movement. "x/y/z&clock&deaths&team&action..." for each moment, joined by "_".

void Match::Move(Fighter& fighter, const MoveSamplesRequest& samples) {
    using enum SyncSpecialKey;
    // Set before all checks, so a dead fighter or one with unreadable samples has still given a
    // sign.
    fighter.lastSign = Now();
    const auto moments = Parts(samples.SP, '_', Empty::Kept), rotations = Parts(samples.R, '_', Empty::Kept),
               motions = Parts(samples.V, '_', Empty::Kept);
    const auto count = moments.size();
    // Entry i of all three lists belongs to the same moment, so lists of different lengths cannot
    // be matched and are dropped whole.
    if (!fighter.isAlive || rotations.size() != count || motions.size() != count) return;
    bool isFleeting = true;  // the next one will say all that counts
    for (std::size_t i = 0; i < count; ++i) {
        const auto fields = Parts(moments[i], '&', Empty::Kept);
        Vec3 position;
        double clock = 0;
        int deaths = 0, team = 0, number = 0;
        constexpr float sky = 20, ground = -5;  // metres; nobody comes so high or so low on any map
        constexpr double fastClock = 0.5, wrongClock = 2;  // seconds that another clock may be ahead
        // The count is tested first because fields 0 to 3 are read without further checks. The
        // action may be left out: "1/0/2&12.5&0&1" has four fields, and number stays 0.
        const bool isRead = fields.size() >= 4 && IsReadable(rotations[i], motions[i]) &&
                            ReadPlace(fields[0], position) && ReadNumber(fields[1], clock) &&
                            ReadNumber(fields[2], deaths) && ReadNumber(fields[3], team) &&
                            (fields.size() == 4 || ReadNumber(fields[4], number));
        // A bad moment ends the whole batch. Moments before it have already moved him, but the
        // others are told nothing of this batch.
        if (!isRead || clock > Clock() + wrongClock || team != fighter.Team() || position.y > sky ||
            position.y < ground)
            return;
        const auto action = static_cast<SyncSpecialKey>(number);
        // The batch is passed on as a whole, so a single moment with another action makes all of
        // it worth keeping.
        isFleeting = isFleeting && (action == None || action == Position_Shoot);
        // Comes before MoveTo, so that his flight is already known when this moment is judged.
        if (action == Position_Wing_Fly_Up || action == Position_Wing_Fly_Forward) fighter.Fly(Now());
        constexpr float near = 1;
        if (fighter.isArriving && Length(position - fighter.entrance) < near) fighter.Place(position, Now());
        // With the server's clock at 100, a moment stamped 101.2 is accepted but counts as 100.5,
        // and one stamped 102.5 has been refused above. He stays arriving until a move is
        // accepted.
        if (!fighter.MoveTo(position, std::min(clock, Clock() + fastClock), Now())) return;
        fighter.isArriving = false;
    }
    // The exchange returns the old value, so protection starts with his first accepted batch and
    // later ones do not renew it.
    if (!std::exchange(fighter.hasCome, true)) fighter.Protect(Now());
    TellOthers(fighter, NetworkKey::OtherPlayerMoved,
               OtherPlayerMovedNews{.N = fighter.Name(), .SP = samples.SP, .R = samples.R, .V = samples.V},
               fighter.account, isFleeting);
}

void Match::Fall(Fighter& fighter, const FallRequest& fall) {
    if (!fighter.isAlive) return;
    // The inner limit keeps a negative damage from healing him, the outer one keeps health from
    // going below zero: 30 less 45 gives 0.
    const int health = std::max(fighter.health - std::max(FallDamage(fall.H), 0), 0);
    // Only a deadly fall is laid to an earlier hit. fighter.health must still be the value from
    // before the fall here, so it is written only further down.
    auto hit = health > 0 ? std::nullopt : book_.HitBehindFall(fighter.Name(), fighter.health, Clock());
    if (hit) {
        Suffer(*Find(hit->N), fighter, {.health = fighter.health}, *hit);
        TellAll(NetworkKey::PlayerHit, *hit);
        return EndIfWon();
    }
    fighter.health = health;
    TellAll(NetworkKey::PlayerFell,
            PlayerFellNews{.N = fighter.Name(), .H = static_cast<std::int16_t>(health)});
    if (health > 0) return;
    book_.CountFall(fighter.Name());
    Die(fighter);
    EndIfWon();
}

// ---- Weapons

void Match::SwitchWeapon(Fighter& fighter, const SwitchWeaponRequest& request) {
    // Fire looks up its gun by hand, so an unknown weapon is refused before hand changes.
    if (!fighter.FindGun(request.W)) throw Refusal(Reason::UnknownItem);
    fighter.hand = request.W;
    Tell(fighter, NetworkKey::SwitchWeapon, SwitchWeaponReply{.T = SwitchWeaponReply::noTime});
}

void Match::Reload(Fighter& fighter, const ReloadWeaponRequest& request) {
    auto* gun = fighter.FindGun(request.W);
    if (!gun) throw Refusal(Reason::UnknownItem);
    // Must come before reload and ammo are read, since both answers below depend on how the gun
    // stands at this moment.
    gun->Settle(Now());
    ReloadWeaponReply answer;
    answer.T = SwitchWeaponReply::noTime;
    answer.I = request.W;
    // An empty DateTime means that no reload is running. If one is, its start stays as it was and
    // goes back in TC with the refusal; a full magazine is refused with TC 0.
    if (gun->reload != DateTime()) {
        answer.EC = static_cast<std::int16_t>(Reason::TooEarly);
    } else if (gun->ammo == gun->stats.magazine) {
        answer.EC = static_cast<std::int16_t>(Reason::CannotDoNow);
    } else {
        gun->reload = Now();
    }
    answer.TC = gun->reload == DateTime() ? 0 : UnixMilliseconds(gun->reload);
    Tell(fighter, NetworkKey::ReloadWeapon, answer);
}

void Match::Fire(Fighter& fighter) {
    auto* gun = fighter.FindGun(fighter.hand);
    if (!gun || !fighter.isAlive) return;
    // Free shots come from UseSkill and are spent first. They skip gun->Fire but still bring
    // bullets below.
    if (fighter.freeShots > 0) {
        --fighter.freeShots;
    } else if (!gun->Fire(Now())) {
        return;
    }
    if (gun->IsBlade()) {
        // Each blow starts with no victims and exactly one bullet, so missed blows do not add up
        // as bullets do.
        gun->hit.clear();
        gun->bullets = 1;
    } else {
        // Bullets that never hit would pile up without this limit. A magazine of 5 counts as 10,
        // so with 8 bullets a shot the gun keeps 80 at most.
        const int most = std::max(gun->stats.magazine, 10) * BulletsOf(*gun->item);
        gun->bullets = std::min(gun->bullets + BulletsOf(*gun->item), most);
        if (gun->item->DR > 0) fighter.Push(blastPush, Now());  // his own blasts throw him too
    }
}

void Match::HitObstacle(Fighter& fighter, const BulletHitObstacleRequest& hit) {
    TellOthers(
        fighter, NetworkKey::OtherBulletHitObstacle,
        OtherBulletHitObstacleNews{.N = fighter.Name(), .I = hit.I, .PA = hit.PA, .SP = hit.SP, .B = hit.B});
}

// ---- Hits

void Match::HitPlayer(Fighter& shooter, const HitPlayerRequest& hit) {
    auto* victim = Find(hit.PA);
    const auto* gun = shooter.FindGun(hit.W);  // none when a skill has hit
    // From here on hit.W is either noWeapon or a gun that he has. HasHit and DistanceOf use the
    // gun without asking again.
    if (!victim || !victim->isAlive || victim == &shooter || (!gun && hit.W != noWeapon)) return;
    if (!HasHit(shooter, *victim, hit)) return;
    PlayerHitNews answer{.N = shooter.Name(),
                         .SI = gun ? gun->item->ResourceAssetId : 0,
                         .I = hit.I,
                         .PA = hit.PA,
                         .SP = hit.SP,
                         .B = hit.B,
                         .HP = victim->health,
                         .F = hit.F,
                         .DP = book_.TeamScores("/")};
    if (gun && IsBlast(hit, *gun->item)) victim->Push(blastPush, Now());
    // A hit on a teammate skips all damage: a blast still pushes him and everybody hears of the
    // hit, but HP remains his present health.
    if (victim->Team() != shooter.Team()) Hurt(shooter, *victim, hit, answer);
    TellAll(NetworkKey::PlayerHit, answer);
    EndIfWon();
}

/// Whether a shot, a blow or a skill of his can have reached the victim.
bool Match::HasHit(Fighter& shooter, const Fighter& victim, const HitPlayerRequest& hit) {
    Vec3 point;
    if (!ReadPlace(hit.SP, point)) return false;
    const auto kind = hit.F;
    // UseSkill empties skill->hit, so one use can reach the same victim only once. The name is
    // tested last, so that a use too long ago does not touch the record.
    const auto isOf = [&](SkillType type, double seconds) {
        auto* skill = shooter.FindSkill(type);
        return skill && (Now() - skill->last).TotalSeconds() < seconds && IsFirst(skill->hit, victim.Name());
    };
    constexpr float dashed = 3;  // metres from the last place that he has told
    if (hit.W != noWeapon) {
        auto& gun = *shooter.FindGun(hit.W);
        const bool isBlast = IsBlast(hit, *gun.item), isSpurt = kind == HitKind::BySpurt;
        if (!victim.WasNear(point, isBlast ? gun.item->DR : 0)) return false;
        // Bullets may come from afar, but a blade must have been near the point: with RS 2 that is
        // 2 metres, or 5 in a spurt.
        if (gun.IsBlade() && !shooter.WasNear(point, gun.item->RS + (isSpurt ? dashed : 0))) return false;
        return isSpurt ? gun.IsBlade() && isOf(SkillType::Spurt, 3) : gun.Hits(hit.I, victim.Name(), isBlast);
    }
    switch (kind) {
        case HitKind::ByDash:
            // Distances are tested before isOf, so a dash that was too far away does not use up
            // the victim's name.
            return victim.WasNear(point, Settings().EFBCG ? Settings().STR : dashReach) &&
                   shooter.WasNear(point, dashed) && isOf(SkillType::Transfer, 3);
        case HitKind::ByBite: {
            // Afflict makes this entry and EndPoison removes it, so no bite counts once the victim
            // is cured or dead.
            const auto poison = shooter.poisoned.find(victim.Name());
            return poison != shooter.poisoned.end() && poison->second.Bite(Now());
        }
        default: {
            const auto snare = snares_.find(shooter.Name());
            if (!IsOfSnare(kind) || snare == snares_.end()) return false;
            // The snare's own place decides here, not the point that the client has told.
            return victim.WasNear(snare->second.position, snareReach) &&
                   IsFirst(snare->second.hit, victim.Name());
        }
    }
}

/// What the shooter tells counts as far as it can be true.
static float DistanceOf(const HitPlayerRequest& hit, const Fighter& shooter, const Fighter& victim) {
    Vec3 point;
    // The result needs no check, because HasHit has already refused a place that cannot be read.
    ReadPlace(hit.SP, point);
    return (IsBlast(hit, *shooter.guns[hit.W].item) ? victim : shooter).Distance(point, hit.D);
}

void Match::Hurt(Fighter& shooter, Fighter& victim, const HitPlayerRequest& hit, PlayerHitNews& answer) {
    const auto target = victim.AsTarget(Now());
    shooter.protectionEnd = {};  // nobody attacks from behind it
    if (hit.W == noWeapon) {
        constexpr float dashPush = 9;
        ResolveSkillHit(answer, shooter.AsAttacker(shooter.hand), target);
        if (hit.F == HitKind::ByDash) victim.Push(dashPush, Now());
    } else {
        const float distance = DistanceOf(hit, shooter, victim);
        // Afflict runs before Suffer, so if this hit kills, Die takes the new poison and weakness
        // away again.
        Afflict(shooter, victim, ResolveWeaponHit(answer, shooter.AsAttacker(hit.W), distance, target));
    }
    Suffer(shooter, victim, target, answer);
}

// The answer must already hold the damage D and the health left, HP. Against 100 health and a
// shield of 50, a D of 30 with HP 100 leaves a shield of 20, while HP 90 leaves none.
void Match::Suffer(Fighter& shooter, Fighter& victim, const Target& target, PlayerHitNews& answer) {
    const auto kill = book_.Judge(answer, target, Clock());
    // A shield that lets something through is broken.
    victim.shield = answer.HP == target.health ? std::max(target.shield - answer.D, 0) : 0;
    victim.health = answer.HP;
    shooter.deeds[GameEvent::Daily_Quest_Take_Damage] += answer.D;
    victim.deeds[GameEvent::Daily_Quest_Receive_Damage] += answer.D;
    if (!kill) return;
    CountDeeds(shooter, victim, answer.SI, *kill);
    Die(victim);
}

void Match::Afflict(Fighter& shooter, Fighter& victim, HitEffects effects) {
    if (effects.isPoisoning) {
        // Being poisoned again replaces the old entry, so the poison starts afresh instead of
        // adding up.
        shooter.poisoned[victim.Name()] = {.next = Now()};
        TellAll(NetworkKey::PoisonDebuff, PoisonDebuffNews{.AN = victim.Name(), .SN = shooter.Name()});
    }
    if (effects.isWeakening) {
        constexpr double seconds = 3;
        victim.weaknessEnd = Now() + TimeSpan::FromSeconds(seconds);
        TellAll(NetworkKey::Buff, BuffNews{.S = shooter.Name(),
                                           .N = victim.Name(),
                                           .C = static_cast<std::uint8_t>(BuffType::Debuff_Weaken_Point)});
    }
}

void Match::CountDeeds(Fighter& killer, const Fighter& victim, int weapon, const ScoreBook::Kill& kill) {
    // The weapon comes from the SI of the answer, which is 0 for a skill. When no gun matches, the
    // quests are chosen with an empty SubItemType.
    const auto gun =
        std::ranges::find(killer.guns, weapon, [](const auto& each) { return each.item->ResourceAssetId; });
    for (const auto quest : QuestsOfKill(static_cast<ClassType>(victim.player->CID),
                                         gun == killer.guns.end() ? SubItemType() : gun->item->SubItemType))
        ++killer.deeds[quest];
    if (kill.isRevenge) ++killer.deeds[GameEvent::Daily_Quest_Revenge];
    for (const auto& helper : kill.helpers) ++Find(helper)->deeds[GameEvent::Daily_Quest_Support_Kill];
}

void Match::Die(Fighter& fighter) {
    fighter.isAlive = false;
    fighter.health = fighter.shield = 0;
    fighter.death = Now();
    // TickHeals goes through these without asking whether he is alive, so a heal left here would
    // raise the health of a dead fighter.
    fighter.heals.clear();
    EndPoison(fighter);
}
