#pragma once

#include <unordered_map>

#include "engine/time/routine.h"

class IPlayerInGameplay;

/// What items and skills do to players, as the server tells: heals, buffs, shock waves and poison.
class HealsAndBuffs : public Component {
private:
    void OnCreated() override;

    void OnItemHeal();
    void OnHealed();
    void OnBuff();
    void OnShieldBuffs(int key, int result);
    void OnGallopBuffs(int key, int result);
    void OnTenacityBuff(int key, int result);
    void OnShockWave();
    void OnOfflineShockWave();

    void OnPoisonDebuff(int key, int result);
    Routine PoisonTickRoutine(Ref<IPlayerInGameplay> victim);
    void StopPoison(const std::string& victim);

    std::unordered_map<std::string, Routine> poisonRoutines;  // by victim
};
