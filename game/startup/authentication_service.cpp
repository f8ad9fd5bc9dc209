#include "game/startup/authentication_service.h"

#include "engine/storage/protected_store.h"
#include "game/common/cipher_utility.h"

void AuthenticationService::SwitchProfile(const std::string& name) {
    if (name == profile) return;
    profile = name;
    playerId.clear();
}

void AuthenticationService::SignInAnonymously() {
    constexpr int idLength = 28;
    playerId = ProtectedStore::Get(profile);
    if (!playerId.empty()) return;
    playerId = CipherUtility::RandomString(idLength);
    ProtectedStore::Set(profile, playerId);
}

void AuthenticationService::DeleteAccount() {
    ProtectedStore::Set(profile, "");
    playerId.clear();
}
