#include "engine/storage/protected_store.h"

#include "engine/log/log.h"
#include "engine/storage/keyring.h"
#include "engine/storage/preferences.h"
#include "engine/storage/text_file.h"

namespace {

std::string File() { return Preferences::Folder() + "/protected.json"; }

bool UsesKeyring() {
    static const bool isThere = [] {
        const bool found = Keyring::IsThere();
        LogInfo(found ? "passwords are kept in the keyring of the desktop"
                      : "there is no keyring: passwords are kept in a file that only its owner can read");
        return found;
    }();
    return isThere;
}

}  // namespace

std::string ProtectedStore::Get(const std::string& name) {
    const auto& folder = Preferences::Folder();
    if (folder.empty()) return {};
    try {
        return UsesKeyring() ? Keyring::Get(folder, name) : ReadTexts(File())[name];
    } catch (...) {
        LogException("reading a password");
        return {};
    }
}

void ProtectedStore::Set(const std::string& name, const std::string& secret) {
    const auto& folder = Preferences::Folder();
    if (folder.empty() || Get(name) == secret) return;
    try {
        if (UsesKeyring()) return Keyring::Set(folder, name, secret);
        auto texts = ReadTexts(File());
        texts[name] = secret;
        WriteTexts(File(), texts);
    } catch (...) {
        LogException("keeping a password");
    }
}
