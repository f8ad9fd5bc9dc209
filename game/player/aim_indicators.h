#pragma once

#include "engine/object/object.h"

/// What lies on the ground before the hero and shows where a shot or a skill will lead.
class AimIndicators : public Component {
public:
    static constexpr int Spurt = 0, Transfer = 1, Bow = 2;
    const Ref<Object>& At(int index) const { return indicators.at(index); }

    /// A dash leaves them behind until they are reset.
    void Release();
    /// Before the hero again, and out of sight. A skill that is being aimed is dropped.
    void Reset();
    void Hide();

private:
    void OnCreated() override;

    // Set in the template
    bool leaveGuideToggle = true;
    std::vector<Ref<Object>> indicators;

    Ref<Object> hero;
    Vec3 indicatorLocalPosition;
};
