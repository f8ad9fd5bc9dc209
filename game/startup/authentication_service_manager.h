#pragma once

#include "engine/object/object.h"

/// Signs the player in with the provider of his choice and knows who he is.
class AuthenticationServiceManager : public Component {
public:
    static inline Ref<AuthenticationServiceManager> Instance;
    static inline std::string PlayerName;
    static inline std::string AvatarType =
        "0";  // his picture: the id of his Facebook account, or see the login reply

    static std::string GetPlayerId() { return ""; }  // empty: nobody is signed in
    static std::string GetFacebookId() { return ""; }
    void SignOut() {}

private:
    void OnCreated() override;
};
