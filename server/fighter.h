#pragma once

#include <deque>
#include <map>

#include "game/common/game_event.h"
#include "rules/equipment_stats.h"
#include "rules/hits.h"
#include "rules/skills.h"
#include "server/room.h"

using ScoreRecord = struct Data11;

/// Notes somebody who is hit. False: he was hit by the same before.
inline bool IsFirst(std::vector<std::string>& hit, const std::string& victim) {
    if (std::ranges::count(hit, victim) > 0) return false;
    hit.push_back(victim);
    return true;
}

/// A player in a match of people, as the server knows him. What his client says beyond that is not believed.
struct Fighter {
    /// A weapon that he carries. Shots that it cannot have fired hurt nobody.
    struct Gun {
        explicit Gun(const Shared<ItemRecord>& item);

        void Load() { ammo = stats.magazine, reload = {}; }
        /// Ends a reload whose time has come.
        void Settle(DateTime now);
        bool Fire(DateTime now);
        bool IsBlade() const { return stats.magazine == 0; }
        /// Whether this bullet can have hit somebody. One hurts one, a blow or a blast all that it reaches.
        bool Hits(int bullet, const std::string& victim, bool isBlast);

        Shared<ItemRecord> item;
        FireStats stats;
        int ammo = 0;
        DateTime reload;  // when it began; the earliest date: it is loaded
        Turns shots;
        int bullets = 0;                              // in the air
        std::map<int, std::vector<std::string>> hit;  // by bullet: those whom it has hurt
    };
    struct Skill {
        const SkillStats* stats;
        DateTime last;
        std::vector<std::string> hit;  // by the last use
    };
    /// What the poison of his dagger still does to somebody.
    struct Poison {
        bool Bite(DateTime now);

        DateTime next;
        int left = 6;
    };
    struct Heal {
        Shared<ItemRecord> item;
        ItemHeal heal;
        DateTime next;
    };

    Fighter(const Room::Member& member, const Character& character);

    const std::string& Name() const { return player->N; }
    int Team() const { return player->TI; }
    Gun* FindGun(int index) { return index >= 0 && index < std::ssize(guns) ? &guns[index] : nullptr; }
    /// A weapon of this kind comes into the hand, as his client does it for a skill: the first one, unless he
    /// holds another.
    void Hold(SubItemType kind);
    /// None when he has not learned it.
    Skill* FindSkill(SkillType skill);
    /// 0 when he does not know the skill.
    float Learned(SkillType skill, SkillStatKey stat) const;

    /// Whole again. His client lets him begin a moment later.
    void BeginLife(DateTime now);
    /// Nothing hurts him at first.
    void Protect(DateTime now);
    Target AsTarget(DateTime now) const;
    Attacker AsAttacker(int gun) const;

    /// Whether he can have come there since his last sample, by the clock of his own match; then he has.
    bool MoveTo(Vec3 place, double clock, DateTime now);
    /// A skill or a blast throws him about so far.
    void Push(float metres, DateTime now);
    /// His wings carry him, if they have rested.
    void Fly(DateTime now);
    /// Whether he has lately been so near to a point. Others see him late, and hear of him late.
    bool WasNear(Vec3 point, float distance) const;
    /// What others say of his distance to a point, as far as that can be true.
    float Distance(Vec3 point, float told) const;
    void Place(Vec3 place, DateTime now);

    std::int64_t account;
    Shared<RoomPlayerRecord> player;  // as his room shows him
    std::vector<Gun> guns;
    int hand = 0;
    std::vector<Shared<ItemRecord>> items;         // that are used up
    std::vector<Item> supplies;                    // the same, as they were when he came
    std::map<SubItemType, DateTime> itemCooldown;  // when such things can be used again
    std::vector<Heal> heals;                       // that go on
    std::map<SkillType, Skill> skills;
    Shared<ItemRecord> spurtWeapon;  // with which his last spurt began
    int freeShots = 0;               // of a skill
    std::map<std::string, Poison> poisoned;

    DateTime lastSign;  // that his client has given, which it does twice a second as long as he lives
    EquipmentStats worn;
    int health;
    bool isAlive = true;
    DateTime death, protectionEnd, nextRecovery;
    int shield = 0;
    DateTime shieldEnd, weaknessEnd, gallopEnd;

    Vec3 position;
    struct Step {
        DateTime time;
        Vec3 position;
    };
    std::deque<Step> steps;  // the last ones
    double clock = 0;        // of his last sample
    float reach = 0;         // metres that he may go at once
    float push = 0;          // and those that skills and blasts add
    DateTime pushEnd;
    DateTime flightEnd, flightReady;
    Vec3 entrance;  // where his client begins, also when it comes back
    bool isArriving = true;
    bool hasCome = false;  // his client may have loaded for long

    Shared<ScoreRecord> score;
    std::map<GameEvent, int> deeds;  // that count for quests
};
