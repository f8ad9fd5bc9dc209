#pragma once

#include <set>
#include <string>

/// Who the player is. This device remembers one player for each profile; a guest is whoever has its id.
class AuthenticationService {
public:
    /// Nobody is signed in afterwards, unless the profile was in use already.
    static void SwitchProfile(const std::string& profile);
    static const std::string& Profile() { return profile; }

    /// As the profile's player, who is made at the first time.
    static void SignInAnonymously();
    static void SignOut() { playerId.clear(); }
    /// For good: the profile's next player is another one.
    static void DeleteAccount();

    /// Empty when nobody is signed in.
    static const std::string& PlayerId() { return playerId; }
    static bool IsSignedIn() { return !playerId.empty(); }

    /// The login types of the providers that know the player too. To link one needs a phone, or servers that
    /// stand in for the providers.
    static inline std::set<int> links;
    static inline bool hasStandIns = false;

private:
    static inline std::string profile;
    static inline std::string playerId;
};
