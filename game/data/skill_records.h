#pragma once

#include "game/data/message_key.h"
#include "game/data/respond.h"

// Positions and directions in texts are joined by "/".

/// The skill that the player uses.
struct Request38 {
    std::uint8_t K = 0;  // SkillType
};

/// His heal machine has come to rest.
struct Request39 {
    int I = 0;      // machine
    std::string P;  // where
};

/// His snare has come to rest.
struct Request40 {
    int I = 0;      // snare
    std::string P;  // where
    std::string R;  // turned how
};

/// The player's snare has gone off.
struct Request46 {
    std::int64_t Id = 0;  // snare
};

/// A hit on a heal machine.
struct Request34 {
    int W = 0;       // weapon, by its place in the hand
    int I = 0;       // projectile; -1: a blow
    std::string N;   // owner of the machine
    std::string SP;  // where
};

/// Somebody stands at a heal machine and wants to be healed.
struct Request41 {
    std::string N;  // owner of the machine
    std::string P;  // the bot that stands there; empty: the player himself
};

/// Whether the skill works.
struct Respond56 : Respond {
    int SI = 0;           // SkillType
    std::int64_t TC = 0;  // when it was used last, in ms since 1970
};

/// A skill has healed players, its caster first.
struct Respond43 : Respond {
    std::vector<std::string> N;  // "name/health/points of the caster"
};

/// A skill throws somebody back.
struct Respond44 : Respond {
    std::string N;         // who uses it
    std::uint8_t E = 0;    // its strength
    std::vector<float> P;  // x, y and z of its centre
    std::string A;         // who is thrown
};

/// Somebody is better or worse off for a while.
struct Respond45 : Respond {
    std::string S;       // who has done it
    std::string N;       // player
    std::uint8_t C = 0;  // BuffType
};

/// A skill protects players.
struct Respond57 : Respond {
    std::vector<std::string> N;  // "name/strength of the shield"
};

/// A skill makes players fast.
struct Respond58 : Respond {
    std::vector<std::string> N;  // "name/seconds"
};

/// A skill has healed its user, who was nearly dead.
struct Respond59 : Respond {
    std::string N;        // player
    std::int16_t HP = 0;  // his health after it
};

/// Somebody is poisoned. The device of the poisoner tells of each bite.
struct Respond60 : Respond {
    std::string AN;  // who suffers
    std::string SN;  // who has done it
};

/// Another player's heal machine stands.
struct Respond46 : Respond {
    std::string N;       // owner
    int I = 0;           // machine
    std::string P;       // where
    std::int16_t H = 0;  // what it can heal
};

/// A heal machine has healed somebody.
struct Respond48 : Respond {
    std::string N;        // player
    std::int16_t HP = 0;  // his health after it
    std::string E;        // owner of the machine
    int HE = 0;           // what it can still heal
    std::int16_t OP = 0;  // points for the owner
};

/// A heal machine was hit.
struct Respond39 : Respond {
    std::string N;   // who has hit it
    int I = 0;       // projectile
    std::string E;   // owner of the machine
    std::string SP;  // where
    std::string H;   // what it can still heal
};

/// Another player's snare lies.
struct Respond47 : Respond {
    std::string N;  // owner
    int I = 0;      // snare
    std::string P;  // where
    std::string R;  // turned how
};

/// A snare has gone off.
struct Respond61 : Respond {
    std::string N;        // owner
    std::int64_t Id = 0;  // snare
};

namespace NetworkKey {
inline constexpr MessageKey<Request38, Respond56> UseSkill{112};
inline constexpr MessageKey<Request39, void> PlaceMachineHeal{113};
inline constexpr MessageKey<Request41, void> AskMachineHeal{114};
inline constexpr MessageKey<Request34, void> HitMachineHeal{115};
inline constexpr MessageKey<Request40, void> PlaceSnare{122};
inline constexpr MessageKey<Request46, void> RemoveSnare{123};
// pushes
inline constexpr MessageKey<void, Respond43> HealSkill{165};
inline constexpr MessageKey<void, Respond44> ShockWave{166};
inline constexpr MessageKey<void, Respond48> MachineHealed{167};
inline constexpr MessageKey<void, Respond39> MachineHealHit{168};
inline constexpr MessageKey<void, Respond45> Buff{169};
inline constexpr MessageKey<void, Respond46> MachineHealPlaced{170};
inline constexpr MessageKey<void, Respond57> ShieldBuff{176};
inline constexpr MessageKey<void, Respond58> GallopBuff{177};
inline constexpr MessageKey<void, Respond59> TenacityBuff{178};
inline constexpr MessageKey<void, Respond60> PoisonDebuff{179};
inline constexpr MessageKey<void, Respond61> SnareRemoved{180};
inline constexpr MessageKey<void, Respond47> SnarePlaced{182};

// What the host tells for a bot
inline constexpr MessageKey<void, Respond44> BotShockWave{1003};
inline constexpr MessageKey<Request41, void> BotAsksMachineHeal{1006};
}  // namespace NetworkKey
