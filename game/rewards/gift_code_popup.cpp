/*
 * Sends the typed code to the server, waits for the reply and shows gifts or a notice in another
 * popup, which closes this one once it has loaded. SendGiftCode is a coroutine that sleeps until
 * OnGiftCodeReply has stored resultCode; ShowResult then decides what to show and whether the try
 * counts as failed. Failed tries add up in failedAttempts across openings, and Show turns too many
 * of them into a lock that Update counts down. While isRequesting is set, Close does nothing, so
 * that the popup is not closed by it during the wait.
 */
#include "game/rewards/gift_code_popup.h"

#include "engine/data/format.h"
#include "engine/time/time.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/inventory_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/startup/lost_reply.h"
#include "game/startup/reconnect_popup.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/gift_code_popup.h"
#include "game/texts/network_error_code.h"
#include "game/texts/varnok_road_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(GiftCodePopup, giftCodeInput, confirmButton, loading, countdownText, OnEnterGiftCodeDone,
          Click_ConfirmButton)

namespace {

constexpr float replySeconds = 5;
constexpr float shortestWait = 2;  // so that the player sees that something is done

// Acts on ServerNotRespondCode alone and stays quiet while a reconnect is under way; place tells
// the two callers apart in the logged event.
void OfferReconnect(int result, const char* place) {
    if (result != NetworkManager::ServerNotRespondCode || ReconnectPopup::IsReconnecting) return;
    FirebaseManager::LogEvent("reconnect_show", "reconnect_show", std::string("GiftCodePopup ") + place);
    UiManager::Instance->ShowPopup<ReconnectPopup>();
}

/// Any other one may be mistyped, or worth another try, and is long to type again.
bool IsUsedUp(int result) {
    // GoodsInMail belongs here because ShowResult treats it as a success.
    return result == 0 || result == Reason::GoodsInMail || result == Reason::CodeUsed ||
           result == Reason::CodeUsedByOther;
}

}  // namespace

void GiftCodePopup::OnCreated() { lockDuration = RemoteConfigManager::Config->TLEGC; }

void GiftCodePopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, std::move(data), std::move(onClosed), dim);
    isRequesting = false;
    // The limit is checked on opening, because a failed try ends in a notice that closes the
    // popup. The count starts again at 0 with the lock.
    if (RemoteConfigManager::Config->MTEEGC <= static_cast<float>(failedAttempts)) {
        failedAttempts = 0;
        lockStartTime = Time::Now();
    }
    // Worked out from the start time, so closing the popup does not pause the lock: with a
    // lockDuration of 60, reopening 20 seconds after its start leaves 40. Zero or less means no
    // lock.
    lockRemaining = lockDuration - static_cast<float>(Time::Now() - lockStartTime);
    confirmButton->SetActive(lockRemaining <= 0 && !giftCodeInput->text.empty());
    ShowLock();
}

void GiftCodePopup::Close(bool animated) {
    if (!isRequesting) GamePopup::Close(animated);
}

// ---- The lock

void GiftCodePopup::ShowLock() {
    const bool isLocked = lockRemaining > 0;
    loading->SetActive(isLocked);
    // Rounded up so that the last part of a second reads 1 and not 0.
    countdownText->text = isLocked ? std::to_string(static_cast<int>(std::ceil(lockRemaining))) : "";
}

void GiftCodePopup::Update() {
    if (lockRemaining < 0) return;
    lockRemaining -= Time::Delta();
    // At -1 the next Update returns at once. This last pass still runs ShowLock to clear the
    // countdown, and brings back the button if a code is typed.
    if (lockRemaining <= 0) lockRemaining = -1;
    ShowLock();
    if (lockRemaining < 0 && !giftCodeInput->text.empty()) confirmButton->SetActive(true);
}

// ---- The code

void GiftCodePopup::OnEnterGiftCodeDone(const std::string& inputText) {
    if (!isRequesting && lockRemaining <= 0 && !inputText.empty()) confirmButton->SetActive(true);
}

void GiftCodePopup::Click_ConfirmButton() { SendGiftCode(giftCodeInput->text); }

// The code is taken by value because the coroutine goes on after its caller has returned.
Task<> GiftCodePopup::SendGiftCode(std::string code) {
    // Reset before sending, like the old reply data, so that the wait below cannot end on the
    // result of an earlier try.
    resultCode = noResult;
    isRequesting = true;
    confirmButton->SetActive(false);
    loading->SetActive(true);
    auto& network = *NetworkManager::Instance;
    network.GiftCodeRespondData = nullptr;
    network.SendDataToServer(NetworkKey::GiftCode, GiftCodeRequest{.C = code},
                             {this, &GiftCodePopup::OnGiftCodeReply}, replySeconds, 1);
    co_await Seconds(shortestWait);
    co_await Until([this] { return resultCode != noResult && !isConnectionPopupShowing; });
    loading->SetActive(false);
    isRequesting = false;
    ShowResult();
}

void GiftCodePopup::OnGiftCodeReply(int, int result) {
    resultCode = result;
    if (result == NetworkManager::SocketNotOpenCode) RevealAfterLoss();
}

// Used codes and those in the default case count as failed tries; CannotDoNow and connection
// losses do not, and a success sets the count back to 0.
void GiftCodePopup::ShowResult() {
    if (IsUsedUp(resultCode)) giftCodeInput->text.clear();
    const auto say = [this](TextKey text) { ShowResultMessage(LocalizeSystem::GetText(text)); };
    switch (resultCode) {
        case 0:
            failedAttempts = 0;
            return UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
                {.loadPopupDone = {this, &GamePopup::CloseImmediately},
                 .data = ReceiveGiftData{.itemDatas = NetworkManager::Instance->GiftCodeRespondData->Items,
                                         .sourceName = "GiftCodePopup"}});
        case static_cast<int>(Reason::GoodsInMail):
            failedAttempts = 0;
            say(StringKey::Inventory_full);
            if (const auto lobby = UiManager::Instance->GetPopup<LobbyPanel>()) lobby->CheckMail();
            return;
        case static_cast<int>(Reason::CodeUsedByOther):
            ++failedAttempts;
            return say(StringKey::Gift_code_used_by_other_user);
        case static_cast<int>(Reason::CodeUsed):
            ++failedAttempts;
            RefreshPlayer();
            return say(StringKey::Gift_code_used_by_user);
        case static_cast<int>(Reason::CannotDoNow):
            return say(StringKey::Error_Code_33);
        case NetworkManager::SocketNotOpenCode:  // he sees what it has brought, or tries again
            return confirmButton->SetActive(true);
        case NetworkManager::ServerNotRespondCode:
            // TakeLateReply puts the result it is given through this method again, so a late
            // success can still lead to the gifts.
            return ShowNotice(TakeIfLate(NetworkKey::GiftCode, resultCode, &SessionData::GiftCodeRespondData,
                                         {this, &GiftCodePopup::TakeLateReply},
                                         {.content = LocalizeSystem::GetText(StringKey::Error_Code__100)}));
        default:
            // The number in brackets is the distance from UnknownCode: a result 2 above it shows
            // (2).
            ++failedAttempts;
            ShowResultMessage(Format("{0}({1})", LocalizeSystem::GetText(StringKey::Gift_code_invalid),
                                     resultCode - static_cast<int>(Reason::UnknownCode)));
    }
}

void GiftCodePopup::TakeLateReply(int, int result) {
    resultCode = result;
    ShowResult();
}

void GiftCodePopup::ShowResultMessage(const std::string& message) { ShowNotice({.content = message}); }

void GiftCodePopup::ShowNotice(const ConfirmPopupData& notice) {
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.loadPopupDone = {this, &GamePopup::CloseImmediately}, .data = notice});
}

// ---- Another device has used the code: its gifts are there

void GiftCodePopup::RefreshPlayer() {
    SaveLoadData::RecordPlayerProgress();
    // Neither callback reads the data; they look at the result to offer a reconnect.
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::Inventory, nullptr, {this, &GiftCodePopup::OnGetAllPlayerDataReply},
                             replySeconds, 1);
    network.SendDataToServer(NetworkKey::MailList, nullptr, {this, &GiftCodePopup::OnGetAllMailReply},
                             replySeconds, 1);
}

void GiftCodePopup::OnGetAllPlayerDataReply(int, int result) {
    OfferReconnect(result, "OnGetAllPlayerDataCallback");
}
void GiftCodePopup::OnGetAllMailReply(int, int result) { OfferReconnect(result, "OnGetAllMail"); }
