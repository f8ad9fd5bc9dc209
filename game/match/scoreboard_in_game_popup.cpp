/*
 * Lists the scores of the running match, best first. Opening it redraws the rows at once; after
 * that the score event does, through the same RefreshRows, which limits how often. A respawn of
 * the local player closes it.
 */
#include "game/match/scoreboard_in_game_popup.h"

#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/sound_manager.h"
#include "game/data/match_result_records.h"
#include "game/match/gameplay.h"

COMPONENT(ScoreboardInGamePopup, scoreboardDetailItems)

void ScoreboardInGamePopup::OnCreated() {
    GameEventHub::Register(GameEvent::Player_Score_Changed, {this, &ScoreboardInGamePopup::RefreshRows});
    GameEventHub::Register(GameEvent::Local_Player_Respawn, {this, &ScoreboardInGamePopup::OnRespawn});
}

// It hides the countdown, too: nobody would know that he lives.
void ScoreboardInGamePopup::OnRespawn() {
    if (IsOpen()) Hide(nullptr);
}

void ScoreboardInGamePopup::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, data, onClosed, false);
    SoundManager::PlaySfx(SoundId::popup_open);
    RefreshRows(true);
}

// Scores change with every hit; nobody reads faster than once a second.
void ScoreboardInGamePopup::RefreshRows(const Any& isUrgent) {
    // An event without a bool counts as not urgent and has to wait its turn.
    const auto urgent = isUrgent.As<bool>();
    if (!(urgent && *urgent) && Time::Now() - lastRefreshTime < 1) return;
    lastRefreshTime = Time::Now();
    std::vector<Shared<ScoreRecord>> scores;
    for (const auto& [name, score] : Gameplay::Current->Book.scores) scores.push_back(score);
    std::ranges::stable_sort(scores, [](const auto& a, const auto& b) {
        // The deaths are swapped between the two sides so that fewer rank higher: with all else
        // equal, 2 deaths against 5 compares 5 > 2 and comes first. Complete ties keep the order
        // of the book.
        return std::tuple(a->MP, a->K, a->A, b->D) > std::tuple(b->MP, b->K, b->A, a->D);
    });
    ScoreboardDetailItem::ShowTeams(scoreboardDetailItems, scores);
}
