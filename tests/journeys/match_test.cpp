/*
 * Plays matches against bots from the lobby to the payment and checks that losing the network, the
 * server or the program costs the player neither score nor reward. There are two clocks: Pass
 * moves the game's time, server.Pass the server's, and the tests let them drift apart to stand for
 * time spent away. DefeatSomebody makes sure that there is a score to lose, Cut and Mend frame a
 * loss, and ChangeAccount gives access to the server's account, to alter it or to compare it with
 * what the program shows. Further tests cover the lessons for a new player, a second device that
 * takes over, and a control layout of his own.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/input_field.h"
#include "engine/draw/screen.h"
#include "game/data/account_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/reward_records.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "game/texts/confirm_popup.h"
#include "tests/client.h"
#include "tests/hud_player.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/network.h"

class MatchJourney : public Journey {
protected:
    // A test that fails between Cut and Mend leaves the flag set, so it is cleared here.
    ~MatchJourney() override { isNetworkDown = false; }

    void EnterMatch() {
        SignIn();
        Tap("CreateCharacterPanel/Who/Name");
        player.Type("AdaFox");
        Tap("CreateCharacterPanel/Create");
        Battle();
        RemoteConfigManager::Config->WTTRSK = 0;  // the time that must pass between two keys
    }
    void Battle() {
        Tap("LobbyPanel/Battle");
        ASSERT_TRUE(WaitUntil(IsPlaying));
    }

    static bool IsPlaying() { return Gameplay::Current->State == GameplayState::Playing; }
    // Looked up by the player's name at each call, so it follows a book that is replaced on the
    // way back. It throws if the player is not in the book yet.
    static ScoreRecord& Score() { return *Gameplay::Current->Book.scores.at(NetworkManager::PlayerData->N); }

    /// By shots that the player is said to have fired.
    static void DefeatSomebody() {
        // Takes the opponents in turn and sends up to 100 hits to each until the player's score
        // rises. One who cannot be hurt just now, perhaps because he is down, is passed over for
        // the next. Tests wait three seconds of the match before this where nobody can be hurt
        // yet.
        for (const auto& [name, enemy] : OrderedMap(Gameplay::Current->Players)) {
            if (enemy->TeamId == Gameplay::Current->LocalTeamId) continue;
            const int before = Score().K;
            for (int i = 0; i < 100 && Score().K == before; ++i) {
                NetworkManager::Instance->SendDataToServer(
                    NetworkKey::HitPlayer, HitPlayerRequest{.I = -1, .PA = name, .SP = "0/0/0"}, {}, 5, 1);
            }
            if (Score().K > before) return;
        }
        ADD_FAILURE() << "nobody can be defeated";
    }

    /// The device has no network, and nothing gets through any more.
    void Cut() {
        isNetworkDown = true;
        server.Pause(true);
    }
    void Mend() {
        isNetworkDown = false;
        server.Pause(false);
    }

    // The control has to be there already, as the result of Find is used unchecked; wait for it
    // first.
    static std::string TextOf(const std::string& control) { return Player::Find(control)->Get<Text>()->text; }
};

TEST_F(MatchJourney, GoesOnAfterEachLossAndIsPaidInTheEnd) {
    EnterMatch();
    EXPECT_TRUE(NetworkManager::Instance->UseFakeServer);
    EXPECT_EQ(Gameplay::Current->LocalPlayer->LifeState, PlayerLifeState::Alive);
    WaitFor("Guide/Title");
    WaitFor("Guide/Move");  // it is his first match
    DefeatSomebody();
    const int kills = Score().K;

    Cut();  // for 20 seconds
    Pass(10);
    EXPECT_TRUE(Player::Find("ReconnectPopup/Seconds"));
    TakePicture("reconnecting");
    Pass(10);
    TakePicture("not reconnected");
    Mend();
    Tap("ReconnectPopup/Again");
    ASSERT_TRUE(WaitUntil([] { return IsPlaying() && !ReconnectPopup::IsReconnecting; }));

    EXPECT_TRUE(HearsTheServer());
    Cut();  // for a moment
    // Two seconds are a mere hiccup compared with the 20 before: the player must be in touch again
    // afterwards without having to press anything.
    Pass(2);
    Mend();
    EXPECT_TRUE(HearsTheServer());
    // Time for a popup that comes late, so that the next check does not pass too early.
    Pass(2);
    EXPECT_FALSE(Player::Find("ReconnectPopup"));

    // The server falls, and comes back when the match is nearly over.
    ChangeAccount([](Account& account) {
        // Moves the start 300 seconds into the past, so the match is that much older when the
        // player returns to it.
        account.Match.Start = account.Match.Start + TimeSpan::FromSeconds(-300);
        account.Characters.at(0).Gold += 50;  // for what the player has not heard of
    });
    // The loss has to be noticed first. Without this wait the next one could be met at once by the
    // state before the loss.
    ASSERT_TRUE(WaitUntil([] { return ReconnectPopup::IsReconnecting; }));
    ASSERT_TRUE(WaitUntil([] { return IsPlaying() && !ReconnectPopup::IsReconnecting; }));
    EXPECT_GE(Score().K, kills);
    // The full number: the way back has neither dropped a player nor added one twice.
    EXPECT_EQ(Gameplay::Current->Players.size(), 10);
    DefeatSomebody();

    // Both are read before the time is up, since the checks at the end add the result to them.
    const auto gold = NetworkManager::PlayerData->G;
    const int experience = NetworkManager::PlayerData->CurrentExp;
    NetworkManager::Instance->MatchDurationSeconds = 0;  // the time is up
    EXPECT_TRUE(WaitUntil([] { return bool(Player::Find("CharacterLevelUpPanel")); }));
    WaitFor("ScoreboardPanel/Next");
    // A copy, because the checks further down need it after the result screen has been left.
    const auto result = *NetworkManager::Instance->MatchResultRespondData->LocalPlayerScore;
    Pass(1);
    EXPECT_GT(result.G, 0);
    EXPECT_EQ(TextOf("Achievement/Gold/Amount"), "+" + std::to_string(result.G));
    EXPECT_EQ(TextOf("Achievement/Experience/Amount"), "+" + std::to_string(result.EXP));
    LeaveResult();
    EXPECT_FALSE(GameplayController::Instance);

    EXPECT_TRUE(HearsTheServer());  // also what the last card has brought
    const auto hero = *NetworkManager::PlayerData;
    const auto quests = NetworkManager::Instance->DailyQuestRespondData;
    // Not an equality, as a lucky card may have brought money on top of the result.
    EXPECT_GE(hero.G, gold + result.G);
    ChangeAccount([&](Account& account) {
        const auto& kept = account.Characters.at(0);
        // The 50 gold added behind the program's back make this strict: the program must have
        // taken over the server's sum instead of adding up its own.
        EXPECT_EQ(kept.Gold, hero.G);
        EXPECT_EQ(account.Gems, GameManager::GemBalance);
        EXPECT_EQ(kept.Stars, hero.VarnokStarPoint);
        EXPECT_EQ(kept.Experience, experience + result.EXP);
        for (const auto& quest : account.Quests) {
            if (quest.Place == 0) continue;  // it counts the others
            // Matched by id, so the order of the two lists does not matter.
            const auto shown =
                std::ranges::find(quests->ITQ, quest.Id, [](const auto& each) { return each->SQID; });
            ASSERT_NE(shown, quests->ITQ.end());
            EXPECT_EQ(quest.Progress, (*shown)->Parameter) << quest.Kind;
        }
        for (const auto& card : result.LuckyCardDatas) {
            // Ids from 1000000 on are money and leave no item behind. A card with 106 must be
            // found among the items, one with 1000002 need not be.
            const bool isMoney = card->SIID >= 1000000;
            EXPECT_TRUE(isMoney || std::ranges::count(kept.Items, card->SIID, &Item::Kind)) << card->SIID;
        }
    });
}

TEST_F(MatchJourney, GoesOnAfterTheProgramHasEnded) {
    std::int64_t kit = 0;  // the last one, which he uses up
    // Other items of this kind are removed and the new one gets an id of its own, so the last
    // check can look for exactly this item.
    EnterLobbyWith([&](Account& account) {
        auto& items = account.Characters.at(0).Items;
        std::erase_if(items, [](const Item& item) { return item.Kind == 106; });
        kit = account.NextId();
        items.push_back({.Id = kit, .Kind = 106, .Slot = 4});
    });
    Battle();
    Pass(3);  // nobody can be hurt before
    DefeatSomebody();
    // Both are kept for the comparison after the restart: his own score and that of the first
    // team.
    const int kills = Score().K, points = Gameplay::Current->TeamScore1;
    Pass(7);
    // The server's clock alone moves on by a minute, as if the player had been away that long.
    server.Pass(TimeSpan::FromSeconds(60));
    Restart();
    Tap("ConfirmPopup/Confirm");
    ASSERT_TRUE(WaitUntil([] { return GameplayController::Instance && IsPlaying(); }));
    // About 10 seconds were played before the restart. Had the minute away counted as well, the
    // clock would stand near 70.
    EXPECT_LT(Gameplay::Current->MatchClock, 40) << "the bots have not waited";
    EXPECT_GE(Score().K, kills);
    EXPECT_GE(Gameplay::Current->TeamScore1, points);
    EXPECT_TRUE(TextOf("Match/Total/Label").ends_with(" " + std::to_string(Score().MP)));
    TakePicture("back with the score");

    NetworkManager::Instance->SendDataToServer(NetworkKey::UseItem, UseItemRequest{.K = 3}, {}, 5, 1);
    const auto& worn = NetworkManager::PlayerData->WE;
    // The program's own entry for the item is set to 0 by hand. The account must then no longer
    // hold the item with that id.
    const auto slot = std::ranges::find(worn, 106, [](const auto& item) { return item->SIID; });
    ASSERT_NE(slot, worn.end());
    (*slot)->TU = 0;
    // The server's time has to move first, because the duration it is taken from is set to 0
    // below.
    server.Pass(TimeSpan::FromSeconds(NetworkManager::Instance->MatchDurationSeconds));
    server.Pause(true);  // it is slow to pay
    NetworkManager::Instance->MatchDurationSeconds = 0;
    // The result is due while the server is silent. After the pause the payment must still arrive,
    // and the program and the account must agree on it.
    Pass(17);
    server.Pause(false);
    LeaveResult();
    EXPECT_TRUE(HearsTheServer());
    const auto gold = NetworkManager::PlayerData->G;
    ChangeAccount([&](Account& account) {
        const auto& hero = account.Characters.at(0);
        EXPECT_EQ(std::ranges::count(hero.Items, kit, &Item::Id), 0);
        EXPECT_EQ(hero.Gold, gold);
    });
}

TEST_F(MatchJourney, IsPaidAlsoWhenItEndsWithoutTheProgram) {
    EnterLobby();
    Battle();
    Pass(3);  // nobody can be hurt before
    DefeatSomebody();
    Pass(7);
    const auto gold = NetworkManager::PlayerData->G;
    // Two hours go by on the server before the program starts again, so the match is over by the
    // time he signs in.
    server.Pass(TimeSpan::FromSeconds(7200));
    Restart();
    WaitFor("LobbyPanel/Battle");
    // The lobby may show before the payment has come in, so this waits instead of comparing at
    // once.
    EXPECT_TRUE(WaitUntil([&] { return NetworkManager::PlayerData->G > gold; }));
    EXPECT_TRUE(WaitUntil([] { return bool(Player::Find("Toast/Message")); }));
    TakePicture("paid without him");
    ChangeAccount([&](Account& account) {
        EXPECT_EQ(account.Characters.at(0).Gold, NetworkManager::PlayerData->G);
        // Playing, leaving and being paid later count as one match, not two.
        EXPECT_EQ(account.MatchesToday, 1);
    });
}

TEST_F(MatchJourney, ShowsANewPlayerAllControls) {
    EnterMatch();
    // The sign is a path below the guide. A lesson without a control is just watched for and asks
    // nothing of the test.
    struct Lesson {
        std::string sign;
        std::string control;  // that he tries
        Vec2 way = {};        // of his finger
        bool isSeen = false;
    };
    // The order counts: the loop below picks lessons by their place, 1 for walking, 8 for the
    // third skill and 10 for reloading. A lesson put in between shifts these numbers.
    Lesson lessons[] = {
        {"Title"},
        {"Tips/Move", "Hero/Walk", {0, 90}},
        {"Tips/Look", "Hero/View", {200, 0}},
        {"Tips/SpinTip", "Hero/Spin"},
        {"Tips/JumpTip", "Jump/Button"},
        {"Tips/FireText"},  // he is about to
        {"Tips/SkillText1", "Hero/Skill 1"},
        {"Tips/SkillText2", "Hero/Skill 2"},
        {"Tips/SkillText3", "Hero/Skill 3"},
        {"Tips/WheelText", "Hero/Weapon Wheel"},
        {"Tips/ReloadTip"},
    };
    const auto guide = Player::Find("Guide");
    const auto isUp = [&](const Lesson& lesson) { return guide->Find(lesson.sign)->IsActive(); };
    const auto knowsAllUpTo = [&](int lesson) {
        return std::all_of(lessons, lessons + lesson, [](const auto& each) { return each.isSeen; });
    };
    constexpr float step = 1 / 30.f;
    // Steps one frame and marks the signs that are up. The exchange returns the old mark, so a
    // picture is taken just the first time. Gestures run their frames through here too, so a sign
    // that appears during one is not missed.
    const auto watch = [&] {
        RunFrame(step);
        for (auto& lesson : lessons)
            if (isUp(lesson) && !std::exchange(lesson.isSeen, true)) TakePicture(lesson.sign);
    };
    HudPlayer hands;
    // The automatic player lets go first, so that its fingers do not mix with this one. The
    // control is then held for six frames, 0.2 seconds, before the finger lifts.
    const auto use = [&](const std::string& control, Vec2 way) {
        if (!CanPlayerAct()) return;  // he may have died since
        hands.Rest();
        player.Press(control);
        player.Move(way);
        for (int i = 0; i < 6; ++i) watch();
        player.Lift();
    };
    // Ends when the eleven signs have been seen and the last has gone, or when the match is over.
    // In that case the checks at the end name the lessons that did not come.
    for (int frame = 0; IsPlaying() && !(knowsAllUpTo(11) && !isUp(lessons[10])); ++frame) {
        if (lessons[1].isSeen) hands.Play(step);  // else he would not be told how to walk
        watch();
        // Tries a control on every fifteenth round, which is about half a second at 30 frames a
        // second, and just while the hero lives.
        if (frame % 15 != 0 || Gameplay::Current->LocalPlayer->LifeState != PlayerLifeState::Alive) continue;
        for (const auto& lesson : lessons)
            if (isUp(lesson) && !lesson.control.empty()) use(lesson.control, lesson.way);
        auto& hero = *Gameplay::Current->LocalPlayer;
        if (knowsAllUpTo(8) && !lessons[8].isSeen) hero.Hp = hero.MaxHp / 2;  // that skill heals
        // The first ten lessons are done, so what is left is the one about reloading.
        if (knowsAllUpTo(10)) use("Hero/Fire Right", {});                     // until few rounds are left
    }
    for (const auto& lesson : lessons) EXPECT_TRUE(lesson.isSeen) << lesson.sign;
}

// After three attempts the player hears it, and the lobby knows of his match.
TEST_F(MatchJourney, IsOfferedAgainAfterALongLoss) {
    EnterMatch();
    Pass(3);  // nobody can be hurt before
    DefeatSomebody();
    const int kills = Score().K;
    Pass(4);
    Cut();
    // Two presses after the attempt that the program makes by itself, which makes three. The long
    // wait after the loop lets the last one fail as well.
    for (int attempt = 1; attempt < 3; ++attempt) {
        Pass(15);
        Tap("ReconnectPopup/Again");
    }
    Pass(40);
    // Comes before the tap, so that the restarted program finds a server that answers.
    Mend();
    Tap("DisconnectPopup/Restart");
    WaitFor("ConfirmPopup/Confirm");
    EXPECT_EQ(TextOf("ConfirmPopup/Message"),
              LocalizeSystem::GetText(StringKey::Confirm_rejoin_previous_match));
    Pass(4);
    Tap("ConfirmPopup/Confirm");
    ASSERT_TRUE(WaitUntil(IsPlaying));
    EXPECT_GE(Score().K, kills);

    // He does nothing in it, and is sent away.
    Pass(RemoteConfigManager::Config->MTNTM + 1);
    WaitFor("WarningAfkPopup/Confirm");
    // The warning is deliberately left unanswered until its time has run out.
    Pass(RemoteConfigManager::Config->TAPS);
    WaitFor("LobbyPanel/Battle");
    EXPECT_FALSE(GameplayController::Instance);
}

TEST_F(MatchJourney, EndsWhereAnotherDeviceTakesOver) {
    EnterMatch();
    // The same account on a device of another name, so its sign-in takes the place of the
    // player's.
    Client other(server.Address(), "tablet");
    other.credentials = {.Un = SaveLoadData::Data.LastUsername, .Pw = SaveLoadData::Data.LastPassword};
    EXPECT_EQ(other.SignInAgain().EC, 0);
    WaitFor("ConfirmPopup/Confirm");
    const auto notice = LocalizeSystem::GetText(StringKey::Confirm_login_in_other_device);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), notice);

    // The end of the match and a new request are both occasions on which the program might try to
    // connect again. It must not: the notice has to stay, and the other device must keep its
    // session.
    NetworkManager::Instance->MatchDurationSeconds = 0;
    NetworkManager::Instance->SendDataToServer(NetworkKey::MailList, nullptr, {}, 5, 1);
    Pass(15);
    EXPECT_FALSE(ReconnectPopup::IsReconnecting);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), notice);
    EXPECT_EQ(other.Ask<ServerTimeReply>(NetworkKey::ServerTime).EC, 0) << "it was thrown out again";
}

TEST_F(MatchJourney, EndsBeforeItBeginsWhereAnotherDeviceTakesOver) {
    SignIn();
    Tap("CreateCharacterPanel/Create");
    Tap("LobbyPanel/Battle");
    // The scene has changed but the match is not being played yet, unlike in the test before.
    ASSERT_TRUE(WaitUntil([] { return ChangeSceneManager::CurrentSceneType == SceneType::Gameplay; }));
    Client other(server.Address(), "tablet");
    other.credentials = {.Un = SaveLoadData::Data.LastUsername, .Pw = SaveLoadData::Data.LastPassword};
    EXPECT_EQ(other.SignInAgain().EC, 0);
    WaitFor("ConfirmPopup/Confirm");
    Pass(1);
    // A popup that is opened anew starts its fade again, so full opacity after a second shows that
    // it has stayed open.
    EXPECT_EQ(Player::Find("ConfirmPopup")->Get<CanvasGroup>()->alpha, 1) << "it opens again and again";
}

// Also after a restart, and on a screen of another shape.
TEST_F(MatchJourney, HasTheControlsWhereThePlayerHasPutThem) {
    // The position relative to the anchor can be compared between the editing screen and the
    // match, and between screens of different width.
    const auto placeOfFire = [](const std::string& screen) {
        return Player::Find(screen + "/Fire Right")->Get<RectTransform>()->anchoredPosition;
    };
    SignIn();
    Tap("CreateCharacterPanel/Create");
    Tap("LobbyPanel/Settings");
    Tap("SettingPanel/Tabs/Controls");
    Tap("SettingPanel/Own/Change");
    WaitFor("CustomGameplayUiPanel/Save");
    const auto before = placeOfFire("CustomGameplayUiPanel");
    player.Press("CustomGameplayUiPanel/Fire Right");
    player.Move({-300, 250});
    // Lets the drag take effect before the finger lifts.
    Pass(0.1f);
    player.Lift();
    const auto chosen = placeOfFire("CustomGameplayUiPanel");
    // Without a real change the comparison at the end would also hold for the standard layout.
    EXPECT_NE(chosen, before);
    Tap("CustomGameplayUiPanel/Save");
    Tap("SettingPanel/Back");
    WaitFor("LobbyPanel/Battle");

    Restart();
    // A height of 1080 gives a width of 1440. It is set before the match, so the controls are
    // built for the new shape; an open window keeps its size.
    if (!Window::IsOpen()) Screen::width = Screen::height * 4 / 3;
    Battle();
    TakePicture("own layout");
    EXPECT_EQ(placeOfFire("Hud"), chosen);
}
