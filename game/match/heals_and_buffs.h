#pragma once

#include <unordered_map>

#include "engine/time/routine.h"
#include "game/data/match_records.h"
#include "game/data/skill_records.h"

class IPlayerInGameplay;

/// What items and skills do to players, as the server tells: heals, buffs, shock waves and poison.
class HealsAndBuffs : public Component {
private:
    void OnCreated() override;

    void OnItemHeal(const ItemHealedNews& heal);
    void OnHealed(const ItemHealedNews& heal);
    void OnBuff(const BuffNews& buff);
    void OnShieldBuffs(const ShieldBuffNews& buffs);
    void OnGallopBuffs(const GallopBuffNews& buffs);
    void OnTenacityBuff(const TenacityBuffNews& buff);
    void OnShockWave(const ShockWaveNews& wave);
    void OnOfflineShockWave(const ShockWaveNews& wave);

    void OnPoisonDebuff(const PoisonDebuffNews& poison);
    Routine PoisonTickRoutine(Ref<IPlayerInGameplay> victim);
    void StopPoison(const std::string& victim);

    std::unordered_map<std::string, Routine> poisonRoutines;  // by victim
};
