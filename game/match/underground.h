#pragma once

#include "engine/physics/collider.h"

/// The zone below a map: who falls into it is lost.
class Underground : public Component {
private:
    void OnCreated() override;
    void TakePlayer(const Ref<Collider>& collider);
};
