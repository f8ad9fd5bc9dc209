#include "engine/canvas/scroll_view.h"
#include "engine/input/key.h"
#include "game/core/save_load_data.h"
#include "game/ui/setting_panel.h"
#include "game/ui/ui_manager.h"
#include "tests/journeys/journey.h"

class Settings : public Journey {
protected:
    void OpenInTheLobby() {
        Begin();
        Tap("SelectLanguagePopup/Close");
        Tap("LoginPanel/Guest");
        WaitFor("CreateCharacterPanel/Create");
        UiManager::Instance->ShowPopup<SettingPanel>();
    }
};

TEST_F(Settings, SignThePlayerOut) {
    OpenInTheLobby();
    Tap("SettingPanel/LogOut");
    WaitFor("LoginPanel/Guest");
}

TEST_F(Settings, DeleteTheAccountForGood) {
    OpenInTheLobby();
    const auto player = SaveLoadData::Data.LastPlayerId;
    WaitFor("SettingPanel/General");
    Player::Find("SettingPanel/General")->Get<ScrollView>()->SetPosition({0, 0});
    Tap("SettingPanel/Delete/Open");
    Tap("ConfirmDeletePopup/Field");
    this->player.Type("DELETE");
    this->player.PressKey(Key::Return);
    Tap("ConfirmDeletePopup/Delete");
    WaitFor("LoginPanel/Guest");
    EXPECT_EQ(SaveLoadData::Data.LastPlayerId, "");
    EXPECT_NE(player, "");
}
