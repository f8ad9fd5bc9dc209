#pragma once

#include "engine/time/routine.h"
#include "game/social/i_friends_service.h"

class Texture;

ENUM(FriendServiceState, Not_Initialize, Initializing, Initialized)

/// Some players; none when they cannot be had.
using FriendList = Shared<std::vector<Shared<FriendRecord>>>;

/// The player's friends, for the whole run. The friends service knows friendships, requests and presence; the
/// game server adds what they play, favourites and the search. There is one record of each player, shared by
/// all who show him; he is named by his id in the friends service.
class FriendManager : public Component {
public:
    static inline Ref<FriendManager> Instance;

    // These do nothing while there is no manager.
    static void Init();
    static void ResetService();
    /// Makes the player known to others by his name.
    static void SignUpFriendService();
    static void SetPresence(Availability availability);
    static void SetOnline() { SetPresence(Availability::Online); }

    bool IsSigningUp() const { return isSigningUp; }
    bool IsReady() const { return serviceState == FriendServiceState::Initialized; }

    // ---- Lists

    using ListCallback = Callback<FriendList>;
    void GetFriends(ListCallback onList);
    void GetFavoriteFriends(ListCallback onList);
    void GetFriendRequests(ListCallback onList);  // the player's own first
    void GetSocialFriends(ListCallback onList);   // of the social network, who play
    void SearchPlayers(const std::string& text, int type, int page, ListCallback onList);
    bool IsFriendByName(const std::string& characterName) const;

    // ---- What becomes of two players. The callbacks hear whether it was done.

    Task<> SendFriendRequest(std::string id, Callback<bool> onDone, bool showToasts);
    Task<> AcceptFriendRequest(std::string id, Callback<> onDone);
    Task<> DeclineFriendRequest(std::string id, Callback<bool> onDone);
    Task<> CancelFriendRequest(std::string id, Callback<bool> onDone);
    Task<> RemoveFriend(std::string id, Callback<bool> onDone);
    void AddFriendByName(const std::string& characterName);
    void AddFavoriteFriend(const std::string& id, Callback<bool> onDone);
    void RemoveFavoriteFriend(const std::string& id, Callback<bool> onDone);

    // ---- Pictures

    /// Hears a built-in picture's number, or -1 and the picture.
    using PictureCallback = Callback<std::int64_t, Shared<Texture>>;
    /// The key is the player. The picture's id is his id in the social network, or "-1" to "-3" for the other
    /// providers.
    void GetProfilePicture(const std::string& key, const std::string& pictureId, PictureCallback onPicture);
    static std::string PictureIdOf(const FriendRecord& person);

private:
    using People = OrderedMap<std::string, Shared<FriendRecord>>;

    void OnCreated() override;
    void OnStarted() override;

    // ---- The service
    /// A bad line costs nobody his friends for the whole evening: it asks until the service answers.
    Task<> InitAsync(CancelSource& cancellation);
    void LoadFriends();
    void LoadRequests();
    void OnRelationshipAdded(const Relationship& news);
    void OnRelationshipDeleted(const Relationship& news);
    void OnPresenceChanged(const Relationship& news);
    void TakeNewFriend(const Relationship& news);
    void TakeIncomingRequest(const Relationship& news);
    void TakeOwnRequest(const Relationship& news);
    void ForgetFriend(const Relationship& news);
    void ForgetRequest(const Relationship& news);
    Task<> PublishPresence(Availability availability);
    Shared<FriendRecord> Find(const std::string& id) const;
    Shared<FriendRecord> FindOrMake(const Relationship& news);
    void SetType(const std::string& id, FriendRelationType type);
    void ForgetSeenRequest(const std::string& id);

    // ---- The sign-up
    Task<> SignUp(CancelSource& cancellation);
    void OnSignUpReply(int key, const std::string& json);
    void EndSignUp();

    // ---- Lists
    void LoadProfiles(const std::vector<std::string>& ids, Callback<> onLoaded);
    void TakeFavorites();
    FriendList SortedRequests() const;
    static FriendList ListOf(const People& people);
    /// Known players take the place of the new records of them.
    void Merge(std::vector<Shared<FriendRecord>>& records);
    void OnSocialFriends(bool isFetched, const ListCallback& onList);

    // ---- Changes
    /// None when the service refuses.
    Task<std::optional<Relationship>> AddFriendById(Task<Relationship> adding, std::string id);
    void SendFavoriteFlag(const std::string& id, std::uint8_t flag, Callback<bool> onDone);
    void OnFavoriteReply(int key, int result, const std::string& id, std::uint8_t flag,
                         const Callback<bool>& onDone);

    Task<> DownloadPicture(std::string key, std::string pictureId);

    Ref<IFriendsService> service;
    FriendServiceState serviceState = FriendServiceState::Not_Initialize;
    bool isSigningUp = false;
    CancelSource untilSignOut;

    People allPlayers, friends, favorites, requests;
    std::vector<std::string> pendingProfileIds;         // of friends, to be asked of the game server
    std::vector<std::string> pendingRequestProfileIds;  // and of requests
    FriendList socialFriends;                           // none until they are loaded

    std::map<std::string, std::vector<PictureCallback>> pictureCallbacks;
    std::vector<std::string> requestedPictureIds;
    std::map<std::string, Shared<Texture>> pictureCache;
};
