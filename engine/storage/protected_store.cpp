/*
 * Sends each secret to the keyring or to the preferences, a choice made once for the whole run.
 * Until Preferences has a folder, Get is empty and Set does nothing. Failures are logged rather
 * than thrown.
 */
#include "engine/storage/protected_store.h"

#include "engine/log/log.h"
#include "engine/storage/keyring.h"
#include "engine/storage/preferences.h"

namespace {

bool UsesKeyring() {
    // Filled by the first call, so the probe and its line in the log come once.
    static const bool isThere = [] {
        const bool found = Keyring::IsThere();
        LogInfo(found ? "passwords are kept in the keyring of the desktop"
                      : "there is no keyring: passwords are kept among the preferences");
        return found;
    }();
    return isThere;
}

}  // namespace

std::string ProtectedStore::Get(const std::string& name) {
    const auto& folder = Preferences::Folder();
    if (folder.empty()) return {};
    try {
        return UsesKeyring() ? Keyring::Get(folder, name) : Preferences::Get(name);
    } catch (...) {
        LogException("reading a password");
        return {};
    }
}

void ProtectedStore::Set(const std::string& name, const std::string& secret) {
    const auto& folder = Preferences::Folder();
    // An unchanged secret is not written again.
    if (folder.empty() || Get(name) == secret) return;
    try {
        if (UsesKeyring()) return Keyring::Set(folder, name, secret);
        // This reaches the disk only with the next Preferences::Flush.
        Preferences::Set(name, secret);
    } catch (...) {
        LogException("keeping a password");
    }
}
