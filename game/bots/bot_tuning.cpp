/*
 * Works out how well a bot plays. LevelFor picks the level data for a player, the constructor
 * copies it and adjusts it for beginners or assassins, and the two last methods draw on the result
 * at each shot.
 */
#include "game/bots/bot_tuning.h"

#include "engine/data/random.h"
#include "game/data/remote_config_manager.h"

const BotLevelData& BotTuning::LevelFor(int playerLevel) {
    static const BotLevelData usual;
    const auto& levels = RemoteConfigManager::Config->BLD;
    // Five player levels share a band: 1 to 5 give 0, 6 gives 1. Levels beyond the list get its
    // last entry.
    const int band = (playerLevel - 1) / 5;
    return levels.empty() ? usual : levels[std::clamp<int>(band, 0, std::ssize(levels) - 1)];
}

BotTuning::BotTuning(const BotLevelData& level, ClassType botClass)
    : noobMode(level.NM),
      hostileTime(level.HT),
      EscapesPerLife(level.ET),
      EscapeHp(level.EHP),
      EscapeHpPercent(level.EHPP),
      FleeReplanDistance(level.HMPD),
      RecoverTime(level.RT),
      GuardWaitTime(level.GRPT),
      DodgeIntervalMin(level.ARMN),
      DodgeIntervalMax(level.ARMX),
      AimFollowSpeedMin(level.ASMN),
      AimFollowSpeedMax(level.ASMX),
      AimErrorMin(level.EMN),
      AimErrorMax(level.EMX),
      AimErrorScale(level.ES) {
    // If a weapon is listed twice, the first entry counts.
    for (const auto& known : level.HPRD) HitProbabilities.try_emplace(known.WT, known.HPR);
    // Tested first, so a beginner never becomes a sniper, whatever its class.
    if (noobMode) {
        DodgeIntervalMin *= 2;
        DodgeIntervalMax += 2;
        AimErrorScale *= 2;
    } else if (botClass == ClassType::Assassin) {
        AimErrorScale /= 10;
        // About one assassin in ten stays Basic, but keeps the smaller error.
        if (Random::Between(0.f, 1.f) >= 0.9f) return;
        hostileTime = 0.5f;
        playStyle = BotPlayStyle::Sniper;
    }
}

float BotTuning::HitProbability(SubItemType weapon) const {
    const auto known = HitProbabilities.find(weapon);
    return known == HitProbabilities.end() ? 0.5f : known->second;
}

Vec3 BotTuning::DrawAimError() const {
    const auto draw = [this] { return Random::Between(AimErrorMin, AimErrorMax) * AimErrorScale; };
    return Turn({0, 1, 0}, Random::Between(0.f, 360.f)) * Vec3{draw(), draw() * 0.5f, draw()};
}
