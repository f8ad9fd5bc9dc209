#pragma once

#include "game/data/data2.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

/// This device, before anybody has signed in.
struct Request0 {
    std::string DID;  // device
    std::string Pf;   // platform
};
using DeviceSessionRequest = Request0;

/// The configuration server's answer to a handshake.
struct Respond1 : Respond {
    std::string SR;  // of this run of the server; a part of the session's key
    std::string PK;  // public key, which wraps the device's secret
};
using HandshakeReply = Respond1;

/// The session of a device without an account yet.
struct Respond3 : Respond {
    std::string Ss;  // session
    std::string SD;  // a seed, which the game only keeps
};
using DeviceSessionReply = Respond3;

/// Who signs in, as the provider of the key knows him.
struct Request1 {
    std::string PID;  // the player's id at the provider
    std::string N;    // display name
};
using SignInRequest = Request1;

/// The account of that identity, to log in with.
struct Respond5 : Respond {
    std::string Un;  // user name
    std::string Pw;  // password
};
using SignInReply = Respond5;

/// The login of an account.
struct Request50 {
    std::string Ss;  // session of the configuration server
    std::string Un;  // user name
    std::string Pw;  // password
    std::string N;   // display name
    std::string CK;  // token of the platform
};
using LoginRequest = Request50;

/// The account, with all its characters.
struct Respond6 : Respond {
    std::string Ss;                          // session of the login
    std::int64_t GM = 0;                     // gems
    std::vector<Shared<CharacterRecord>> P;  // characters
    std::int64_t TId = 0;                    // the match that he is still in; 0: none
    std::string FId;                         // Facebook
    std::string FN;                          // and the name there, as below
    std::string GId;                         // Google
    std::string GN;
    std::string CId;  // Game Center
    std::string CN;
    std::string FRId;      // friends service; empty: not signed up
    std::int64_t UId = 0;  // user
    int EF = 0;            // matches played today
    std::string AId;       // Apple
    std::string AN;
    std::vector<Shared<ItemRecord>> ITE;  // things of the account
    int LP = 0;                           // unused, as the next three
    std::string LR;
    std::string TPA;
    std::string TPH;
    std::string DR;       // days of the daily login that were received: "1,2"
    std::uint8_t DN = 0;  // its current day
    std::int64_t MG = 0;  // gold of a match with people whose end he could not hear
};
using LoginReply = Respond6;

namespace NetworkKey {
inline constexpr MessageKey<DeviceSessionRequest, DeviceSessionReply> DeviceSession{1};
inline constexpr MessageKey<SignInRequest, SignInReply> LoginGuest{2};  // the login types
inline constexpr MessageKey<SignInRequest, SignInReply> LoginGoogle{3};
inline constexpr MessageKey<SignInRequest, SignInReply> LoginFacebook{4};
inline constexpr MessageKey<SignInRequest, SignInReply> LoginGameCenter{5};
inline constexpr MessageKey<SignInRequest, SignInReply> LoginApple{52};
inline constexpr MessageKey<LoginRequest, LoginReply> Login{6};
}  // namespace NetworkKey
