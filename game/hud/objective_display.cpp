/*
 * Follows the fight for one zone or for several flags, depending on the game mode, and passes it
 * on to the progress bar, the scoreboard, the map, the minimap and the indicators. Messages of the
 * server come in through handlers that OnStarted registers. A full match state sets everything
 * without announcing it, while later messages are compared with the remembered values to find out
 * what was gained, lost or attacked. The remembered values must therefore be replaced only after,
 * or in the same step as, the comparison. Owners are numbers of teams, with 0 for nobody, and also
 * serve as index into the colours.
 */
#include "game/hud/objective_display.h"

#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/hud_rules.h"
#include "game/hud/indicator_controller.h"
#include "game/hud/match_news.h"
#include "game/hud/minimap_controller.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/net/network_manager.h"
#include "game/texts/indicator_in_game.h"
#include "rules/game_modes.h"

COMPONENT(ObjectiveDisplay, occupyZoneProgress, occupyZoneProgressBar, occupyProgressBarColors,
          occupyZoneText, contentionSign, occupySign, scoreboardGameplay)

void ObjectiveDisplay::OnStarted() {
    HideProgress();
    const auto goal = GoalOf(AppState::CurrentGameMode);
    contentionSign->SetActive(goal == Goal::Zone);
    occupySign->SetActive(goal == Goal::Flags);
    const auto session = NetworkManager::Instance;
    if (goal == Goal::Zone) {
        session->AddResponseHandler(NetworkKey::ContentionCapture,
                                    {this, &ObjectiveDisplay::OnContentionState});
    }
    if (goal == Goal::Flags) {
        session->AddResponseHandler(NetworkKey::OccupyFlags, {this, &ObjectiveDisplay::OnOccupyState});
    }
    session->AddResponseHandler(NetworkKey::MatchState, {this, &ObjectiveDisplay::OnMatchState});
}

/// What has happened long ago is no news.
void ObjectiveDisplay::OnMatchState(const MatchStateReply& state) {
    const auto goal = GoalOf(AppState::CurrentGameMode);
    if (goal == Goal::Zone) {
        // Remembered so that the next message is compared with this state and not with zero.
        contentionLastProgress = {state.Zone.TC1, state.Zone.TC2};
        const auto whole = static_cast<float>(RemoteConfigManager::Config->TNCZ);
        scoreboardGameplay->SetContentionProgress(1, state.Zone.TC1 / whole);
        scoreboardGameplay->SetContentionProgress(2, state.Zone.TC2 / whole);
        SetContentionOwner(state.ZoneOwner);
    } else if (goal == Goal::Flags) {
        // Stored before the call, so that TakeFlags compares the state with itself: no
        // differences, hence no alert and no message about a finished flag.
        lastOccupyState = state.Flags;
        TakeFlags(state.Flags, false);
    }
}

void ObjectiveDisplay::Tell(TextKey news) {
    IndicatorController::Instance->ShowNotice(LocalizeSystem::GetText(news), 3, true);
}

// ---- The bar of the zone that is being taken

// The server tells only of what changes, and not that nobody is there any more. Of a flag it is for those who
// stand there.
void ObjectiveDisplay::Update() {
    constexpr double rest = 2;
    const bool hasFlags = GoalOf(AppState::CurrentGameMode) == Goal::Flags;
    // With flags the bar depends on where the player stands, with one zone on how long ago the
    // last progress came in.
    if (hasFlags ? Gameplay::Current->CurrentZoneId == -1 : Time::Now() - lastContention > rest)
        HideProgress();
}

void ObjectiveDisplay::HideProgress() { occupyZoneProgress->SetActive(false); }

// Only fills in the bar and its text. Whether the bar is visible is decided by the callers, which
// know when it is complete.
void ObjectiveDisplay::ShowProgress(int team, float share, float seconds, float animation) {
    occupyZoneProgressBar->color = occupyProgressBarColors.at(static_cast<std::size_t>(team));
    Tween::To(occupyZoneProgressBar, &RoundGauge::amount, share, {.seconds = animation});
    occupyZoneText->text = FormatZoneSeconds(seconds);
}

std::string ObjectiveDisplay::FormatZoneSeconds(float seconds) {
    const int tenths = static_cast<int>(std::round(seconds * 10));
    // The test uses rounded tenths, so that 0.96 becomes "1" and not "1.0"; 0.94 gives "0.9", and
    // 3.6 gives "4".
    if (tenths >= 10) return std::to_string(static_cast<int>(std::round(seconds)));
    return std::to_string(tenths / 10) + "." + std::to_string(tenths % 10);
}

// ---- One zone

void ObjectiveDisplay::OnContentionState(const ContentionCaptureNews& state) {
    if (!IsMatchPlaying()) return;
    const int team1 = state.TC1, team2 = state.TC2;
    if (team1 < 1 && team2 < 1) {
        LoseContentionPoint();
        HideProgress();
        contentionLastProgress = {};
        for (const int team : {1, 2}) scoreboardGameplay->SetContentionProgress(team, 0);
    } else if (team1 != team2) {
        const int leader = team1 > team2 ? 1 : 2;
        // The old owner goes before the progress of the new leader is handled, because
        // UpdateContentionProgress gives the zone only to a team that finds it without an owner.
        if (contentionOwner != leader) LoseContentionPoint();
        UpdateContentionProgress(leader, std::max(team1, team2));
    }
}

// Whoever held it.
void ObjectiveDisplay::LoseContentionPoint() {
    // Has to be read before SetContentionOwner clears the owner.
    const bool wasOurs = contentionOwner == Gameplay::Current->LocalTeamId;
    if (contentionOwner != 0) SetContentionOwner(0);
    if (wasOurs) Tell(StringKey::Indicator_warning_lost_contention_zone);
}

// The one place where the owner changes, so that map, minimap and indicators agree.
void ObjectiveDisplay::SetContentionOwner(int team) {
    contentionOwner = team;
    const Color color = occupyProgressBarColors.at(static_cast<std::size_t>(team));
    MapInfo::Instance->SetContentionPointState(team > 0 ? 1 : 0, color, team);
    MinimapController::Instance->SetContentionPointState(team);
    IndicatorController::Instance->SetContentionPointState(team);
}

void ObjectiveDisplay::UpdateContentionProgress(int team, int value) {
    const auto& config = *RemoteConfigManager::Config;
    // Stores the new value and yields the old one in one step; teams count from 1, the array from
    // 0.
    const int last = std::exchange(contentionLastProgress.at(static_cast<std::size_t>(team - 1)), value);
    const float share = static_cast<float>(value) / static_cast<float>(config.TNCZ);
    const bool isGaining = last < value;
    lastContention = Time::Now();
    const auto wholeSeconds = static_cast<float>(config.TNCZIS);
    // The text tells the time to the full zone while the value grows, and to the empty one while
    // it falls. With 20 whole seconds and a share of 0.25 that is 15 or 5 seconds.
    if (value != last) ShowProgress(team, share, wholeSeconds * (isGaining ? 1 - share : share), 0.2f);
    scoreboardGameplay->SetContentionProgress(team, share);
    // The bar is hidden once the zone is full, and also when the value has dropped by exactly SCZF
    // since the last message.
    occupyZoneProgress->SetActive(last - value != config.SCZF && value < config.TNCZ);
    // With an owner already set, further full values end here, so the capture is announced once.
    if (contentionOwner != 0 || value < config.TNCZ) return;
    SetContentionOwner(team);
    if (team == Gameplay::Current->LocalTeamId) {
        object->Get<MatchNews>()->ShowContentionPointDone();
    } else {
        Tell(StringKey::Indicator_warning_enemy_contentioned_zone);
    }
}

// ---- Several flags

void ObjectiveDisplay::OnOccupyState(const OccupyFlagsNews& state) {
    if (IsMatchPlaying()) TakeFlags(state, true);
}

void ObjectiveDisplay::TakeFlags(const OccupyFlagsNews& state, bool isNews) {
    const auto known = static_cast<std::size_t>(std::max(RemoteConfigManager::Config->NZCO, 0));
    // The shortest of the three lengths, so that the loop stays within both lists of the message.
    const std::size_t count = std::min({state.TO1.size(), state.TO2.size(), known});
    occupyPointOwners.resize(count);
    // Without an earlier state of the same length the new one is compared with itself, which
    // yields no changes. This may refer to lastOccupyState, so that is overwritten only at the
    // very end.
    const auto& last =
        lastOccupyState && lastOccupyState->TO1.size() == state.TO1.size() ? *lastOccupyState : state;

    areTaken.resize(count);
    std::array<int, 3> held{};  // by team
    for (std::size_t i = 0; i < count; ++i) {
        const int zone = static_cast<int>(i), before = occupyPointOwners[i];
        // The leading 0 stands for nobody, so that a team number can be used as index directly.
        const std::array<int, 3> values{0, state.TO1[i], state.TO2[i]},
            lastValues{0, last.TO1[i], last.TO2[i]};
        if (zone == Gameplay::Current->CurrentZoneId && values[1] != values[2]) {
            const int leader = values[1] > values[2] ? 1 : 2;
            UpdateOccupyProgress(leader, values[leader], lastValues[leader]);
        }
        // A friend who only runs past a flag has not lost it.
        const int ours = values.at(static_cast<std::size_t>(Gameplay::Current->LocalTeamId));
        // The mark is set at the full value and cleared at zero. If TNOPZ were 100, going from 40
        // to 0 would be silent, while going from 100 over 40 to 0 tells of the loss once.
        if (ours >= RemoteConfigManager::Config->TNOPZ) areTaken[i] = true;
        if (ours <= 0 && areTaken[i]) {
            areTaken[i] = false;
            if (isNews) Tell(StringKey::Indicator_warning_lost_occupy_zone);
        }
        // The first bit of progress already makes a team the owner; the flag need not be full. If
        // both had some, team 1 would count.
        const int owner = values[1] > 0 ? 1 : values[2] > 0 ? 2 : 0;
        ++held[static_cast<std::size_t>(owner)];
        if (owner != before) {
            SetOccupyOwner(zone, owner);
        } else if (lastValues[owner] - values[owner] > RemoteConfigManager::Config->SCZF) {
            // Somebody undoes it. What has been left half taken only fades.
            MinimapController::Instance->ShowOccupyZoneAlert(zone);
        }
    }
    scoreboardGameplay->SetOccupyFlags(held[1], held[2]);
    lastOccupyState = state;
}

// The zone must lie within occupyPointOwners, which TakeFlags resizes before its loop.
void ObjectiveDisplay::SetOccupyOwner(int zone, int team) {
    occupyPointOwners[static_cast<std::size_t>(zone)] = team;
    const Color color = occupyProgressBarColors.at(static_cast<std::size_t>(team));
    MapInfo::Instance->SetOccupyPointState(zone, team > 0 ? 1 : 0, color, team);
    MinimapController::Instance->SetOccupyPointState(zone, team);
    IndicatorController::Instance->SetOccupyPointState(zone, team);
}

// The server counts tenths of seconds.
void ObjectiveDisplay::UpdateOccupyProgress(int team, int value, int lastValue) {
    const int whole = RemoteConfigManager::Config->TNOPZ;
    const bool isOurs = team == Gameplay::Current->LocalTeamId;
    // For our own team the text counts what is still to be gained, for the other one what it has
    // gained. With a whole of 100 and a value of 70 that is 3 or 7 seconds.
    const int missing = isOurs ? whole - value : value;
    ShowProgress(team, static_cast<float>(value) / static_cast<float>(whole),
                 static_cast<float>(missing) / 10, 0.1f);
    occupyZoneProgress->SetActive(value < whole);
    // The comparison with the last value keeps a flag that stays full from being announced again
    // with each message.
    if (isOurs && value != lastValue && value >= whole) object->Get<MatchNews>()->ShowOccupyPointDone();
}
