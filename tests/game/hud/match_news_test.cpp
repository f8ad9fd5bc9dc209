/*
 * Checks what the HUD tells of a match: kills that count for quests, points, numbers over those
 * who are hit, notices, scores and the question for health. Most tests call a method of the HUD
 * directly and read the texts and objects below Match straight away; frames run where something
 * has to pass with time. The test of health also goes through the server, whose received keys show
 * when the HUD asked.
 */
#include <regex>

#include "engine/canvas/text.h"
#include "engine/sound/audio_source.h"
#include "game/core/game_event_hub.h"
#include "game/data/skill_records.h"
#include "game/hud/indicator_controller.h"
#include "game/hud/kill_record.h"
#include "game/startup/game_manager.h"
#include "tests/game/hud/hud_test.h"

using MatchNewsTest = HudTest;

TEST_F(MatchNewsTest, CountsOnlyTheKillsOfThePlayer) {
    // Kim is in team 2, the player Lan in team 1.
    const auto enemy = session->PlayersInRoom["Kim"] = Share(CharacterRecord(3));
    enemy->N = "Kim";
    enemy->TI = 2;
    std::vector<GameEvent> quests;
    for (const auto quest : {GameEvent::Daily_Quest_Kill, GameEvent::Daily_Quest_Kill_Assasin}) {
        GameEventHub::Register(quest, {listener, [&quests, quest] { quests.push_back(quest); }});
    }
    // The killer comes first and the victim last. None of these three is a kill by the player: Kim
    // kills him, he falls to his death, and one who is not in the room kills him.
    hud->AddKillRecord("Kim", -11, "Lan");
    hud->AddKillRecord("Lan", KillRecord::FallDeathWeaponKind, "Lan");
    hud->AddKillRecord("Gone", 1, "Lan");
    EXPECT_TRUE(quests.empty());
    hud->AddKillRecord("Lan", 1, "Kim");
    EXPECT_EQ(quests, (std::vector{GameEvent::Daily_Quest_Kill, GameEvent::Daily_Quest_Kill_Assasin}));
    // The callbacks refer to the local quests, so they must not outlive this test.
    GameEventHub::ClearAll();
}

TEST_F(MatchNewsTest, AddsUpWhatAShotBrings) {
    const auto points = Part("Match/Points");
    const auto shown = [&] {
        std::string all;
        for (const auto& text : points->GetAllBelow<Text>()) {
            if (text->object->IsActive()) all += text->text + " ";
        }
        // Strips markup in angle brackets, leaving just what the player reads.
        return std::regex_replace(all, std::regex("<[^>]*>"), "");
    };
    // Eight hits of 1 become a single +8, and one of 0 changes nothing. The 100 of another kind
    // gets its own text, and so does the point that comes three frames later.
    for (int i = 1; i <= 8; ++i) hud->ShowScorePoint(i, ScorePointType::Op, 1);
    hud->ShowScorePoint(8, ScorePointType::Op, 0);
    EXPECT_EQ(shown(), "+8 ");
    hud->ShowScorePoint(108, ScorePointType::Kp, 100);
    RunFrames(3);
    hud->ShowScorePoint(109, ScorePointType::Op, 1);
    EXPECT_EQ(shown(), "+8 +100 +1 ");
}

TEST_F(MatchNewsTest, ABlastWritesOneNumberOverEachWhomItHitsAndIsHeardOnce) {
    const auto near = Object::Create("near"), far = Object::Create("far");
    // The hits take turns between the two, so each sum has to be kept by whom it hit: 3 times 10
    // and 3 times 5. No frame runs in between, and the six hits together make one sound.
    for (int pellet = 0; pellet < 3; ++pellet) {
        hud->ShowHitIndicatorAt(near, 10, false, false);
        hud->ShowHitIndicatorAt(far, 5, false, false);
    }
    std::string numbers;
    for (const auto& text : Part("Match/Damage")->GetAllBelow<Text>()) {
        if (text->object->IsActive()) numbers += text->text + " ";
    }
    EXPECT_EQ(numbers, "30 15 ");
    EXPECT_EQ(Part<AudioSource>("Match/Damage")->OneShots().size(), 1);
}

TEST_F(MatchNewsTest, AShotIsSpecialWhichOfItsPelletsEverHitsTheHead) {
    const auto enemy = Object::Create("enemy");
    // The middle pellet hits the head, so the mark has to be set by a later hit and survive the
    // one after it.
    for (const bool isHead : {false, true, false}) hud->ShowHitIndicatorAt(enemy, 10, isHead, false);
    const auto numbers = Part("Match/Damage")->GetAllBelow<Text>();
    const auto number =
        *std::ranges::find_if(numbers, [](const auto& each) { return each->object->IsActive(); });
    EXPECT_EQ(number->text, "30");
    EXPECT_EQ(number->fontSize, 66);
}

TEST_F(MatchNewsTest, NothingTakesThePlaceOfAKill) {
    const auto kill = Part("Match/Deeds/Streak"), help = Part("Match/Deeds/Assist");
    // Help is shown first and gives way to the kill. Help that comes after the kill appears beside
    // it and does not replace it.
    hud->ShowKillStreakNotice(false, true, 0);
    hud->ShowKillStreakNotice(false, false, 1);
    EXPECT_TRUE(kill->IsActive());
    EXPECT_FALSE(help->IsActive());
    hud->ShowKillStreakNotice(false, true, 0);
    EXPECT_TRUE(kill->IsActive() && help->IsActive());
    RunFrames(20);
    EXPECT_FALSE(kill->IsActive() || help->IsActive());
}

TEST_F(MatchNewsTest, WarnsOnceOfATeamThatHasNearlyWon) {
    const auto notice = Part("Match/News/Notice");
    hud->UpdateTeamScores(24, 3);
    EXPECT_FALSE(notice->IsActive());
    // In this mode 25 is where the warning begins. At 26 the notice has run out and must not come
    // back.
    hud->UpdateTeamScores(25, 3);
    EXPECT_TRUE(notice->IsActive());
    RunFrames(25);
    hud->UpdateTeamScores(26, 3);
    EXPECT_FALSE(notice->IsActive());
    const auto first = Part<Text>("Match/Score/Fight/TeamA/Score");
    const auto second = Part<Text>("Match/Score/Fight/TeamB/Score");
    EXPECT_NE(first->color, second->color);
    hud->UpdateTeamScores(26, 25);
    EXPECT_EQ(first->color, second->color) << "both have nearly won";

    AppState::CurrentGameMode = GameMode::CONTENTION;
    // Here the score counts down and is shown tenfold: 150 - 14 = 136, written as 1360. In OCCUPY
    // the number is written as it comes.
    hud->UpdateTeamScores(14, 0);  // what the teams have lost of 150
    EXPECT_EQ(Part<Text>("Match/Score/Fight/TeamA/Score")->text, "1360");
    AppState::CurrentGameMode = GameMode::OCCUPY;
    hud->UpdateTeamScores(749, 0);
    EXPECT_EQ(Part<Text>("Match/Score/Fight/TeamA/Score")->text, "749");
}

TEST_F(MatchNewsTest, AsksForHealthWhenEnoughIsMissing) {
    player->SE = {Share(SkillRecord{.SID = 0, .LV = 1})};
    SkillLevelInfo level;
    level.Stats[SkillStatKey::Total_Hp_Recovery] = 120;
    level.Stats[SkillStatKey::Cooldown] = 2;
    // The skill has LV 1, so its level is the second entry and the first stays empty.
    GameData::SkillData[0] = Share(SkillDatabase{.IsActive = false, .LevelInfo = {{}, level}});
    // Triggered again because the constructor did so before the player had this skill.
    GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);

    const auto hurt = [this](float hp) {
        hero->Hp = hp;
        hud->UpdateHp(0, false);
    };
    // Of 1000, 100 are missing at first, less than the 120 the skill restores, so nothing is
    // asked. At 880 exactly 120 are missing, and the question goes out.
    hurt(900);
    hurt(880);
    hurt(870);  // the first question is not answered yet
    Expect(NetworkKey::UseSkill, 1);
    Receive(NetworkKey::UseSkill, R"({"SI": 2})");  // a late one of another skill: it asks again
    RunFrames(3);
    Expect(NetworkKey::UseSkill, 2);
    Receive(NetworkKey::UseSkill, R"({"SI": 0})");
    hurt(860);
    RunFrames(15);
    // The right answer has started the cooldown of 2, so nothing is asked yet although 140 are
    // missing. The exact count also shows that 870 brought no question of its own.
    EXPECT_EQ(received->Count(NetworkKey::UseSkill), 2);
    RunFrames(3);
    Expect(NetworkKey::UseSkill, 3);
}
