/*
 * Turns the stored match result into the closing banner. Show compares the winner with the local
 * player's team, switches on one of three objects, plays the sound that belongs to it and then
 * counts the match in the user settings. The result must be in NetworkManager before Show runs, as
 * it is read from there and not from the data argument.
 */
#include "game/match/gameplay_over_popup.h"

#include "game/core/matches_today.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_result_records.h"
#include "game/net/network_manager.h"
#include "game/texts/gameplay_over_popup.h"
#include "game/ui/connection_popup.h"
#include "game/ui/toast_manager.h"

COMPONENT(GameplayOverPopup, gameOverDraw, gameOverLose, gameOverWin)

/// The scores may have promised another end.
static void TellWhyIfNobodyIsLeft() {
    const auto isEnemy = [](const auto& score) { return score->TI != NetworkManager::PlayerData->TI; };
    constexpr float seconds = 4;
    // An empty list also counts as nobody left.
    if (std::ranges::none_of(NetworkManager::Instance->MatchResultRespondData->LP, isEnemy))
        ToastManager::Say(StringKey::Game_over_enemies_left, "", seconds);
}

void GameplayOverPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    CloseAllExcept<ConnectionPopup>();  // without it nobody would connect anew
    GamePopup::Show(false, data, onClosed, false);
    const auto winner = NetworkManager::Instance->MatchResultRespondData->W;
    const bool isDraw = winner == MatchWinner::Draw;
    // A draw is ruled out first, so a team is compared only with a real winner.
    const bool isWon = !isDraw && NetworkManager::PlayerData->TI == static_cast<int>(winner);
    gameOverDraw->SetActive(isDraw);
    gameOverWin->SetActive(isWon);
    gameOverLose->SetActive(!isDraw && !isWon);
    SoundManager::PlaySfx(isDraw  ? SoundId::gameplay_draw
                          : isWon ? SoundId::gameplay_win
                                  : SoundId::gameplay_lose);
    if (isWon) TellWhyIfNobodyIsLeft();
    CountMatch();
}

void GameplayOverPopup::CountMatch() {
    constexpr int experienced = 3;
    auto& settings = *UserSettingManager::Current;
    // The counter stops at 3: a stored 2 becomes 3 and sets both tutorial flags, a stored 3
    // changes nothing any more.
    if (settings.CountFinishMatch < experienced && ++settings.CountFinishMatch == experienced)
        settings.IsTutorialLobbyAutoMatchDone = settings.IsTutorialIngameDone = true;
    SetMatchesToday(MatchesToday() + 1);
}
