// Who moves where, who shoots, and whom that hurts.

#include "engine/data/text.h"
#include "game/data/network_key.h"
#include "rules/quests.h"
#include "server/match.h"
#include "server/match_start.h"
#include "server/tables.h"

namespace {

constexpr std::uint8_t blast = 255;  // Request32::B
constexpr float blastPush = 6;       // metres
constexpr std::int64_t noTime = -1992;

int BulletsOf(const Data3& weapon) { return std::max<int>(weapon.SBC, 1); }

/// It hurts all who are near. Only explosives do.
bool IsBlast(const Request32& hit, const Data3& weapon) { return hit.B == blast && weapon.DR > 0; }

}  // namespace

// ---- Movement. "x/y/z&clock&deaths&team&action..." for each moment, joined by "_".

void Match::Move(Fighter& fighter, const Request31& samples) {
    constexpr int flyUp = 101, flyForward = 102;
    fighter.lastSign = Now();
    if (!fighter.isAlive) return;
    for (const auto sample : Parts(samples.SP, '_')) {
        const auto fields = Parts(sample, '&', Empty::Kept);
        Vec3 position;
        double clock = 0;
        int team = 0, action = 0;
        constexpr float sky = 20;  // metres; nobody comes so high on any map
        const bool isRead = fields.size() >= 4 && ReadPlace(fields[0], position) &&
                            ReadNumber(fields[1], clock) && ReadNumber(fields[3], team) &&
                            (fields.size() == 4 || ReadNumber(fields[4], action));
        if (!isRead || team != fighter.Team() || position.y > sky) return;
        if (action == flyUp || action == flyForward) fighter.Fly(Now());
        constexpr double fastClock = 0.5;  // seconds that another clock may be ahead
        constexpr float near = 1;
        if (fighter.isArriving && Length(position - fighter.entrance) < near) fighter.Place(position, Now());
        if (!fighter.MoveTo(position, std::min(clock, Clock() + fastClock), Now())) return;
        if (std::exchange(fighter.isArriving, false) && objectives_) TellZones(&fighter);
    }
    TellOthers(fighter, NetworkKey::OtherPlayerMoved,
               Respond36{.N = fighter.Name(), .SP = samples.SP, .R = samples.R, .V = samples.V});
}

void Match::Fall(Fighter& fighter, const Request42& fall) {
    if (!fighter.isAlive) return;
    fighter.health = std::min(fighter.health - std::max(FallDamage(fall.H), 0), fighter.health);
    const auto health = static_cast<std::int16_t>(std::max(fighter.health, 0));
    TellAll(NetworkKey::PlayerFell, Respond49{.N = fighter.Name(), .H = health});
    if (health > 0) return;
    Die(fighter);
    if (!IsTeamFight(Mode())) return;
    if (++kills_[fighter.Team() == 1 ? 1 : 0] >= Settings().MTDSM) EndByScore();
}

// ---- Weapons

void Match::SwitchWeapon(Fighter& fighter, const Request36& request) {
    if (!fighter.FindGun(request.W)) throw Refusal(Reason::UnknownItem);
    fighter.hand = request.W;
    Tell(fighter, NetworkKey::SwitchWeapon, Respond41{.T = noTime});
}

void Match::Reload(Fighter& fighter, const Request37& request) {
    auto* gun = fighter.FindGun(request.W);
    if (!gun) throw Refusal(Reason::UnknownItem);
    gun->Settle(Now());
    Respond42 answer;
    answer.T = noTime;
    answer.I = request.W;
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
    if (fighter.freeShots > 0) {
        --fighter.freeShots;
    } else if (!gun->Fire(Now())) {
        return;
    }
    if (gun->IsBlade()) {
        gun->hit.clear();
        gun->bullets = 1;
    } else {
        const int most = std::max(gun->stats.magazine, 10) * BulletsOf(*gun->item);
        gun->bullets = std::min(gun->bullets + BulletsOf(*gun->item), most);
        if (gun->item->DR > 0) fighter.Push(blastPush, Now());  // his own blasts throw him too
    }
}

void Match::HitObstacle(Fighter& fighter, const Request33& hit) {
    TellOthers(fighter, NetworkKey::OtherBulletHitObstacle,
               Respond38{.N = fighter.Name(), .I = hit.I, .PA = hit.PA, .SP = hit.SP, .B = hit.B});
}

// ---- Hits

void Match::HitPlayer(Fighter& shooter, const Request32& hit) {
    auto* victim = Find(hit.PA);
    if (!victim || !victim->isAlive || victim == &shooter) return;
    Respond37 answer{.N = shooter.Name(),
                     .I = hit.I,
                     .PA = hit.PA,
                     .SP = hit.SP,
                     .B = hit.B,
                     .HP = victim->health,
                     .F = hit.F,
                     .DP = Scores()};
    const bool isSkill = hit.W == noWeapon;
    if (!isSkill && !shooter.FindGun(hit.W)) return;
    if (!HasHit(shooter, *victim, hit)) return;
    const auto damage =
        isSkill ? SkillDamage(shooter, *victim, hit, answer) : WeaponDamage(shooter, *victim, hit, answer);
    answer.D = damage.amount;
    answer.C = damage.isCritical;
    answer.V = damage.isOnWeakPoint;
    if (!isSkill && IsBlast(hit, *shooter.FindGun(hit.W)->item)) victim->Push(blastPush, Now());
    if (victim->Team() != shooter.Team()) Hurt(shooter, *victim, answer);
    TellAll(NetworkKey::PlayerHit, answer);
    if (IsTeamFight(Mode()) && std::max(kills_[0], kills_[1]) >= Settings().MTDSM) EndByScore();
}

/// Whether a shot, a blow or a skill of his can have reached the victim.
bool Match::HasHit(Fighter& shooter, const Fighter& victim, const Request32& hit) {
    Vec3 point;
    if (!ReadPlace(hit.SP, point)) return false;
    const auto kind = static_cast<HitKind>(hit.F);
    const auto isOf = [&](SkillType type, double seconds) {
        auto* skill = shooter.FindSkill(type);
        return skill && (Now() - skill->last).TotalSeconds() < seconds && IsFirst(skill->hit, victim.Name());
    };
    if (hit.W != noWeapon) {
        auto& gun = *shooter.FindGun(hit.W);
        const bool isBlast = IsBlast(hit, *gun.item);
        if (gun.IsBlade() ? !shooter.WasNear(victim.position, gun.item->RS)
                          : !victim.WasNear(point, isBlast ? gun.item->DR : 0))
            return false;
        return kind == HitKind::BySpurt ? gun.IsBlade() && isOf(SkillType::Spurt, 3)
                                        : gun.Hits(hit.I, victim.Name(), isBlast);
    }
    switch (kind) {
        case HitKind::ByDash:
            return shooter.WasNear(victim.position, Settings().STR) && isOf(SkillType::Transfer, 3);
        case HitKind::ByBite: {
            const auto poison = shooter.poisoned.find(victim.Name());
            return poison != shooter.poisoned.end() && poison->second.Bite(Now());
        }
        default: {
            const auto snare = snares_.find(shooter.Name());
            if (!IsOfSnare(kind) || snare == snares_.end()) return false;
            constexpr float reach = 5;
            return victim.WasNear(snare->second.position, reach) && IsFirst(snare->second.hit, victim.Name());
        }
    }
}

Damage Match::WeaponDamage(Fighter& shooter, Fighter& victim, const Request32& hit, Respond37& answer) {
    const auto& weapon = *shooter.FindGun(hit.W)->item;
    answer.SI = weapon.ResourceAssetId;
    if (victim.Team() == shooter.Team()) return {};
    // The distance that he tells counts as far as it can be true.
    Vec3 point;
    ReadPlace(hit.SP, point);
    const float distance =
        IsBlast(hit, weapon) ? victim.Distance(point, hit.D) : shooter.Distance(victim.position, hit.D);
    const auto target = victim.AsTarget(Now());
    const auto damage =
        RollDamage(weapon, distance, CoverIn(hit.F), target,
                   shooter.Learned(SkillType::Piercing, SkillStatKey::Critical_Rate_Increase));
    if (static_cast<HitKind>(hit.F) == HitKind::BySpurt) {
        shooter.poisoned[victim.Name()] = {.next = Now()};
        TellAll(NetworkKey::PoisonDebuff, Respond60{.AN = victim.Name(), .SN = shooter.Name()});
    }
    if (!damage.isOnWeakPoint && target.shield == 0 &&
        IsWeakening(weapon, shooter.Learned(SkillType::Weaken_Point, SkillStatKey::Probability))) {
        constexpr double seconds = 3;
        victim.weaknessEnd = Now() + TimeSpan::FromSeconds(seconds);
        TellAll(NetworkKey::Buff, Respond45{.S = shooter.Name(),
                                            .N = victim.Name(),
                                            .C = static_cast<std::uint8_t>(BuffType::Debuff_Weaken_Point)});
    }
    return damage;
}

Damage Match::SkillDamage(Fighter& shooter, Fighter& victim, const Request32& hit, Respond37& answer) {
    const auto kind = static_cast<HitKind>(hit.F);
    if (victim.Team() == shooter.Team()) return {};
    if (kind == HitKind::ByDash) {
        constexpr float dashPush = 9;
        victim.Push(dashPush, Now());
        const auto& weapon = *shooter.guns.at(shooter.hand).item;
        answer.SI = weapon.ResourceAssetId;
        return {.amount = weapon.DM};
    }
    if (kind == HitKind::ByBite) {
        answer.SI = shooter.spurtItem;
        const float share = shooter.Learned(SkillType::Poison, SkillStatKey::Energy_Percent);
        return {.amount = BiteDamage(shooter.spurtDamage, share)};
    }
    answer.SI = -static_cast<int>(SkillType::Snare);
    return {.amount = SnareDamage(kind, shooter.Learned(SkillType::Snare, SkillStatKey::Energy))};
}

void Match::Hurt(Fighter& shooter, Fighter& victim, Respond37& answer) {
    const auto target = victim.AsTarget(Now());
    const auto outcome = TakeDamage(target, answer.D);
    // A shield that lets something through is broken.
    victim.shield = outcome.health == victim.health ? std::max(target.shield - answer.D, 0) : 0;
    victim.health = answer.HP = outcome.health;
    answer.OP = static_cast<std::int16_t>(outcome.points);
    victim.attackers[shooter.Name()] = Now();
    shooter.damage += answer.D;
    shooter.deeds[GameEvent::Daily_Quest_Take_Damage] += answer.D;
    victim.deeds[GameEvent::Daily_Quest_Receive_Damage] += answer.D;
    if (outcome.isKill) CountKill(shooter, victim, answer);
    shooter.score->MP += answer.KP + answer.CP + answer.OP;
}

void Match::CountKill(Fighter& shooter, Fighter& victim, Respond37& answer) {
    const auto points = PointsForKill(Mode(), ++shooter.streak);
    answer.KP = static_cast<std::int16_t>(points.kill);
    answer.CP = static_cast<std::int16_t>(points.streak);
    if (IsTeamFight(Mode())) ++kills_[shooter.Team() - 1];
    answer.DP = Scores();
    ++shooter.score->K;
    if (shooter.lastKiller == victim.Name()) {
        shooter.lastKiller.clear();
        shooter.score->MP += pointsForRevenge;
        ++shooter.deeds[GameEvent::Daily_Quest_Revenge];
    }
    victim.lastKiller = shooter.Name();
    for (const auto& [name, time] : victim.attackers) {
        auto* helper = name == shooter.Name() ? nullptr : Find(name);
        if (!helper || (Now() - time).TotalSeconds() > assistSeconds) continue;
        ++helper->score->A;
        helper->score->MP += pointsForAssist;
        ++helper->deeds[GameEvent::Daily_Quest_Support_Kill];
    }
    const auto weapon =
        std::ranges::find(shooter.guns, answer.SI, [](const auto& gun) { return gun.item->ResourceAssetId; });
    ++shooter.deeds[GameEvent::Daily_Quest_Kill];
    ++shooter.deeds[QuestOfKilling(static_cast<ClassType>(victim.player->CID))];
    if (weapon != shooter.guns.end()) ++shooter.deeds[QuestOfKillWith(weapon->item->SubItemType)];
    Die(victim);
}

void Match::Die(Fighter& fighter) {
    fighter.isAlive = false;
    fighter.health = fighter.shield = fighter.streak = 0;
    fighter.death = Now();
    fighter.heals.clear();
    fighter.attackers.clear();
    ++fighter.score->D;
    for (const auto& other : fighters_) other->poisoned.erase(fighter.Name());
}

std::string Match::Scores() const { return Join(std::to_string(kills_[0]), "/", std::to_string(kills_[1])); }
