/*
 * Counts frames in Update and writes the rate about twice a second, coloured by its height. Each
 * value also goes to UpdateAverageFps, which sums them in mapAverage while a match is played; the
 * first value after the match makes ReportAverageFps send the average and empty the record.
 */
#include "game/startup/fps_counter_v2.h"

#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/core/firebase_manager.h"
#include "game/data/game_data.h"
#include "game/match/gameplay.h"
#include "game/startup/game_manager.h"
#include "game/startup/meter_colors.h"

COMPONENT(FpsCounterV2, fpsText)

namespace {

constexpr double updateInterval = 0.5;

/// Throws when the match has no map that is known.
std::string LabelOfMap() {
    const auto& mode = GameData::GameModeDatas.at(GameManager::CurrentGameMode);
    return "Map_" + mode->mapNames.at(GameManager::MapIndex);
}

}  // namespace

void FpsCounterV2::OnEnabled() {
    frameCount = 0;
    nextUpdateTime = Time::RealNow() + updateInterval;
}

void FpsCounterV2::OnPauseChanged(bool isPaused) {
    if (!isPaused) nextUpdateTime = Time::RealNow() + updateInterval;
}

void FpsCounterV2::Update() {
    ++frameCount;
    if (Time::RealNow() <= nextUpdateTime) return;
    const int fps = static_cast<int>(frameCount / updateInterval);
    frameCount = 0;
    // Steps on from the planned time, not from now, so a late frame does not shift the updates
    // after it.
    nextUpdateTime += updateInterval;
    fpsText->text = std::to_string(fps) + " FPS";
    fpsText->color = fps >= 50 ? MeterColors::good : fps >= 24 ? MeterColors::fair : MeterColors::bad;
    UpdateAverageFps(fps);
}

void FpsCounterV2::UpdateAverageFps(int fps) {
    if (!Gameplay::Current->IsPlaying()) {
        if (mapAverage.TotalFps > 0) ReportAverageFps();
        return;
    }
    // A total of 0 marks a record that has not begun, so the label is looked up with the match's
    // first value. After an error nothing is counted, and the next value tries again.
    if (mapAverage.TotalFps == 0 && GameManager::MapIndex >= 0) {
        try {
            mapAverage.MapLabel = LabelOfMap();
        } catch (const std::exception& error) {
            mapAverage = {};
            return FirebaseManager::LogError(
                "Update Average Fps",
                Join("GameModePlay: ", NameOf(GameManager::CurrentGameMode),
                     " - MapIndex: ", std::to_string(GameManager::MapIndex), " - Message: ", error.what()));
        }
    }
    mapAverage.TotalFps += fps;
    ++mapAverage.SampleCount;
}

void FpsCounterV2::ReportAverageFps() {
    // Emptying the record here keeps it from being reported again at the next update.
    const auto record = std::exchange(mapAverage, {});
    if (record.MapLabel.empty()) return;
    const float average = static_cast<float>(record.TotalFps) / static_cast<float>(record.SampleCount);
    // An average of exactly 50 falls into "> 50", one of 45 into "40 - 50".
    const auto* band = average >= 50   ? "> 50"
                       : average >= 40 ? "40 - 50"
                       : average >= 30 ? "30 - 40"
                                       : "< 30";
    FirebaseManager::LogEvent("fps", "fps", Join(record.MapLabel, ": ", band));
}
