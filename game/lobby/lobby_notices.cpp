// What is new and shows itself on the home of the lobby: dots, notices, offers and hints.
#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/events/race_notice.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/mailbox_popup.h"
#include "game/shop/monetization_manager.h"

namespace {

constexpr float replySeconds = 5;
constexpr float friendNoticeSeconds = 2;
constexpr float raceNoticeSeconds = 3;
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

// ---- Notices

void LobbyPanel::ShowFriendOnline(const Any& payload) {
    const auto someone = payload.As<Data19>();
    if (!someone || !SaveLoadData::Data.IsSignedUpFriendService) return;
    const auto& medals = GameData::VarnokMedalIcons;
    auto medal = medals.find(GameData::GetMedalIndex(someone->LS));
    if (medal == medals.end()) medal = medals.find(0);
    friendRankIcon->SetEnabled(medal != medals.end());
    if (medal != medals.end()) friendRankIcon->sprite = Texture::Load(medal->second);
    friendNameText->text = someone->PN;
    if (const int last = static_cast<int>(friendNameTextColors.size()) - 1; last >= 0)
        friendNameText->color = friendNameTextColors[std::clamp(someone->PC - 1, 0, last)];
    notifyFriendOnline->SetActive(false);  // so that it comes in again
    notifyFriendOnline->SetActive(true);
    CancelCalls({this, &LobbyPanel::HideFriendOnline});
    CallAfter(friendNoticeSeconds, {this, &LobbyPanel::HideFriendOnline});
}

void LobbyPanel::ShowRaceInform(const Any& payload) {
    const auto notice = payload.As<RankChangeNotice>();
    const auto text = notice ? TakeRaceNotice(*notice) : "";
    if (text.empty()) return;
    changeRaceText->text = text;
    raceInform->SetActive(false);
    raceInform->SetActive(true);
    CancelCalls({this, &LobbyPanel::HideRaceInform});
    CallAfter(raceNoticeSeconds, {this, &LobbyPanel::HideRaceInform});
}

// ---- Offers

void LobbyPanel::ChooseOffers() {
    offers.clear();
    if (RemoteConfigManager::Config->EFML) {
        for (const int place : MonetizationManager::RecommendedFor(*characterData))
            offers.push_back(MonetizationManager::OffersOf(ShopTab::Recommended)[place]);
    }
    ShowIconMoneti();
}

void LobbyPanel::ShowIconMoneti() {
    const std::size_t start = offerRotationIndex < offers.size() ? offerRotationIndex : 0;
    for (std::size_t slot = 0; slot < monetiIconLobbySpawn.size(); ++slot) {
        const auto& icon = monetiIconLobbySpawn[slot];
        if (start + slot >= offers.size()) {
            icon->Clear();
            continue;
        }
        icon->UpdateIcon(offers[start + slot]);
        offerRotationIndex = (start + slot + 1) % offers.size();
    }
}

/// Offers are for a day; the next ones come while the player stays in the lobby.
void LobbyPanel::TurnOffers() {
    if (MonetizationManager::AreOffersOld()) {
        NetworkManager::Instance->SendDataToServer(NetworkKey::ShopList, nullptr,
                                                   {this, &LobbyPanel::OnNewOffers}, replySeconds, 1);
    } else if (offers.size() > monetiIconLobbySpawn.size()) {
        ShowIconMoneti();
    }
}

void LobbyPanel::OnNewOffers(int, int resultCode) {
    if (resultCode != 0) return;
    ChooseOffers();
    RefreshIndicators();
}

// ---- Hints for new players

void LobbyPanel::ShowTutorialHints() {
    if (!TutorialController::isLobbyTutorialAllowed || IsPlayerMissed()) return;
    const auto& done = *UserSettingManager::Current;
    const int level = characterData->CurrentCharacterLevel;
    const bool hasPlayed = done.IsTutorialIngameDone || done.IsTutorialLobbyAutoMatchDone;
    if (!done.IsTutorialInventoryDone && level >= 2 && level <= 5) {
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
