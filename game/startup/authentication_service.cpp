/*
 * Holds who is signed in, as an id kept in the preferences under the profile's name, so the
 * profile has to be chosen before anybody signs in.
 */
#include "game/startup/authentication_service.h"

#include "engine/storage/preferences.h"
#include "game/common/cipher_utility.h"
#include "game/core/save_load_data.h"

void AuthenticationService::SwitchProfile(const std::string& name) {
    if (name == profile) return;
    profile = name;
    playerId.clear();
}

void AuthenticationService::SignInAnonymously() {
    constexpr int idLength = 28;
    playerId = Preferences::Get(profile);
    if (playerId.empty()) playerId = SaveLoadData::Data.LastPlayerId;  // older builds may have it there only
    if (playerId.empty()) playerId = CipherUtility::RandomString(idLength);
    // Written back even when just read, so that an id found in the save record moves here.
    Preferences::Set(profile, playerId);
}

void AuthenticationService::DeleteAccount() {
    Preferences::Set(profile, "");
    playerId.clear();
    links.clear();
}
