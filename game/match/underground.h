#pragma once

#include "engine/physics/collider.h"
#include "engine/time/routine.h"

class IPlayerInGameplay;

/// The zone below a map: who falls into it is lost.
class Underground : public Component {
private:
    void OnCreated() override;
    void TakePlayer(const Ref<Collider>& collider);
    Routine TellFallRoutine(Ref<IPlayerInGameplay> player);
};
