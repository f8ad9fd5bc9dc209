#pragma once

#include "engine/data/ordered_map.h"

/// What belongs to one installation of the servers and stands in no source: where they are, and the keys of
/// the files that they send enciphered. game-server makes the file; the environment variable
/// BOLTYARD_DEPLOYMENT names it.
struct Deployment {
    /// Read once. Throws when there is no such file.
    static const Deployment& Get();

    /// Whether a network of this device leads to the servers, which may be down all the same.
    static bool IsReachable();

    /// By the name of its setting: "skillDataEncryptKey". Throws when there is none.
    const std::string& Key(const std::string& name) const { return Keys.at(name); }

    std::string ServiceAddress;      // the record "config" of the remote configuration is at /service/config
    std::string remoteConfigBackup;  // the same record, for when the service does not answer again and again
    std::string ProfilePictureAddress;  // of the social network; empty: there is none
    bool HasProviderStandIns = false;   // for developers: whoever links an account is taken at his word
    OrderedMap<std::string, std::string> Keys;
};
