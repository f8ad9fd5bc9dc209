// What awaits the player on the home of the lobby: the checks of a new day, the notices, and what a match has
// brought.
#include "engine/data/format.h"
#include "game/characters/character_level_up_panel.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_system.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/scoreboard_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

constexpr float replySeconds = 5;
constexpr auto expired = TimeSpan::FromMicroseconds(5000);

/// A day without a check, or none ever.
bool IsRankingCheckDue() {
    DateTime checked;
    CommonUtils::TryParseDate(SaveLoadData::Data.lastDateCheckRankingLobby, checked);
    return RemoteConfigManager::Config->EFR &&
           (NetworkManager::GetServerTime().Date() - checked).TotalDays() >= 1;
}

}  // namespace

// ---- The day's checks

void LobbyPanel::StartEntryChain() {
    if (RaceSystem::Instance->needRefresh) return RefreshRace(false);
    if (IsRankingCheckDue()) return CheckRankingDaily();
    CheckShowInformLobbyManager::Instance->StartNoticeChain();
    RaceSystem::FollowOwnRace();
}

void LobbyPanel::CheckRaceOnReveal() {
    const auto race = RaceSystem::Instance;
    if (race->needRefresh || race->HasRaceEnded()) return RefreshRace(!race->needRefresh);
    IsRankingCheckDue() ? CheckRankingDaily() : RaceSystem::FollowOwnRace();
}

void LobbyPanel::RefreshRace(bool skipNoticeChain) {
    isQuestBadgeArmed = false;
    RaceSystem::Instance->needRefresh = false;
    RaceSystem::RaceStandingsCallback done;
    if (!skipNoticeChain)
        done = {CheckShowInformLobbyManager::Instance, &CheckShowInformLobbyManager::StartNoticeChain};
    RaceSystem::Instance->RequestRaceInfo(done);
}

void LobbyPanel::CheckRankingDaily() {
    GameManager::ShowLoading(true);
    SaveLoadData::Data.lastDateCheckRankingLobby =
        NetworkManager::GetServerTime().Date().ToString("yyyy-MM-dd HH:mm:ss");
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::RankingConfig, nullptr, {}, replySeconds, 1);
    network.SendDataToServer(NetworkKey::PreviousRanks, nullptr, {this, &LobbyPanel::OnPreviousRankReply},
                             replySeconds, 1);
}

void LobbyPanel::OnPreviousRankReply(int, int resultCode) {
    auto& network = *NetworkManager::Instance;
    GameManager::ShowLoading(false);
    if (resultCode != 0) return;
    if (network.PreviousRankRespondData->lstPreviousRank.empty())
        return CheckShowInformLobbyManager::Instance->StartNoticeChain();
    GameManager::ShowLoading(true);
    network.SendDataToServer(NetworkKey::RankingResult, nullptr, {this, &LobbyPanel::OnRankRewardReply},
                             replySeconds, 1);
}

void LobbyPanel::OnRankRewardReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) return;
    const auto notices = CheckShowInformLobbyManager::Instance;
    const bool hasResult = !NetworkManager::Instance->RankingResultRespondData->lstData.empty();
    hasResult ? notices->StartWithRankingResult() : notices->StartNoticeChain();
    ShowPreviousRankMedals();
}

void LobbyPanel::ShowPreviousRankMedals() {
    if (!RemoteConfigManager::Config->EFR) return;
    const auto& ranks = NetworkManager::Instance->PreviousRankRespondData;
    const std::size_t count = ranks ? ranks->lstPreviousRank.size() : 0;
    for (std::size_t i = 0; i < achiveImage.size(); ++i) {
        achiveImage[i]->object->SetActive(i < count);
        if (i < count) achiveImage[i]->sprite = Texture::Load(ranks->lstPreviousRank[i]->achiveIcon);
    }
}

// ---- After a match

void LobbyPanel::ShowPostMatchPopups() {
    const int lastLevel = SaveLoadData::Data.LastCharacterLevel;
    if (lastLevel != -1 && lastLevel < characterData->CurrentCharacterLevel) {
        TutorialController::isLobbyTutorialAllowed = false;
        return UiManager::Instance->ShowPopup<CharacterLevelUpPanel>(
            {.closeCallback = {this, &LobbyPanel::OnLevelUpClosed}});
    }
    if (!ScoreboardPanel::isNextBattleRequested || !object->IsActive()) return;
    const auto check = CheckEquipmentForMatch(*characterData);
    if (check.code == 0) {
        TutorialController::isLobbyTutorialAllowed = false;
        WaitReadyRoutine();
    } else {
        ScoreboardPanel::isNextBattleRequested = false;
        ShowUnfitEquipment(check);
    }
}

/// Leads to where it can be mended. Who sees a broken weapon for the first time is shown how.
void LobbyPanel::ShowUnfitEquipment(const EquipmentCheck& check) {
    const auto isBroken = [](const auto& item) {
        return item->IsWeapon && item->UT == UnitType::WearsOut && item->DUR <= 0;
    };
    if (std::ranges::any_of(characterData->WE, isBroken)) UserSettingManager::Current->IsWeaponExpired = true;
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = check.text, .onConfirm = {this, &LobbyPanel::GoToInventory}}});
}

void LobbyPanel::OnLevelUpClosed() {
    TutorialController::isLobbyTutorialAllowed = true;
    ShowTutorialHints();
}

Routine LobbyPanel::WaitReadyRoutine() {
    co_await Until([] { return !ChangeSceneManager::IsChangingScene; });
    if (!std::exchange(ScoreboardPanel::isNextBattleRequested, false)) co_return;  // another one was faster
    if (NetworkManager::Instance->IsConnected()) ToggleAutoMatch();
}

LobbyPanel::EquipmentCheck LobbyPanel::CheckEquipmentForMatch(const Data2& character) {
    std::vector<InventoryTab> unfit;
    const auto note = [&](InventoryTab tab) {
        if (std::ranges::find(unfit, tab) == unfit.end()) unfit.push_back(tab);
    };
    int weapons = 0;
    for (const auto& item : character.WE) {
        weapons += item->IsWeapon;
        if (item->UT == UnitType::Expires) item->UpdateExpiredDayRemain();
        if ((item->UT == UnitType::WearsOut && item->DUR <= 0) ||
            (item->UT == UnitType::Expires && item->ExpiredDayRemain <= expired))
            note(item->InventoryTab);
    }
    if (weapons == 0) return {10, LocalizeSystem::GetTextByName("Error_Code_10")};
    if (const auto& avatar = character.AV; avatar && avatar->UT == UnitType::Expires) {
        avatar->UpdateExpiredDayRemain();
        if (avatar->ExpiredDayRemain <= expired) note(InventoryTab::Avatar);
    }
    if (unfit.empty()) return {};

    std::string names;
    for (const auto tab : unfit) {
        const auto name = LocalizeSystem::GetTextByName(Join("Main_Item_Type_", NameOf(tab)));
        names += Join(names.empty() ? "" : ", ", "<color=#00A3FF>", name, "</color>");
    }
    return {11, Format(LocalizeSystem::GetTextByName("Error_Code_11"), names)};
}
