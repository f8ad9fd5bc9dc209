/*
 * Checks the readers that turn table texts into game data, and the lookups that work on the
 * result. Most tests pass a short text written in place and compare what comes out, including
 * texts that have to be refused with a runtime_error. The Parse functions store their result in
 * static members of GameData, so there the lookup has to follow the parsing. One test loads the
 * real assets and looks for their files on disk.
 */
#include "game/data/game_tables.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "game/data/game_data.h"
#include "game/data/progress.h"

namespace {

// As the format wants it, after eighteen lines that nobody reads.
std::string SkillTable(const std::string& rows) { return std::string(18, '\n') + rows; }

// Only skills 3 and 4 have a picture. The name of a skill is taken from the file name without
// folder and ending, so 3 is called wave.
const OrderedMap<int, std::string> icons = {{3, "pictures/wave.png"}, {4, "b.png"}};

// Gives the first description of each level as the current text, a space, the next text and a bar.
std::string Describe(const Shared<SkillDatabase>& skill) {
    std::string text;
    for (const auto& level : skill->LevelInfo) {
        text += Join(level.CurrentLevelDescriptions[0], " ", level.NextLevelDescriptions[0], "|");
    }
    return text;
}

}  // namespace

TEST(GameTables, SkillsDescribeWhatTheNextLevelChanges) {
    const auto skills =
        ReadSkills(SkillTable("3,0,0,Cooldown=10=1,Radius=3.5=0\r\n3,0,1,Cooldown=8=1,Radius=3.5=0\n\n-note\n"
                              "3,0,3a,Cooldown=8=1,Radius=3.5=0\n4,1,0,Energy=1=1\n4,1,1,Energy=2=1"),
                   icons);
    ASSERT_EQ(skills.size(), 2u);
    const auto green = [](const std::string& text) { return "<color=#7FD91A>" + text + "</color>"; };
    const auto yellow = [](const std::string& text) { return "<color=#FCE34F>" + text + "</color>"; };
    // Level 0 shows the value of level 1, so 10 never appears. It is green because the value
    // changes there, from 10 to 8; from 8 to 8, and on the last level, it is yellow.
    EXPECT_EQ(Describe(skills[0]), Join(green("8s"), " ", green("8s"), "|", yellow("8s"), " ", yellow("8s"),
                                        "|", yellow("8s"), " ", yellow("8s"), "|"));
    EXPECT_EQ(Describe(skills[1]),
              Join(green("2"), " ", green("2"), "|", yellow("2"), " ", yellow("2"), "|"));
    const auto& last = skills[0]->LevelInfo[2];
    // The last part of Radius is 0, and its text comes without a colour.
    EXPECT_EQ(last.CurrentLevelDescriptions[1], "3.5 m");
    // 3a is no whole number, so iLevel is 0 while the label keeps the text as written.
    EXPECT_EQ(last.iLevel, 0);
    EXPECT_EQ(last.Level, "Level 3a");
    EXPECT_EQ(last.Stats.at(SkillStatKey::Cooldown), 8);
    EXPECT_EQ(skills[0]->SkillName, "wave");
    EXPECT_FALSE(skills[1]->IsActive);
    EXPECT_TRUE(ReadSkills(SkillTable(""), icons).empty());

    // In order: a skill with one level only, a skill without a picture, too few columns, an id
    // that is no number, a stat with two parts, the stat name Speed, a value that is no number, a
    // stat given twice, a second level that lacks the stat of the first, and rows of skill 3 that
    // are split by skill 4.
    for (const auto* rows :
         {"3,0,0,Energy=1=1", "5,0,0\n5,0,1", "3,0", "x,0,0", "3,0,0,Cooldown=1\n3,0,1,Cooldown=1",
          "3,0,0,Speed=1=1\n3,0,1,Speed=1=1", "3,0,0,Energy=a=1\n3,0,1,Energy=1=1",
          "3,0,0,Energy=1=1,Energy=2=1\n3,0,1,Energy=1=1,Energy=2=1", "3,0,0,Energy=1=1\n3,0,1",
          "3,0,0\n3,0,1\n4,0,0\n4,0,1\n3,0,2"}) {
        EXPECT_THROW(ReadSkills(SkillTable(rows), icons), std::runtime_error) << rows;
    }
}

TEST(GameTables, NameOnlyPicturesAndSoundsThatAreThere) {
    GameData::LoadAssets();
    std::vector<std::string> addresses;
    for (const auto& [mode, data] : GameData::GameModeDatas)
        addresses.insert(addresses.end(), {data->icon, data->preview});
    for (const auto& [type, icon] : GameData::CrosshairDatas) addresses.push_back(icon);
    for (const auto& [type, icon] : GameData::BuffIconDatas) addresses.push_back(icon);
    for (const auto& [id, look] : GameData::ItemIconDatas) addresses.push_back(look->ItemIcon);
    for (const auto& [type, data] : GameData::ClassDatas) addresses.push_back(data->classIconSprite);
    for (const auto& [index, icon] : GameData::VarnokMedalIcons) addresses.push_back(icon);
    for (const auto& [period, icons] : GameData::RankAchiveIcons) {
        for (const auto& [rank, icon] : icons) addresses.push_back(icon);
    }
    for (const auto& [id, sound] : GameData::SoundDatas) {
        addresses.push_back(sound->audioClipDefault);
        addresses.insert(addresses.end(), sound->audioClips.begin(), sound->audioClips.end());
    }
    for (const auto& [id, avatar] : GameData::AvatarDatas) {
        addresses.insert(addresses.end(), avatar->AvatarPartReferences.begin(),
                         avatar->AvatarPartReferences.end());
        addresses.push_back(avatar->lobbyAnimatorController);
    }
    // Without this the loop below would pass if no table had been loaded at all.
    EXPECT_FALSE(addresses.empty());
    for (const auto& address : addresses)
        EXPECT_TRUE(std::filesystem::exists(contentFolder + "/" + address)) << address;
}

TEST(GameTables, LaddersTellHowFarATotalHasCome) {
    const auto levels = ReadExpCharacter("0\n100\r\n250");
    const struct {
        int total, step, gained, span;
        bool isLast;
    } cases[] = {{0, 0, 0, 100, false}, {99, 0, 99, 100, false}, {100, 1, 0, 150, false},
                 {250, 2, 0, 1, true},  {400, 2, 150, 1, true},  {-5, 0, 0, 100, false}};
    for (const auto& [total, step, gained, span, isLast] : cases) {
        const auto progress = ProgressOn(levels, total);
        EXPECT_EQ(progress.step, step) << total;
        EXPECT_EQ(progress.gained, gained) << total;
        EXPECT_EQ(progress.span, span) << total;
        EXPECT_EQ(progress.isLast, isLast) << total;
    }
    // Each column is a grade and each row a level, so the second grade reads 0 and 80 downwards.
    // Rows of different width are refused.
    const auto grades = ReadExpUpgradeItems("0,0\n50,80");
    ASSERT_EQ(grades.size(), 2u);
    EXPECT_EQ(grades[1]->TotalExpPerLevel, (std::vector{0, 80}));
    EXPECT_THROW(ReadExpUpgradeItems("0\n1,2"), std::runtime_error);
}

TEST(GameTables, CardsAreDrawnByTheirRate) {
    // The rates are rising thresholds, not shares. Card 1 is drawn up to 60, card 2 from 60 to
    // 100, and card 3, which begins at 100, is never reached.
    GameData::ParseCardRewardWin("id,G,n,rate,type,unit\n1,2,1,10,3,3\n2,2,1,60,3,3\n3,2,1,100,3,3");
    std::map<int, int> draws;
    for (int i = 0; i < 2000; ++i) ++draws[GameData::RollCardRewardWin()->Siid];
    // 60 percent of 2000 draws are 1200. The standard deviation is about 22, so a margin of 150 is
    // hardly ever missed by chance.
    EXPECT_NEAR(draws[1], 1200, 150);  // what lies below the first rate is his too
    EXPECT_EQ(draws[1] + draws[2], 2000);
    EXPECT_EQ(GameData::FindCardRewardWin(2)->Rate, 60);
    EXPECT_FALSE(GameData::FindCardRewardWin(4));
    // Parsing replaces the earlier cards, and a roll on the empty table gives null.
    GameData::ParseCardRewardWin("only a heading");
    EXPECT_FALSE(GameData::RollCardRewardWin());
}

TEST(GameTables, RoadsFollowEachOtherByClass) {
    std::string text = "heading";
    // The rows name no class. A new one begins where the stars do not rise: 0 after 20 opens class
    // 2, and 5 after 15 opens class 3, although it is not 0.
    for (const auto* row : {"0,1,2,1,2,1,2,-1,9", "10,1,2,1,2,1,2,0,9", "20,1,2,1,2,1,2,1,9",
                            "0,1,2,1,2,1,2,5,9", "15,1,2,1,2,1,2,5,9", "5,1,2,1,2,1,2,5,9"}) {
        text.append("\n").append(row);
    }
    GameData::ParseVarnokRoadRewardData(text + "\n");
    EXPECT_EQ(GameData::VarnokRoadRewardDatas.at(1).size(), 3u);
    EXPECT_EQ(GameData::VarnokRoadRewardDatas.at(2).size(), 2u);
    EXPECT_EQ(GameData::VarnokRoadRewardDatas.at(3)[0]->SubItemType, SubItemType::SMG);
    for (const auto& [points, medal] : {std::pair(5, 0), {10, 0}, {25, 1}})
        EXPECT_EQ(GameData::GetMedalIndex(points), medal);
    // 100 points stay on the last tier of class 1. 4 points lie below the first tier of class 3,
    // and class 4 has no road; both give -1.
    for (const auto& [classId, points, tier] : {std::tuple(1, 0, 0), {1, 100, 2}, {3, 4, -1}, {4, 100, -1}}) {
        EXPECT_EQ(GameData::GetVarnokRoadIndex(classId, points), tier) << classId << " " << points;
    }
    GameData::ParsePenanceUserData("afk,left\n1,2\n3,4");
    EXPECT_EQ(GameData::PenanceUserLeaveRoom, (std::vector{2, 4}));
    // Unlike the road table above, this one does not accept a line end after its last row.
    EXPECT_THROW(GameData::ParsePenanceUserData("afk,left\n1,2\n"), std::runtime_error);
}

TEST(GameTables, DailyRewardsKeepTheirGradeInRange) {
    // The seventh column is the grade and is held between 1 and 5, so 9 becomes 5 and 0 becomes 1.
    const DailyLoginRewardData reward("7,5,2,3,3,11,9,15,2");
    EXPECT_EQ(reward.Grade, 5);
    EXPECT_EQ(reward.SubItemType, SubItemType::Rpg);
    EXPECT_TRUE(reward.IsBig);
    EXPECT_EQ(DailyLoginRewardData("7,5,2,3,3,11,0,15,0").Grade, 1);
    // The number still fits an int, but no sub type can be made from it, so the result is None.
    EXPECT_EQ(DailyLoginRewardData("7,5,2000000000,3,3,11,0,15,0").SubItemType, SubItemType::None);
    EXPECT_THROW(DailyLoginRewardData("7,5,2,3,3,11,0,15"), std::runtime_error);
}
