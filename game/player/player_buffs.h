#pragma once

#include <map>

#include "engine/time/routine.h"
#include "game/data/protocol_enumerations.h"

class IPlayerInGameplay;
class PlayerEffects;

/// What skills and items do to a player for a while, and how that looks. Each kind runs once; another one
/// begins anew.
class PlayerBuffs : public Component {
public:
    void Begin(BuffType type, float seconds);
    bool Has(BuffType type) const;
    /// Before its time.
    void End(BuffType type);
    void EndAll();

private:
    void OnCreated() override;
    Routine Last(BuffType type, float seconds);
    Ref<Object> EffectOf(BuffType type) const;

    Ref<IPlayerInGameplay> player;
    Ref<PlayerEffects> effects;
    std::map<BuffType, Routine> buffRoutines;
    int poisonIcons = 0;  // each poison has one
};
