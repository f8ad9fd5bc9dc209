#include <filesystem>

#include "engine/data/content_file.h"
#include "game/core/save_load_data.h"
#include "tests/journeys/journey.h"

using FirstStart = Journey;

TEST_F(FirstStart, LeadsAGuestToTheLobbyAndTheNextOneGoesStraightIn) {
    Begin();
    Tap("SelectLanguagePopup/Thailand");
    Tap("SelectLanguagePopup/Close");
    Tap("LoginPanel/Guest");
    WaitFor("CreateCharacterPanel/Create");
    EXPECT_EQ(LocalizeSystem::CurrentLanguage, LanguageType::Thailand);
    const auto player = SaveLoadData::Data.LastPlayerId;
    EXPECT_NE(player, "");

    ChangeSceneManager::BackToStart();
    WaitFor("LoginPanel");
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
    server.Kill();
    Tap("LoginPanel/Guest");
    WaitFor("ConfirmPopup");
    server.Start();
    Tap("ConfirmPopup/Confirm");
    WaitFor("CreateCharacterPanel/Create");
}

TEST_F(FirstStart, LoadsContentThatTheDeviceLacks) {
    const auto complete = std::exchange(contentFolder, folder.path + "/content");
    std::filesystem::create_directory(contentFolder);
    for (const auto& entry : std::filesystem::directory_iterator(complete)) {
        const auto name = entry.path().filename();
        if (name != "maps") std::filesystem::create_symlink(absolute(entry.path()), contentFolder / name);
    }
    Begin();
    Tap("ConfirmPopup/Confirm");  // it is asked first
    WaitFor("SelectLanguagePopup");
    for (const auto& map : std::filesystem::directory_iterator(complete + "/maps"))
        EXPECT_EQ(ReadContent("maps/" + map.path().filename().string()).size(), map.file_size());
    contentFolder = complete;
}
