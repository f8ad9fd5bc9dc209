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
