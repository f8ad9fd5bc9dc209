#pragma once

#include "engine/canvas/text.h"

/// Shows the frame rate, and reports its average for each match on its map.
class FpsCounterV2 : public Component {
private:
    void OnEnabled() override;
    void Update() override;
    void OnPauseChanged(bool isPaused) override;

    void UpdateAverageFps(int fps);
    void ReportAverageFps();

    Ref<Text> fpsText;
    int frameCount = 0;
    double nextUpdateTime = 0;  // real seconds

    // While a match is played
    struct MapFpsRecord {
        int TotalFps = 0;
        int SampleCount = 0;
        std::string MapLabel;
    };
    MapFpsRecord mapAverage;
};
