/*
 * Links the network session to the popups, the saved login data and the match. One static Host
 * registers itself as SessionHost::Instance and turns the session's questions and events into
 * calls on screens and managers. It also listens to UiManager::ready, so that a session lost
 * during a scene change is still reported when the next screens are there.
 */
#include "game/net/session_host.h"

#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/reward_records.h"
#include "game/data/sign_in_records.h"
#include "game/match/gameplay_controller.h"
#include "game/net/network_manager.h"
#include "game/results/scoreboard_panel.h"
#include "game/rewards/mailbox_popup.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/disconnect_popup.h"
#include "game/startup/game_manager.h"
#include "game/startup/login_panel.h"
#include "game/startup/reconnect_popup.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

namespace {

/// A session may end while no scene can tell of it, or the scene that leads back to it may go.
Task<> WaitToTell() {
    // Compared again after the wait: if other screens have replaced these, this call must not show
    // a popup on them.
    const auto screens = UiManager::Instance;
    co_await Until([] { return !SceneState::IsChangingScene; });
    const auto session = NetworkManager::Instance;
    if (!session || !screens || screens != UiManager::Instance) co_return;
    // Comes before the check for a loss, since a kicked player must not be offered a reconnect.
    if (session->isKicked) {
        NetworkManager::ShowTakenOver();
        co_return;
    }
    const auto state = session->GetConnectionState();
    // Having no connection at all is a loss too, but only outside the Loading scene and where
    // there is a server.
    const bool isCutShort = state == ConnectionState::None &&
                            SceneState::CurrentSceneType != SceneType::Loading && AppState::HasServer;
    const bool isLost = state == ConnectionState::Closed || isCutShort;
    if (isLost && !DisconnectPopup::isOpen && SaveLoadData::Data.LastLoginType != 0)
        screens->ShowPopup<ReconnectPopup>();
}

void TellOfEndedSession() { WaitToTell(); }

class Host : public SessionHost {
public:
    // Runs while the static object below is built, so it only stores a pointer and a callback and
    // touches no screen.
    Host() {
        Instance = this;
        UiManager::ready.Add(&TellOfEndedSession);
    }

private:
    using Authentication = AuthenticationServiceManager;

    Identity GetIdentity() const override {
        return {Authentication::GetPlayerId(), Authentication::GetFacebookId(), Authentication::PlayerName};
    }
    void OnLogin(const LoginReply& login) override;
    void OnLogout() override {
        if (Authentication::Instance) Authentication::Instance->SignOut();
        SaveLoadData::Save();
        if (UiManager::Instance) UiManager::Instance->ShowPopup<LoginPanel>();
    }
    void SetPresence(bool isOnline) override {
        FriendManager::SetPresence(isOnline ? Availability::Online : Availability::Offline);
    }

    // Without this reset a later loss would pass for one already shown.
    void OnConnecting() override { DisconnectPopup::isOpen = false; }
    void ShowLoss() override { UiManager::Instance->ShowPopup<DisconnectPopup>(); }
    bool IsLossShown() const override { return DisconnectPopup::isOpen; }
    void OfferReconnect() override { UiManager::Instance->ShowPopup<ReconnectPopup>(); }
    bool IsReconnecting() const override { return ReconnectPopup::IsReconnecting; }
    bool IsSigningIn() const override { return LoginPanel::IsOpen; }

    bool IsInMatch() const override { return bool(GameplayController::Instance); }
    // Needs Gameplay::Current, so ask only while a match exists; ReconnectPopup checks
    // GameplayController::Instance first.
    bool IsMatchOver() const override { return Gameplay::Current->State == GameplayState::GameOver; }
    void StopMatch() override { GameplayController::Disconnect(); }
    void ShowMatchCancelled() override {
        const ConfirmPopupData notice{
            .content = LocalizeSystem::GetText(StringKey::The_match_has_been_cancelled),
            .onConfirm = {GameManager::Instance, &GameManager::AbandonMatch},
        };
        UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
        // Who waits for a match need not answer.
        constexpr float secondsToRead = 8;
        // Ends the match like the confirm button, but does nothing while a scene is already
        // changing.
        const auto goOn = [] {
            if (!SceneState::IsChangingScene) GameManager::Instance->AbandonMatch();
        };
        // Modes for friends wait for the confirmation; the others go on after 8 seconds without
        // it.
        if (!IsForFriends(AppState::CurrentGameMode))
            CallAfter(secondsToRead, {GameplayController::Instance, goOn});
    }

    void TakeMailList(const MailListReply& reply) override {
        // An error empties the list but leaves IsMailRefreshNeeded as it was, so a refresh still
        // due is not forgotten.
        if (reply.EC == 0) NetworkManager::Instance->IsMailRefreshNeeded = false;
        MailboxPopup::SetMailList(reply.EC == 0 ? reply.D : std::vector<Shared<MailRecord>>());
        const auto mailbox = UiManager::Instance ? UiManager::Instance->GetPopup<MailboxPopup>() : nullptr;
        if (reply.EC == 0 && mailbox && mailbox->IsOpen()) mailbox->ShowNews();
    }
    void TakeMailGifts(const MailAttachmentsReply& reply) override {
        MailboxPopup::receivedGifts = reply.Items;
    }
    void TakeLateReward(const OfflineResultReply& reward) override {
        ScoreboardPanel::TakeLateReward(reward);
    }
};

/// Takes over which providers know the player. One of them gives him name and picture.
void Host::OnLogin(const LoginReply& login) {
    auto& saved = SaveLoadData::Data;
    saved.LastFacebookId = login.FId;
    saved.LastFacebookName = login.FN;
    saved.LastGooglePlayId = login.GId;
    saved.LastGooglePlayName = login.GN;
    saved.LastGameCenterId = login.CId;
    saved.LastGameCenterName = login.CN;
    saved.LastAppleId = login.AId;
    saved.LastAppleName = login.AN;
    saved.IsSignedUpFriendService = !login.FRId.empty();

    // Stays when no provider gives a name; PlayerName is then left unchanged.
    Authentication::AvatarType = "0";
    const std::pair<const std::string&, std::string> linked[] = {
        {login.FN, Authentication::GetFacebookId()},
        {login.GN, "-1"},
        {login.CN, "-2"},
        {login.AN, "-3"},
    };
    // The first name that is not empty wins, in the order of the table: with FN empty and GN set
    // to Ann, the player becomes Ann with avatar -1.
    for (const auto& [name, avatar] : linked) {
        if (name.empty()) continue;
        Authentication::PlayerName = name;
        Authentication::AvatarType = avatar;
        break;
    }
    // Goes by the ids and not the names: one of the four is enough, and the sign-up follows only
    // if the login brought no FRId.
    const bool isLinked = !Join(login.FId, login.GId, login.CId, login.AId).empty();
    if (isLinked && !saved.IsSignedUpFriendService) FriendManager::SignUpFriendService();
}

Host host;

}  // namespace
