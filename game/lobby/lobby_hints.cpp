// What is new and shows itself on the home of the lobby: dots, and hints for new players.
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/events/race_system.h"
#include "game/inventory/inventory_tour.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/mailbox_popup.h"

namespace {

constexpr float replySeconds = 5;
constexpr Vec2 highlightSize{508, 508};

// A quest pays at one half, three quarters and all of its goal.
bool IsClaimable(const Data21& quest) {
    if (quest.Condition <= 0) return false;
    if (quest.S == 0 && quest.L == 0) return quest.Condition == quest.Parameter;
    return static_cast<float>(quest.Parameter) / quest.Condition >= (quest.S + 2) * 0.25f;
}

}  // namespace

// ---- Dots

void LobbyPanel::CheckMail() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::MailList, nullptr,
                                               {this, &LobbyPanel::OnMailListReply}, replySeconds, 1);
}

void LobbyPanel::OnMailListReply(int, int) { RefreshMailDots(); }

void LobbyPanel::RefreshMailDots() {
    indicatorMailbox->SetActive(MailboxPopup::UnreadMailCount > 0);
    if (characterData) indicatorInventory->SetActive(Indicators().IsShowIndicatorInventory);
}

void LobbyPanel::RefreshFriendDot() {
    const auto& saved = SaveLoadData::Data;
    indicatorFriend->SetActive(saved.IsShowIndicatorNewFriend || saved.IsShowIndicatorNewFriendRequest);
}

void LobbyPanel::RefreshMessageDot() {
    indicatorMessage->SetActive(SaveLoadData::Data.HaveChatMessageNotRead);
}

void LobbyPanel::RefreshQuestDots() {
    indicatorQuest->SetActive(false);
    indicatorNewDayQuest->SetActive(false);
    const auto& quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests || quests->ITQ.empty()) return;
    const auto isUntouched = [](const auto& quest) { return quest->Parameter == 0; };
    if (isQuestBadgeArmed && std::ranges::all_of(quests->ITQ, isUntouched))
        return indicatorNewDayQuest->SetActive(true);
    indicatorQuest->SetActive(
        std::ranges::any_of(quests->ITQ, [](const auto& quest) { return IsClaimable(*quest); }));
}

void LobbyPanel::RefreshRaceDot() {
    indicatorRace->SetActive(RemoteConfigManager::Config->EFRACE && RaceSystem::Instance->showIndicator &&
                             characterData->CurrentCharacterLevel >= raceLevel);
}

// ---- Hints for new players

void LobbyPanel::ShowTutorialHints() {
    if (!TutorialController::isLobbyTutorialAllowed || IsPlayerMissed()) return;
    const auto& done = *UserSettingManager::Current;
    const int level = characterData->CurrentCharacterLevel;
    const bool hasPlayed = done.IsTutorialIngameDone || done.IsTutorialLobbyAutoMatchDone;
    if (InventoryTour::IsDue(*characterData)) {
        ShowInventoryHint();
    } else if (hasPlayed || level > 5) {
        ShowRoadHint();
    } else {
        ShowAutoMatchHint();
    }
}

void LobbyPanel::ShowAutoMatchHint() {
    TutorialController::Instance->ShowSkipLobbyAutoMatch();
    const auto start = [this] {
        Click_AutoMatching();
        TutorialController::Instance->HideSkipLobbyAutoMatch();
    };
    TutorialController::Instance->ShowHighlight(buttonAutoMatch->Position() + Vec3{3, 3, 0}, highlightSize,
                                                LocalizeSystem::GetText(StringKey::Click_autoMatch), 3,
                                                {this, start}, 2);
}

void LobbyPanel::ShowInventoryHint() {
    TutorialController::Instance->ShowSkipLobbyInventory();
    const auto enter = [this] {
        TutorialController::Instance->HideSkipLobbyInventory();
        Click_Inventory();
    };
    TutorialController::Instance->ShowHighlight(buttonInventory->Position(), highlightSize,
                                                LocalizeSystem::GetText(StringKey::Click_inventory), 3,
                                                {this, enter}, 3);
}

void LobbyPanel::ShowRoadHint() {
    const auto& done = *UserSettingManager::Current;
    if (!IsPlayerMissed() && !done.IsTutorialVarnokRoadDone && Indicators().IsShowIndicatorVarnokRoad &&
        done.CountFinishMatch >= 3 && characterData->CurrentCharacterLevel <= 9)
        TutorialController::Instance->ShowLobbyVarnokRoadHint();
}
