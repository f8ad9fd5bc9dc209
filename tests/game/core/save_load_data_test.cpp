/*
 * Checks what SaveLoadData writes to the preferences and what it accepts when it reads them back.
 * The record is JSON in Base64 under "save_record", with a hash of the JSON under
 * "save_record_hash", and Load falls back to an empty record when the two do not agree or the JSON
 * cannot be read. Tests change the static Data, save it, call Restart to load it anew, and
 * compare. Some write the two entries themselves to imitate old or altered records.
 */
#include "engine/application.h"
#include "engine/crypto/crypto.h"
#include "engine/data/json.h"
#include "game/startup/game_manager.h"
#include "tests/game/core/core_test.h"

class SaveLoadDataTest : public CoreTest {
protected:
    // Stores a record as the program would, with a change in its text.
    static void Store(const std::string& from, const std::string& to) {
        auto json = ToJson(SaveLoadData::Data);
        const auto place = json.find(from);
        // ASSERT_NE leaves only this function, not the test that called it, and needs a void
        // return type.
        ASSERT_NE(place, json.npos) << from;
        json.replace(place, from.size(), to);
        Preferences::Set("save_record", ToBase64(json));
        // The hash is computed from the changed text; with the old one Load would reject the
        // record before it looked at the version.
        Preferences::Set("save_record_hash", SaveLoadData::ComputeHash(json));
        SaveLoadData::Load();
    }
};

TEST_F(SaveLoadDataTest, RemembersAllButKeepsSecretsOutOfTheText) {
    EXPECT_EQ(SaveLoadData::Data.CurrentLanguageType, LanguageType::None);
    EXPECT_EQ(Preferences::Get("save_record"), "");

    // A reference to the static object, so after Restart it shows what Load has read, not the
    // values set here.
    auto& data = SaveLoadData::Data;
    data.CurrentLanguageType = LanguageType::Thailand;
    data.CharacterData = {Character(7, "Ann")};
    data.LastUsername = "user-1";
    data.LastPassword = "pass-1";
    data.SessionGetByLogin = "session-1";
    // Belongs to the token: where this is not set, as in ForgetsWhatItWasToldToForget, the token
    // is empty after a restart.
    data.GetFacebookFriendDone = true;
    data.LastFacebookAccessToken = "token-1";
    data.IndicatorOfCharacter[7] =
        Share(IndicatorData{.PlayerId = 7, .IsShowIndicatorGamemodeType = {GameMode::OCCUPY}});
    data.SettingOfCharacter[7] =
        Share(UserSettingData{.LastUpdateTime = DateTime(2024, 1, 2), .GyroMode = 2});
    SaveLoadData::Save(0);
    const auto json = FromBase64(Preferences::Get("save_record"));
    // Neither these values nor these field names may occur in the JSON, yet passwords, tokens and
    // the settings of a character come back after the restart below.
    for (const auto* hidden :
         {"pass-1", "session-1", "token-1", "LastPassword", "RandomSeed", "IndicatorOfCharacter",
          "SettingOfCharacter", "LastTimeSaveTotalGamePlayedPerClass"}) {
        EXPECT_EQ(json.find(hidden), json.npos) << hidden;
    }
    // Pins the order of the first fields as well as their values.
    EXPECT_TRUE(json.starts_with(
        "{\"DataVersion\":10,\"ClearDataNextTimeLoginGame\":false,\"LastLocalizeLinks\":[],"));
    EXPECT_EQ(Preferences::Get("save_record_hash"), ToHex(Md5(json)));
    // Saving again without a change has to give the same text.
    SaveLoadData::Save(0);
    EXPECT_EQ(FromBase64(Preferences::Get("save_record")), json);

    Restart();
    EXPECT_EQ(data.CurrentLanguageType, LanguageType::Thailand);
    EXPECT_EQ(data.CharacterData.at(0)->N, "Ann");
    EXPECT_EQ(data.LastUsername + data.LastPassword + data.SessionGetByLogin + data.LastFacebookAccessToken,
              "user-1pass-1session-1token-1");
    EXPECT_EQ(data.IndicatorOfCharacter.at(7)->IsShowIndicatorGamemodeType.at(0), GameMode::OCCUPY);
    EXPECT_EQ(data.SettingOfCharacter.at(7)->GyroMode, 2);
    EXPECT_EQ(data.SettingOfCharacter.at(7)->LastUpdateTime, DateTime(2024, 1, 2));
}

TEST_F(SaveLoadDataTest, ClosingTheWindowLosesNothing) {
    // The test never calls Save itself; the value gets into the preferences only by way of
    // quitting, with a GameManager present.
    Object::Create("game")->Add<GameManager>();
    SaveLoadData::Data.LastGameModePlay = GameMode::OCCUPY;
    Application::quitting();
    Restart();
    EXPECT_EQ(SaveLoadData::Data.LastGameModePlay, GameMode::OCCUPY);
}

TEST_F(SaveLoadDataTest, WhoHasSwitchedTheMusicOffHearsNoneAtTheNextStart) {
    auto& data = SaveLoadData::Data;
    data.CharacterData = {Character(1), Character(2)};
    // This is a position in CharacterData, not an Id: 1 means the second character, whose music
    // volume of 0.0001 is the one expected after the restart.
    data.LastCharacterPlay = 1;
    data.SettingOfCharacter[1] = Share(UserSettingData());
    data.SettingOfCharacter[2] = Share(UserSettingData{.MusicVolume = 0.0001f});
    Object::Create("game")->Add<GameManager>();
    Application::quitting();
    Restart();
    EXPECT_EQ(UserSettingManager::Current->MusicVolume, 0.0001f);
    EXPECT_EQ(UserSettingManager::Current->PlayerId, -1) << "nobody has signed in yet";
}

TEST_F(SaveLoadDataTest, WhatWasChangedByHandCountsAsNone) {
    SaveLoadData::Data.LastUsername = "Ann";
    SaveLoadData::Data.LastPassword = "secret";
    SaveLoadData::Save(0);
    const auto record = Preferences::Get("save_record"), hash = Preferences::Get("save_record_hash");
    auto json = FromBase64(record);
    // The new name is as long as the old one and the JSON stays well formed, so only the hash
    // gives the change away.
    json.replace(json.find("Ann"), 3, "Bob");
    auto upper = hash;
    // std::toupper takes an int that must fit an unsigned char, hence the type of the parameter.
    std::ranges::transform(upper, upper.begin(), [](unsigned char letter) { return std::toupper(letter); });

    struct Case {
        std::string record, hash;
    };
    // Inside the loop record and hash are those of the case, while the list itself still uses the
    // outer ones. The truncated JSON and the one with a text for a version carry matching hashes,
    // so they get past that check and have to fail on being read.
    for (const auto& [record, hash] : {
             Case{ToBase64(json), hash},
             Case{record, upper},
             Case{record, ""},
             Case{"no Base64!", hash},
             Case{ToBase64("{\"DataVersion\""), SaveLoadData::ComputeHash("{\"DataVersion\"")},
             Case{ToBase64("{\"DataVersion\":\"x\"}"), SaveLoadData::ComputeHash("{\"DataVersion\":\"x\"}")},
             Case{" ", hash},
         }) {
        Preferences::Set("save_record", record);
        Preferences::Set("save_record_hash", hash);
        SaveLoadData::Load();
        EXPECT_EQ(SaveLoadData::Data.LastUsername, "") << record;
        EXPECT_EQ(SaveLoadData::Data.LastPassword, "") << record;
    }
    // The untouched pair still loads, so the cases above failed through their changes and not
    // through something left behind by an earlier one.
    Preferences::Set("save_record", record);
    Preferences::Set("save_record_hash", hash);
    SaveLoadData::Load();
    EXPECT_EQ(SaveLoadData::Data.LastUsername, "Ann");
}

TEST_F(SaveLoadDataTest, OldRecordsAreBroughtUpToDate) {
    struct Case {
        int version;
        bool agrees, keepsSheets;
    };
    // Version 7 alone ends with IsAgreePolicy false. Sheets and links of 7 and 9 are dropped
    // together, while those of 12, a version above the current 10, are kept. All three end as
    // version 10.
    for (const auto& [version, agrees, keepsSheets] :
         {Case{7, false, false}, {9, true, false}, {12, true, true}}) {
        auto& data = SaveLoadData::Data;
        data = {};
        data.IsAgreeTermsOfService = false;
        data.LocalizeTextDatas = {"sheet"};
        data.LastLocalizeLinks = {"link"};
        Store("\"DataVersion\":10", "\"DataVersion\":" + std::to_string(version));
        EXPECT_EQ(data.DataVersion, 10);
        EXPECT_EQ(data.IsAgreePolicy, agrees) << version;
        // at(0) throws on an empty list, so even a record that loses its sheets has to hold one
        // entry afterwards.
        EXPECT_EQ(data.LocalizeTextDatas.at(0) == "sheet", keepsSheets) << version;
        // The bool counts as 1 or 0: the one link is kept, or none is.
        EXPECT_EQ(data.LastLocalizeLinks.size(), keepsSheets) << version;
    }
}

TEST_F(SaveLoadDataTest, ForgetsWhatItWasToldToForget) {
    auto& data = SaveLoadData::Data;
    data.CharacterData = {Character(1)};
    data.LastFacebookAccessToken = "token";
    data.ClearDataNextTimeLoginGame = true;
    SaveLoadData::Save(0);
    // The flag works on loading: the characters are gone, and the flag itself is cleared so that
    // the next start does not empty the record again.
    Restart();
    EXPECT_TRUE(data.CharacterData.empty());
    EXPECT_FALSE(data.ClearDataNextTimeLoginGame);
    EXPECT_EQ(data.LastFacebookAccessToken, "");  // the friends were never fetched

    data.SessionGetByLogin = "session";
    data.LastPassword = "password";
    data.lastRankRace = 30;
    data.ResetOnLogout();
    EXPECT_TRUE(data.IsLogOut);
    EXPECT_EQ(data.lastRankRace, 0) << "somebody else would hear that he has moved from there";
    EXPECT_EQ(data.SessionGetByLogin, "");
    EXPECT_EQ(data.LastPassword, "password");
    data.SessionGetByLogin = "next";
    // A second call while IsLogOut is still set leaves the session alone, so one that was stored
    // in between survives.
    data.ResetOnLogout();
    EXPECT_EQ(data.SessionGetByLogin, "next");

    // CreateDefault empties the record but takes over the language now in use. The restart shows
    // that the new record was also stored.
    LocalizeSystem::CurrentLanguage = LanguageType::Indonesia;
    SaveLoadData::CreateDefault();
    Restart();
    EXPECT_EQ(data.LastPassword, "");
    EXPECT_EQ(data.CurrentLanguageType, LanguageType::Indonesia);
}
