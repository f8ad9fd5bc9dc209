#pragma once

#include "game/data/data2.h"

/// This device, before anybody has signed in.
struct Request0 {
    std::string DID;  // device
    std::string Pf;   // platform
};

/// The configuration server's answer to a handshake.
struct Respond1 : Respond {
    std::string SR;  // of this run of the server; a part of the session's key
    std::string PK;  // public key, which wraps the device's secret
};

/// The session of a device without an account yet.
struct Respond3 : Respond {
    std::string Ss;  // session
    std::string SD;  // a seed, which the game only keeps
};

/// Who signs in, as the provider of the key knows him.
struct Request1 {
    std::string PID;  // the player's id at the provider
    std::string N;    // display name
};

/// The account of that identity, to log in with.
struct Respond5 : Respond {
    std::string Un;  // user name
    std::string Pw;  // password
};

/// The login of an account.
struct Request50 {
    std::string Ss;  // session of the configuration server
    std::string Un;  // user name
    std::string Pw;  // password
    std::string N;   // display name
    std::string CK;  // token of the platform
};

/// The account, with all its characters.
struct Respond6 : Respond {
    std::string Ss;                // session of the login
    std::int64_t GM = 0;           // gems
    std::vector<Shared<Data2>> P;  // characters
    std::int64_t TId = 0;          // the match that he is still in; 0: none
    std::string FId;               // Facebook
    std::string FN;                // and the name there, as below
    std::string GId;               // Google
    std::string GN;
    std::string CId;  // Game Center
    std::string CN;
    std::string FRId;      // friends service; empty: not signed up
    std::int64_t UId = 0;  // user
    int EF = 0;            // matches played today
    std::string AId;       // Apple
    std::string AN;
    std::vector<Shared<Data3>> ITE;  // things of the account
    int LP = 0;                      // unused, as the next three
    std::string LR;
    std::string TPA;
    std::string TPH;
    std::string DR;       // days of the daily login that were received: "1,2"
    std::uint8_t DN = 0;  // its current day
};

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

/// The time by the server's clock, which the game keeps.
struct Respond4 : Respond {
    std::string T;  // now
};

/// A new character.
struct Request14 {
    std::uint8_t CID = 0;  // ClassType
    std::string N;         // name
    int SX = 0;            // which of the two starting looks of the class
    std::int64_t AID = 0;  // the avatar of that look
};

/// The new character.
struct Respond18 : Respond {
    Shared<Data2> P;  // with what it begins with
};

/// The character to play with.
struct Request15 {
    std::string N;  // name
};

/// What the login has not told of the character that is played now.
struct Respond69 : Respond {
    int EF = 0;                      // matches played today
    std::vector<Shared<Data17>> ST;  // its skin textures
};

/// The character to delete.
struct Request16 {
    std::string N;  // name
};

/// The avatar to wear.
struct Request24 {
    std::int64_t AID = 0;  // one of the character's own
};

/// The avatars of the played character.
struct Respond17 : Respond {
    std::vector<Shared<Data1>> lstAvatar;
};

/// Penances for leaving matches; the later end counts.
struct Respond11 : Respond {
    int NPA = 0;      // unused
    std::string TPA;  // end of one
    int NPH = 0;      // unused
    std::string TPH;  // end of another
};

/// Not sent.
struct Request19 {
    std::vector<Shared<Data5>> Skills;
};

/// Not sent.
struct Respond19 : Respond {
    std::vector<Shared<Data5>> Skills;
};
