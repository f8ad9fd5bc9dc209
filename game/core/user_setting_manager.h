#pragma once

#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/core/user_setting_data.h"

/// Keeps the settings of each character in step between memory, the save record and the config server.
/// Everybody reads and changes those of the character in play in Current.
class UserSettingManager : public Component {
public:
    static constexpr std::int64_t noCharacter = -100;

    static inline Ref<UserSettingManager> Instance;
    static inline Shared<UserSettingData> Current = Share<UserSettingData>();
    static inline std::int64_t LoadedCharacterId = noCharacter;
    static inline std::string LastSavedJson;  // of Current, as the server has it

    /// Uploads the current settings when they have changed; unless it is forced, not too often.
    static void SaveIfChanged(int force);
    static Task<> SaveCharacterSetting(std::int64_t characterId, Shared<UserSettingData> record);

    /// Takes over what the layout editor has made.
    static void SaveLayout(std::vector<GameplayUiElementData> layout);
    static void SetDefaultLayout(std::vector<GameplayUiElementData> layout);

    // Replies to messages 6 and 10
    void OnLoginReply(int code, const std::string& json);
    void OnCharacterSelected(int code, const std::string& json);

private:
    void OnCreated() override;
    void OnStarted() override { WaitForGameData(); }

    Routine WaitForGameData();
    Routine LoadAllCharacterSettings();
    Routine LoadCharacterSetting(std::int64_t characterId);
    static void MakeCurrent(std::int64_t characterId);
    Routine ReadLater(std::int64_t characterId);

    std::int64_t wantedCharacterId_ = noCharacter;
};
