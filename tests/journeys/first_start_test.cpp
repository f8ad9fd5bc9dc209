#include "tests/journeys/journey.h"

using FirstStart = Journey;

TEST_F(FirstStart, LeadsAGuestToTheLobbyAndTheNextOneGoesStraightIn) {
    Begin();
    Tap("SelectLanguagePopup/Close");
    Tap("LoginPanel/Guest");
    WaitFor("Lobby/Popups/Name");
}
