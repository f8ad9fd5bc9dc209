/*
 * Brings up the lobby's interface with four made-up heroes and takes it down again, for benchmarks
 * that need a player without a server. EnterLobby comes after Window::Open, and LeaveLobby before
 * Window::Close. LeaveLobby also clears the heroes and the player from static data, or a second
 * EnterLobby would add its four to the old ones.
 */
#pragma once

#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/object/object.h"
#include "engine/object/world.h"
#include "game/core/addressable_manager.h"
#include "game/core/save_load_data.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/game_popup.h"

inline Shared<CharacterRecord> MakeCharacter(int number) {
    auto character = Share<CharacterRecord>();
    character->CID = static_cast<std::uint8_t>(number % 3 + 1);
    character->AV->SAI = 100001 + number % 6;
    // Pairs of item and slot. The first item depends on the number: 3 gives 5 * 3 % 40 + 1 = 16,
    // and after eight numbers it repeats. Item 86 fills two slots.
    for (const auto& [item, slot] : {std::pair{5 * number % 40 + 1, 1}, {61, 10}, {86, 11}, {86, 12}}) {
        const auto worn = Share<ItemRecord>();
        worn->ResourceAssetId = item;
        worn->PK = slot;
        worn->IsWeapon = slot < 10;
        character->WE.push_back(worn);
    }
    return character;
}

/// The interface of a player with four heroes, and no screen yet. It needs a window.
inline void EnterLobby() {
    GameData::LoadAssets();
    Scene::Load("ui/Interface.prefab");
    Application::RunFrame(0.02f);
    Object::Create("Session")->Add<NetworkManager>();
    ReconnectPopup::IsReconnecting = true;  // there is no server to miss
    auto& heroes = SaveLoadData::Data.CharacterData;
    for (int i = 1; i <= 4; ++i) heroes.push_back(MakeCharacter(i));
    NetworkManager::PlayerData = heroes.front();
    for (int i = 0; i < 3; ++i) Application::RunFrame(0.02f);
}

inline void LeaveLobby() {
    GamePopup::CloseAll(false);
    World::Empty(World::Scene());
    NetworkManager::PlayerData = nullptr;
    SaveLoadData::Data.CharacterData.clear();
    AddressableManager::ReleaseAllAssets();
    ReconnectPopup::IsReconnecting = false;
}
