#pragma once

#include "engine/crypto/rsa_key.h"
#include "engine/data/ordered_map.h"

/// Agrees with each device on the key that enciphers its messages.
class Handshakes {
public:
    Handshakes();

    /// What the server adds to the key.
    std::string Begin(const std::string& device, const std::string& token);
    /// Takes the device's secret, enciphered for this server; false: it cannot be read, or nothing was begun.
    bool Finish(const std::string& device, const std::string& secret);
    /// Empty when there is none.
    std::string KeyOf(const std::string& device) const;
    /// The same, and nobody gets it again: for another connection the device needs a new one.
    std::string TakeKey(const std::string& device);

    const std::string& PublicKey() const { return publicKey_; }  // XML

private:
    struct Entry {
        std::string begun, key;
    };

    RsaKey key_ = RsaKey::Make(2048);
    std::string publicKey_;
    OrderedMap<std::string, Entry> devices_;  // the oldest first
};
