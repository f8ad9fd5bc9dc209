#include "game/startup/authentication_service_manager.h"

#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/startup/authentication_service.h"
#include "game/startup/firebase_manager.h"

COMPONENT(AuthenticationServiceManager)

namespace {
constexpr auto guestProfile = "Sign_Up_Guest";
constexpr int noIdentity = -1, noCredential = -4;
}  // namespace

void AuthenticationServiceManager::OnCreated() {
    if (Instance) return;
    Instance = this;
    object->KeepAcrossScenes();
}

std::string AuthenticationServiceManager::GetPlayerId() { return AuthenticationService::PlayerId(); }

Task<> AuthenticationServiceManager::LoginGuest(Callback<bool> onLogin) {
    try {
        AuthenticationService::SwitchProfile(guestProfile);
        if (!AuthenticationService::IsSignedIn()) AuthenticationService::SignInAnonymously();
    } catch (const std::exception& error) {
        FirebaseManager::LogError("LoginGuest", error.what());
    }
    onLogin(AuthenticationService::IsSignedIn());
    co_return;
}

Task<> AuthenticationServiceManager::LoginFacebook(bool, Callback<bool> onLogin) {
    onLogin(false);
    co_return;
}
Task<> AuthenticationServiceManager::LoginGoogle(Callback<bool> onLogin) {
    onLogin(false);
    co_return;
}
Task<> AuthenticationServiceManager::LoginGameCenter(Callback<bool> onLogin) {
    onLogin(false);
    co_return;
}
Task<> AuthenticationServiceManager::LoginApple(Callback<bool> onLogin) {
    onLogin(false);
    co_return;
}

void AuthenticationServiceManager::SignOut() {
    if (!AuthenticationService::IsSignedIn()) return;
    AuthenticationService::SignOut();
    SaveLoadData::Data.ResetOnLogout();
    SocialServicesPlayerId.clear();
    PlayerName.clear();
}

Task<> AuthenticationServiceManager::DeleteAccountAsync(Callback<> onDeleted) {
    AuthenticationService::DeleteAccount();
    onDeleted();
    co_return;
}

void AuthenticationServiceManager::OnGameLoginCompleted() { SocialServicesPlayerId = GetPlayerId(); }

void AuthenticationServiceManager::LinkFacebook(LinkCallback onLinked) { onLinked(noCredential, nullptr); }
void AuthenticationServiceManager::LinkGoogle(LinkCallback onLinked) { onLinked(noCredential, nullptr); }
void AuthenticationServiceManager::LinkGameCenter(LinkCallback onLinked) { onLinked(noIdentity, nullptr); }
void AuthenticationServiceManager::LinkApple(LinkCallback onLinked) { onLinked(noIdentity, nullptr); }

void AuthenticationServiceManager::GetFacebookFriends(Callback<bool> onFriends) { onFriends(false); }
