// Skills, the things that they leave behind, and what players use up.

#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/skill_records.h"
#include "rules/quests.h"
#include "server/goods.h"
#include "server/match.h"
#include "server/match_start.h"

namespace {

// Carries out skills, what they leave on the ground, and items, and tells the players what came of
// it. A thrown thing takes two requests: UseSkill starts the cooldown and empties the skill's
// record of hits, then PlaceMachine or PlaceSnare tells where it came to rest, which IsThrown
// accepts once for each use. Machines and snares are kept by their owner's name, so each fighter
// has at most one of either. Items heal once in UseItem and leave their repeats to TickHeals,
// which also handles recovery from worn equipment.
constexpr float farthestThrow = 30;  // metres

// Gives the new health, not the amount gained, so callers assign it and do not add it.
std::int16_t Healed(const Fighter& fighter, float heal) {
    return ::Healed(static_cast<float>(fighter.health), heal, fighter.player->HP, fighter.worn.healing);
}

/// Each use of a skill throws one thing. Where that lies is only told when it has come to rest.
bool IsThrown(Fighter& fighter, SkillType type, const std::string& text, Vec3& place) {
    auto* skill = fighter.FindSkill(type);
    // The record is asked last, so a place that is unreadable or too far away does not use up the
    // throw. UseSkill empties it for the next one.
    return skill && skill->last != DateTime() && ReadPlace(text, place) &&
           fighter.WasNear(place, farthestThrow) && IsFirst(skill->hit, "");
}

/// Whether a shot or a blow of his can have reached what somebody has placed there.
bool HasMet(Fighter& fighter, const HitMachineHealRequest& hit, Vec3 place) {
    auto* gun = fighter.FindGun(hit.W);
    Vec3 point;
    if (!gun || !ReadPlace(hit.SP, point)) return false;
    const auto& weapon = *gun->item;
    constexpr float size = 1.5f;  // metres around its foot
    // A blade is measured from the fighter to the thing, anything else from the told point: a DR
    // of 0 allows 1.5 metres, a DR of 4 allows 5.5.
    const bool isReached =
        gun->IsBlade() ? fighter.WasNear(place, weapon.RS) : Length(point - place) <= weapon.DR + size;
    // The added words keep the thing apart from its owner in the gun's record, so hitting one does
    // not count as having hit the other.
    return isReached && gun->Hits(hit.I, "thing of " + hit.N, weapon.DR > 0);
}

}  // namespace

void Match::UseSkill(Fighter& fighter, const UseSkillRequest& request) {
    const auto type = static_cast<SkillType>(request.K);
    auto* skill = fighter.FindSkill(type);
    if (!skill || !fighter.isAlive) throw Refusal(Reason::CannotDoNow);
    const double cooldown = StatOf(*skill->stats, SkillStatKey::Cooldown);
    // Tenacity needs less than half of full health. Doubling avoids the rounding of a division: of
    // 101, a health of 50 is low enough and 51 is not.
    const bool isTooHealthy = type == SkillType::Tenacity && fighter.health * 2 >= fighter.player->HP;
    const bool isEarly = isTooHealthy || (Now() - skill->last).TotalSeconds() < cooldown;
    if (!isEarly) {
        skill->last = Now();
        // Whoever the last use has hit can be hit again, and a new thing may be thrown.
        skill->hit.clear();
    }
    // After a refusal, last is still the time of the earlier use, from which the client can count
    // the cooldown.
    UseSkillReply answer{.SI = request.K, .TC = UnixMilliseconds(skill->last)};
    if (isEarly) answer.EC = static_cast<std::int16_t>(Reason::TooEarly);
    Tell(fighter, NetworkKey::UseSkill, answer);
    if (isEarly) return;

    ++fighter.deeds[QuestOfUsing(type)];
    const auto& stats = *skill->stats;
    switch (type) {
        case SkillType::Auto_Heal:
            return Heal(fighter, stats);
        case SkillType::Shield:
            return Shield(fighter, stats);
        case SkillType::Shock_Wave:
            return ShockWave(fighter, stats);
        case SkillType::Gallop:
            return Gallop(fighter, stats);
        case SkillType::Tenacity:
            return Tenacity(fighter, stats);
        case SkillType::Rain_Of_Arrow:
            fighter.Hold(WeaponOf(type));
            // With an Energy of 5, four shots skip gun->Fire and the next one must pass it as
            // usual.
            fighter.freeShots = static_cast<int>(StatOf(stats, SkillStatKey::Energy)) - 1;
            return;
        case SkillType::Spurt: {
            constexpr float way = 10;
            fighter.Hold(WeaponOf(type));
            // Looked up after Hold, so that it is the weapon in his hand for the spurt.
            if (const auto* knife = fighter.FindGun(fighter.hand)) fighter.spurtWeapon = knife->item;
            return fighter.Push(way, Now());
        }
        case SkillType::Transfer: {
            constexpr float way = 9;
            fighter.Hold(WeaponOf(type));
            return fighter.Push(way, Now());
        }
        // A thrown machine or snare has no effect yet; it begins when its resting place is
        // reported.
        default:
            return;
    }
}

std::vector<Fighter*> Match::AlliesNear(const Fighter& caster, float radius) {
    return ::AlliesNear<Fighter>(fighters_, caster, radius, [](const Fighter& fighter) {
        return Standing{fighter.Team(), fighter.isAlive, fighter.position};
    });
}

void Match::Heal(Fighter& caster, const SkillStats& stats) {
    const auto allies = AlliesNear(caster, StatOf(stats, SkillStatKey::Radius));
    int given = 0;
    for (auto* ally : allies) {
        // Taking the old health away and adding the new counts only what was really gained: from
        // 60 to 85 adds 25, and an ally in full health adds nothing.
        given -= ally->health;
        ally->health = Healed(*ally, StatOf(stats, SkillStatKey::Total_Hp_Recovery));
        given += ally->health;
    }
    const int points = book_.Earn(caster.Name(), PointsForHeal(given, false));
    caster.score->MP += points;
    HealSkillNews answer;
    // Needs a second loop, because the points are known only when all have been healed. Each entry
    // carries the points of the whole heal, not a share.
    for (const auto* ally : allies) {
        answer.N.push_back(
            Join(ally->Name(), "/", std::to_string(ally->health), "/", std::to_string(points)));
    }
    TellAll(NetworkKey::HealSkill, answer);
}

void Match::Shield(Fighter& caster, const SkillStats& stats) {
    const int shield = ShieldOf(stats, caster.player->HP);
    ShieldBuffNews answer;
    for (auto* ally : AlliesNear(caster, shieldReach)) {
        ally->shield = std::max(shield, ally->AsTarget(Now()).shield);  // he may have a better one
        // The time starts anew even if he keeps his better old shield.
        ally->shieldEnd = Now() + TimeSpan::FromSeconds(shieldSeconds);
        answer.N.push_back(Join(ally->Name(), "/", std::to_string(ally->shield)));
    }
    TellAll(NetworkKey::ShieldBuff, answer);
}

/// It throws friends and enemies alike; each of them hears of it himself.
void Match::ShockWave(Fighter& caster, const SkillStats& stats) {
    const Vec3 origin = caster.position;
    for (const auto& fighter : fighters_) {
        constexpr float way = 10;
        // The caster stands at the origin and is left out; a fighter exactly at the radius is
        // still thrown.
        const bool isReached = fighter->isAlive && fighter.get() != &caster &&
                               Length(fighter->position - origin) <= StatOf(stats, SkillStatKey::Radius);
        if (!isReached) continue;
        fighter->Push(way, Now());
        Tell(*fighter, NetworkKey::ShockWave,
             ShockWaveNews{.N = caster.Name(),
                           .E = static_cast<std::uint8_t>(StatOf(stats, SkillStatKey::Energy)),
                           .P = {origin.x, origin.y, origin.z},
                           .A = fighter->Name()});
    }
}

void Match::Gallop(Fighter& caster, const SkillStats& stats) {
    const float seconds = StatOf(stats, SkillStatKey::Duration);
    GallopBuffNews answer;
    for (auto* ally : AlliesNear(caster, StatOf(stats, SkillStatKey::Radius))) {
        // The server lets it last a second longer than it tells: a Duration of 5 is announced as 5
        // and ends after 6.
        ally->gallopEnd = Now() + TimeSpan::FromSeconds(seconds + 1);
        answer.N.push_back(Join(ally->Name(), "/", CommonUtils::FormatFloat(seconds)));
    }
    TellAll(NetworkKey::GallopBuff, answer);
}

// UseSkill has already made sure that his health is below half; here the recovery is simply given
// at once.
void Match::Tenacity(Fighter& caster, const SkillStats& stats) {
    const auto health = Healed(caster, StatOf(stats, SkillStatKey::Hp_Recovery_Per_Time));
    caster.health = health;
    TellAll(NetworkKey::TenacityBuff, TenacityBuffNews{.N = caster.Name(), .HP = health});
}

// ---- Heal machines

void Match::PlaceMachine(Fighter& fighter, const PlaceMachineHealRequest& placed) {
    Vec3 place;
    if (!IsThrown(fighter, SkillType::Machine_Heal, placed.P, place)) return;
    // The skill is there, since IsThrown has found it. The assignment replaces an older machine of
    // his with all it remembers, so position and news must be set after it.
    auto& machine = machines_[fighter.Name()] = Machine(*fighter.FindSkill(SkillType::Machine_Heal)->stats);
    machine.position = place;
    machine.news = {
        .N = fighter.Name(), .I = placed.I, .P = placed.P, .H = static_cast<std::int16_t>(machine.left)};
    TellOthers(fighter, NetworkKey::MachineHealPlaced, machine.news);
}

void Match::AskMachine(Fighter& fighter, const AskMachineHealRequest& request) {
    constexpr double pause = 0.8;  // seconds; it heals once a second
    const auto found = machines_.find(request.N);
    const auto* owner = Find(request.N);
    // The owner must still be found, as he gets the points, but he need not be alive for his
    // machine to heal.
    if (found == machines_.end() || !owner || owner->Team() != fighter.Team() || !fighter.isAlive) return;
    auto& machine = found->second;
    // The first request of a fighter creates an empty time here, which lies far enough back to
    // pass the pause.
    auto& last = machine.healed[fighter.Name()];
    // A little less than a second, so that a request that comes slightly early still counts: 0.85
    // seconds after the last heal passes, 0.7 does not. A refused request leaves the last time as
    // it was.
    if ((Now() - last).TotalSeconds() < pause || !fighter.WasNear(machine.position, machineReach)) return;
    last = Now();
    // Unlike Healed, this gives the amount to add.
    const int heal = machine.Heal(static_cast<float>(fighter.health), fighter.player->HP);
    fighter.health += heal;
    // The points belong to the owner named in the request, not to the one who is healed.
    const auto points = static_cast<std::int16_t>(book_.Earn(request.N, PointsForHeal(heal, false)));
    owner->score->MP += points;
    TellAll(NetworkKey::MachineHealed, MachineHealedNews{.N = fighter.Name(),
                                                         .HP = static_cast<std::int16_t>(fighter.health),
                                                         .E = request.N,
                                                         .HE = machine.left,
                                                         .OP = points});
    // Must be last: machine and last both refer into the entry that is erased here.
    if (machine.left < 1) machines_.erase(found);
}

void Match::HitMachine(Fighter& fighter, const HitMachineHealRequest& hit) {
    const auto* owner = Find(hit.N);
    if (!owner || owner->Team() == fighter.Team()) return;
    // While the owner has a snare, the hit is taken to be on it and never reaches his machine. The
    // snare itself stays until the owner's client answers with RemoveSnare.
    if (const auto snare = snares_.find(hit.N); snare != snares_.end()) {
        // His device may have seen the shot miss, and decides whom the snare hurts.
        if (HasMet(fighter, hit, snare->second.position))
            Tell(*owner, NetworkKey::SnareRemoved, {.N = hit.N, .Id = snare->second.news.I});
        return;
    }
    const auto machine = machines_.find(hit.N);
    if (machine == machines_.end() || !HasMet(fighter, hit, machine->second.position)) return;
    // HasMet fails without a gun, so the gun is sure to be found here.
    machine->second.TakeDamage(fighter.FindGun(hit.W)->item->DM);
    const int left = machine->second.left;
    TellAll(NetworkKey::MachineHealHit,
            MachineHealHitNews{
                .N = fighter.Name(), .I = hit.I, .E = hit.N, .SP = hit.SP, .H = std::to_string(left)});
    if (left < 1) machines_.erase(machine);
}

// ---- Snares

void Match::PlaceSnare(Fighter& fighter, const PlaceSnareRequest& placed) {
    Vec3 place;
    if (!IsThrown(fighter, SkillType::Snare, placed.P, place)) return;
    const SnarePlacedNews news{.N = fighter.Name(), .I = placed.I, .P = placed.P, .R = placed.R};
    // Replaces an older snare together with its list of victims, so the new one can catch the same
    // fighters again.
    snares_[fighter.Name()] = {.news = news, .position = place};
    TellOthers(fighter, NetworkKey::SnarePlaced, news);
}

void Match::RemoveSnare(Fighter& fighter, const RemoveSnareRequest& removed) {
    const auto snare = snares_.find(fighter.Name());
    // A late request about an earlier snare would otherwise remove the one that has since replaced
    // it.
    if (snare == snares_.end() || snare->second.news.I != removed.Id) return;
    snares_.erase(snare);
    TellOthers(fighter, NetworkKey::SnareRemoved, SnareRemovedNews{.N = fighter.Name(), .Id = removed.Id});
}

// ---- What is used up

void Match::UseItem(Fighter& fighter, const UseItemRequest& request) {
    const auto carried = FindCarried(fighter.items, request.K);
    if (!carried || !fighter.isAlive) throw Refusal(Reason::CannotDoNow);
    auto& item = *carried;
    // Items of the same SubItemType share one cooldown, so using one holds up the others. This is
    // a reference: the new time set below goes straight into the fighter.
    auto& ready = fighter.itemCooldown[item.SubItemType];
    UseItemReply answer{.HP = static_cast<std::int16_t>(fighter.health), .TC = UnixMilliseconds(ready)};
    // An item that is used up is reported as such even while its cooldown runs. Nothing has been
    // changed yet when a refusal goes out.
    if (item.TU < 1 || Now() < ready) {
        answer.EC = static_cast<std::int16_t>(item.TU < 1 ? Reason::UsedUp : Reason::TooEarly);
        return Tell(fighter, NetworkKey::UseItem, answer);
    }
    --item.TU;
    ready = Now() + TimeSpan::FromSeconds(item.CD);
    ++fighter.deeds[GameEvent::Daily_Quest_Use_Item];
    // The count carried in the match has already gone down; the stock in the account follows only
    // while he has a session.
    if (const auto* member = room_.Find(fighter.account); member && member->session) {
        server_.Change(member->session, [&](Visit& visit) {
            if (auto* character = visit.account.Find(fighter.Name())) UseUp(*character, item.SIID, 1);
        });
    }
    const auto heal = HealOf(item);
    // Repeats come on top of the heal given at once below: 3 repeats with a delay of 2 heal now
    // and after 2, 4 and 6 seconds.
    if (heal.repeats > 0) fighter.heals.push_back({carried, heal, Now() + TimeSpan::FromSeconds(heal.delay)});
    fighter.health = answer.HP = Healed(fighter, heal.health);
    if (item.SIID == antidote) EndPoison(fighter);
    answer.TC = UnixMilliseconds(ready);
    Tell(fighter, NetworkKey::UseItem, answer);
    TellOthers(fighter, NetworkKey::ItemHealed, HealNews(fighter.Name(), item, fighter.health));
}

void Match::EndPoison(Fighter& fighter) {
    fighter.weaknessEnd = {};
    // Poison is kept with those who gave it, so everyone has to forget him.
    for (const auto& other : fighters_) other->poisoned.erase(fighter.Name());
}

void Match::TickHeals(Fighter& fighter) {
    for (auto& [item, heal, next] : fighter.heals) {
        if (Now() < next) continue;
        // Counted from when the heal was due, not from now, so late ticks do not add up: one due
        // at 10 and given at 10.3 is next due at 12. Each call gives at most one repeat of an
        // item.
        next += TimeSpan::FromSeconds(heal.delay);
        --heal.repeats;
        fighter.health = Healed(fighter, heal.health);
        TellAll(NetworkKey::OtherItemHealed, HealNews(fighter.Name(), *item, fighter.health));
    }
    // Finished heals go only after the loop, because erasing inside it would upset the walk
    // through the list.
    std::erase_if(fighter.heals, [](const auto& each) { return each.heal.repeats < 1; });

    // At full health nextRecovery is left alone, so once its time has passed, the first recovery
    // after a wound comes at once.
    const bool recovers = fighter.worn.recovery > 0 && fighter.isAlive && fighter.health < fighter.player->HP;
    if (!recovers || Now() < fighter.nextRecovery) return;
    fighter.nextRecovery = Now() + TimeSpan::FromSeconds(recoverySeconds);
    const auto health = Healed(fighter, static_cast<float>(fighter.worn.recovery));
    fighter.health = health;
    TellAll(NetworkKey::OtherItemHealed, ItemHealedNews{.N = fighter.Name(), .HP = health});
}
