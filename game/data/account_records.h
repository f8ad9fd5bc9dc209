#pragma once

#include "game/data/message_key.h"
#include "game/data/respond.h"

/// Identities to link with the account, and the names there. Empty ones stay as they are.
struct Request2 {
    std::string FID;  // Facebook
    std::string FBN;
    std::string GGID;  // Google
    std::string GGN;
    std::string GCID;  // Game Center
    std::string GCN;
    std::string AID;  // Apple
    std::string AN;
};
using LinkAccountRequest = Request2;

/// The time by the server's clock, which the game keeps.
struct Respond4 : Respond {
    std::string T;  // now
};
using ServerTimeReply = Respond4;

namespace NetworkKey {
inline constexpr MessageKey<void, Respond> Logout{7};
inline constexpr MessageKey<void, Respond> SessionTakenOver{8};  // push
inline constexpr MessageKey<LinkAccountRequest, Respond> LinkAccount{18};
inline constexpr MessageKey<void, ServerTimeReply> ServerTime{31};
inline constexpr MessageKey<void, Respond> DeleteAccount{37};
}  // namespace NetworkKey
