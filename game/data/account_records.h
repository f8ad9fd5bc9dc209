#pragma once

#include "game/data/data2.h"

struct Request0 {
    std::string DID;  // device
    std::string Pf;   // platform
};

/// Of the configuration server.
struct Respond1 : Respond {
    std::string SR;
    std::string PK;  // public key
};

struct Respond3 : Respond {
    std::string Ss;
    std::string SD;
};

struct Request1 {
    std::string PID;  // the player's id at the provider
    std::string N;
};

struct Respond5 : Respond {
    std::string Un;
    std::string Pw;
};

struct Request50 {
    std::string Ss;
    std::string Un;
    std::string Pw;
    std::string N;
    std::string CK;
};

struct Respond6 : Respond {
    std::string Ss;
    std::int64_t GM = 0;  // gems
    std::vector<Shared<Data2>> P;
    std::int64_t TId = 0;  // the match that he is still in
    std::string FId;       // Facebook
    std::string FN;
    std::string GId;  // Google
    std::string GN;
    std::string CId;  // Game Center
    std::string CN;
    std::string FRId;  // friends service; empty: not signed up
    std::int64_t UId = 0;
    int EF = 0;       // matches played today
    std::string AId;  // Apple
    std::string AN;
    std::vector<Shared<Data3>> ITE;
    int LP = 0;
    std::string LR;
    std::string TPA;
    std::string TPH;
    std::string DR;       // days of the daily login that were received: "1,2"
    std::uint8_t DN = 0;  // its current day
};

/// Identities to link.
struct Request2 {
    std::string FID;
    std::string FBN;
    std::string GGID;
    std::string GGN;
    std::string GCID;
    std::string GCN;
    std::string AID;
    std::string AN;
};

struct Respond4 : Respond {
    std::string T;
};

struct Request14 {
    std::uint8_t CID = 0;
    std::string N;
    int SX = 0;  // which of the two starting looks of the class
    std::int64_t AID = 0;
};

struct Respond18 : Respond {
    Shared<Data2> P;
};

struct Request15 {
    std::string N;
};

struct Respond69 : Respond {
    int EF = 0;  // matches played today
    std::vector<Shared<Data17>> ST;
};

struct Request16 {
    std::string N;
};

struct Request24 {
    std::int64_t AID = 0;
};

struct Respond17 : Respond {
    std::vector<Shared<Data1>> lstAvatar;
};

/// Penalties, with the times at which they end.
struct Respond11 : Respond {
    int NPA = 0;
    std::string TPA;
    int NPH = 0;
    std::string TPH;
};

struct Request19 {
    std::vector<Shared<Data5>> Skills;
};

struct Respond19 : Respond {
    std::vector<Shared<Data5>> Skills;
};
