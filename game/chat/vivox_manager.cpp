/*
 * Runs the session with the chat service as a state machine and keeps track of channels being
 * joined or left. Init has to come first: it adds the handlers for loggedIn and loggedOut, and
 * these move serviceState to Login_Done and Logout_Done while LoginAsync and LogoutAsync wait.
 * Joins and leaves put a mark in a list, which the service's own event takes out again; calls for
 * the same channel wait on these marks frame by frame. When a character is selected or created,
 * the session is closed and opened anew.
 */
#include "game/chat/vivox_manager.h"

#include "engine/time/delayed_call.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"

COMPONENT(VivoxManager)

using enum VoiceServiceState;

// A second instance destroys itself and returns at once, so it neither replaces Instance nor
// outlives its scene. The service is looked up on the same object, which therefore has to carry a
// component that is an IChatService.
void VivoxManager::OnCreated() {
    if (Instance) return object->Destroy();
    Instance = this;
    object->KeepAcrossScenes();
    service = object->Get<IChatService>();
}

void VivoxManager::OnStarted() { StartRoutine(); }

// A first character is played without being selected.
Routine VivoxManager::StartRoutine() {
    co_await Until([] { return AppState::GameDataLoadState == DataLoadState::Success; });
    for (const int key : std::vector<int>{NetworkKey::SelectCharacter, NetworkKey::CreateCharacter})
        NetworkManager::Instance->AddMessageListener(key, {this, &VivoxManager::OnCharacterSelected});
}

// ---- The session

Task<> VivoxManager::Init() {
    serviceState = Initializing;
    try {
        const auto initializing = service->Initialize();
        co_await initializing;
    } catch (...) {
        // Failed also wakes whoever waits in WaitForLoginAsync; the exception still goes to the
        // caller.
        serviceState = Failed;
        throw;
    }
    // Removed before it is added, so that a second Init does not leave the handler there twice.
    // Both handlers must be in place before LoginAsync, which relies on OnLoggedIn to reach
    // Login_Done.
    service->loggedIn.Remove({this, &VivoxManager::OnLoggedIn});
    service->loggedIn.Add({this, &VivoxManager::OnLoggedIn});
    service->loggedOut.Remove({this, &VivoxManager::OnLoggedOut});
    service->loggedOut.Add({this, &VivoxManager::OnLoggedOut});
    serviceState = Initialized;
    const auto logging = LoginAsync();
    co_await logging;
}

Task<> VivoxManager::LoginAsync() {
    // A logout under way ends first, in Logout_Done or Failed; otherwise its late event would
    // overwrite the state of the new login.
    co_await Until([this] { return serviceState != Do_Logout; });
    const auto character = NetworkManager::PlayerData;
    // Without a character the state stays as it is, so those already waiting in WaitForLoginAsync
    // go on waiting for a later login.
    if (!character) co_return;
    serviceState = Do_Login;
    try {
        const auto logging = service->Login(SessionHost::Instance->GetIdentity().playerId, character->N);
        co_await logging;
    } catch (...) {
        serviceState = Failed;
        throw;
    }
    // loggedIn is raised before Login ends, and from then on LogoutAsync no longer holds back. Any
    // other state here means that there is no session to hook up, or that it is being closed
    // already.
    if (serviceState != Login_Done) co_return;
    HookServiceEvents();
    if (SaveLoadData::Data.IsSignedUpFriendService) CheckUnreadDirectMessagesAsync();
}

void VivoxManager::HookServiceEvents() {
    service->EnableEchoCancellation();
    service->SetVoiceDetection(2000, 576, 65);
    // Runs after every login, so each handler is removed before it is added; otherwise a message
    // would be handled once per login.
    const auto hook = [this](auto& event, auto method) {
        event.Remove({this, method});
        event.Add({this, method});
    };
    hook(service->channelMessageReceived, &VivoxManager::OnChannelMessageReceived);
    hook(service->directedMessageReceived, &VivoxManager::OnDirectedMessageReceived);
    hook(service->channelJoined, &VivoxManager::OnChannelJoined);
    hook(service->channelLeft, &VivoxManager::OnChannelLeft);
}

Task<bool> VivoxManager::WaitForLoginAsync() {
    if (serviceState == Do_Logout) co_return false;
    // After a finished logout there may be no login to wait for, so one is started here. If it
    // fails, its exception reaches the caller.
    if (serviceState == Logout_Done) {
        const auto logging = LoginAsync();
        co_await logging;
        co_return true;
    }
    // Covers the states before and during a login, so a call before Init waits until a login
    // succeeds or fails. A state that is Failed already gives false at once, without another try.
    co_await Until([this] { return serviceState == Login_Done || serviceState == Failed; });
    co_return serviceState == Login_Done;
}

/// Nobody tells of what is written meanwhile, so all is asked for anew.
Task<> VivoxManager::LogoutAsync() {
    co_await Until([this] { return serviceState != Do_Login; });
    serviceState = Do_Logout;
    // Without the marks, joins and leaves that wait for each other go on in their next frame. A
    // join then gets false from WaitForLoginAsync while the logout runs.
    joiningChannels.clear();
    leavingChannels.clear();
    try {
        const auto leaving = service->LeaveAllChannels();
        co_await leaving;
        const auto leavingService = service->Logout();
        co_await leavingService;
    } catch (...) {
        serviceState = Failed;
        throw;
    }
    // The next login may be for another character, so nothing of these conversations is kept.
    // Logout_Done was set by OnLoggedOut during Logout.
    historyEndTimes.clear();
    channelLogs.clear();
    historyCompleteChannels.clear();
    unreadSenderIds.clear();
}

void VivoxManager::OnCharacterSelected(int, const std::string& json) {
    if (FromJson<Respond>(json).EC == 0 && NetworkManager::PlayerData) ReloginAsync();
}

// The player data is read by LoginAsync after the logout, so the character current at that moment
// counts. A logout that throws prevents the login.
Task<> VivoxManager::ReloginAsync() {
    const auto leaving = LogoutAsync();
    co_await leaving;
    const auto logging = LoginAsync();
    co_await logging;
}

// ---- Channels

void VivoxManager::DropMarkLater(std::vector<std::string> VivoxManager::*marks, const std::string& name,
                                 const char* tag) {
    constexpr float patience = 10;  // seconds
    // The name is captured as a copy, because the call runs long after the caller's string may be
    // gone. Erasing tells whether the mark was still there: a channel confirmed after 2 seconds
    // has lost its mark, so at 10 seconds nothing is erased or logged.
    CallAfter(patience, {this, [this, marks, name, tag] {
                             if (std::erase(this->*marks, name) > 0)
                                 FirebaseManager::LogError(tag, "The service has not confirmed " + name);
                         }});
}

Task<> VivoxManager::JoinChannelAsync(std::string name, ChatCapability capability, DateTime historyStart) {
    constexpr auto tag = "Vivox Manager - JoinChannel";
    if (name.empty()) co_return;
    // Somebody else is joining this channel already, so this call only waits until that attempt is
    // over, whether it succeeded or not.
    if (std::ranges::count(joiningChannels, name) > 0) {
        while (std::ranges::count(joiningChannels, name) > 0) co_await NextFrame();
        co_return;
    }
    // Set before the first wait, so that IsInChannel is true from now on and a second join finds
    // it.
    joiningChannels.push_back(name);
    while (std::ranges::count(leavingChannels, name) > 0) co_await NextFrame();
    // No channelJoined will come for a channel that is active already, so the mark is taken out by
    // hand.
    if (service->IsActive(name)) {
        std::erase(joiningChannels, name);
        co_return;
    }
    try {
        const auto waiting = WaitForLoginAsync();
        const bool isReady = co_await waiting;
        if (!isReady) {
            std::erase(joiningChannels, name);
            co_return;
        }
        // Started only after the login is there, so that a slow login does not use up the time for
        // the confirmation. On success the mark is left for OnChannelJoined.
        DropMarkLater(&VivoxManager::joiningChannels, name, tag);
        const auto joining = service->JoinChannel(name, capability);
        co_await joining;
        if (historyStart != DateTime()) historyStartTimes[name] = historyStart;
    } catch (const std::exception& error) {
        std::erase(joiningChannels, name);
        FirebaseManager::LogError(tag, error.what());
    }
}

Task<> VivoxManager::LeaveChannelAsync(std::string name) {
    constexpr auto tag = "Vivox Manager - LeaveChannel";
    if (name.empty() || std::ranges::count(leavingChannels, name) > 0) co_return;
    // Unlike a second join, a second leave returns at once. The mark is set before waiting for a
    // running join, so a join that comes later waits for this leave.
    leavingChannels.push_back(name);
    while (std::ranges::count(joiningChannels, name) > 0) co_await NextFrame();
    // Checked after the wait, since the join may have failed. Where there is nothing to leave, no
    // channelLeft would clear the mark.
    if (!service->IsActive(name) || !service->IsLoggedIn()) {
        std::erase(leavingChannels, name);
        co_return;
    }
    try {
        DropMarkLater(&VivoxManager::leavingChannels, name, tag);
        const auto leaving = service->LeaveChannel(name);
        co_await leaving;
    } catch (const std::exception& error) {
        std::erase(leavingChannels, name);
        FirebaseManager::LogError(tag, error.what());
    }
}

/// Also when the server has ended it. Who comes back asks anew for what was written meanwhile.
void VivoxManager::OnChannelLeft(const std::string& name) {
    std::erase(leavingChannels, name);
    historyStartTimes.erase(name);
    historyEndTimes.erase(name);
    channelLogs.erase(name);
    std::erase(historyCompleteChannels, name);
}

bool VivoxManager::IsInChannel(const std::string& name) const {
    return std::ranges::count(joiningChannels, name) > 0 || service->IsActive(name);
}
