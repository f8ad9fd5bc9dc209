/*
 * Keeps the device's own record between runs: JSON in Base64 with a hash beside it in the
 * preferences, and four credentials apart from it in the protected store. Load replaces Data as a
 * whole, and a record that cannot be read becomes a default one. Save first turns the two maps of
 * per-character data into text fields, lets the setting manager note what is unsent, and then
 * writes everything. The other methods change only the record in memory, except CreateDefault,
 * which writes at once.
 */
#include "game/core/save_load_data.h"

#include "engine/crypto/crypto.h"
#include "engine/data/json.h"
#include "engine/data/record.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/preferences.h"
#include "engine/storage/protected_store.h"
#include "game/core/localize_system.h"
#include "game/core/session_data.h"
#include "game/core/user_setting_manager.h"

RECORD(IndicatorData, PlayerId, IsShowIndicatorVarnokRoad, IsShowIndicatorCharacter,
       IsShowIndicatorCharacterSkill, IsShowIndicatorCharacterGem, IsShowIndicatorGamemode,
       IsShowIndicatorGamemodeType, IsShowIndicatorInventory, IsShowIndicatorInventoryTab)
RECORD(SaveLoadData, DataVersion, ClearDataNextTimeLoginGame, LastLocalizeLinks, LocalizeTextDatas,
       IsAgreePrivacyPolicy, IsAgreeTermsOfService, IsAgreePolicy, CurrentLanguageType, IsLogOut,
       LastLoginType, LastPlayerId, LastFacebookId, LastFacebookName, LastGooglePlayId, LastGooglePlayName,
       LastGameCenterId, LastGameCenterName, LastAppleId, LastAppleName, IsSignedUpFriendService,
       GetFacebookFriendDone, FacebookFriendIds, LastUsername, CharacterData, LastCharacterPlay,
       LastCharacterNicknamePlay, LastCharacterLevel, LastIndexVarnokStarPassed, LastNumberItemInTab,
       TotalMatchInDay, HaveChatMessageNotRead, lastDateMonetizationShow, lastDateShowDailyLogin,
       lastDateCheckRankingLobby, lastRankRace, distancePreviousPointRace, distanceNextPointRace,
       IsAskMicPermissions, LastTimeSaveTotalGamePlayedPerClass, TotalGamePlayedPerClass, LastGameModePlay,
       LastGameModeFound, IndicatorDatas, IndicatorOfCharacter, LastDateUserGetSettingDataFromServer,
       UserSettingDatas, SettingOfCharacter, UnsentSettings, OldFriend, IsShowIndicatorNewFriend,
       OldFriendRequest, IsShowIndicatorNewFriendRequest)

namespace {

// The protected store keeps each under its name.
constexpr std::pair<const char*, std::string UnwrittenSaveData::*> credentials[] = {
    {"LastPassword", &UnwrittenSaveData::LastPassword},
    {"SessionGetByConfig", &UnwrittenSaveData::SessionGetByConfig},
    {"SessionGetByLogin", &UnwrittenSaveData::SessionGetByLogin},
    {"LastFacebookAccessToken", &UnwrittenSaveData::LastFacebookAccessToken},
};

// Runs for every version but the latest. Up to version 7 the single consent is derived from the
// two older ones, so both must have been given. Any older version also goes back to the built-in
// texts, and its links are forgotten with them.
void Migrate(SaveLoadData& data) {
    if (data.DataVersion <= 7) data.IsAgreePolicy = data.IsAgreePrivacyPolicy && data.IsAgreeTermsOfService;
    if (data.DataVersion < SaveLoadData::LatestDataVersion) {
        data.LocalizeTextDatas = {LocalizeSystem::BuiltInSheet};
        data.LastLocalizeLinks.clear();
    }
    data.DataVersion = SaveLoadData::LatestDataVersion;
}

template <class Map>
void ReadMap(const std::string& text, Map& map) {
    // An empty text gives an empty map; nothing that was in the map before survives.
    map.clear();
    if (!text.empty()) FromJson(text, map);
}

/// The start screen plays music before anybody has signed in.
void HearAsBefore(const SaveLoadData& data) {
    // The index is stored apart from the list and may no longer fit it, for example 0 with an
    // empty list.
    if (data.LastCharacterPlay < 0 || data.LastCharacterPlay >= std::ssize(data.CharacterData)) return;
    const auto settings = data.SettingOfCharacter.find(data.CharacterData[data.LastCharacterPlay]->Id);
    if (settings != data.SettingOfCharacter.end())
        UserSettingManager::Current->CopySoundFrom(*settings->second);
}

// Throws when the stored record is not as it was written.
SaveLoadData Read(const std::string& stored) {
    const auto json = FromBase64(stored);
    // The hash covers the decoded JSON, not the Base64 text, just as WriteToPrefs computes it. It
    // is checked before anything is parsed.
    if (Preferences::Get("save_record_hash") != SaveLoadData::ComputeHash(json))
        throw std::runtime_error("its hash does not fit");
    SaveLoadData data;
    FromJson(json, data);
    // The credentials are not in the field list of the record, so the JSON cannot bring them back.
    for (const auto& [name, field] : credentials) data.*field = ProtectedStore::Get(name);
    if (data.DataVersion != SaveLoadData::LatestDataVersion) Migrate(data);
    ReadMap(data.IndicatorDatas, data.IndicatorOfCharacter);
    ReadMap(data.UserSettingDatas, data.SettingOfCharacter);
    // This must come before the clearing below: it finds the character through CharacterData and
    // its settings through the map just read.
    HearAsBefore(data);
    if (data.ClearDataNextTimeLoginGame) data.ClearCharacterData();
    return data;
}

}  // namespace

SaveLoadData SaveLoadData::Data;

SaveLoadData::SaveLoadData() : LocalizeTextDatas{LocalizeSystem::BuiltInSheet} {}

void SaveLoadData::Load() {
    const auto stored = Preferences::Get("save_record");
    try {
        // A blank entry, as on the first start, gives defaults without a warning.
        Data = Trim(stored).empty() ? SaveLoadData() : Read(stored);
    } catch (const std::exception& error) {
        LogWarning(std::string("the save record counts as none: ") + error.what());
        Data = {};
    }
    // Holds for all three ways above: a shorter list is padded and a longer one cut, so indices 0
    // to 2 exist.
    Data.TotalGamePlayedPerClass.resize(3);
    if (!Data.GetFacebookFriendDone) Data.LastFacebookAccessToken.clear();
}

bool SaveLoadData::Save(int flag) {
    // WriteToPrefs does not refresh these two texts. Read fills the maps from them, so a change in
    // a map is lost on the next start unless it is put into text here.
    Data.IndicatorDatas = ToJson(Data.IndicatorOfCharacter, JsonForm::Indented);
    Data.UserSettingDatas = ToJson(Data.SettingOfCharacter, JsonForm::Indented);
    // Comes before the write because it may add the character to UnsentSettings, which belongs to
    // the stored record.
    UserSettingManager::SaveIfChanged(flag);
    return WriteToPrefs();
}

bool SaveLoadData::WriteToPrefs() {
    const auto json = ToJson(Data);
    for (const auto& [name, field] : credentials) ProtectedStore::Set(name, Data.*field);
    // Hash and record are two entries that must match. Whoever changes the JSON form has to keep
    // both computed from the same string.
    Preferences::Set("save_record_hash", ComputeHash(json));
    Preferences::Set("save_record", ToBase64(json));
    return Preferences::Flush();
}

std::string SaveLoadData::ComputeHash(std::string_view text) { return ToHex(Md5(text)); }

void SaveLoadData::CreateDefault() {
    Data = {};
    Data.CurrentLanguageType = LocalizeSystem::CurrentLanguage;
    WriteToPrefs();
}

void SaveLoadData::RecordPlayerProgress() {
    const auto player = SessionData::PlayerData;
    if (!player) return;
    OrderedMap<InventoryTab, int> counts;
    // A tab without a list counts as 0 items. The counts are stored as JSON text, and nothing is
    // written to the device until the next save.
    for (const auto& [tab, items] : player->InventoryItemDatas)
        counts[tab] = items ? static_cast<int>(items->size()) : 0;
    Data.LastCharacterLevel = player->CurrentCharacterLevel;
    Data.LastIndexVarnokStarPassed = player->IndexVarnokStarPassed;
    Data.LastNumberItemInTab = ToJson(counts, JsonForm::Indented);
}

// Makes the entry on first use, so asking about an unknown character adds it to the map and to the
// next save.
IndicatorData& SaveLoadData::Indicator(std::int64_t character) {
    auto& indicator = IndicatorOfCharacter[character];
    if (!indicator) indicator = Share(IndicatorData{.PlayerId = character});
    return *indicator;
}

void SaveLoadData::ResetOnLogout() {
    // A second call changes nothing while IsLogOut is still set. LastPassword and
    // SessionGetByConfig are left as they are.
    if (IsLogOut) return;
    IsLogOut = true;
    SessionGetByLogin.clear();
    LastFacebookAccessToken.clear();
    FacebookFriendIds.clear();
    GetFacebookFriendDone = false;
    LastCharacterLevel = -1;
    LastCharacterNicknamePlay.clear();
    LastCharacterPlay = 0;
    LastGameModePlay = LastGameModeFound = GameMode::RANDOM;
    IsShowIndicatorNewFriendRequest = false;
    IsShowIndicatorNewFriend = false;
    HaveChatMessageNotRead = false;
    lastDateShowDailyLogin.clear();
    lastRankRace = 0;  // the next account has its own place
}

void SaveLoadData::ClearCharacterData() {
    // The flag falls together with the data; otherwise each later Read would empty the list again.
    ClearDataNextTimeLoginGame = false;
    CharacterData.clear();
}
