#pragma once

#include "engine/canvas/text.h"
#include "engine/time/routine.h"

/// Shows how long the game service takes to answer, and reports the average of each match.
class PingCounter : public Component {
private:
    void OnEnabled() override;

    Routine PingLoop();
    void Show(int milliseconds);
    void AddPingSample(int milliseconds);
    void ReportAveragePing() const;

    Ref<Text> pingText;

    // While a match is played
    int totalPing = 0;
    int sampleCount = 0;
};
