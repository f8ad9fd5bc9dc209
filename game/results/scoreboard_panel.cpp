/*
 * Leads through the result of a match, one stage at a time. On creation the panel takes hold of
 * the result and adds the earnings to the player; Show opens the first page, and Click_Next moves
 * on from the current stage to the scoreboard and then to the lucky cards or the exits. Matches
 * among friends end at the scoreboard. The wish for a next match and its room are static, so they
 * outlive the panel.
 */
#include "game/results/scoreboard_panel.h"

#include "engine/canvas/touch_router.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/scoreboard_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(ScoreboardPanel, matchResultText, matchResultPlate, matchResultPaints, matchResultColors,
          lobbyButton, nextBattleButton, nextButton, nextButtonText, achievementObj, environment,
          playerAvatar, day, evening, mvpBackground, confetti, mvpText, svpText, nameText, goldReceived,
          expReceived, goldReceivedLimitText, levelText, expText, expBonus, expBonusText, raceInform,
          changeRaceText, scoreboardObj, scoreTeam1Text, scoreTeam2Text, gameplayModeIcon,
          scoreboardDetailItems, luckyCardObj, cardHint, luckyCardBoxes, luckyCardElements, Click_Next,
          Click_Lobby, Click_SelectCard)

void ScoreboardPanel::OnCreated() {
    UiManager::PlaceStage(environment);
    // Each card reports here when it has turned, which is what moves the card page on.
    for (const auto& card : luckyCardElements) card->onOpened = {this, &ScoreboardPanel::OnCardOpened};
    // ShowOutcome and most of what follows read the result without a check, so it must have
    // arrived before the panel is created.
    matchResult = NetworkManager::Instance->MatchResultRespondData;
    // Held here because ShowExits resets the room state of the session before Leave may need the
    // room.
    room = NetworkManager::Instance->RoomInfoRespondData;
    raceInform->SetActive(false);
    ShowOutcome();
    LogEnd();
    const auto mode = GameData::GameModeDatas.find(GameManager::CurrentGameMode);
    if (mode != GameData::GameModeDatas.end()) gameplayModeIcon->sprite = Texture::Load(mode->second->icon);
    lobbyButton->SetActive(false);
    nextBattleButton->SetActive(false);
    nextButton->SetActive(true);
    if (const auto& score = matchResult->LocalPlayerScore) {
        // The earnings are added here, once, and not on the page that shows them, which may be
        // drawn again. TakeLateReward relies on this step when it corrects the balance beforehand.
        NetworkManager::PlayerData->UpdateStats(*score);
        CountMoney(score->RW);
    }
    AskForNews();
}

void ScoreboardPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    match = data.As<Gameplay>();
    GamePopup::Show(hidePrevious, data, onClosed, false);
    // A panel shown again on a later page stays on that page.
    if (stage != ResultScreenStage::Count_achievement) return;
    ShowResultAvatarAsync();
    ShowAchievement();
}

void ScoreboardPanel::OnRevealed(Any result) {
    GamePopup::OnRevealed(result);
    playerAvatar->PlayGameOverPose(static_cast<float>(Outcome()));
}

void ScoreboardPanel::OnEnabled() {
    GameEventHub::Register(GameEvent::Rank_Change, {this, &ScoreboardPanel::OnRankChanged});
}

void ScoreboardPanel::OnDisabled() {
    // Has to name the same event and method as the registration in OnEnabled.
    GameEventHub::Unregister(GameEvent::Rank_Change, {this, &ScoreboardPanel::OnRankChanged});
}

GameOverResult ScoreboardPanel::Outcome() const { return matchResult->GameOverResult; }

bool ScoreboardPanel::HasWon() const {
    return Outcome() == GameOverResult::Win || Outcome() == GameOverResult::Win_MVP;
}

void ScoreboardPanel::ShowPage(const Ref<Object>& page) {
    for (const auto& each : {achievementObj, scoreboardObj, luckyCardObj}) each->SetActive(each == page);
    TouchRouter::HoldTaps(nextButton);  // a double tap turns one page
}

void ScoreboardPanel::Click_Next() {
    switch (stage) {
        case ResultScreenStage::Count_achievement:
            return ShowScoreboard();
        case ResultScreenStage::Scoreboard:
            return LeaveScoreboard();
        case ResultScreenStage::Open_card_reward_1:
        case ResultScreenStage::Open_card_reward_2:
            // With cards still to open, the button picks one at random for the player.
            return cardsToOpen > 0 ? OpenRandomCard() : RevealRemainingCards();
        case ResultScreenStage::Open_card_reward_done:
        case ResultScreenStage::End_Practice:
            return Leave(true);
        case ResultScreenStage::Match_result:
            return;
    }
}

void ScoreboardPanel::Click_Lobby() { Leave(false); }

void ScoreboardPanel::Leave(bool toNextBattle) {
    // Clears an earlier wish first, so that leaving for the lobby does not start a match.
    isNextBattleRequested = false;
    // Only a match among friends goes on in the same room. Otherwise null replaces any room kept
    // from before.
    if (toNextBattle) RequestNextBattle(stage == ResultScreenStage::End_Practice ? room : nullptr);
    ChangeSceneManager::Instance->GoToMainMenu();
}

void ScoreboardPanel::RequestNextBattle(const Shared<RoomRecord>& room) {
    isNextBattleRequested = true;
    friendsRoom = room;
}

// ---- What everybody has done

void ScoreboardPanel::ShowScoreboard() {
    ShowPage(scoreboardObj);
    ScoreboardDetailItem::ShowTeams(scoreboardDetailItems, matchResult->LP, matchResult->MW, matchResult->ML);
    const auto mode = GameManager::CurrentGameMode;
    const auto scoring = ScoringOf(mode, *RemoteConfigManager::Config);
    scoreTeam1Text->text = std::to_string(scoring.Shown(match->TeamScore1));
    scoreTeam2Text->text = std::to_string(scoring.Shown(match->TeamScore2));

    if (IsForFriends(mode)) {  // there are no cards
        // ShowExits sets its own stage, so End_Practice must be set after it, or Leave would no
        // longer pass on the room.
        ShowExits();
        stage = ResultScreenStage::End_Practice;
        return;
    }
    nextButtonText->text = LocalizeSystem::GetText(StringKey::Button_next);
    stage = ResultScreenStage::Scoreboard;
    TakeRewards();
}

// Without a server the way leads straight to the menu. With no card to open, a paid match gets the
// exits on this same page, and an unpaid one a notice whose confirmation leads to the menu.
// Otherwise the card page opens.
void ScoreboardPanel::LeaveScoreboard() {
    if (!AppState::HasServer) return Leave(false);
    if (cardsToOpen < 1) {
        const auto score = matchResult->LocalPlayerScore;
        const bool isPaid = score && score->EXP > 0;
        if (isPaid) return ShowExits();  // the match was too short for a card
        // ShowExits, which does this on the other ways, is not reached here.
        NetworkManager::Instance->ResetRoomState();
        const ConfirmPopupData notice{
            .content = LocalizeSystem::GetText(StringKey::Cannot_get_reward_end_game),
            .onConfirm = {ChangeSceneManager::Instance, &ChangeSceneManager::GoToMainMenu}};
        return UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
    }
    // The press is dropped while the claim is under way; the player can press again after the
    // reply.
    if (isClaimingRewards) return;
    stage = ResultScreenStage::Open_card_reward_1;
    ShowPage(luckyCardObj);
    UpdateOpenRewardButtonText();
}
