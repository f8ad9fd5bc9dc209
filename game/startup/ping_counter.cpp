/*
 * Runs a loop that pings the server domain about once a second, shows the result in a colour, and
 * adds it to totals while a match is played. The first ping after play has stopped reports the
 * average in a coarse band and clears the totals.
 */
#include "game/startup/ping_counter.h"

#include "engine/net/ping.h"
#include "game/core/firebase_manager.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/startup/meter_colors.h"

COMPONENT(PingCounter, pingText)

void PingCounter::OnEnabled() { PingLoop(); }

Routine PingCounter::PingLoop() {
    pingText->text = "Ping: 0";
    for (;;) {
        // Made anew each round, since the domain may still be empty; the loop then only waits.
        std::optional<Ping> ping;
        if (!NetworkManager::ServerDomainUrl.empty()) ping.emplace(NetworkManager::ServerDomainUrl);
        co_await Seconds(1);
        if (!ping) continue;
        const int milliseconds = ping->Milliseconds();
        Show(milliseconds);
        AddPingSample(milliseconds);
    }
}

void PingCounter::Show(int milliseconds) {
    if (milliseconds < 0) return pingText->text.clear();
    pingText->text = "Ping: " + std::to_string(milliseconds);
    pingText->color = milliseconds <= 100   ? MeterColors::good
                      : milliseconds <= 200 ? MeterColors::fair
                                            : MeterColors::bad;
}

// One without an answer counts too, as 0.
void PingCounter::AddPingSample(int milliseconds) {
    if (Gameplay::Current->IsPlaying()) {
        totalPing += std::max(milliseconds, 0);
        ++sampleCount;
    } else if (totalPing > 0) {
        ReportAveragePing();
        totalPing = sampleCount = 0;
    }
}

void PingCounter::ReportAveragePing() const {
    // A totalPing above 0 implies a sample, so the divisor is not 0. 900 over 10 samples gives 90,
    // which falls into the band from 90 to 120.
    const float average = static_cast<float>(totalPing) / static_cast<float>(sampleCount);
    const auto* band = average >= 180   ? "> 180"
                       : average >= 120 ? "120 - 180"
                       : average >= 90  ? "90 - 120"
                       : average >= 60  ? "60 - 90"
                                        : "< 60";
    FirebaseManager::LogEvent("ping", "ping", band);
}
