#include <gtest/gtest.h>

#include "game/core/session_data.h"
#include "game/data/game_data.h"
#include "game/startup/login_panel.h"

namespace {

/// What the game remembers of its player, its servers and its templates would reach the next test.
class FreshStart : public testing::EmptyTestEventListener {
public:
    FreshStart() { testing::UnitTest::GetInstance()->listeners().Append(this); }

private:
    void OnTestStart(const testing::TestInfo&) override {
        SessionData::PlayerData = nullptr;
        SessionData::ServerDomainUrl.clear();
        SessionData::AssetBaseUrl.clear();
        SessionData::ConfigServerUrl.clear();
        GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_NotLoad;
        LoginPanel::IsOpen = false;
    }
};

const auto* freshStart = new FreshStart;  // the test program deletes it

}  // namespace
