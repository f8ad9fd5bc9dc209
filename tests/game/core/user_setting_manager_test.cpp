/*
 * Drives UserSettingManager with the replies to a login and to the choice of a character, and
 * checks which settings win and what goes to the server. PutCopy sets what the server holds for a
 * character; Select then makes the manager fetch that copy, unless it already has one, and set
 * Current and LoadedCharacterId. SaveLoadData::Save can send later changes back. Many tests first
 * call TakeRequests to drop the requests so far, so that the next check sees only new ones.
 */
#include "game/core/user_setting_manager.h"

#include "engine/data/format.h"
#include "engine/data/json.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/data/respond.h"
#include "game/net/network_manager.h"
#include "tests/game/core/core_test.h"

class SettingsListener : public Component {
public:
    void Hear() { ++changes; }
    int changes = 0;
};
COMPONENT(SettingsListener)

class UserSettingManagerTest : public CoreTest {
protected:
    UserSettingManagerTest() {
        NetworkManager::ConfigServerUrl = web.Address();
        // The listener is a member with an initializer, so it exists before this body runs.
        GameEventHub::Register(GameEvent::User_Setting_Data_Changed, {listener, &SettingsListener::Hear});
        web.Put("/config/save_setting", ToJson(Respond()));
    }
    // The hub is static and would otherwise keep a callback to a listener that is about to go.
    ~UserSettingManagerTest() override { GameEventHub::ClearAll(); }

    // Empty settings stand for a character that the server knows but has no copy of; without
    // PutCopy the address itself is unknown and the request fails.
    void PutCopy(std::int64_t id, const std::string& settings) {
        web.Put(Format("/config/setting/{0}", id), ToJson(Respond{.EM = settings}));
    }

    void Select(std::int64_t id) {
        NetworkManager::PlayerData = Character(id);
        manager->OnCharacterSelected(10, ToJson(Respond()));
    }
    // For a character that is already loaded the condition holds at once and no frame runs.
    void SelectAndWait(std::int64_t id) {
        Select(id);
        RunUntil([id] { return UserSettingManager::LoadedCharacterId == id; });
    }

    // Restart reloads only the stored record. The statics of UserSettingManager would live on
    // within the test process, so they are set back by hand.
    static void EndProgram() {
        Restart();
        UserSettingManager::Current = Share<UserSettingData>();
        UserSettingManager::LoadedCharacterId = UserSettingManager::noCharacter;
    }

    // TakeRequests empties the list, so the text is kept in a variable when the condition first
    // finds one.
    std::string WaitForRequest() {
        std::string requests;
        RunUntil([&] { return !(requests = web.TakeRequests()).empty(); });
        return requests;
    }

    static UserSettingData& Current() { return *UserSettingManager::Current; }

    Ref<UserSettingManager> manager = Object::Create("manager")->Add<UserSettingManager>();
    Ref<SettingsListener> listener = Object::Create("listener")->Add<SettingsListener>();
};

TEST_F(UserSettingManagerTest, AFurtherCharacterIsPlayedAsTheLastOne) {
    SaveLoadData::Data.CharacterData = {Character(1), Character(2), Character(3)};
    PutCopy(1,
            R"({"GyroMode":2,"MusicVolume":0.5,"GraphicQuality":3,"LayoutType":1,"IsTutorialIngameDone":true,
                    "GameplayUiElementDefault":[{"name":"Fire Left"}]})");
    // Character 2 has no copy and takes over the settings of character 1, who was played last.
    PutCopy(2, "");
    // Character 3 has a copy, so its GyroMode of 1 counts, but its volume of 1 gives way to the
    // 0.5 in use.
    PutCopy(3, R"({"GyroMode":1,"MusicVolume":1})");
    SelectAndWait(1);
    EXPECT_EQ(Current().GyroMode, 2);
    EXPECT_EQ(Current().PlayerId, 1);
    EXPECT_EQ(listener->changes, 1);

    SelectAndWait(2);  // the server has no copy
    EXPECT_EQ(Current().GyroMode, 2);
    EXPECT_EQ(Current().GraphicQuality, UserSettingData::GraphicQuality_Ultra);
    EXPECT_TRUE(Current().IsTutorialIngameDone);
    EXPECT_EQ(Current().LayoutType, UserSettingData::LayoutType_threeFinger);
    EXPECT_EQ(Current().GameplayUiElementDefault.size(), 1u) << "or a match lays them out for two fingers";

    SelectAndWait(3);  // it has its own controls, and the volume of now
    EXPECT_EQ(Current().GyroMode, 1);
    EXPECT_EQ(Current().MusicVolume, 0.5f);

    web.TakeRequests();
    SelectAndWait(1);
    Select(1);
    RunFrames(2);
    EXPECT_EQ(web.TakeRequests(), "");
    // The four loads, of 1, 2, 3 and 1 again, count once each; selecting 1 while it is loaded
    // neither asks the server nor tells the listeners.
    EXPECT_EQ(listener->changes, 4);

    PutCopy(4, "");
    // The character played last is no longer in the list, so nothing is taken over from it and the
    // tutorial counts as not done.
    SaveLoadData::Data.CharacterData = {Character(4)};  // somebody else has signed in
    SelectAndWait(4);
    EXPECT_FALSE(Current().IsTutorialIngameDone);
}

TEST_F(UserSettingManagerTest, UploadsWhatHasChanged) {
    PutCopy(1, "{}");
    SelectAndWait(1);
    web.TakeRequests();
    SaveLoadData::Save(1);  // nothing has changed
    Current().GyroMode = 1;
    SaveLoadData::Save(0);  // it is too soon
    RunFrames(2);
    EXPECT_EQ(web.TakeRequests(), "");

    // Kept to notice the server's answer: the time changes only once the upload has been accepted,
    // and from then on nothing is left to send.
    const auto before = Current().LastUpdateTime;
    SaveLoadData::Save(1);
    const auto request = WaitForRequest();
    // %7b%22 is an opening brace and a quotation mark, so the settings travel as JSON inside a
    // form field.
    EXPECT_TRUE(request.starts_with("POST /config/save_setting PID=1&ST=%7b%22TimeStartDeleteCharacter%22"));
    EXPECT_EQ(request.find("LastUpdateTime"), request.npos);
    RunUntil([&] { return Current().LastUpdateTime != before; });
    SaveLoadData::Save(1);
    RunFrames(2);
    EXPECT_EQ(web.TakeRequests(), "");
}

TEST_F(UserSettingManagerTest, WhatIsChangedWhileTheServerDoesNotAnswerJoinsItsCopy) {
    // Character 1 gets its copy while the program goes on running, character 2 only after a
    // restart, so the joining has to work from memory and from the stored record.
    for (const int id : {1, 2}) {
        SelectAndWait(id);  // the server does not know the address
        EXPECT_NE(TakeLoggedErrors().find("Load User Setting Data Error"), std::string::npos);
        web.TakeRequests();
        Current().GyroMode = 1;
        Current().CountFinishMatch = 1;
        SaveLoadData::Save(1);
        RunFrames(2);
        EXPECT_EQ(web.TakeRequests(), "") << "it may have a copy";

        // Each field shows a different rule. GyroMode was changed here, so the local 1 beats 2;
        // SwitchItemType was not, so the server's value comes in; of the two counts, 1 and 3, the
        // 3 stays.
        PutCopy(id, R"({"GyroMode":2,"SwitchItemType":1,"CountFinishMatch":3})");
        if (id == 2) {
            EndProgram();
            SelectAndWait(id);
        }
        AppState::AreSettingsOpen = id == 1;  // they write all that they show
        // 110 frames of 0.1 s are 11 s. With the settings open the copy must not be joined, so
        // character 1 still has its count of 1; character 2 was joined when it was selected.
        RunFrames(110, 0.1f);
        EXPECT_EQ(Current().CountFinishMatch, id == 1 ? 1 : 3);
        AppState::AreSettingsOpen = false;
        RunUntil([] { return Current().CountFinishMatch == 3; });
        EXPECT_EQ(Current().GyroMode, 1);
        EXPECT_EQ(Current().SwitchItemType, UserSettingData::SwitchItemType_Bar);
        // Both must be the same object, or changes in play would miss the record that is saved.
        EXPECT_EQ(UserSettingManager::Current, SaveLoadData::Data.SettingOfCharacter.at(id));
        SaveLoadData::Save(1);
        RunUntil([] { return SaveLoadData::Data.UnsentSettings.empty(); });
        EXPECT_NE(web.TakeRequests().find("POST /config/save_setting"), std::string::npos);
    }
}

TEST_F(UserSettingManagerTest, ABrokenCopyIsNoLoss) {
    // This answer is not JSON. Unlike a server that cannot be reached, it leaves nothing to wait
    // for, so the change made here may be sent at once.
    PutCopy(2, "broken");
    SelectAndWait(2);
    EXPECT_NE(TakeLoggedErrors(), "");
    web.TakeRequests();
    Current().GyroMode = 1;
    SaveLoadData::Save(1);
    EXPECT_TRUE(WaitForRequest().starts_with("POST /config/save_setting PID=2"));
}

TEST_F(UserSettingManagerTest, WhatTheProgramCouldNotSendBeforeItsEndIsThereTheNextDay) {
    PutCopy(1, R"({"GyroMode":1})");
    SelectAndWait(1);
    Current().GyroMode = 2;
    // The change is stored but not sent; it has to survive in the record until the next login.
    SaveLoadData::Save(0);
    EndProgram();
    SaveLoadData::Data.CharacterData = {Character(1)};
    web.TakeRequests();
    manager->OnLoginReply(6, ToJson(Respond()));
    EXPECT_TRUE(WaitForRequest().starts_with("POST /config/save_setting PID=1"));
    RunUntil([] { return SaveLoadData::Data.UnsentSettings.empty(); });
    // The server's older copy with 1 must not replace the change that was still unsent.
    EXPECT_EQ(Current().GyroMode, 2);
}

TEST_F(UserSettingManagerTest, AFullRefreshLeavesTheCharacterInPlayAlone) {
    PutCopy(1, "{}");
    PutCopy(2, R"({"GyroMode":2})");
    SelectAndWait(1);
    SaveLoadData::Data.CharacterData = {Character(1), Character(2)};
    web.TakeRequests();
    manager->OnLoginReply(6, ToJson(Respond()));
    RunUntil([] { return SaveLoadData::Data.SettingOfCharacter.contains(2); });
    // Only character 2 is fetched; a copy for 1 would replace the object that play is using.
    EXPECT_EQ(web.TakeRequests(), "GET /config/setting/2\n");
    EXPECT_EQ(SaveLoadData::Data.SettingOfCharacter.at(1), UserSettingManager::Current);
    EXPECT_EQ(SaveLoadData::Data.SettingOfCharacter.at(2)->GyroMode, 2);

    manager->OnLoginReply(6, ToJson(Respond()));  // once a day
    RunFrames(2);
    EXPECT_EQ(web.TakeRequests(), "");

    SaveLoadData::Data.SettingOfCharacter.clear();  // he has signed out and in again
    manager->OnLoginReply(6, ToJson(Respond()));
    // operator[] gives an empty entry if 1 is missing, so the check fails instead of throwing. The
    // entry has to be the very object in play.
    EXPECT_EQ(SaveLoadData::Data.SettingOfCharacter[1], UserSettingManager::Current);
}

TEST_F(UserSettingManagerTest, TheCharacterInPlayWaitsForNoOther) {
    auto& data = SaveLoadData::Data;
    for (const int id : {11, 12, 13}) {
        PutCopy(id, R"({"IsTutorialInventoryDone":true})");
        data.CharacterData.push_back(Character(id));
    }
    // The last in the list is in play, so 13 has to be fetched ahead of 11 and 12.
    NetworkManager::PlayerData = data.CharacterData[2];
    manager->OnLoginReply(6, ToJson(Respond()));
    RunUntil([] { return UserSettingManager::LoadedCharacterId == 13; });
    EXPECT_TRUE(Current().IsTutorialInventoryDone);
    // 12 is the last to be asked for, so once it is there the list of requests is complete.
    RunUntil([&] { return data.SettingOfCharacter.contains(12); });
    EXPECT_EQ(web.TakeRequests(), "GET /config/setting/13\nGET /config/setting/11\nGET /config/setting/12\n");
}

TEST_F(UserSettingManagerTest, ThereIsOnlyOne) {
    const auto second = Object::Create("second");
    second->Add<UserSettingManager>();
    RunFrames(1);
    // The object of the second manager is destroyed, which empties this reference, and Instance
    // stays with the first.
    EXPECT_FALSE(second);
    EXPECT_EQ(UserSettingManager::Instance, manager);
}
