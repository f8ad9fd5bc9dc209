/*
 * Plays the match results popup as a player would see it. Every test enters the lobby, puts one
 * score record in the session as both the whole list and the player's own, and opens the popup on
 * it. Pay is either in that record from the start or comes late: TakeReward first writes it into
 * the record, then the static TakeLateReward brings it to the player. Late pay may come before the
 * popup opens or while it is open, and may come twice, yet it must count once.
 */
#include "game/results/scoreboard_panel.h"

#include "engine/canvas/slider.h"
#include "game/data/currency.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/match/gameplay.h"
#include "tests/game/lobby/lobby_test.h"

// Adds nothing to LobbyTest; googletest groups tests by fixture class, so these run under a name
// of their own.
class ScoreboardPanelTest : public LobbyTest {};

TEST_F(ScoreboardPanelTest, WhoIsPaidWithoutCardsGoesOnAndAllOthersAreTold) {
    EnterLobby();
    // The flag becomes EXP 1 or 0. Neither round has cards in RW, so pay alone decides the
    // outcome.
    for (const bool isPaid : {true, false}) {
        const auto own = Share(ScoreRecord{.N = NetworkManager::PlayerData->N, .TI = 1, .EXP = isPaid});
        session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
        UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
        RunFrames(4);
        const auto panel = UiManager::Instance->GetPopup<ScoreboardPanel>();
        panel->Click_Next();
        // The first press leads to the scoreboard, the second to where cards would be drawn. With
        // none to draw, the player either goes on or is told why not.
        panel->Click_Next();
        RunFrames(4);
        EXPECT_EQ(bool(Player::Find("ScoreboardPanel/NextBattle")), isPaid);
        EXPECT_EQ(bool(Player::Find("ConfirmPopup")), !isPaid);
        // This round's panel has to go, or the lookups of the next round could find it instead of
        // the new one.
        panel->Hide(nullptr);
        panel->object->Destroy();
        RunFrames(1);
    }
}

TEST_F(ScoreboardPanelTest, ALateRewardLeavesThePlayerWithWhatTheServerCounts) {
    EnterLobby();
    const auto own = Share(ScoreRecord{.N = NetworkManager::PlayerData->N, .TI = 1});
    session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
    UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
    RunFrames(4);
    // EXP and G are the reward itself, while Gold, Gems and Experience are totals with the reward
    // already in them. The 50 is 30 from G and 20 from the card: a player with 100 gold must end
    // at 150, however often the reward is told.
    const OfflineResultReply reward{.RW = Join(std::to_string(goldKind), ",3,20,1,0"),
                                    .EXP = 5,
                                    .G = 30,
                                    .Gold = player->G + 50,
                                    .Gems = 9,
                                    .Experience = player->E + 5};
    own->TakeReward(reward);
    Asked();
    for (int i = 0; i < 2; ++i) {  // the server says it again when it is asked again
        ScoreboardPanel::TakeLateReward(reward);
        RunFrames(4);
        EXPECT_EQ(player->G, reward.Gold);
        EXPECT_EQ(player->E, reward.Experience);
        EXPECT_EQ(GameManager::GemBalance, 9);
    }
    EXPECT_FALSE(HasAsked(NetworkKey::Inventory)) << "it would come under an open bag";
    // The bag is only marked as out of date here, so that it is fetched later.
    EXPECT_TRUE(player->IsNeedCheckInventoryDataFromServer);
    UiManager::Instance->GetPopup<ScoreboardPanel>()->Click_Next();
    EXPECT_EQ(player->G, reward.Gold) << "the cards are in it";
}

TEST_F(ScoreboardPanelTest, WhoHasSignedInAgainSinceTheMatchWasPaidIsNotPaidTwice) {
    EnterLobby();
    const auto own = Share(ScoreRecord{.N = player->N, .TI = 1});
    session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
    // The totals equal what the player already has, as after a new sign-in that counted the pay.
    // Adding EXP, G or the card on top would show at once.
    const OfflineResultReply reward{.RW = Join(std::to_string(goldKind), ",7,20,3,0"),
                                    .EXP = 5,
                                    .G = 30,
                                    .Gold = player->G,
                                    .Gems = GameManager::GemBalance,
                                    .Experience = player->E};
    own->TakeReward(reward);
    // The reward comes during another match, with no results open. The scene is static and would
    // outlast the test, so the old value is put back before the popup is shown.
    const auto scene = std::exchange(SceneState::CurrentSceneType, SceneType::Gameplay);
    ScoreboardPanel::TakeLateReward(reward);
    SceneState::CurrentSceneType = scene;
    UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
    RunFrames(4);
    EXPECT_EQ(player->G, reward.Gold);
    EXPECT_EQ(player->E, reward.Experience);
}

TEST_F(ScoreboardPanelTest, CardsThatComeWhileTheScoresAreReadAreDrawn) {
    EnterLobby();
    const auto own = Share(ScoreRecord{.N = player->N, .TI = 1});
    session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
    UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
    RunFrames(4);
    const auto panel = UiManager::Instance->GetPopup<ScoreboardPanel>();
    panel->Click_Next();
    const OfflineResultReply reward{.RW = Join(std::to_string(goldKind), ",7,20,3,0"), .EXP = 5};
    own->TakeReward(reward);
    // The reward is told twice, but the record must still hold one card.
    for (int i = 0; i < 2; ++i) ScoreboardPanel::TakeLateReward(reward);
    panel->Click_Next();
    RunFrames(4);
    EXPECT_TRUE(Player::Find("ScoreboardPanel/Card1"));
    EXPECT_EQ(own->LuckyCardDatas.size(), 1);
    EXPECT_TRUE(Player::Find("Cards/Title"));
    panel->Click_Next();
    RunFrames(100, 0.05f);
    EXPECT_FALSE(Player::Find("Cards/Title")) << "nothing is left to choose";
}

TEST_F(ScoreboardPanelTest, ThingsOnCardsAreNewInTheBagButMoneyIsNot) {
    EnterLobby();
    // A reference into the saved data, so the checks below read what the panel itself has marked.
    auto& dots = SaveLoadData::Data.Indicator(player->Id);
    for (const auto& [cards, tabs] :
         {std::pair(Join(std::to_string(goldKind), ",7,20,3,0"), 0), {"2,2,1,2,0", 1}}) {
        // Clears the marks of the round before; otherwise they could pass for this one's.
        dots = {.PlayerId = player->Id};
        const auto own = Share(ScoreRecord{.N = player->N, .TI = 1, .EXP = 5, .RW = cards});
        session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
        UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
        RunFrames(4);
        const auto panel = UiManager::Instance->GetPopup<ScoreboardPanel>();
        panel->Click_Next();
        EXPECT_EQ(dots.IsShowIndicatorInventory, tabs > 0) << cards;
        EXPECT_EQ(dots.IsShowIndicatorInventoryTab.size(), tabs) << cards;
        panel->Hide(nullptr);
        panel->object->Destroy();
        RunFrames(1);
    }
}

TEST_F(ScoreboardPanelTest, WhoHasReachedTheHighestLevelLacksNothing) {
    EnterLobby();
    player->E = 10'000'000;
    // E was set directly, so the level must be worked out from it before the panel reads it.
    player->CalculateCharacterLevel_BinarySearch();
    const auto own = Share(ScoreRecord{.N = player->N, .TI = 1, .EXP = 200});
    session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
    UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
    RunFrames(4);
    EXPECT_EQ(TextOf("Experience/Limit"), "MAX");
    EXPECT_EQ(Player::Find("Experience/Bar")->Get<Slider>()->Value(), 1);
}

TEST_F(ScoreboardPanelTest, ADoubleTapTurnsOnePage) {
    EnterLobby();
    const auto cards = Join(std::to_string(goldKind), ",7,20,3,0");
    const auto own = Share(ScoreRecord{.N = player->N, .TI = 1, .EXP = 5, .RW = cards});
    session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
    UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
    RunFrames(20, 0.05f);
    // The page each pair of taps must end on: four taps, two pages.
    for (const char* page : {"ScoreboardPanel/Scoreboard", "ScoreboardPanel/Cards"}) {
        finger.Tap("ScoreboardPanel/Next");
        // Seven frames of 0.04 make 0.28 seconds, which must still count as one double tap. The
        // full second at the end of the loop makes the next pair a new one.
        RunFrames(7, 0.04f);  // slow thumbs
        finger.Tap("ScoreboardPanel/Next");
        EXPECT_TRUE(Player::Find(page));
        RunFrames(20, 0.05f);
    }
    EXPECT_TRUE(Player::Find("ScoreboardPanel/Next")) << "he chooses his card himself";
}
