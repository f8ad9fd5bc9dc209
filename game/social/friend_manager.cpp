/*
 * Keeps the player's relations to others as a friends service reports them, and signs him up for
 * friends with the game server. InitAsync retries until the service starts, loads friends and
 * requests, and then listens to the events that keep the maps up to date. Friends, favorites and
 * requests share the records of allPlayers, so a change reaches whoever shows that player. Saved
 * lists of ids already noted decide when an indicator goes on, and game events tell of it.
 * ResetService cancels the source that the running tasks were started with, and Init has to run
 * again after it.
 */
#include "game/social/friend_manager.h"

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/data/room_records.h"
#include "game/data/sign_in_records.h"
#include "game/data/social_records.h"
#include "game/net/network_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/game_manager.h"

COMPONENT(FriendManager)

using enum FriendRelationType;

namespace {

constexpr float replySeconds = 5;
constexpr float signUpSeconds = 10;

/// Notes an id; false: it was there already.
bool Note(std::vector<std::string>& ids, const std::string& id) {
    if (std::ranges::count(ids, id) > 0) return false;
    ids.push_back(id);
    return true;
}

/// Some may have gone meanwhile: nobody is called to see them, and they are new when they come again. True:
/// there is news.
bool Renew(std::vector<std::string>& known, std::vector<std::string> now, bool& isShown) {
    const auto isNew = [&](const auto& id) { return std::ranges::count(known, id) == 0; };
    // Has to be found out before known is replaced. With A and B known and B and C now, C is new:
    // the indicator goes on and the result is true. With nobody left, an indicator that was on
    // goes off, which is news too; one that was off stays off and gives false.
    const bool isSomebodyNew = std::ranges::any_of(now, isNew);
    known = std::move(now);
    const bool wasShown = std::exchange(isShown, isSomebodyNew || (isShown && !known.empty()));
    return isSomebodyNew || wasShown != isShown;
}

// Raised by ForgetSeenRequest as well, when the indicator goes off, so the event alone does not
// prove that a request came.
void TellOfRequests() { GameEventHub::Trigger(GameEvent::Have_New_Incoming_Friend_Request); }

std::string AccountType() {
    switch (SaveLoadData::Data.LastLoginType) {
        case NetworkKey::LoginGoogle:
            return "1";
        case NetworkKey::LoginGameCenter:
            return "2";
        case NetworkKey::LoginApple:
            return "3";
        default:
            return "0";
    }
}

}  // namespace

void FriendManager::OnCreated() {
    if (Instance) return object->Destroy();
    Instance = this;
    object->KeepAcrossScenes();
    service = object->Get<IFriendsService>();
}

void FriendManager::OnStarted() {
    NetworkManager::Instance->AddMessageListener(NetworkKey::FriendService,
                                                 {this, &FriendManager::OnSignUpReply});
}

// ---- The service

void FriendManager::Init() {
    if (Instance) Instance->InitAsync(Instance->untilSignOut);
}

Task<> FriendManager::InitAsync(CancelSource&) {
    serviceState = FriendServiceState::Initializing;
    for (;;) {
        try {
            const auto initializing = service->Initialize();
            co_await initializing;
            break;
        } catch (const std::exception& error) {
            LogWarning(Join("the friends service: ", error.what()));
        }
        constexpr float pause = 5;  // seconds
        // The pause stands after the handler because C++ does not allow co_await inside a catch
        // block. The loop itself sets no limit to the attempts.
        co_await Seconds(pause);
    }
    serviceState = FriendServiceState::Initialized;
    allPlayers = friends = favorites = requests = {};
    pendingProfileIds.clear();
    socialFriends = nullptr;
    LoadFriends();
    LoadRequests();
    const auto listen = [this](auto& event, auto method) {
        // Init can run again after ResetService, which leaves the handlers in place. Without the
        // Remove, an event would then call its handler twice.
        event.Remove({this, method});
        event.Add({this, method});
    };
    listen(service->relationshipAdded, &FriendManager::OnRelationshipAdded);
    listen(service->relationshipDeleted, &FriendManager::OnRelationshipDeleted);
    listen(service->presenceChanged, &FriendManager::OnPresenceChanged);
    SetOnline();
}

void FriendManager::ResetService() {
    if (!Instance) return;
    Instance->isSigningUp = false;
    Instance->serviceState = FriendServiceState::Not_Initialize;
    Instance->untilSignOut.Cancel();
}

void FriendManager::LoadFriends() {
    std::vector<std::string> ids;
    for (const auto& each : service->Relationships()) {
        if (each.Type != Friend) continue;
        const auto person = FindOrMake(each);
        person->Initialize();
        friends[each.MemberId] = person;
        ids.push_back(each.MemberId);
    }
    // All friends start as pending, so the next GetFriends loads their profiles. This is a copy,
    // because ids is moved away below.
    pendingProfileIds = ids;
    auto& saved = SaveLoadData::Data;
    if (Renew(saved.OldFriend, std::move(ids), saved.IsShowIndicatorNewFriend))
        GameEventHub::Trigger(GameEvent::Have_New_Friend);
}

void FriendManager::LoadRequests() {
    std::vector<std::string> incoming;
    for (const auto& each : service->Relationships()) {
        if (each.Type != Incoming_Request && each.Type != Outgoing_Request) continue;
        requests[each.MemberId] = FindOrMake(each);
        // Outgoing requests are listed too, but the indicator is for incoming ones.
        if (each.Type == Incoming_Request) incoming.push_back(each.MemberId);
    }
    auto& saved = SaveLoadData::Data;
    if (Renew(saved.OldFriendRequest, std::move(incoming), saved.IsShowIndicatorNewFriendRequest))
        TellOfRequests();
}

Shared<FriendRecord> FriendManager::Find(const std::string& id) const {
    const auto found = allPlayers.find(id);
    return found == allPlayers.end() ? nullptr : found->second;
}

Shared<FriendRecord> FriendManager::FindOrMake(const Relationship& news) {
    // A record that exists is returned unchanged, even if the news says otherwise, so the methods
    // that take news set the type themselves afterwards.
    auto& person = allPlayers[news.MemberId];
    if (!person) {
        person = Share<FriendRecord>();
        person->FI = news.MemberId;
        person->DataType = news.Type;
        person->CurrentPresence = news.Presence;
    }
    return person;
}

void FriendManager::SetType(const std::string& id, FriendRelationType type) {
    if (const auto person = Find(id)) person->UpdateFriendType(type);
}

// ---- What others do

void FriendManager::OnRelationshipAdded(const Relationship& news) {
    if (news.Type == Incoming_Request) TakeIncomingRequest(news);
    if (news.Type == Outgoing_Request) TakeOwnRequest(news);
    if (news.Type == Friend) TakeNewFriend(news);
}

void FriendManager::OnRelationshipDeleted(const Relationship& news) {
    news.Type == Friend ? ForgetFriend(news) : ForgetRequest(news);
}

void FriendManager::OnPresenceChanged(const Relationship& news) {
    if (const auto person = Find(news.MemberId)) person->UpdatePresenceData(news.Presence);
}

void FriendManager::TakeIncomingRequest(const Relationship& news) {
    const auto person = FindOrMake(news);
    person->UpdateFriendType(Incoming_Request);
    requests[news.MemberId] = person;
    auto& saved = SaveLoadData::Data;
    // An id noted before does not switch the indicator on again, yet the event is raised either
    // way.
    if (Note(saved.OldFriendRequest, news.MemberId)) saved.IsShowIndicatorNewFriendRequest = true;
    TellOfRequests();
}

void FriendManager::TakeOwnRequest(const Relationship& news) {
    const auto person = FindOrMake(news);
    person->UpdateFriendType(Outgoing_Request);
    requests[news.MemberId] = person;
}

void FriendManager::TakeNewFriend(const Relationship& news) {
    const auto& id = news.MemberId;
    const auto person = FindOrMake(news);
    person->UpdateFriendType(Friend);
    // Needed for a record that was there already, for example from his request: FindOrMake fills
    // in the presence of new records only.
    person->UpdatePresenceData(news.Presence);
    requests.erase(id);
    Note(pendingProfileIds, id);
    friends[id] = person;
    auto& saved = SaveLoadData::Data;
    if (Note(saved.OldFriend, id)) saved.IsShowIndicatorNewFriend = true;
    GameEventHub::Trigger(GameEvent::Have_New_Friend);
    ForgetSeenRequest(id);
}

void FriendManager::ForgetSeenRequest(const std::string& id) {
    auto& saved = SaveLoadData::Data;
    // The erase happens in any case. With A and B noted, losing A keeps the indicator on for B,
    // and losing B then puts it out. An id that was not noted changes nothing.
    if (std::erase(saved.OldFriendRequest, id) == 0 || !saved.OldFriendRequest.empty()) return;
    saved.IsShowIndicatorNewFriendRequest = false;
    TellOfRequests();
}

void FriendManager::ForgetRequest(const Relationship& news) {
    requests.erase(news.MemberId);
    SetType(news.MemberId, None);
    GameEventHub::Trigger(GameEvent::Have_Friend_Deleted_Request);
    ForgetSeenRequest(news.MemberId);
}

void FriendManager::ForgetFriend(const Relationship& news) {
    const auto& id = news.MemberId;
    friends.erase(id);
    SetType(id, None);
    if (favorites.contains(id)) SendFavoriteFlag(id, 0, {});
    std::erase(pendingProfileIds, id);
    auto& saved = SaveLoadData::Data;
    // Have_New_Friend is raised here because the indicator goes off with the last friend. While
    // others remain, it keeps its state.
    if (friends.empty()) {
        saved.OldFriend.clear();
        saved.IsShowIndicatorNewFriend = false;
        GameEventHub::Trigger(GameEvent::Have_New_Friend);
    } else {
        std::erase(saved.OldFriend, id);
    }
    // The record is gone from friends but still in allPlayers, so Find can hand it to the
    // listeners.
    GameEventHub::Trigger(GameEvent::Have_Friend_Deleted_Relationship, Find(id));
}

// ---- What the player tells of himself

void FriendManager::SetPresence(Availability availability) {
    if (Instance && Instance->IsReady() && NetworkManager::Instance->IsConnected())
        Instance->PublishPresence(availability);
}

Task<> FriendManager::PublishPresence(Availability availability) {
    const bool isInRoom = bool(NetworkManager::Instance->RoomInfoRespondData);
    FriendActivity activity{.Status =
                                isInRoom ? FriendActivity::Status_InGame : FriendActivity::Status_Lobby};
    // Without PlayerData just the status is told. A comma follows the last number too: the CIDs 3
    // and 1 give "3,1,".
    if (const auto& player = NetworkManager::PlayerData) {
        for (const auto& character : SaveLoadData::Data.CharacterData)
            activity.ListCharacterId += std::to_string(character->CID) + ",";
        activity.CharacterId = player->CID;
        activity.CharacterName = player->N;
        activity.CharacterLevel = player->CurrentCharacterLevel;
        activity.VarnokStarPoint = player->VarnokStarPoint;
    }
    return service->SetPresence(availability, std::move(activity));
}

// ---- The sign-up

void FriendManager::SignUpFriendService() {
    // The exchange tests and sets the flag in one step, so further calls do nothing until
    // EndSignUp or ResetService clears it.
    if (Instance && !std::exchange(Instance->isSigningUp, true)) Instance->SignUp(Instance->untilSignOut);
}

Task<> FriendManager::SignUp(CancelSource&) {
    const auto latest = Time::RealNow() + signUpSeconds;
    // A reference, because the name may arrive during the wait below, and a copy would stay empty.
    const auto& name = AuthenticationServiceManager::PlayerName;
    // Started at second 100, a name at 103 ends the wait at 103. Without a name, PlayerData at 105
    // ends it at 110, and PlayerData at 130 ends it at 130. So if the name is still empty
    // afterwards, PlayerData is there to give one.
    co_await Until([latest] {
        return !AuthenticationServiceManager::PlayerName.empty() ||
               (Time::RealNow() >= latest && NetworkManager::PlayerData);
    });
    const FriendServiceRequest request{.FI = AuthenticationServiceManager::GetPlayerId(),
                                       .FN = name.empty() ? NetworkManager::PlayerData->N : name,
                                       .FBI = AuthenticationServiceManager::GetFacebookId(),
                                       .AT = AccountType()};
    // Ends the attempt if no reply comes; otherwise isSigningUp would stay set and block later
    // ones.
    CallAfter(signUpSeconds, {this, &FriendManager::EndSignUp});
    const auto hear = [this](int, int result) {  // the way back to the server begins anew
        // Other failures are left to the timer above. The reply itself goes to OnSignUpReply,
        // which OnStarted has registered for this key.
        if (result == NetworkManager::SocketNotOpenCode) EndSignUp();
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::FriendService, request, {this, hear}, replySeconds,
                                               1);
}

void FriendManager::OnSignUpReply(int, const std::string& json) {
    // Another code leaves the saved flag as it was, and the sign-up ends all the same, so the
    // event from EndSignUp does not mean success.
    if (FromJson<Respond>(json).EC == 0) SaveLoadData::Data.IsSignedUpFriendService = true;
    EndSignUp();
}

void FriendManager::EndSignUp() {
    // A timer left running could cut a later sign-up short.
    CancelCalls({this, &FriendManager::EndSignUp});
    isSigningUp = false;
    GameEventHub::Trigger(GameEvent::Signed_Up_Friend_Service_Done);
}
