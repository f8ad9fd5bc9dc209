/*
 * Counts down to the start of a match, then gives the server a little time to begin it and closes.
 * Show and OnRevealed both lead to Begin, which hides the popup if the match has begun, runs
 * CountdownRoutine if there is time left, and else asks for a spawn at once. The time left is read
 * anew from the start time of the match in each frame, so slow frames do not add up to an error.
 */
#include "game/match/countdown_start_popup.h"

#include <cmath>

#include "engine/time/time.h"
#include "engine/time/tween.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/match_result_records.h"
#include "game/match/gameplay.h"
#include "game/match/player_entry.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"

COMPONENT(CountdownStartPopup, scale, scaleTime, scoreboardDetailItems, highestNumber, countdown,
          vfxCountdown)

static bool HasBegun() { return Gameplay::Current->State != GameplayState::None; }

void CountdownStartPopup::OnEnabled() {
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &CountdownStartPopup::OnMatchStarted});
}

void CountdownStartPopup::OnDisabled() {
    GameEventHub::Unregister(GameEvent::Gameplay_Start_New_Game,
                             {this, &CountdownStartPopup::OnMatchStarted});
    // CountdownRoutine registers this handler and does not remove it at its own end, so it has to
    // be removed here.
    GameEventHub::Unregister(GameEvent::Player_Score_Changed, {this, &CountdownStartPopup::RefreshTeamRows});
}

void CountdownStartPopup::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, data, onClosed, false);
    // If the object is not active after the base call, nothing starts here; OnRevealed calls Begin
    // later.
    if (object->IsActive()) Begin();
}

void CountdownStartPopup::Begin() {
    if (HasBegun()) return Hide(nullptr);
    if (ReadClock()) {
        CountdownRoutine();
    } else {
        // The popup stays open without a number until the start event hides it.
        countdown->SetEnabled(false);
        PlayerEntry::Instance->RequestSpawnAfter(0);
    }
}

/// Whether there is time left.
bool CountdownStartPopup::ReadClock() {
    // Before the start the seconds since it are negative, so the sign is turned: -4.2 becomes 4.2
    // seconds left.
    remainingSeconds = -static_cast<float>(NetworkManager::SecondsSince(AppState::MatchStartTime));
    return remainingSeconds > 0;
}

Routine CountdownStartPopup::CountdownRoutine() {
    RefreshTeamRows();
    GameEventHub::Register(GameEvent::Player_Score_Changed, {this, &CountdownStartPopup::RefreshTeamRows});
    countdown->SetEnabled(true);
    // The first number comes without swelling, effect or sound; those belong to ShowNextNumber.
    ShowNumber();
    while (ReadClock()) {
        // The number is the time rounded up, so the next one is due a whole second below it: 5
        // gives way to 4 at 4.0. With 12 seconds left the display is held at 9 and moves on to 8
        // at 8.0.
        if (static_cast<float>(currentNumber) - remainingSeconds >= 1) ShowNextNumber();
        co_await NextFrame();
    }
    countdown->SetEnabled(false);
    vfxCountdown->SetActive(false);
    // Patience is counted only after a reconnect is over, or the lost connection would use it up.
    co_await Until([] { return !SessionHost::Instance->IsReconnecting(); });
    // The server starts the match; if it does not, it is asked.
    constexpr float patience = 2;
    for (float waited = 0; waited < patience && !HasBegun(); waited += Time::Delta()) co_await NextFrame();
    if (!HasBegun()) PlayerEntry::Instance->RequestSpawnAfter(0);
    Hide(nullptr);
}

void CountdownStartPopup::ShowNumber() {
    currentNumber = std::clamp(static_cast<int>(std::ceil(remainingSeconds)), 0, highestNumber);
    countdown->text = std::to_string(currentNumber);
}

void CountdownStartPopup::ShowNextNumber() {
    // Switched off for each number, so that 3, 2 and 1 switch it on afresh and higher numbers show
    // none.
    vfxCountdown->SetActive(false);
    ShowNumber();
    const auto swell = [this](float share) {
        // The sine rises from 0 to 1 and falls back as share goes from 0 to 1: with a scale of 0.5
        // the number is 1.5 times as large halfway and ends at its normal size.
        countdown->object->SetLocalScale(Vec3{1, 1, 1} + scale * std::sin(share * 3.1415927f));
    };
    Tween::Run({this, swell}, {.seconds = scaleTime});
    if (currentNumber < 1 || currentNumber > 3) return;
    vfxCountdown->SetActive(true);
    SoundManager::PlaySfx(SoundId::countdown_start_gameplay, 1, currentNumber);
}

void CountdownStartPopup::RefreshTeamRows() {
    std::vector<Shared<ScoreRecord>> scores;
    for (const auto& [name, score] : Gameplay::Current->Book.scores) scores.push_back(score);
    ScoreboardDetailItem::ShowTeams(scoreboardDetailItems, scores);
}
