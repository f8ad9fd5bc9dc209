#pragma once

#include "engine/animation/model_animator.h"
#include "game/data/protocol_enumerations.h"

/// Something that a character wears and that moves with its pose, by an animator of its own.
class Accesory : public Component {
public:
    void SetAnimatorParameters(int characterId, SubItemType weapon, int weaponStyle);

private:
    Ref<ModelAnimator> animatorController;
};
