/*
 * Signs the player in on this device, starts friends and chat for him, and tells the game server
 * which providers are linked to him. A provider's login goes through LoginLinked, which either
 * hands over to LoginGuest or answers false. Once the game server has accepted the player,
 * OnGameLoginCompleted starts the social services, and SignOut ends them. Links are made by Link
 * and reported by TellLink or SyncLinkedAccounts, which share one table of providers. Results
 * reach the caller through callbacks; errors in the guest login and the social network calls are
 * logged, not thrown.
 */
#include "game/startup/authentication_service_manager.h"

#include "engine/data/text.h"
#include "game/chat/vivox_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/data/deployment.h"
#include "game/data/sign_in_records.h"
#include "game/net/network_manager.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service.h"
#include "game/startup/social_network.h"

COMPONENT(AuthenticationServiceManager)

namespace {
constexpr auto guestProfile = "Sign_Up_Guest";
constexpr int noIdentity = -1, noCredential = -4;

/// Where a link stands in the save record, as the game server knows it, and in the request that tells of it.
struct Provider {
    int loginType;
    std::string SaveLoadData::*savedId;
    std::string SaveLoadData::*savedName;
    std::string LinkAccountRequest::*id;
    std::string LinkAccountRequest::*name;
};
// Pointers to members let the same code serve each provider: with the Google entry, saved.*savedId
// is saved.LastGooglePlayId and news.*id is news.GGID. A new provider needs an entry here before
// FindProvider accepts it.
constexpr Provider providers[] = {
    {NetworkKey::LoginFacebook, &SaveLoadData::LastFacebookId, &SaveLoadData::LastFacebookName,
     &LinkAccountRequest::FID, &LinkAccountRequest::FBN},
    {NetworkKey::LoginGoogle, &SaveLoadData::LastGooglePlayId, &SaveLoadData::LastGooglePlayName,
     &LinkAccountRequest::GGID, &LinkAccountRequest::GGN},
    {NetworkKey::LoginGameCenter, &SaveLoadData::LastGameCenterId, &SaveLoadData::LastGameCenterName,
     &LinkAccountRequest::GCID, &LinkAccountRequest::GCN},
    {NetworkKey::LoginApple, &SaveLoadData::LastAppleId, &SaveLoadData::LastAppleName,
     &LinkAccountRequest::AID, &LinkAccountRequest::AN},
};

const Provider& FindProvider(int loginType) {
    const auto* found = std::ranges::find(providers, loginType, &Provider::loginType);
    // Throwing here lets callers use the reference unchecked.
    if (found == std::end(providers))
        throw std::invalid_argument("nobody can be linked with this login type");
    return *found;
}

}  // namespace

void AuthenticationServiceManager::OnCreated() {
    // The first one created stays for the whole run; a later one leaves Instance as it is.
    if (Instance) return;
    Instance = this;
    object->KeepAcrossScenes();
}

std::string AuthenticationServiceManager::GetPlayerId() { return AuthenticationService::PlayerId(); }

Task<> AuthenticationServiceManager::LoginGuest(Callback<bool> onLogin) {
    try {
        AuthenticationService::hasStandIns = Deployment::Get().HasProviderStandIns;
        AuthenticationService::SwitchProfile(guestProfile);
        // SwitchProfile has cleared the player if another profile was in use. A guest who is still
        // signed in keeps his id.
        if (!AuthenticationService::IsSignedIn()) AuthenticationService::SignInAnonymously();
    } catch (const std::exception& error) {
        FirebaseManager::LogError("LoginGuest", error.what());
    }
    // Outside the try, so that the caller gets an answer after an error too, and an exception of
    // his own is not logged as a failed login.
    onLogin(AuthenticationService::IsSignedIn());
    co_return;
}

/// Stand-ins know only the player whom this device remembers; without them a phone is needed.
Task<> AuthenticationServiceManager::LoginLinked(Callback<bool> onLogin) {
    if (Deployment::Get().HasProviderStandIns && !SaveLoadData::Data.LastUsername.empty()) {
        // LoginGuest answers the callback itself, so this branch must not call it as well.
        LoginGuest(std::move(onLogin));
    } else {
        onLogin(false);
    }
    co_return;
}

void AuthenticationServiceManager::SignOut() {
    if (!AuthenticationService::IsSignedIn()) return;
    AuthenticationService::SignOut();
    SaveLoadData::Data.ResetOnLogout();
    // Makes the next OnGameLoginCompleted start chat and friends afresh, even when the same player
    // comes back.
    SocialServicesPlayerId.clear();
    PlayerName.clear();
    FriendManager::ResetService();
    if (!VivoxManager::Instance) return;
    VivoxManager::Instance->drafts.clear();
    VivoxManager::Instance->LogoutAsync();
}

Task<> AuthenticationServiceManager::DeleteAccountAsync(Callback<> onDeleted) {
    // Has to come first: SignOut does nothing when nobody is signed in, and DeleteAccount clears
    // the player id. The other way round, the save record, friends and chat of the deleted player
    // would stay.
    SignOut();
    AuthenticationService::DeleteAccount();
    onDeleted();
    co_return;
}

void AuthenticationServiceManager::OnGameLoginCompleted() {
    // The exchange stores the present id and gives the one before. If they are equal, the services
    // already run for this player and he only needs to be shown as online; otherwise they start
    // for him.
    if (std::exchange(SocialServicesPlayerId, GetPlayerId()) == GetPlayerId())
        return FriendManager::SetPresence(Availability::Online);
    if (VivoxManager::Instance) VivoxManager::Instance->Init();
    FriendManager::Init();
}

// Compares the links of this session with the save record and sends what differs in a single
// request, or nothing when there is no news.
void AuthenticationServiceManager::SyncLinkedAccounts() {
    auto& saved = SaveLoadData::Data;
    const auto player = GetPlayerId();
    LinkAccountRequest news;
    bool hasNews = false;
    for (const auto& provider : providers) {
        if (!AuthenticationService::links.contains(provider.loginType)) continue;
        const bool isNew = saved.*provider.savedId != player;
        const bool lacksName = (saved.*provider.savedName).empty();
        // A link is news if it is recorded for another id, or if its name is absent and can now be
        // given. With the right id saved, no saved name and a known PlayerName, id and name are
        // both sent; with no PlayerName either, nothing is.
        if (isNew || (lacksName && !PlayerName.empty())) {
            // The save record takes the id at once, without waiting for the server's answer, so
            // the next call does not find the link new again.
            news.*provider.id = saved.*provider.savedId = player;
            if (lacksName) news.*provider.name = PlayerName;
            hasNews = true;
        }
        // Only a new sign-in tells the name.
        if (provider.loginType == NetworkKey::LoginFacebook && lacksName && PlayerName.empty()) {
            saved.LastFacebookAccessToken.clear();
            if (AuthenticationService::Profile() == guestProfile) saved.LastLoginType = provider.loginType;
        }
    }
    if (hasNews) NetworkManager::Instance->SendDataToServer(NetworkKey::LinkAccount, news, {}, 5, 1);
}

std::string& AuthenticationServiceManager::LinkedId(int loginType) {
    // A reference into the save record itself: whoever assigns to it changes the record.
    return SaveLoadData::Data.*FindProvider(loginType).savedId;
}

void AuthenticationServiceManager::Link(int loginType, const LinkCallback& onLinked) {
    if (AuthenticationService::hasStandIns) {  // which know everybody by the name of his character
        AuthenticationService::links.insert(loginType);
        if (PlayerName.empty() && loginType == NetworkKey::LoginFacebook) {
            // The request carries PlayerName, so TellLink has to wait until the name is there. If
            // there is none, the caller hears -5 and gets no request, though the link stays in the
            // set.
            GetFacebookName({this, [loginType, onLinked](int result) {
                                 result == 0 ? TellLink(loginType, onLinked) : onLinked(result, nullptr);
                             }});
            return;
        }
        if (PlayerName.empty() && NetworkManager::PlayerData) PlayerName = NetworkManager::PlayerData->N;
    }
    TellLink(loginType, onLinked);
}

void AuthenticationServiceManager::LinkFacebook(const LinkCallback& onLinked) {
    Link(NetworkKey::LoginFacebook, onLinked);
}
void AuthenticationServiceManager::LinkGoogle(const LinkCallback& onLinked) {
    Link(NetworkKey::LoginGoogle, onLinked);
}
void AuthenticationServiceManager::LinkGameCenter(const LinkCallback& onLinked) {
    Link(NetworkKey::LoginGameCenter, onLinked);
}
void AuthenticationServiceManager::LinkApple(const LinkCallback& onLinked) {
    Link(NetworkKey::LoginApple, onLinked);
}

// The game server may lack a link that is there. To make one, the first two show a screen of their own.
void AuthenticationServiceManager::TellLink(int loginType, const LinkCallback& onLinked) {
    const auto& provider = FindProvider(loginType);
    // Only a link that is not yet recorded for this player gives a request. One that is recorded
    // ends like one that does not exist: -4 for Facebook and Google, -1 for Game Center and Apple.
    if (AuthenticationService::links.contains(loginType) && LinkedId(loginType) != GetPlayerId()) {
        LinkAccountRequest request;
        request.*provider.id = GetPlayerId();
        request.*provider.name = PlayerName;
        return onLinked(0, Share(std::move(request)));
    }
    const bool hasScreen = loginType == NetworkKey::LoginFacebook || loginType == NetworkKey::LoginGoogle;
    onLinked(hasScreen ? noCredential : noIdentity, nullptr);
}

// ---- The social network

Task<> AuthenticationServiceManager::GetFacebookName(Callback<int> onName) {
    constexpr int noName = -5;
    int result = 0;
    try {
        const auto asking = SocialNetwork::GetName();
        // Assigned only when the answer is there; an error leaves the former name in place.
        PlayerName = co_await asking;
    } catch (const std::exception& error) {
        FirebaseManager::LogError("GetFacebookName", Join("Facebook GetName error: ", error.what()));
        result = noName;
    }
    onName(result);
}

Task<> AuthenticationServiceManager::GetFacebookFriends(Callback<bool> onFriends) {
    auto& saved = SaveLoadData::Data;
    try {
        const auto asking = SocialNetwork::GetFriendIds();
        const auto ids = co_await asking;
        // Cleared only after the new list has come, so an error keeps the old ids, though
        // GetFacebookFriendDone then says false.
        saved.FacebookFriendIds.clear();
        for (const auto& id : ids) {
            // Keeps the order and drops repeats: a, b, a becomes a, b.
            if (std::ranges::count(saved.FacebookFriendIds, id) == 0) saved.FacebookFriendIds.push_back(id);
        }
        saved.GetFacebookFriendDone = true;
    } catch (const std::exception& error) {
        FirebaseManager::LogError("GetFacebookFriends", Join("Facebook GetFriends error: ", error.what()));
        saved.GetFacebookFriendDone = false;
    }
    onFriends(saved.GetFacebookFriendDone);
}
