#pragma once

#include "engine/data/math.h"
#include "engine/object/object.h"

/// How a weapon kicks the view of its player.
struct RecoilData {
    float recoilX = 0;  // degrees; below 0 up
    float recoilY = 0;  // to either side
    float recoilZ = 0;
    float recoilScale = 1;
    float snappiness_Hipfire = 0;  // how fast the view follows
    float firerate = 0;            // seconds until it is at rest again
};

/// Turns a node above the camera with each shot, and back.
class RecoilCam : public Component {
public:
    static inline Ref<RecoilCam> Instance;

    void SetData(const RecoilData& newData) { data = newData; }
    void Fire();

private:
    void OnCreated() override;
    void Update() override;

    RecoilData data;
    Vec3 restAngles, appliedAngles, kickTarget;
    float snappiness = 6;
    float returnTimer = 0;
};
