#include "game/events/check_show_inform_lobby_manager.h"

#include "engine/canvas/touch_router.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/save_load_data.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/events/race_is_comming_popup.h"
#include "game/events/race_system.h"
#include "game/events/show_result_race_popup.h"
#include "game/events/show_result_rank_popup.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/daily_login_panel.h"
#include "game/shop/moneti_lobby_popup.h"
#include "game/shop/monetization_manager.h"
#include "game/texts/daily_login.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(CheckShowInformLobbyManager)

namespace {

constexpr int calendarLevel = 6;
constexpr int eventLevel = 5;  // for offers and the race

int Level() { return NetworkManager::PlayerData->CurrentCharacterLevel; }

/// Once a day, while a gift awaits the player. Many never sign out.
bool IsCalendarDue() {
    const auto& network = *NetworkManager::Instance;
    const auto& calendar = network.DailyLoginRespondData;
    DateTime shown;  // none since the sign-in
    CommonUtils::TryParseDate(SaveLoadData::Data.lastDateShowDailyLogin, shown);
    return calendar && calendar->IsActive && shown < NetworkManager::GetServerTime().Date() &&
           Level() >= calendarLevel &&
           (network.DailyLoginReceivedDays.empty() ||
            std::ssize(network.DailyLoginReceivedDays) < network.DailyLoginDay);
}

}  // namespace

void CheckShowInformLobbyManager::OnCreated() {
    if (!Instance) Instance = this;
}

template <class Popup>
bool CheckShowInformLobbyManager::Open(void (CheckShowInformLobbyManager::*next)()) {
    if (LobbyPanel::IsAboutToPlay() || GamePopup::isConnectionPopupShowing) return false;
    isTelling = true;
    const auto goOn = [this, next](const Any& result) {
        isTelling = false;
        const bool goesToTheShop = bool(result.As<ShopTab>());  // all else waits for the next visit
        if (!goesToTheShop) (this->*next)();
    };
    // Nobody has asked for it: who is about to tap means the lobby, or the notice before.
    const auto holdTaps = [] { TouchRouter::HoldTaps(UiManager::Instance->GetPopup<Popup>()->object); };
    UiManager::Instance->ShowPopup<Popup>({.loadPopupDone = {this, holdTaps}, .closeCallback = {this, goOn}});
    return true;
}

void CheckShowInformLobbyManager::StartWithRankingResult() {
    if (!isTelling) Open<ShowResultRankPopup>(&CheckShowInformLobbyManager::StartNoticeChain);
}

void CheckShowInformLobbyManager::StartNoticeChain() {
    if (isTelling) return;
    if (!IsCalendarDue()) return CheckEventResults();
    if (Open<DailyLoginPanel>(&CheckShowInformLobbyManager::CheckEventResults))
        TutorialController::isLobbyTutorialAllowed = false;  // until it closes
}

void CheckShowInformLobbyManager::CheckEventResults() {
    const auto& config = *RemoteConfigManager::Config;
    config.EFR ? CheckRankingResult() : config.EFRACE ? CheckShowResultRace() : CheckOffers();
}

void CheckShowInformLobbyManager::CheckRankingResult() {
    const auto& former = NetworkManager::Instance->PreviousRankRespondData;
    const auto& results = NetworkManager::Instance->RankingResultRespondData;
    const bool hasResult = former && !former->lstPreviousRank.empty() && results && !results->lstData.empty();
    hasResult ? ShowRankingResult() : CheckShowResultRace();
}

void CheckShowInformLobbyManager::ShowRankingResult() {
    Open<ShowResultRankPopup>(&CheckShowInformLobbyManager::CheckShowResultRace);
}

void CheckShowInformLobbyManager::CheckShowResultRace() {
    if (!RemoteConfigManager::Config->EFRACE) return CheckOffers();
    const auto& result = NetworkManager::Instance->GetResultRaceRespondData;
    if (!result || !result->data) {
        FirebaseManager::LogError(
            "CheckShowInformLobbyManager CheckShowResultRace",
            Join("NetworkManager.Instance.GetResultRaceRespondData", result ? ".data" : "", " = null"));
        return CheckOffers();
    }
    if (result->data->playerRaces.empty()) return CheckOffers();
    Open<ShowResultRacePopup>(&CheckShowInformLobbyManager::CheckOffers);
}

void CheckShowInformLobbyManager::CheckOffers() {
    if (!RemoteConfigManager::Config->EFML) return CheckRaceComing();
    if (Level() < eventLevel) return;
    auto& offers = *MonetizationManager::Instance;
    const int count = offers.BuildRecommendedOffers();
    if (count == 0 || offers.shownOfferIndex >= count - 1) return CheckRaceComing();
    Open<MonetiLobbyPopup>(&CheckShowInformLobbyManager::CheckRaceComing);
}

/// Whoever has not joined is invited at each visit, until he wants no more of it; a racer sees it once.
void CheckShowInformLobbyManager::CheckRaceComing() {
    if (!RemoteConfigManager::Config->EFRACE || Level() < eventLevel) return;
    auto& race = *RaceSystem::Instance;
    race.UpdateCountdown();
    if (race.isReminderOff || race.isRaceClosed) return;
    const bool isRacer = race.joinedName == NetworkManager::PlayerData->N;
    if (race.isJoined && (race.reminderShownCount != 0 || !isRacer)) return;
    if (Open<RaceIsCommingPopup>()) ++race.reminderShownCount;
}

void CheckShowInformLobbyManager::ShowRaceIsComing() {
    auto& race = *RaceSystem::Instance;
    race.UpdateCountdown();
    if (race.isRaceClosed) return ToastManager::Say(StringKey::Event_closed);
    UiManager::Instance->ShowPopup<RaceIsCommingPopup>();
}
