#pragma once

#include "engine/time/task.h"

using LinkAccountRequest = struct Request2;

/// Signs the player in with the provider of his choice and knows who he is. Only guests can sign in on the
/// desktop: the other providers need a phone, and say that they are not available.
class AuthenticationServiceManager : public Component {
public:
    static inline Ref<AuthenticationServiceManager> Instance;

    static inline std::string PlayerName;
    /// Which picture stands for the player: his Facebook id, -1 to -3 for Google, Game Center and Apple, 0
    /// for none.
    static inline std::string AvatarType = "0";
    static std::string GetPlayerId();  // empty: nobody is signed in
    static std::string GetFacebookId() { return ""; }

    // The callback hears whether the player is signed in.
    Task<> LoginGuest(Callback<bool> onLogin);
    Task<> LoginFacebook(bool /*isAutoLogin*/, Callback<bool> onLogin) { return LoginLinked(onLogin); }
    Task<> LoginGoogle(Callback<bool> onLogin) { return LoginLinked(onLogin); }
    Task<> LoginGameCenter(Callback<bool> onLogin) { return LoginLinked(onLogin); }
    Task<> LoginApple(Callback<bool> onLogin) { return LoginLinked(onLogin); }
    void SignOut();
    Task<> DeleteAccountAsync(Callback<> onDeleted);

    /// The game server has accepted the player: his friends and chats come.
    void OnGameLoginCompleted();
    /// Tells the game server of links that it does not know.
    void SyncLinkedAccounts();

    // The callback hears 0 and what to tell the game server, or why there is no link: -1 the player has no
    // such identity, -4 the provider gave no credential.
    using LinkCallback = Callback<int, Shared<LinkAccountRequest>>;
    void Link(int loginType, const LinkCallback& onLinked);
    void LinkFacebook(const LinkCallback& onLinked);
    void LinkGoogle(const LinkCallback& onLinked);
    void LinkGameCenter(const LinkCallback& onLinked);
    void LinkApple(const LinkCallback& onLinked);
    /// What the game server has on record for a link; empty when there is none.
    static std::string& LinkedId(int loginType);

    /// Into PlayerName. The callback hears 0, or -5 when there is none.
    Task<> GetFacebookName(Callback<int> onName);
    /// Into the save record. The callback hears whether there is a list.
    Task<> GetFacebookFriends(Callback<bool> onFriends);

private:
    void OnCreated() override;
    static void TellLink(int loginType, const LinkCallback& onLinked);
    Task<> LoginLinked(Callback<bool> onLogin);

    std::string SocialServicesPlayerId;
};
