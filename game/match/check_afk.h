#pragma once

#include "engine/object/object.h"

/// Tells the server of a player who has not touched the stick or the view for a while, and warns him.
class CheckAfk : public Component {
public:
    static inline Ref<CheckAfk> Instance;

    /// The time of a lost connection does not count.
    void OnReconnectStateChanged(bool isReconnecting) { isReconnecting ? Stop() : Start(); }

private:
    void OnCreated() override;
    void LateUpdate() override;
    void OnDisabled() override;

    void Start();
    void Stop() { isChecking = false; }
    void ReportIdle();

    bool isChecking = false;
    float idleSeconds = 0;
};
