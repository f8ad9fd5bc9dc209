#pragma once

#include <map>

#include "engine/data/math.h"
#include "game/data/bot_level_data.h"

ENUM(BotPlayStyle, Basic, Sniper)

/// How good a bot is and how it behaves: what its level and its class make of it.
struct BotTuning {
    BotTuning() = default;
    BotTuning(const BotLevelData& level, ClassType botClass);
    /// The better the player, the better the bots.
    static const BotLevelData& LevelFor(int playerLevel);

    float HitProbability(SubItemType weapon) const;
    /// From the target to where it shoots instead. It leans to no side of the map: that would favour a team.
    Vec3 DrawAimError() const;

    bool noobMode = true;
    BotPlayStyle playStyle = BotPlayStyle::Basic;  // snipers wait at places of their own
    float hostileTime = 2;                         // how long it looks for an enemy that it has lost

    // When it is hurt
    int EscapesPerLife = 1;
    float EscapeHp = 90, EscapeHpPercent = 5;  // below these
    float FleeReplanDistance = 4;              // an enemy as near as this makes it look for another place
    float RecoverTime = 3;                     // standing still for so long ends an escape

    float GuardWaitTime = 4;  // of a sniper at one place
    float DodgeIntervalMin = 0.4f, DodgeIntervalMax = 3;

    // How it aims
    std::map<SubItemType, float> HitProbabilities;  // without any error
    float AimFollowSpeedMin = 5, AimFollowSpeedMax = 10;
    float AimErrorMin = 0.4f, AimErrorMax = 1, AimErrorScale = 1;
};
