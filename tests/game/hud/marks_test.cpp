// What the HUD writes over players and flags, in whole matches.

#include "engine/canvas/text.h"
#include "engine/data/random.h"
#include "engine/draw/screen.h"
#include "engine/navigation/navigation_agent.h"
#include "game/core/localize_system.h"
#include "game/hud/damage_text.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hp_bar_item.h"
#include "game/hud/hud_rules.h"
#include "game/hud/objective_display.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/match/other_players.h"
#include "game/net/network_manager.h"
#include "game/player/auto_shoot.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "tests/whole_match.h"
#include "tests/world_test.h"

class MarksTest : public WorldTest {
protected:
    // With a fixed seed, what is drawn from Random::engine, such as the small steps of the mates,
    // repeats from run to run.
    MarksTest() {
        Random::engine.seed(7);
        LocalizeSystem::ReadContentSheets();
    }

    static Ref<Object> Part(const std::string& path) {
        return GameplayUi::Instance->object->Find("Match/" + path);
    }
    static Rect PlaceOf(const Object& object) { return object.Get<RectTransform>()->ScreenRect(); }
    /// Of the letters alone.
    static Rect PlaceOf(const Text& text) {
        // The rectangle of a text object can be larger than what is written in it, so overlaps are
        // judged by the letters, taken to lie in its middle. At font size 40 they are 28 high and
        // reach 14 up and down from there.
        const Vec2 middle = PlaceOf(*text.object).Center();
        const float width = text.PreferredSize(0).x, height = text.fontSize * 0.7f;  // of capitals
        return {middle.x - width / 2, middle.y - height / 2, width, height};
    }
    static bool Touch(Rect a, Rect b) {
        // Rectangles that merely share an edge do not touch, as their common part has no width or
        // no height.
        const Rect common = Common(a, b);
        return common.width > 0 && common.height > 0;
    }

    /// What the HUD tells now; nothing when it is silent.
    static std::string News() {
        const auto notice = Part("News/Notice");
        return notice->IsActive() ? notice->Find("Label")->Get<Text>()->text : "";
    }

    // Turns the camera and runs one frame of 0.02 seconds, so the HUD has followed when it
    // returns. Tests repeat the call to let marks settle.
    static void LookAt(Vec3 way) {
        CameraFollowPlayer::Instance->SteerTowards(ToAngles(Look(way)), 1);
        RunFrames(1, 0.02f);
    }
    static Vec3 Eye() { return CameraFollowPlayer::Instance->mainCamera->object->Position(); }
    static void Put(const IPlayerInGameplay& bot, Vec3 place) {
        bot.RootTransform()->Get<NavigationAgent>()->SetEnabled(false);  // or he runs on
        bot.RootTransform()->SetPosition(place);
    }
    // Bars that are switched off stay below Bars, so they are left out here.
    static std::vector<Ref<Text>> NamesInSight() {
        std::vector<Ref<Text>> names;
        for (const auto& bar : Part("Bars")->GetAllBelow<HpBarItem>())
            if (bar->object->IsActive()) names.push_back(bar->object->Find("Name")->Get<Text>());
        return names;
    }
    // Compares just the end, so a name may have something written before it.
    static bool IsNamed(const std::string& player) {
        return std::ranges::any_of(NamesInSight(),
                                   [&](const auto& name) { return name->text.ends_with(player); });
    }
};

TEST_F(MarksTest, FriendsWhoStandTogetherHaveNamesThatCanBeRead) {
    const WholeMatch match(ClassType::Gunner, 1);
    const Vec3 ahead = Unit(Level(Gameplay::Current->LocalPlayer->CenterPoint->Forward()));
    // The level vector at a right angle to ahead: for ahead = (0, 0, 1) it is (1, 0, 0). It moves
    // the mates sideways without changing how far away they are.
    const Vec3 aside{ahead.z, 0, -ahead.x}, place = Gameplay::Current->LocalPlayer->object->Position();
    std::map<std::string, float> heights;
    for (int frame = 0; frame < 120; ++frame) {
        // The mates stand in a row at 6, 6.15, 6.3 and so on, nearly behind one another, where
        // names placed simply over heads would cover each other.
        float far = 6;
        for (const auto& mate : Gameplay::Current->AllyPlayers) {  // they never stand quite still
            Put(*mate, place + ahead * far + aside * Random::Between(-0.01f, 0.01f));
            far += 0.15f;
        }
        LookAt(ahead);
        // The first 60 frames let the names find their places. Frame 60 records their heights, and
        // from frame 61 each is compared with the frame before, so a slow drift is allowed but not
        // a jump of more than 3.
        if (frame < 60) continue;
        const auto names = NamesInSight();
        ASSERT_EQ(names.size(), 4);
        for (const auto& name : names) {
            for (const auto& other : names)
                EXPECT_TRUE(name == other || !Touch(PlaceOf(*name), PlaceOf(*other))) << name->text;
            const float height = PlaceOf(*name).yMin;
            if (frame > 60) {
                EXPECT_NEAR(height, heights[name->text], 3) << name->text << " trembles";
            }
            heights[name->text] = height;
        }
    }
}

TEST_F(MarksTest, ANameThatFadesStaysOverItsEnemyWhileTheViewTurns) {
    const WholeMatch match(ClassType::Gunner, 1);
    const auto& hero = *Gameplay::Current->LocalPlayer;
    const Vec3 ahead = Unit(Level(hero.CenterPoint->Forward()));
    Ref<IPlayerInGameplay> enemy;
    // The loop runs on to the end, so it is the last enemy in the map who is taken.
    for (const auto& [name, player] : Gameplay::Current->Players)
        if (player->TeamId != hero.TeamId) enemy = player;
    // Waits at most 100 frames for the name to appear, putting the enemy back in front of the hero
    // each time.
    for (int frame = 0; frame < 100 && !IsNamed(enemy->Nickname); ++frame) {
        Put(*enemy, hero.object->Position() + ahead * 6);
        LookAt(enemy->CenterPosition() - Eye());
    }
    ASSERT_TRUE(IsNamed(enemy->Nickname));
    for (float turn = 2; turn < 20; turn += 2) {
        Put(*enemy, hero.object->Position() + ahead * 6);
        // Each turn is measured from ahead, not from the last view, so the view goes from 2 to 18
        // degrees away while the enemy stays where he was. The bar must keep to his place on the
        // canvas within 1.
        LookAt(Turn({0, 1, 0}, turn) * ahead);
        Vec2 place;
        WorldToCanvas(enemy->HpBarPosition(), place);
        for (const auto& name : NamesInSight()) {
            if (!name->text.ends_with(enemy->Nickname)) continue;
            EXPECT_NEAR(name->object->GetAbove<HpBarItem>()->Place().x, place.x, 1);
        }
    }
    // The loop above checks nothing if the name has gone, so this makes sure that it was there to
    // the last turn.
    EXPECT_TRUE(IsNamed(enemy->Nickname));
}

TEST_F(MarksTest, AFriendWhoLeftDuringAnOutageLeavesNoName) {
    const WholeMatch match(ClassType::Gunner, 1);
    const auto& hero = *Gameplay::Current->LocalPlayer;
    const Vec3 ahead = Unit(Level(hero.CenterPoint->Forward()));
    const auto mate = Gameplay::Current->AllyPlayers.front();
    // A copy, as it is needed for the last check, after the mate has been taken out of the room.
    const auto name = mate->Nickname;
    for (int frame = 0; frame < 30; ++frame) {
        Put(*mate, hero.object->Position() + ahead * 6);
        LookAt(ahead);
    }
    EXPECT_TRUE(IsNamed(name));
    // Takes him out of the list without any message of his leaving. CatchUp then has to find out
    // by itself that he is gone.
    NetworkManager::Instance->PlayersInRoom.erase(name);
    World::Scene().GetBelow<OtherPlayers>()->CatchUp();
    RunFrames(1, 0.02f);
    EXPECT_FALSE(IsNamed(name));
}

TEST_F(MarksTest, AHitIsReadAtOnceAboveTheName) {
    const WholeMatch match(ClassType::Gunner, 1);
    World::Scene().GetBelow<AutoShoot>()->SetEnabled(false);  // its hits have numbers, too
    const auto& hero = *Gameplay::Current->LocalPlayer;
    const auto enemy = std::ranges::find_if(Gameplay::Current->Players, [&](const auto& entry) {
                           return entry.second->TeamId != hero.TeamId;
                       })->second;
    const Vec3 ahead = Unit(Level(hero.CenterPoint->Forward()));
    // At 1.5 the enemy is so near that just the place below the score is checked. At 6 his name
    // must be in sight, too, with the number above it.
    for (const float distance : {1.5f, 6.0f}) {
        for (int frame = 0; frame < 20; ++frame) {
            enemy->Hp = static_cast<float>(enemy->MaxHp);  // the hero shoots by himself
            Put(*enemy, hero.object->Position() + ahead * distance);
            LookAt(enemy->CenterPosition() - Eye());
        }
        GameplayUi::Instance->ShowHitIndicator(enemy, 50, false, false);
        RunFrames(1, 0.02f);
        const auto numbers = Part("Damage")->GetAllBelow<DamageText>();
        // Numbers that are not in use are found as well, so the active one is picked out.
        const auto shown =
            std::ranges::find_if(numbers, [](const auto& each) { return each->object->IsActive(); });
        ASSERT_NE(shown, numbers.end());
        const auto number = (*shown)->object->Find("Number")->Get<Text>();
        // One frame after the hit the number must already be fully opaque, not still fading in.
        EXPECT_EQ(number->color.a, 1);
        // Heights grow upwards on the screen, so the number has to end below where the score
        // begins.
        EXPECT_LT(PlaceOf(*number).YMax(), PlaceOf(*Part("Score/Fight")).yMin);
        if (distance > 2) {
            const auto names = NamesInSight();
            const auto name = std::ranges::find_if(
                names, [&](const auto& each) { return each->text.ends_with(enemy->Nickname); });
            ASSERT_NE(name, names.end());
            EXPECT_GT(PlaceOf(*number).yMin, PlaceOf(**name).YMax());
        }
        // These 1.2 seconds let the number go before the next distance. Otherwise the search there
        // could find the old one.
        RunFrames(60, 0.02f);
    }
}

TEST_F(MarksTest, FlagsOutOfSightAreMarkedWhereNothingElseLies) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::OCCUPY);
    int parked = 0;
    for (float turn = 0; turn < 360; turn += 20) {
        // Thirty frames in each of 18 directions give the markers time to reach their places
        // before they are compared.
        for (int i = 0; i < 30; ++i) LookAt(FromAngles({0, turn, 0}) * Vec3{0, 0, 1});
        std::vector<Rect> taken;
        for (const char* name : {"Kills", "Total", "Minimap", "Hero/Spin", "Hero/Jump/Button",
                                 "Hero/Guide/Tips/Move/Text", "Hero/Guide/Tips/SkillText1"})
            taken.push_back(PlaceOf(*Part(name)));
        for (const char* name : {"Marker1", "Marker2", "Marker3", "Marker4"}) {
            const Rect place = PlaceOf(*Part(Join("Goals/Flags/", name)));
            if (place.width < place.height) continue;  // in sight
            // Counted so that the test can't pass with nothing checked: of 18 times 4 looks at a
            // marker, more than 20 must find it out of sight.
            ++parked;
            for (const Rect& other : taken) EXPECT_FALSE(Touch(place, other)) << name << " at " << turn;
            // Entered 10 shorter at top and bottom, so later markers may overlap this one
            // slightly. The fixed parts of the HUD are entered whole and allow no overlap.
            taken.push_back({place.xMin, place.yMin + 10, place.width, place.height - 20});
        }
    }
    EXPECT_GT(parked, 20);
}

TEST_F(MarksTest, AZoneStraightBehindThePlayerIsMarkedOnOneSideClearOfNotches) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::CONTENTION);
    constexpr float notch = 90;
    Screen::notch = notch;
    const auto marker = Part("Goals/Zone/Marker")->Get<RectTransform>();
    // Points from the zone to the player. Looking along it puts the zone exactly behind him, where
    // left and right are equally near.
    const Vec3 away = Level(Gameplay::Current->LocalPlayer->object->Position()) -
                      Level(MapInfo::Instance->contentionPosition);
    for (int i = 0; i < 60; ++i) LookAt(away);
    const float side = marker->anchoredPosition.x;
    for (int i = 0; i < 120; ++i) {
        // The view swings between 4 degrees to one side and 4 to the other every 20 frames, so the
        // zone crosses the line behind the player again and again. The marker must not jump across
        // with it, or even move.
        LookAt(Turn({0, 1, 0}, i / 20 % 2 == 0 ? 4.f : -4.f) * away);
        ASSERT_EQ(marker->anchoredPosition.x, side) << i;
    }
    const Rect place = PlaceOf(*marker->object);
    EXPECT_GE(place.xMin, notch);
    EXPECT_LE(place.XMax(), Screen::width - notch);
    // The notch is shared by the whole program and would otherwise move things in later tests.
    Screen::notch = {};
}

TEST_F(MarksTest, WhoBeginsReadsWhatHisTeamFightsFor) {
    const std::pair<GameMode, const char*> goals[]{{GameMode::CONTENTION, "Hold the zone"},
                                                   {GameMode::OCCUPY_PRACTICE, "Hold more flags"},
                                                   {GameMode::TEAM_DEATH, ""}};
    for (const auto& [mode, goal] : goals) {
        // Each mode gets a match of its own, which ends with this turn of the loop.
        const WholeMatch match(ClassType::Gunner, 1, 0, mode);
        RunFrames(1, 0.02f);
        EXPECT_EQ(News(), goal);
        // After 6 seconds the goal must have gone by itself. For TEAM_DEATH there is none from the
        // start.
        RunFrames(300, 0.02f);
        EXPECT_EQ(News(), "");
    }
}

// The message that it was free for a moment is lost with the connection.
TEST_F(MarksTest, AZoneThatHasChangedHandsUnseenIsMarkedForItsNewOwner) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::CONTENTION);
    const auto marker = Part("Goals/Zone/Marker")->Get<Image>();
    const auto hold = [](const ContentionCaptureNews& state) {
        GameplayUi::Instance->object->Get<ObjectiveDisplay>()->OnContentionState(state);
    };
    // The second round matters: there red follows blue directly, with no state between them in
    // which the zone is free.
    for (int i = 0; i < 2; ++i) {
        hold({.TC2 = 180});
        EXPECT_EQ(marker->sprite, Texture::Load("pictures/pins/red.png"));
        hold({.TC1 = 180});
        EXPECT_EQ(marker->sprite, Texture::Load("pictures/pins/blue.png"));
    }
}

TEST_F(MarksTest, WhoComesWhileAZoneIsPartlyUndoneSeesWhoHoldsItWithoutNews) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::CONTENTION);
    const auto marker = Part("Goals/Zone/Marker")->Get<Image>();
    const auto display = GameplayUi::Instance->object->Get<ObjectiveDisplay>();
    // The count is at 100, not the 180 of a zone just taken, so the owner has to be told along
    // with it. The marker shows him, but nothing is announced, as the player did not see it
    // happen.
    display->OnMatchState({.Zone = {.TC2 = 100}, .ZoneOwner = 2});
    EXPECT_EQ(marker->sprite, Texture::Load("pictures/pins/red.png"));
    EXPECT_EQ(News(), "");

    // After a lost connection: it was left, and now the others take it.
    display->OnContentionState({.TC1 = 60});
    EXPECT_EQ(marker->sprite, Texture::Load("pictures/pins/free.png"));
}

TEST_F(MarksTest, WhoComesLateSeesWhichFlagsFlyWithoutNews) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::OCCUPY);
    // Goes in as text through DispatchMessage, so the reading of the message is tested, too. With
    // 100 it says "TO1":[0,100,0,0], which gives our team the second flag; the others always hold
    // the third.
    const auto tell = [](int ours) {
        NetworkManager::Instance->DispatchMessage(
            NetworkKey::MatchState,
            Join(R"({"Flags":{"TO1":[0,)", std::to_string(ours), R"(,0,0],"TO2":[0,0,100,0]}})"));
    };
    for (const int ours : {100, 0}) {  // lost while the connection was
        tell(ours);                    // at first before the marks have been on the screen
        RunFrames(1, 0.02f);
        // Zones count from 0 and markers from 1, so zone 2 belongs to Marker3.
        EXPECT_EQ(Part("Goals/Flags/Marker3")->Get<Image>()->sprite, Texture::Load("pictures/pins/red.png"));
        const auto flies = [](int zone) {
            return MapInfo::Instance->GetOccupyPoint(zone)->object->Find("Post/Cloth")->IsActive();
        };
        EXPECT_FALSE(flies(0));
        EXPECT_EQ(flies(1), ours > 0);
        EXPECT_TRUE(flies(2));
        // Still the goal from the beginning of the match: neither gaining nor losing the second
        // flag through a MatchState may replace it.
        EXPECT_EQ(News(), "Hold more flags");
    }
    // First ours in full, then at 40, still without news. The OnOccupyState that follows brings it
    // to 0 while he is there, and this loss is announced.
    for (const int ours : {100, 40}) tell(ours);
    GameplayUi::Instance->object->Get<ObjectiveDisplay>()->OnOccupyState(
        {.TO1 = {0, 0, 0, 0}, .TO2 = {0, 0, 100, 0}});
    EXPECT_EQ(News(), "We have lost a flag!") << "he is there when it is lost";
}

TEST_F(MarksTest, HowFarAZoneIsTakenIsShownAsLongAsSomebodyTakesIt) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::CONTENTION);
    const auto ring = Part("News/Capture");
    // For 4 seconds the same count comes every 0.2 seconds. The ring must stay although nothing
    // advances, since the states still arrive.
    for (int i = 0; i < 20; ++i) {  // an enemy holds him up
        GameplayUi::Instance->object->Get<ObjectiveDisplay>()->OnContentionState({.TC2 = 120});
        RunFrames(10, 0.02f);
    }
    EXPECT_TRUE(ring->IsActive());
    EXPECT_EQ(ring->Find("Seconds")->Get<Text>()->text, "1");
    // Now the count falls from 180 to 108 in steps of 12, and the ring must stay through this as
    // well.
    for (std::int16_t left = 180; left > 100; left -= 12) {
        GameplayUi::Instance->object->Get<ObjectiveDisplay>()->OnContentionState({.TC2 = left});
        RunFrames(10, 0.02f);
    }
    EXPECT_TRUE(ring->IsActive());
    // No state comes for 2.4 seconds. That silence is what takes the ring away, while pauses of
    // 0.2 seconds do not.
    RunFrames(120, 0.02f);  // he has been shot there
    EXPECT_FALSE(ring->IsActive());
}

TEST_F(MarksTest, TheMapWarnsOfAFlagAsLongAsItIsBeingTaken) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::OCCUPY);
    const auto alert = Part("Minimap/Disc/Turning/Map/Ground/Flag2/Alert");
    const auto display = GameplayUi::Instance->object->Get<ObjectiveDisplay>();
    std::int16_t left = 100;
    display->OnOccupyState({.TO1 = {0, left, 0, 0}, .TO2 = {0, 0, 0, 0}});
    // A fall by a single point, from 100 to 99, is not yet an alarm.
    display->OnOccupyState({.TO1 = {0, --left, 0, 0}, .TO2 = {0, 0, 0, 0}});
    EXPECT_FALSE(alert->IsActive()) << "nobody is there: who began to take it has left";
    for (int frame = 0; frame < 200; ++frame) {
        // Every 10th frame takes 2 away, from 97 down to 59. The alert must be on from the very
        // first of these and must not blink in the 0.2 seconds between them.
        if (frame % 10 == 0) display->OnOccupyState({.TO1 = {0, left -= 2, 0, 0}, .TO2 = {0, 0, 0, 0}});
        RunFrames(1, 0.02f);
        ASSERT_TRUE(alert->IsActive()) << frame;
    }
    // After 1.6 seconds without a further fall the alert must be off.
    RunFrames(80, 0.02f);
    EXPECT_FALSE(alert->IsActive());
}

TEST_F(MarksTest, HowFarAFlagIsTakenIsShownOnlyToThoseWhoStandThere) {
    const WholeMatch match(ClassType::Gunner, 1, 0, GameMode::OCCUPY);
    auto& hero = *Gameplay::Current->LocalPlayer;
    const Vec3 before = hero.object->Position();
    // No state is sent by hand here: standing at the flag is enough to bring up the ring, and two
    // frames after he leaves it must be gone.
    hero.Teleport(MapInfo::Instance->GetOccupyPoint(0)->object->Position());
    RunFrames(30, 0.02f);
    EXPECT_TRUE(Part("News/Capture")->IsActive());
    hero.Teleport(before);
    RunFrames(2, 0.02f);
    EXPECT_FALSE(Part("News/Capture")->IsActive());
}
