/*
 * Starts the game as a new or returning player and puts something in its way: a dead server, no
 * network, a broken file, a device that cannot write. Several tests break one thing before or
 * during the start, wait for the popup that tells of it, mend the thing and only then confirm,
 * since the confirmation sets off the next try. Reaching the language choice or the making of a
 * hero proves that the start went on. Environment variables, signal handling and file size limits
 * belong to the whole process, not to one test.
 */
#include <sys/resource.h>

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/storage/file.h"
#include "game/core/save_load_data.h"
#include "game/match/gameplay.h"
#include "game/texts/loading_ui_text.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/network.h"

using FirstStart = Journey;

// ./play shows its pictures where there is no display.
TEST_F(FirstStart, LeadsThroughTheLobbyIntoAMatch) {
    EnterLobby();
    player.Tap("LobbyPanel/Battle");
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("Cover/Match")); }));
    Pass(1);
    TakePicture("loading");
    ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
    WaitFor("Guide/Move");
    Pass(2);
    TakePicture("match");
}

TEST_F(FirstStart, KeepsAGuestAndHisLanguage) {
    Begin();
    Tap("SelectLanguagePopup/Thailand");
    Tap("SelectLanguagePopup/Close");
    Tap("LoginPanel/Guest");
    WaitFor("CreateCharacterPanel/Create");
    EXPECT_EQ(LocalizeSystem::CurrentLanguage, LanguageType::Thailand);
    // From here on this id hides the fixture's member called player, so a direct tap would need
    // this->player.
    const auto player = SaveLoadData::Data.LastPlayerId;
    EXPECT_NE(player, "");

    GameManager::ShowLoading(true);  // for something that does not come any more
    ChangeSceneManager::BackToStart();
    WaitFor("LoginPanel");
    // Nobody taps Guest this time: the guest is signed in again by himself, and the same id shows
    // that no second one was made.
    WaitFor("CreateCharacterPanel/Create");
    EXPECT_EQ(SaveLoadData::Data.LastPlayerId, player);
}

TEST_F(FirstStart, WaitsForAServerThatIsNotThere) {
    server.Kill();
    Begin();
    WaitFor("ConfirmPopup");
    server.Start();
    Tap("ConfirmPopup/Confirm");
    Tap("SelectLanguagePopup/Close");
    // The second outage strikes after the start has succeeded, so the login needs a retry of its
    // own.
    server.Kill();
    Tap("LoginPanel/Guest");
    WaitFor("ConfirmPopup");
    server.Start();
    Tap("ConfirmPopup/Confirm");
    WaitFor("CreateCharacterPanel/Create");
}

TEST_F(FirstStart, WaitsForTheNetwork) {
    isNetworkDown = true;
    Begin();
    Tap("ConfirmPopup/Cancel");
    WaitFor("ConfirmPopup/Cancel");  // whether to quit
    // The network returns before the second Cancel, which declines to quit and lets the start go
    // on.
    isNetworkDown = false;
    Tap("ConfirmPopup/Cancel");
    WaitFor("SelectLanguagePopup");
}

// Somebody has set the servers up badly.
TEST_F(FirstStart, GoesOnOnceTheConfigurationCanBeRead) {
    const auto config = OwnContentOfTheServer("tables") + "/remote_config.json";
    const auto whole = ReadFile(config);
    // Half a JSON document cannot be parsed: of 200 characters the first 100 stay, and the closing
    // bracket is gone.
    ReplaceFile(config, whole.substr(0, whole.size() / 2));
    Begin();
    WaitFor("ConfirmPopup");
    ReplaceFile(config, whole);
    Tap("ConfirmPopup/Confirm");
    WaitFor("SelectLanguagePopup");
}

TEST_F(FirstStart, TakesTheBackupOfAServiceThatDoesNotAnswer) {
    auto deployment = ReadFile(getenv("BOLTYARD_DEPLOYMENT"));
    // Only the first mention of the address is spoilt: ADDRESS becomes ADDRESS/nowhere, and any
    // later one stays as it was.
    deployment.insert(deployment.find(server.Address()) + server.Address().size(), "/nowhere");
    ReplaceFile(getenv("BOLTYARD_DEPLOYMENT"), deployment);
    Begin();
    // Three popups are confirmed before the start gets through.
    for (int i = 0; i < 3; ++i) Tap("ConfirmPopup/Confirm");
    WaitFor("SelectLanguagePopup");
}

TEST_F(FirstStart, SendsAnOldBuildToTheStore) {
    setenv("PATH", "/nowhere", 1);  // keep out of the developer's browser
    const auto version = OwnContentOfTheServer("server") + "/app_version.json";
    ReplaceFile(version, R"({"VersionCode": 2, "ForceUpdateMode": 2})");
    Begin();
    Tap("ConfirmPopup/Confirm");
    // Mode 2 ends the game on confirming, while mode 1 in the next test lets it go on.
    EXPECT_TRUE(Application::isQuitting);
}

TEST_F(FirstStart, TellsAnOldBuildOfTheNewOneAndGoesOn) {
    const auto version = OwnContentOfTheServer("server") + "/app_version.json";
    ReplaceFile(version, R"({"VersionCode": 2, "ForceUpdateMode": 1})");
    Begin();
    Tap("ConfirmPopup/Confirm");
    WaitFor("SelectLanguagePopup");
}

TEST_F(FirstStart, TellsAGuestWhomTheDeviceCannotRemember) {
    // The soft limit comes first and the hard one stays unlimited, so the process may raise its
    // limit again.
    const rlimit unlimited{RLIM_INFINITY, RLIM_INFINITY}, nothing{0, RLIM_INFINITY};
    // Once ignored, the signal no longer ends the process, and a write beyond the limit fails with
    // EFBIG instead.
    signal(SIGXFSZ, SIG_IGN);
    Begin();
    Tap("SelectLanguagePopup/Close");
    WaitFor("LoginPanel/Guest");
    setrlimit(RLIMIT_FSIZE, &nothing);
    player.Tap("LoginPanel/Guest");
    // Not asserted, because an early return would leave the limit of 0 in force.
    WaitUntil([] { return bool(Player::Find("ConfirmPopup")); });
    setrlimit(RLIMIT_FSIZE, &unlimited);
    Tap("ConfirmPopup/Confirm");
    WaitFor("CreateCharacterPanel/Create");
    const auto guest = SaveLoadData::Data.LastPlayerId;
    // The id must have reached the disk after all, or the restart would not find this guest.
    Restart();
    WaitFor("CreateCharacterPanel/Create");
    EXPECT_EQ(SaveLoadData::Data.LastPlayerId, guest);
}

// What the device knows of its player may be damaged or lost.
class Known : public Journey {
protected:
    Known() {
        EnterLobby();
        SaveLoadData::Save();
    }
    // An end of ".last" names the second copy beside the file.
    std::string File(const std::string& end = "") const {
        return folder.path + "/player/preferences.json" + end;
    }

    /// As a new player, which he has agreed to.
    void BeginAnew() {
        WaitFor("ConfirmPopup/Confirm");
        EXPECT_EQ(Player::Find("ConfirmPopup/Message")->Get<Text>()->text,
                  LocalizeSystem::GetText(StringKey::Device_lost_player));
        player.Tap("ConfirmPopup/Confirm");
    }
};

TEST_F(Known, ComesBackWhenHisFileIsLostOrDamaged) {
    const auto hero = NetworkManager::PlayerData->N;
    // Only one copy is cut, so the other can still bring the player back.
    std::filesystem::resize_file(File(), std::filesystem::file_size(File()) / 2);
    StartAgain();
    EXPECT_EQ(NetworkManager::PlayerData->N, hero);
    // Writes a whole file again before the next loss.
    SaveLoadData::Save();
    std::filesystem::remove(File());
    StartAgain();
    EXPECT_EQ(NetworkManager::PlayerData->N, hero);
}

TEST_F(Known, IsAskedBeforeANewPlayerTakesHisPlace) {
    // Both copies are spoilt, so nothing is left to fall back on; resize_file cuts a longer file
    // and fills a shorter one with zero bytes.
    for (const auto* end : {"", ".last"}) std::filesystem::resize_file(File(end), 1000);
    Restart();
    BeginAnew();
    Tap("SelectLanguagePopup/Close");
    Tap("LoginPanel/Guest");
    WaitFor("CreateCharacterPanel/Create");
}

TEST_F(Known, BeginsAnewWhenTheServerKnowsHimFromAnotherDevice) {
    Preferences::Set("DeviceId", "another");
    // Only the password is cleared and the files stay readable, so the question comes after Guest
    // is tapped and not at the start.
    SaveLoadData::Data.LastPassword.clear();
    SaveLoadData::Save();
    Restart();
    Tap("LoginPanel/Guest");
    BeginAnew();
    WaitFor("CreateCharacterPanel/Create");
}

TEST_F(FirstStart, TellsThatItKnowsNoServer) {
    // A copy, since the pointer from getenv need not outlive unsetenv.
    const std::string deployment = getenv("BOLTYARD_DEPLOYMENT");
    unsetenv("BOLTYARD_DEPLOYMENT");
    Begin();
    WaitFor("ConfirmPopup/Confirm");
    setenv("BOLTYARD_DEPLOYMENT", deployment.c_str(), 1);
    Tap("ConfirmPopup/Confirm");
    WaitFor("SelectLanguagePopup");
}

TEST_F(FirstStart, LoadsContentThatTheDeviceLacksOnceItHasRoom) {
    const auto complete = std::exchange(contentFolder, folder.path + "/content");
    LinkContent(complete, contentFolder, "maps");
    const std::filesystem::directory_entry map(complete + "/maps/belfry_square.glb");
    // One byte short: for a map of 5000 bytes the limit is 4999, so its end cannot be written.
    const rlimit unlimited{RLIM_INFINITY, RLIM_INFINITY}, tooLittle{map.file_size() - 1, RLIM_INFINITY};
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tooLittle);
    Begin();
    Tap("ConfirmPopup/Confirm");  // it is asked first
    WaitFor("ConfirmPopup");
    EXPECT_FALSE(Player::Find("ConfirmPopup/Cancel")) << "it tells that something has failed";
    setrlimit(RLIMIT_FSIZE, &unlimited);
    Tap("ConfirmPopup/Confirm");
    WaitFor("SelectLanguagePopup");
    // The size would differ if the part from the failed try had been kept.
    EXPECT_EQ(ReadContent("maps/belfry_square.glb").size(), map.file_size());
    contentFolder = complete;
}
