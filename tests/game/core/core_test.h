#pragma once

#include "engine/storage/preferences.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "tests/temporary_folder.h"
#include "tests/web_server.h"
#include "tests/world_test.h"

/// A new player on a new device, and a web server that stands in for all that the game downloads.
class CoreTest : public WorldTest {
protected:
    CoreTest() {
        setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);  // keep out of the developer's keyring
        Preferences::Open(folder.path);
        SaveLoadData::Load();
    }
    ~CoreTest() override {
        Preferences::Open("");
        SaveLoadData::Load();
        UserSettingManager::Current = Share<UserSettingData>();
        UserSettingManager::LoadedCharacterId = UserSettingManager::noCharacter;
        UserSettingManager::LastSavedJson.clear();
        LocalizeSystem::ParseSheet(LocalizeSystem::BuiltInSheet);
        LocalizeSystem::LoadState = DataLoadState::None;
        LocalizeSystem::CurrentLanguage = LanguageType::English;
    }

    // As after the program has ended and begun again.
    static void Restart() {
        Preferences::Open(Preferences::Folder());
        SaveLoadData::Load();
    }

    static Shared<CharacterRecord> Character(std::int64_t id, const std::string& name = "") {
        const auto character = Share<CharacterRecord>();
        character->Id = id;
        character->N = name;
        character->E = 100;
        return character;
    }

    template <class Condition>
    static void RunUntil(Condition condition) {
        while (!condition()) RunFrames(1, 0.001f);
    }

    const TemporaryFolder folder;
    WebServer web;
};
