#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/slider.h"
#include "game/match/scoreboard_detail_item.h"
#include "game/player/player_avatar_controller.h"
#include "game/results/card_reward_element.h"
#include "game/ui/count_up.h"
#include "game/ui/game_popup.h"

struct Gameplay;
using MatchResultNews = struct Respond53;
using OfflineResultReply = struct Respond70;
using RoomRecord = struct Respond29;

ENUM(ResultScreenStage, Count_achievement, Scoreboard, Open_card_reward_1, Open_card_reward_2,
     Open_card_reward_done, Match_result, End_Practice)

/// The result of the match that it is shown with, page by page: what the player has earned, what everybody
/// has done, and lucky cards.
class ScoreboardPanel : public GamePopup {
public:
    static inline bool isNextBattleRequested = false;  // the player wants to go on with the next match
    static inline Shared<RoomRecord> friendsRoom;      // in which it will begin; none: it is searched
    static void RequestNextBattle(const Shared<RoomRecord>& room = {});

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;

    /// What an offline match has brought, as far as the screen of its result cannot add it any more.
    static void TakeLateReward(const OfflineResultReply& reward);

    void Click_Next();
    void Click_Lobby();
    void Click_SelectCard(int index);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void ShowPage(const Ref<Object>& page);
    void Leave(bool toNextBattle);
    GameOverResult Outcome() const;
    bool HasWon() const;

    // ---- What the player has earned
    void ShowOutcome();
    void LogEnd() const;
    void AskForNews() const;
    void ShowAchievement();
    Task<> ShowResultAvatarAsync();
    void OnRankChanged(const Any& payload);

    // ---- What everybody has done
    void ShowScoreboard();
    void LeaveScoreboard();

    // ---- Lucky cards
    /// Adds their gold and gems. All else comes with the next inventory.
    static void CountMoney(std::string_view cards, int times = 1);
    void TakeRewards();
    void OnClaimLuckyCardRewardsReply(int key, int resultCode);
    void MarkNewItems() const;
    void UpdateOpenRewardButtonText();
    void OpenRandomCard();
    void OpenCard(int index);
    void OnCardOpened();
    void RevealRemainingCards();
    void ShowExits();

    Ref<Text> matchResultText;
    Ref<Shape> matchResultPlate;
    std::vector<Paint> matchResultPaints;  // won, drawn, lost
    std::vector<Color> matchResultColors;  // of the letters
    Ref<Object> lobbyButton, nextBattleButton, nextButton;
    Ref<Text> nextButtonText;

    Ref<Object> achievementObj;
    Ref<Object> environment;  // the stage of the hero
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Object> day, evening;
    Ref<Object> mvpBackground, confetti, mvpText, svpText;
    Ref<Text> nameText;
    Ref<CountUp> goldReceived, expReceived;
    Ref<Text> goldReceivedLimitText, levelText, expText;
    Ref<Object> expBonus;
    Ref<Text> expBonusText;
    Ref<Object> raceInform;
    Ref<Text> changeRaceText;

    Ref<Object> scoreboardObj;
    Ref<Text> scoreTeam1Text, scoreTeam2Text;
    Ref<Image> gameplayModeIcon;
    std::vector<Ref<ScoreboardDetailItem>> scoreboardDetailItems;

    Ref<Object> luckyCardObj, cardHint;
    std::vector<Ref<Button>> luckyCardBoxes;
    std::vector<Ref<CardRewardElement>> luckyCardElements;

    Shared<Gameplay> match;
    Shared<MatchResultNews> matchResult;
    Shared<RoomRecord> room;
    ResultScreenStage stage = ResultScreenStage::Count_achievement;
    int cardsToOpen = 0;
    int cardsToReveal = 0;  // that still turn over at the end
    bool isClaimingRewards = false;
};
