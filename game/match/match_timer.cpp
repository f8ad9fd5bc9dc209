#include "game/match/match_timer.h"

#include "engine/data/format.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/data/account_records.h"
#include "game/data/deployment.h"
#include "game/data/match_records.h"
#include "game/data/match_state_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/indicator_controller.h"
#include "game/match/gameplay_controller.h"
#include "game/match/player_entry.h"
#include "game/match/tell.h"
#include "game/net/session_host.h"
#include "game/texts/indicator_in_game.h"
#include "game/ui/ui_manager.h"
#include "rules/match_length.h"

COMPONENT(MatchTimer)

void MatchTimer::OnCreated() {
    Instance = this;
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::ServerTime, {this, &MatchTimer::OnServerTimeSynced}},
         {NetworkKey::EnemiesGone, {this, &MatchTimer::OnEnemiesGone}},
         {NetworkKey::OtherPlayerMoved, {this, &MatchTimer::OnOtherPlayerMoved}}});
}

void MatchTimer::OnStarted() { SetClock(0); }

void MatchTimer::OnDestroyed() { Time::isShared = false; }

void MatchTimer::Update() {
    const double now = Time::Now();
    const auto passed = static_cast<float>(now - std::exchange(lastUpdate, now));
    const auto& session = *NetworkManager::Instance;
    Time::isShared = !session.UseFakeServer;  // bots wait for the player
    if (AppState::HasServer) {
        WatchConnection();
        if (!session.IsConnected()) return;
    }
    const bool isRunning = Gameplay::Current->State == GameplayState::Playing &&
                           session.CurrentRoomState == RoomState::Playing && Gameplay::Current->TimeLeft > 0;
    if (!isRunning) return;
    if (!serverTimeCheckPending && IsSilent()) CheckServerTime(1);
    Gameplay::Current->MatchClock += passed;
    Gameplay::Current->TimeLeft = End() - Gameplay::Current->MatchClock;
}

float MatchTimer::Whole() {
    const auto& session = *NetworkManager::Instance;
    const int seconds = session.MatchDurationSeconds - (session.UseFakeServer ? secondsToReport : 0);
    return static_cast<float>(std::max(seconds, 0));
}

float MatchTimer::End() { return IsNearlyWon() ? std::min(Instance->victory, Whole()) : Whole(); }

void MatchTimer::SetClock(float seconds) {
    Gameplay::Current->MatchClock = std::clamp(seconds, 0.f, Whole());
    if (Instance) Instance->lastUpdate = Time::Now();  // what has passed until now is in it
    Gameplay::Current->TimeLeft = std::max(End() - Gameplay::Current->MatchClock, 0.f);
    Tell(&GameplayUi::UpdateMatchTimer);
}

/// Bots have waited for whoever was away, also while the map was loading.
void MatchTimer::Synchronise() {
    const auto& session = *NetworkManager::Instance;
    SetClock(session.UseFakeServer
                 ? Gameplay::Current->MatchClock
                 : static_cast<float>(NetworkManager::SecondsSince(session.MatchStartTime)));
}

void MatchTimer::GoOn() {
    serverTimeCheckPending = false;
    if (Gameplay::Current->State == GameplayState::Playing) Synchronise();
    if (!NetworkManager::Instance->UseFakeServer) lastRelayTime = Gameplay::Current->MatchClock;
}

void MatchTimer::OnServerTimeSynced(int, int result) {
    if (result == 0 && Gameplay::Current->State == GameplayState::Playing) Synchronise();
}

void MatchTimer::OnEnemiesGone(const EnemiesGoneNews& news) {
    victory = news.Victory;
    if (Gameplay::Current->State != GameplayState::Playing) return;
    Synchronise();
    const auto text = IsNearlyWon() ? StringKey::Indicator_enemies_gone : StringKey::Indicator_enemies_back;
    const auto left = static_cast<int>(std::ceil(Gameplay::Current->TimeLeft));
    constexpr float secondsToRead = 5;
    Tell(&IndicatorController::ShowNotice, Format(LocalizeSystem::GetText(text), left), secondsToRead, false);
}

// ---- The connection

/// It may break while nobody can tell of that: the scene loads, or the last return is just being closed.
void MatchTimer::WatchConnection() {
    if (!serverTimeCheckPending && !Deployment::IsReachable()) CheckServerTime(3);
    const bool isLost = NetworkManager::Instance->GetConnectionState() == ConnectionState::Closed;
    if (isLost && Gameplay::Current->State <= GameplayState::Playing &&
        !SessionHost::Instance->IsReconnecting() && UiManager::isReady)
        SessionHost::Instance->OfferReconnect();
}

/// Each who lives gives a sign twice a second. After a longer silence, of the line or of this device, much is
/// told at once, and whoever has died by that may have come back long ago.
void MatchTimer::OnOtherPlayerMoved(int, int result) {
    if (result != 0) return;
    constexpr float silence = 2;
    const float last = std::exchange(lastRelayTime, Gameplay::Current->MatchClock);
    if (last == 0 || lastRelayTime - last <= silence) return;
    serverTimeCheckPending = false;
    if (Gameplay::Current->IsPlaying()) PlayerEntry::AskForState();
}

/// Others, if there are any, must have moved within ten seconds.
bool MatchTimer::IsSilent() const {
    return lastRelayTime > 0 && Gameplay::Current->MatchClock - lastRelayTime >= 10 &&
           Gameplay::Current->Players.size() > 1;
}

// One test is enough until the others are heard again.
void MatchTimer::CheckServerTime(float timeoutSeconds) {
    serverTimeCheckPending = true;
    NetworkManager::Instance->GetUtcTime({this, &MatchTimer::OnGetUtcTimeCallback}, timeoutSeconds);
}

void MatchTimer::OnGetUtcTimeCallback(int, int result) {
    if (result == 0 || SessionHost::Instance->IsReconnecting()) return;
    FirebaseManager::LogEvent("reconnect_show", "reconnect_show", "GameplayController OnGetUtcTimeCallback");
    SessionHost::Instance->OfferReconnect();
}
