/*
 * Shows the result of a finished match and credits the local player with it. Show reads the
 * server's reply from NetworkManager, which must be there beforehand, fills the texts and rows,
 * and then has TakeRewards update the player's data. Both buttons end in Leave, which differs only
 * in the flag it sets.
 */
#include "game/match/scoreboard_panel.h"

#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/firebase_manager.h"

COMPONENT(ScoreboardPanel, matchResultText, scoreTeam1Text, scoreTeam2Text, scoreboardDetailItems,
          goldReceivedText, expReceivedText, Click_Lobby, Click_NextBattle)

static StringKey TitleOf(GameOverResult result) {
    switch (result) {
        case GameOverResult::Win:
        case GameOverResult::Win_MVP:
            return StringKey::Game_over_win;
        case GameOverResult::Lose:
        case GameOverResult::Lose_SVP:
            return StringKey::Game_over_lose;
        // Whatever is neither a win nor a loss is titled a draw.
        default:
            return StringKey::Game_over_draw;
    }
}

void ScoreboardPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, data, onClosed, false);
    const auto result = NetworkManager::Instance->MatchResultRespondData;
    FirebaseManager::LogEvent("end_game");
    matchResultText->text = LocalizeSystem::GetText(TitleOf(result->GameOverResult));
    scoreTeam1Text->text = std::to_string(GameplayController::TeamScore1);
    scoreTeam2Text->text = std::to_string(GameplayController::TeamScore2);
    // MW and ML are the names that mark the best player and the best one of the losers.
    ScoreboardDetailItem::ShowTeams(scoreboardDetailItems, result->LP, result->MW, result->ML);
    TakeRewards();
}

void ScoreboardPanel::TakeRewards() const {
    const auto score = NetworkManager::Instance->MatchResultRespondData->LocalPlayerScore;
    // Without a record of the local player, his stats and both reward texts stay as they are.
    if (!score) return;
    auto& player = *NetworkManager::PlayerData;
    player.UpdateStats(*score);
    if (!score->RW.empty()) player.IsNeedCheckInventoryDataFromServer = true;  // the server has put it there
    goldReceivedText->text = "+" + std::to_string(score->G);
    expReceivedText->text = "+" + std::to_string(score->EXP);
}

void ScoreboardPanel::Leave(bool toNextBattle) {
    SoundManager::PlaySfx(SoundId::click_button);
    // The flag is static, so it outlasts this panel when the scene changes.
    isNextBattleRequested = toNextBattle;
    NetworkManager::Instance->ResetRoomState();
    ChangeSceneManager::Instance->GoToMainMenu();
}
