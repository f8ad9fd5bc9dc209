#include "game/events/check_show_inform_lobby_manager.h"

#include "game/core/save_load_data.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/daily_login_panel.h"
#include "game/ui/ui_manager.h"

namespace {

constexpr int calendarLevel = 6;

/// Once after each sign-in, while a gift awaits the player.
bool IsCalendarDue() {
    const auto& network = *NetworkManager::Instance;
    const auto& calendar = network.DailyLoginRespondData;
    return calendar && calendar->IsActive && SaveLoadData::Data.lastDateShowDailyLogin.empty() &&
           NetworkManager::PlayerData->CurrentCharacterLevel >= calendarLevel &&
           (network.DailyLoginReceivedDays.empty() ||
            std::ssize(network.DailyLoginReceivedDays) < network.DailyLoginDay);
}

}  // namespace

void CheckShowInformLobbyManager::StartNoticeChain() {
    if (!IsCalendarDue()) return;
    TutorialController::isLobbyTutorialAllowed = false;
    UiManager::Instance->ShowPopup<DailyLoginPanel>();
}
