/*
 * Keeps the server's own account of a player in a match and measures what his client reports
 * against it. The constructor gathers weapons, supplies and skills from his character. MoveTo
 * grants metres by elapsed time and records each accepted place in steps, from which Distance and
 * WasNear judge what others say of him. Push and Fly widen what MoveTo accepts, while Gun limits
 * shots and hits. Effects such as shield or protection are kept as end times and compared with
 * now, so nothing has to switch them off.
 */
#include "server/fighter.h"

#include "game/data/match_result_records.h"
#include "game/data/weapon_kinds.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr double memory = 2;       // seconds for which others may see him where he was
constexpr float slack = 2;         // metres that a path may seem too long
constexpr float tolerance = 1.4f;  // of what comes late or uneven

// 0 without wings, and also when the wings lack this value.
float WingValue(const Fighter& fighter, WingParamKey key) {
    const auto* wing = FindItem(fighter.player->SIW);
    const auto value = wing ? wing->ParameterWing.find(key) : decltype(wing->ParameterWing.find(key))();
    return wing && value != wing->ParameterWing.end() ? value->second : 0;
}

/// Of who rolls as often as he can.
float SpeedOf(const Fighter& fighter, DateTime now) {
    constexpr float uneven = 1.1f;
    float run = Settings().CRS.at(fighter.player->CID - 1);
    if (now < fighter.gallopEnd) run = std::max(run, Settings().MGS);
    run *= runForwards;
    // The gain of a roll, spread over the roll and the pause after it. Running at 5 and rolling at
    // 9 for 1 second with a pause of 3 gives (9 - 5) * 1 / 4 = 1, so 6 in all, and 6.6 with the
    // allowance. It is negative for who runs faster than he rolls, and then counts as 0.
    const float rolls = (spinSpeed - run) * spinSeconds / (spinSeconds + Settings().SCD);
    const float speed = (run + std::max(rolls, 0.f)) * uneven;
    if (now >= fighter.flightEnd) return speed;
    return std::max(speed, WingValue(fighter, WingParamKey::Fly_Forward_Speed) * tolerance);
}

}  // namespace

Fighter::Gun::Gun(const Shared<ItemRecord>& item) : item(item), stats(FireStatsOf(*item)) {
    // An empty magazine is how IsBlade knows a blade, so this has to come before Load.
    if (KindOf(item->SubItemType).attack == Attack::Blade) stats.magazine = 0;
    Load();
}

void Fighter::Gun::Settle(DateTime now) {
    // The tolerance lets a reload of 2.8 seconds end after about 2. Load clears the start, so it
    // ends only once.
    if (reload != DateTime() && (now - reload).TotalSeconds() * tolerance >= stats.reload) Load();
}

/// Shots may come a second late, and then several at once. In the long run the weapon sets the pace, or a
/// skill that makes it quicker.
bool Fighter::Gun::Fire(DateTime now) {
    constexpr double late = 1, quickest = 1.25;
    Settle(now);
    // An interval of 0.2 seconds gives 5 shots a second, hence a rate of 6.25 and a limit of 6 for
    // Take. The magazine is checked first, so that an empty one uses up no turn.
    const double perSecond = stats.interval > 0 ? 1 / stats.interval : 10;
    if (!IsBlade() && ammo == 0) return false;
    if (!shots.Take(now, perSecond * quickest, 1 + perSecond * late)) return false;
    if (!IsBlade()) --ammo;
    return true;
}

bool Fighter::Gun::Hits(int bullet, const std::string& victim, bool isBlast) {
    constexpr std::size_t remembered = 50;
    // A bullet number seen for the first time must be covered by one still in the air. Beyond 50
    // the lowest number is forgotten, before the new one is entered.
    if (!hit.contains(bullet)) {
        if (bullets == 0) return false;
        --bullets;
        if (hit.size() >= remembered) hit.erase(hit.begin());
    }
    auto& hurt = hit[bullet];
    // IsFirst comes last because it also notes the victim, who must not be noted when the hit is
    // refused.
    return (hurt.empty() || isBlast || IsBlade()) && IsFirst(hurt, victim);
}

bool Fighter::Poison::Bite(DateTime now) {
    constexpr double pause = 1.5;  // seconds; the client bites every 2
    if (left == 0 || now < next) return false;
    --left;
    next = now + TimeSpan::FromSeconds(pause);
    return true;
}

Fighter::Fighter(const Room::Member& member, const Character& character)
    : account(member.account), player(member.player), health(player->HP), score(Share<ScoreRecord>()) {
    const auto items = Worn(character);
    worn = EquipmentStats::Of(items);
    for (const auto& item : items) {
        item->GetResourceAssetId();
        if (item->MainItemType == MainItemType::Weapons) guns.emplace_back(item);
        if (item->MainItemType == MainItemType::Items) this->items.push_back(item);
    }
    // Copies, which stay as they are when the character's own items change.
    std::ranges::copy_if(character.Items, std::back_inserter(supplies), [](const Item& item) {
        return item.Slot != 0 && ItemOf(item.Kind).MainItemType == MainItemType::Items;
    });
    // Skills without stats are left out, and of a skill listed twice the first counts.
    for (const auto& skill : character.Skills) {
        if (const auto* stats = StatsOf(skill)) skills.try_emplace(static_cast<SkillType>(skill.SID), stats);
    }
    score->N = player->N;
    score->CID = player->CID;
    score->TI = player->TI;
    score->VarnokStarPoint = player->VarnokStarPoint;
}

void Fighter::Hold(SubItemType kind) {
    if (const auto* held = FindGun(hand); held && held->item->SubItemType == kind) return;
    const auto gun =
        std::ranges::find_if(guns, [=](const Gun& each) { return each.item->SubItemType == kind; });
    // Without such a weapon the hand keeps what it has.
    if (gun != guns.end()) hand = static_cast<int>(gun - guns.begin());
}

Fighter::Skill* Fighter::FindSkill(SkillType skill) {
    const auto found = skills.find(skill);
    return found == skills.end() ? nullptr : &found->second;
}

float Fighter::Learned(SkillType skill, SkillStatKey stat) const {
    const auto found = skills.find(skill);
    return found == skills.end() ? 0 : StatOf(*found->second.stats, stat);
}

void Fighter::BeginLife(DateTime now) {
    health = player->HP;
    isAlive = true;
    Protect(now);
    nextRecovery = now + TimeSpan::FromSeconds(recoverySeconds);
}

void Fighter::Protect(DateTime now) {
    constexpr double untilHeIsThere = 1;
    // IT is in milliseconds: 3000 protects for 4 seconds in all.
    protectionEnd = now + TimeSpan::FromSeconds(untilHeIsThere + Settings().IT / 1000.0);
}

Target Fighter::AsTarget(DateTime now) const {
    return {
        .health = health,
        .maxHealth = player->HP,
        .shield = now < shieldEnd ? shield : 0,
        .armour = worn.defence,
        .isWeakened = now < weaknessEnd,
        .isProtected = now < protectionEnd,
    };
}

Attacker Fighter::AsAttacker(int gun) const {
    // The function given along refers to this fighter, so the attacker must not outlive him.
    return {.weapon = gun < std::ssize(guns) ? guns[gun].item : nullptr,
            .spurtWeapon = spurtWeapon,
            .piercing = worn.piercing,
            .learned = [this](SkillType skill, SkillStatKey stat) { return Learned(skill, stat); }};
}

bool Fighter::MoveTo(Vec3 place, double newClock, DateTime now) {
    // A sample older than the last one earns no metres, but may still use up reach and push.
    const auto passed = static_cast<float>(std::max(newClock - clock, 0.0));
    const float possible = std::min(reach, slack) + passed * SpeedOf(*this, now);
    if (now > pushEnd) push = 0;
    const float way = Length(Level(place - position));
    // A refused step leaves place and clock alone, so the next sample is measured from the last
    // accepted one.
    if (way > possible + push) return false;
    // What he walks is paid from his own reach first. With 5 metres possible and a push of 3, a
    // way of 6 leaves a push of 2 and no reach; a way of 4 leaves the push whole and a reach of 1.
    push = std::min(push, possible + push - way);
    reach = std::max(possible - way, 0.f);
    clock = std::max(newClock, clock);
    position = place;
    // The step before the oldest one within memory is kept too, as he stood there when that time
    // began.
    steps.push_back({now, place});
    while (steps.size() > 1 && (now - steps[1].time).TotalSeconds() > memory) steps.pop_front();
    return true;
}

void Fighter::Push(float metres, DateTime now) {
    constexpr double seconds = 5;  // his client hears of it late
    const float left = now > pushEnd ? 0 : push;
    push = std::max(left, metres);  // a blast does not end a dash
    pushEnd = now + TimeSpan::FromSeconds(seconds);
}

void Fighter::Fly(DateTime now) {
    if (now < flightReady) return;
    // Without wings this is 0, and the flight ends as it begins.
    const float seconds = WingValue(*this, WingParamKey::Time_To_Reach_Max_Height) +
                          WingValue(*this, WingParamKey::Countdown_Time);
    flightEnd = now + TimeSpan::FromSeconds(seconds * tolerance);
    flightReady = now + TimeSpan::FromSeconds(WingValue(*this, WingParamKey::Cooldown_Time) / tolerance);
}

void Fighter::Place(Vec3 place, DateTime now) {
    position = place;
    reach = slack;
    // The places before are forgotten, so nobody can be judged near him by where he was earlier.
    steps = {{now, place}};
}

// Saying 0 yields the least distance that can be true, which is a metre less than the nearest he
// was: within 3 metres holds up to 4.
bool Fighter::WasNear(Vec3 point, float distance) const { return Distance(point, 0) <= distance; }

float Fighter::Distance(Vec3 point, float told) const {
    constexpr float late = 1;  // metres by which honest players may be wrong about each other
    const auto away = [&](Vec3 feet) {
        constexpr float height = 1.8f;
        return Length(point - feet - Vec3{0, std::clamp(point.y - feet.y, 0.f, height), 0});
    };
    float nearest = away(position), farthest = nearest;
    for (const auto& step : steps) {
        const float distance = away(step.position);
        nearest = std::min(nearest, distance);
        farthest = std::max(farthest, distance);
    }
    // If he was between 4 and 6 metres away, answers from 3 to 7 are accepted, and a told 1
    // becomes 3.
    return std::clamp(told, std::max(nearest - late, 0.f), farthest + late);
}
