#pragma once

#include "game/data/message_key.h"
#include "game/data/respond.h"

// Positions and directions in texts are joined by "/".

/// The skill that the player uses.
struct Request38 {
    std::uint8_t K = 0;  // SkillType
};
using UseSkillRequest = Request38;

/// His heal machine has come to rest.
struct Request39 {
    int I = 0;      // machine
    std::string P;  // where
};
using PlaceMachineHealRequest = Request39;

/// His snare has come to rest.
struct Request40 {
    int I = 0;      // snare
    std::string P;  // where
    std::string R;  // turned how
};
using PlaceSnareRequest = Request40;

/// The player's snare has gone off.
struct Request46 {
    std::int64_t Id = 0;  // snare
};
using RemoveSnareRequest = Request46;

/// A hit on a heal machine or a snare.
struct Request34 {
    int W = 0;       // weapon, by its place in the hand
    int I = 0;       // projectile; -1: a blow
    std::string N;   // its owner
    std::string SP;  // where
};
using HitMachineHealRequest = Request34;

/// Somebody stands at a heal machine and wants to be healed.
struct Request41 {
    std::string N;  // owner of the machine
    std::string P;  // the bot that stands there; empty: the player himself
};
using AskMachineHealRequest = Request41;

/// Whether the skill works.
struct Respond56 : Respond {
    int SI = 0;           // SkillType
    std::int64_t TC = 0;  // when it was used last, in ms since 1970
};
using UseSkillReply = Respond56;

/// A skill has healed players, its caster first.
struct Respond43 : Respond {
    std::vector<std::string> N;  // "name/health/points of the caster"
};
using HealSkillNews = Respond43;

/// A skill throws somebody back.
struct Respond44 : Respond {
    std::string N;         // who uses it
    std::uint8_t E = 0;    // its strength
    std::vector<float> P;  // x, y and z of its centre
    std::string A;         // who is thrown
};
using ShockWaveNews = Respond44;

/// Somebody is better or worse off for a while.
struct Respond45 : Respond {
    std::string S;       // who has done it
    std::string N;       // player
    std::uint8_t C = 0;  // BuffType
};
using BuffNews = Respond45;

/// A skill protects players.
struct Respond57 : Respond {
    std::vector<std::string> N;  // "name/strength of the shield"
};
using ShieldBuffNews = Respond57;

/// A skill makes players fast.
struct Respond58 : Respond {
    std::vector<std::string> N;  // "name/seconds"
};
using GallopBuffNews = Respond58;

/// A skill has healed its user, who was nearly dead.
struct Respond59 : Respond {
    std::string N;        // player
    std::int16_t HP = 0;  // his health after it
};
using TenacityBuffNews = Respond59;

/// Somebody is poisoned. The device of the poisoner tells of each bite.
struct Respond60 : Respond {
    std::string AN;  // who suffers
    std::string SN;  // who has done it
};
using PoisonDebuffNews = Respond60;

/// Another player's heal machine stands.
struct Respond46 : Respond {
    std::string N;       // owner
    int I = 0;           // machine
    std::string P;       // where
    std::int16_t H = 0;  // what it could heal when it was new
    std::int16_t U = 0;  // what of that is used up
};
using MachineHealPlacedNews = Respond46;

/// A heal machine has healed somebody.
struct Respond48 : Respond {
    std::string N;        // player
    std::int16_t HP = 0;  // his health after it
    std::string E;        // owner of the machine
    int HE = 0;           // what it can still heal
    std::int16_t OP = 0;  // points for the owner
};
using MachineHealedNews = Respond48;

/// A heal machine was hit.
struct Respond39 : Respond {
    std::string N;   // who has hit it
    int I = 0;       // projectile
    std::string E;   // owner of the machine
    std::string SP;  // where
    std::string H;   // what it can still heal
};
using MachineHealHitNews = Respond39;

/// Another player's snare lies.
struct Respond47 : Respond {
    std::string N;  // owner
    int I = 0;      // snare
    std::string P;  // where
    std::string R;  // turned how
};
using SnarePlacedNews = Respond47;

/// A snare has gone off.
struct Respond61 : Respond {
    std::string N;        // owner
    std::int64_t Id = 0;  // snare
};
using SnareRemovedNews = Respond61;

namespace NetworkKey {
inline constexpr MessageKey<UseSkillRequest, UseSkillReply> UseSkill{112};
inline constexpr MessageKey<PlaceMachineHealRequest, void> PlaceMachineHeal{113};
inline constexpr MessageKey<AskMachineHealRequest, void> AskMachineHeal{114};
inline constexpr MessageKey<HitMachineHealRequest, void> HitMachineHeal{115};
inline constexpr MessageKey<PlaceSnareRequest, void> PlaceSnare{122};
inline constexpr MessageKey<RemoveSnareRequest, void> RemoveSnare{123};
// pushes
inline constexpr MessageKey<void, HealSkillNews> HealSkill{165};
inline constexpr MessageKey<void, ShockWaveNews> ShockWave{166};
inline constexpr MessageKey<void, MachineHealedNews> MachineHealed{167};
inline constexpr MessageKey<void, MachineHealHitNews> MachineHealHit{168};
inline constexpr MessageKey<void, BuffNews> Buff{169};
inline constexpr MessageKey<void, MachineHealPlacedNews> MachineHealPlaced{170};
inline constexpr MessageKey<void, ShieldBuffNews> ShieldBuff{176};
inline constexpr MessageKey<void, GallopBuffNews> GallopBuff{177};
inline constexpr MessageKey<void, TenacityBuffNews> TenacityBuff{178};
inline constexpr MessageKey<void, PoisonDebuffNews> PoisonDebuff{179};
inline constexpr MessageKey<void, SnareRemovedNews> SnareRemoved{180};
inline constexpr MessageKey<void, SnarePlacedNews> SnarePlaced{182};

// What the host tells for a bot
inline constexpr MessageKey<void, ShockWaveNews> BotShockWave{1003};
inline constexpr MessageKey<AskMachineHealRequest, void> BotAsksMachineHeal{1006};
}  // namespace NetworkKey
