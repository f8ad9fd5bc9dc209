/*
 * Keeps the settings of each character in step between the save record and the config server, and
 * makes one of them Current. A login starts the downloads, and choosing a character leads through
 * LoadCharacterSetting to MakeCurrent. Changes go through SaveIfChanged to SaveCharacterSetting. A
 * record without LastUpdateTime holds defaults that stand in for an unanswered request, and it is
 * never uploaded. UnsentSettings names the characters with changes the server has not confirmed.
 * The methods wait in the middle, so they check again afterwards whether their character is still
 * the right one.
 */
#include "game/core/user_setting_manager.h"

#include <set>

#include "engine/data/format.h"
#include "engine/data/json.h"
#include "engine/device/microphone_permission.h"
#include "engine/net/http.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/core/session_data.h"
#include "game/data/character_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/sign_in_records.h"

COMPONENT(UserSettingManager)

namespace {

// Characters whose settings are on their way.
std::set<std::int64_t> downloading;

/// Else they are defaults, because the server did not answer.
bool IsRead(const UserSettingData& record) { return record.LastUpdateTime != DateTime(); }

struct Download {
    bool succeeded = false;
    Shared<UserSettingData> record;  // none: the server has no copy
};

// The id stays in the downloading set from the request to the reply, which lets other methods wait
// or skip. The tag is taken by value because the text must outlive the wait.
Task<Download> Fetch(std::int64_t id, std::string failureTag) {
    downloading.insert(id);
    const auto asking = Http::Get(Format("{0}/config/setting/{1}", SessionData::ConfigServerUrl, id));
    const auto reply = co_await asking;
    downloading.erase(id);
    Download download;
    try {
        if (!reply.Succeeded()) throw std::runtime_error(reply.error);
        const auto respond = FromJson<Respond>(reply.body);
        download.succeeded = respond.EC == 0;  // also with a copy that nobody can read
        if (download.succeeded && !respond.EM.empty())
            download.record = Share(FromJson<UserSettingData>(respond.EM));
    } catch (const std::exception& error) {
        FirebaseManager::LogError(failureTag, Format("id: {0} - error: {1}", id, error.what()));
    }
    co_return download;
}

// A failed request, an error code and an unreadable reply all give false, and the character then
// stays marked as unsent.
Task<bool> Upload(std::int64_t id, std::string json) {
    const auto asking = Http::Post(SessionData::ConfigServerUrl + "/config/save_setting",
                                   {{"PID", std::to_string(id)}, {"ST", json}});
    const auto reply = co_await asking;
    try {
        co_return reply.Succeeded() && FromJson<Respond>(reply.body).EC == 0;
    } catch (const std::exception&) {
        co_return false;  // the next save tries again
    }
}

bool IsKnown(std::int64_t id) {
    const auto& settings = SaveLoadData::Data.SettingOfCharacter;
    const auto found = settings.find(id);
    return found != settings.end() && IsRead(*found->second);
}

bool IsUnsent(std::int64_t id) { return std::ranges::count(SaveLoadData::Data.UnsentSettings, id) > 0; }

void MarkUnsent(std::int64_t id, bool isUnsent) {
    auto& all = SaveLoadData::Data.UnsentSettings;
    // Removing first keeps each id in the list at most once, however often it is marked.
    std::erase(all, id);
    if (isUnsent) all.push_back(id);
}

/// Takes over the server's copy, if there is one. What the player has changed while defaults stood in for it
/// holds.
void Take(std::int64_t id, const Shared<UserSettingData>& copy) {
    auto& record = SaveLoadData::Data.SettingOfCharacter[id];
    if (!record) record = Share<UserSettingData>();
    // Copied before the server's values overwrite the record in place. The object itself stays the
    // same, so others who hold it see the new values.
    auto played = *record;
    if (copy) *record = *copy;
    record->PlayerId = id;
    record->LastUpdateTime = DateTime::UtcNow();
    // A record that was already read is simply replaced by the copy. Only defaults that stood in
    // for it are merged field by field below.
    if (IsRead(played)) return;

    // The id is given to the defaults as well, so that it does not count as something the player
    // has changed.
    const UserSettingData defaults{.PlayerId = played.PlayerId};
    const bool hasChosenLayout =
        played.LayoutType != defaults.LayoutType || played.SwitchItemType != defaults.SwitchItemType;
    if (!hasChosenLayout) played.GameplayUiElementDefault.clear();  // a match has filled it
    // The higher count wins: 1 here and 3 on the server give 3, which the loop then copies back.
    played.CountFinishMatch = std::max(played.CountFinishMatch, record->CountFinishMatch);
    for (const auto& field : MembersOf<UserSettingData>().Fields()) {
        const auto text = [&](const UserSettingData& data) {
            return ToJson(*field.type, field.In(&data), JsonForm::Full);
        };
        // A value equal to the default counts as untouched, and the server's holds. If the music
        // was turned down to 0.4 here and the server says 0.8, 0.4 stays and the character is
        // marked for upload.
        if (text(played) == text(defaults)) continue;
        field.type->copy(field.In(record.get()), field.In(&played));
        MarkUnsent(id, true);
    }
}

/// Whoever plays on with another hero of his is not taught once more what he knows.
void CopyLessons(UserSettingData& hero, const UserSettingData& last) {
    const auto& heroes = SaveLoadData::Data.CharacterData;
    // Current may still belong to another account; then its lessons say nothing about this player,
    // and none are copied.
    if (std::ranges::none_of(heroes, [&](const auto& each) { return each->Id == last.PlayerId; })) return;
    hero.CountFinishMatch = last.CountFinishMatch;
    hero.IsTutorialIngameDone = last.IsTutorialIngameDone;
    hero.IsTutorialLobbyAutoMatchDone = last.IsTutorialLobbyAutoMatchDone;
    hero.IsTutorialEnhanceDone = last.IsTutorialEnhanceDone;
    hero.IsTutorialInventoryDone = last.IsTutorialInventoryDone;
    hero.IsTutorialVarnokRoadDone = last.IsTutorialVarnokRoadDone;
    hero.IsTutorialWeaponExpireDone = last.IsTutorialWeaponExpireDone;
    hero.IsTutorialWpSkin = last.IsTutorialWpSkin;
}

}  // namespace

void UserSettingManager::OnCreated() {
    // A second instance removes itself and leaves the first one, with its state, in charge.
    if (Instance) return object->Destroy();
    object->KeepAcrossScenes();
    Instance = this;
    downloading.clear();  // the last one may have ended before its downloads
}

Routine UserSettingManager::WaitForGameData() {
    co_await Until([] { return AppState::GameDataLoadState == DataLoadState::Success; });
    // Set before the listeners are added, so the first character chosen is not taken for one that
    // is already loaded.
    LoadedCharacterId = noCharacter;
    SessionData::Current->AddMessageListener(NetworkKey::Login, {this, &UserSettingManager::OnLoginReply});
    SessionData::Current->AddMessageListener(NetworkKey::SelectCharacter,
                                             {this, &UserSettingManager::OnCharacterSelected});
}

void UserSettingManager::OnLoginReply(int, const std::string& json) {
    if (FromJson<Respond>(json).EC == 0 && !SaveLoadData::Data.CharacterData.empty())
        LoadAllCharacterSettings();
}

void UserSettingManager::OnCharacterSelected(int code, const std::string& json) {
    // Code 0 is the direct call from LoadAllCharacterSettings, which has no JSON to parse. A real
    // message must be a successful selection.
    if (code != 0 && (code != NetworkKey::SelectCharacter || FromJson<Respond>(json).EC != 0)) return;
    if (!SessionData::PlayerData) return;
    FirebaseManager::SetCrashUserId();
    LoadCharacterSetting(SessionData::PlayerData->Id);
}

// All of them once a day, else only those that are missing. What the server had not got when the program
// ended goes there first. The lobby needs those of the character in play, who waits for no other.
Routine UserSettingManager::LoadAllCharacterSettings() {
    auto& data = SaveLoadData::Data;
    const auto now = SessionData::GetServerTime();
    DateTime last;
    // A stored date that cannot be read counts as never fetched.
    const bool all = !CommonUtils::TryParseDate(data.LastDateUserGetSettingDataFromServer, last) ||
                     (now - last).TotalDays() >= 1;
    if (all) {
        // Midnight is stored rather than the moment, so the day ends with the server's date:
        // fetched at 23:00, it is due again at 00:30, as 24.5 hours have passed since the stored
        // time.
        data.LastDateUserGetSettingDataFromServer =
            CommonUtils::FormatDate(now.Date(), "yyyy-MM-dd HH:mm:ss");
    }
    // A copy, because the list may change during the waits and because LastCharacterPlay is an
    // index into the original order.
    auto characters = data.CharacterData;
    const auto isInPlay = [](const auto& character) { return character == SessionData::PlayerData; };
    std::ranges::stable_partition(characters, isInPlay);
    for (const auto& character : characters) {
        const auto id = character->Id;
        // Current and its entry stay one record, also when the player has signed out and in again.
        if (id == LoadedCharacterId) data.SettingOfCharacter[id] = Current;
        if (id == LoadedCharacterId || downloading.contains(id)) continue;
        // Local changes go up instead of the server's copy coming down, since Take would overwrite
        // a known record. The loop does not wait for the upload.
        if (IsKnown(id) && IsUnsent(id)) {
            SaveCharacterSetting(id, data.SettingOfCharacter[id]);
            continue;
        }
        if (!all && IsKnown(id)) continue;
        // Starts the character in play before waiting for another one. Repeating it per round does
        // no harm: LoadCharacterSetting ends early once that character is loaded.
        if (!isInPlay(character)) OnCharacterSelected(0, "");
        const auto fetching = Fetch(id, "Load All User Setting Data Error");
        const auto download = co_await fetching;
        // Asked again after the wait: the character may have become Current meanwhile, and its
        // live settings must not be overwritten.
        if (id != LoadedCharacterId && download.succeeded) Take(id, download.record);
    }
    // Needed when the loop never reached the call above, as with a single character or with
    // nothing to fetch.
    OnCharacterSelected(0, "");
}

Routine UserSettingManager::LoadCharacterSetting(std::int64_t characterId) {
    wantedCharacterId_ = characterId;
    // Waits for a download that is already running instead of starting a second one for the same
    // character.
    co_await Until([characterId] { return !downloading.contains(characterId); });
    if (characterId == LoadedCharacterId) co_return;
    auto& settings = SaveLoadData::Data.SettingOfCharacter;
    if (!IsKnown(characterId)) {
        const auto fetching = Fetch(characterId, "Load User Setting Data Error");
        const auto download = co_await fetching;
        // Must be read before Take, which creates the entry. An existing entry means that the
        // player has already used these settings here.
        const bool isNew = !settings.contains(characterId);
        if (download.succeeded) Take(characterId, download.record);
        auto& record = settings[characterId];
        if (!record) record = Share<UserSettingData>();
        // When switching characters, the volume and voice settings in use carry on, even over
        // those of the server's copy.
        if (download.record && LoadedCharacterId != noCharacter) record->CopySoundFrom(*Current);
        // Only a character unknown both to the server and to this device starts from the current
        // settings. After a failed request nothing is inherited, as a copy may exist.
        if (download.succeeded && !download.record && isNew) {
            record->CopyControlsFrom(*Current);
            record->GraphicQuality = Current->GraphicQuality;  // what the phone can show
            record->PostProcessing = Current->PostProcessing;
            CopyLessons(*record, *Current);
            record->GameplayUiElementDefault = Current->GameplayUiElementDefault;  // where they lie
            // Dated back by the whole upload interval, so the first change finds it elapsed and
            // goes up without delay.
            record->LastUpdateTime =
                DateTime::UtcNow() - TimeSpan::FromSeconds(RemoteConfigManager::Config->MTSUSTS);
        }
    }
    if (characterId != wantedCharacterId_) co_return;  // the player has chosen another one meanwhile

    // Must come before the switch: it sends the changes of the character that is about to leave
    // Current, without regard to the interval.
    SaveIfChanged(1);
    MakeCurrent(characterId);
    if (!IsKnown(characterId)) ReadLater(characterId);
}

void UserSettingManager::MakeCurrent(std::int64_t characterId) {
    // Current and the map entry share one object, so whatever a screen changes in Current is also
    // in the next save.
    Current = SaveLoadData::Data.SettingOfCharacter[characterId];
    LoadedCharacterId = characterId;
    Current->PlayerId = characterId;
    if (!MicrophonePermission::isGranted()) Current->VoiceChat = UserSettingData::VoiceChat_Off;
    if (SessionData::PlayerData && SessionData::PlayerData->E < 1) Current->TotalGamePlayed = 1;
    // Taken after the adjustments above, so that they alone do not count as a change. The empty
    // text never equals the JSON, so unsent settings go up with the next save that is due.
    LastSavedJson = IsUnsent(characterId) ? "" : ToJson(*Current);
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
}

/// Asks again for what the server did not tell, while the player uses the defaults.
Routine UserSettingManager::ReadLater(std::int64_t characterId) {
    // Ends when another character is loaded or the settings have been read, also if that happened
    // elsewhere. A failed attempt comes back here and pauses again.
    while (characterId == LoadedCharacterId && !IsKnown(characterId)) {
        constexpr float pause = 10;  // seconds
        co_await Seconds(pause);
        const auto fetching = Fetch(characterId, "Load User Setting Data Error");
        const auto download = co_await fetching;
        co_await Until([] { return !AppState::AreSettingsOpen; });  // or the panel would write over it
        if (!download.succeeded || characterId != LoadedCharacterId || IsKnown(characterId)) continue;
        Take(characterId, download.record);
        MakeCurrent(characterId);
        // Sends what Take kept of the player's changes; it does nothing if the server's copy was
        // taken over unchanged.
        SaveIfChanged(1);
    }
}

void UserSettingManager::SaveIfChanged(int force) {
    const auto id = Current->PlayerId;
    if (id <= 0 || !IsRead(*Current) || ToJson(*Current) == LastSavedJson) return;
    // Marked even if the upload has to wait, so the change is known as unsent after a restart.
    // With an interval of 60 seconds, a change 20 seconds after the last upload is only marked; a
    // later call sends it, or a nonzero force at once.
    MarkUnsent(id, true);
    const auto since = (DateTime::UtcNow() - Current->LastUpdateTime).TotalSeconds();
    if (force != 0 || since >= RemoteConfigManager::Config->MTSUSTS) SaveCharacterSetting(id, Current);
}

// Takes the record by shared pointer, which keeps it alive through the upload even if Current
// moves on.
Task<> UserSettingManager::SaveCharacterSetting(std::int64_t characterId, Shared<UserSettingData> record) {
    if (characterId <= 0 || !IsRead(*record)) co_return;
    MarkUnsent(characterId, true);
    const auto json = ToJson(*record);
    const auto uploading = Upload(characterId, json);
    if (!co_await uploading) co_return;
    // Remembers the text that was sent, not the present state, so edits made during the upload
    // still show as changes. Another character's upload must not touch it.
    if (record == Current) LastSavedJson = json;
    record->LastUpdateTime = DateTime::UtcNow();
    // The mark stays if the record no longer matches what was sent.
    MarkUnsent(characterId, ToJson(*record) != json);
}

void UserSettingManager::SaveLayout(std::vector<GameplayUiElementData> layout) {
    Current->GameplayUiElementData = std::move(layout);
    // Force is 0, so the layout is written to the device now but goes to the server only if the
    // interval has passed.
    SaveLoadData::Save(0);
    GameEventHub::Trigger(GameEvent::Gameplay_Ui_Element_Changed);
}

void UserSettingManager::SetDefaultLayout(std::vector<GameplayUiElementData> layout) {
    // Only changes the record in memory; the next save writes it.
    Current->GameplayUiElementDefault = std::move(layout);
    GameEventHub::Trigger(GameEvent::Gameplay_Ui_Element_Default_Changed);
}
