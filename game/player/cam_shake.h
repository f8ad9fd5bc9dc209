#pragma once

#include "engine/data/math.h"
#include "engine/object/object.h"

/// How a shake feels.
struct CamShakeData {
    float traumaMult = 16;        // speed
    float traumaMag = 0.8f;       // metres
    float traumaRotMag = 17;      // degrees for each metre
    float traumaDepthMag = 0.6f;  // share of the way ahead
    float traumaDecay = 1.3f;
};

/// Shakes a node above the camera after a blow: the nearer, the stronger.
class CamShake : public Component {
public:
    static inline Ref<CamShake> Instance;

    /// During a shake an accumulating blow makes it stronger, wherever it is.
    void AddShake(float distance, bool accumulate);
    /// Until the next frame.
    void Rest();

private:
    void OnCreated() override { Instance = this; }
    void Update() override;

    CamShakeData data;
    float trauma = 0;
    float maxDis = 4;  // blows farther away are not felt
    float extra = 0.05f;

    bool isShaking = false;
    float noiseTime = 0;
    float lastAdded = 0;
};
