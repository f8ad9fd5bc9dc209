#include "game/devtools/trial_match.h"

#include "engine/data/content_file.h"
#include "game/common/cipher_utility.h"
#include "game/core/user_setting_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "rules/bots.h"
#include "rules/combat.h"
#include "rules/game_modes.h"

COMPONENT(TrialMatch, playerClass, mode, level, mapIndex)

namespace {

const Catalogue& Everything() {
    static const Catalogue catalogue;
    return catalogue;
}

Shared<CharacterRecord> MakePlayer(ClassType playerClass, int level) {
    const int classId = static_cast<int>(playerClass);
    const auto player = Share(CharacterRecord(static_cast<std::uint8_t>(classId)));
    const auto& stats = *Everything().classes.at(playerClass);
    player->N = "You";
    player->HP = static_cast<std::int16_t>(stats.Health);
    player->E = GameData::ExpCharacterDatas.at(level - 1);
    player->RS = RemoteConfigManager::Config->CRS.at(classId - 1);
    player->RO = spinSpeed;
    player->AV->SAI = FirstLookOf(classId, 0);
    for (const int kind : stats.StartItems) {
        const auto& known = Everything().items.at(kind);
        const auto item = player->WE.emplace_back(OfLevel(Everything(), known, level)->MakeCopy());
        item->PIID = item->PK = static_cast<int>(player->WE.size());
        item->UN = item->TU = 10;
    }
    for (const int skill : GameData::ClassDatas.at(classId)->skillIds)
        player->SE.push_back(
            Share(SkillRecord{.SID = skill, .LV = 1, .PK = static_cast<int>(player->SE.size())}));
    player->Initialize();
    return player;
}

/// What the server would tell of the room.
void MeetPlayers(GameMode mode) {
    const auto& local = *NetworkManager::PlayerData;
    auto room = MakeBotRoom(Everything(), *RemoteConfigManager::Config,
                            Share(RoomPlayerRecord{.N = local.N, .CID = local.CID, .HP = local.HP}),
                            local.CurrentCharacterLevel, mode, 1);
    room.T = NetworkManager::GetServerTime().ToIso();
    room.S = RoomState::Playing;
    room.Uuid = CipherUtility::RandomString(16);  // or it would go on with the scores of the last trial
    room.SC = ScoringOf(mode, *RemoteConfigManager::Config).StartText();
    auto& session = *NetworkManager::Instance;
    session.DispatchMessage(NetworkKey::Room, ToJson(room));

    const auto weapons = Share<ItemKindsReply>();
    for (const auto& [id, item] : Everything().items) weapons->LI.push_back(item);
    for (const auto& [name, player] : session.PlayersInRoom) {
        if (player->IsBot) player->GetDataAllWeaponDone(true, weapons);
    }
}

}  // namespace

void TrialMatch::Prepare(ClassType playerClass, GameMode mode, int level) {
    AppState::HasServer = false;
    RemoteConfigManager::Config =
        RemoteConfigManager::ReadConfig(ReadContent("tables/remote_config.json"), "");
    RemoteConfigManager::Config->LGT = 0;
    GameData::LoadAssets();
    for (const auto& table : GameData::DownloadedTables) table.parse(PublishedTable(table.file));
    GameData::IsInitialized = DataLoadState::Success;
    UserSettingManager::Current->IsTutorialIngameDone = true;  // its texts are not loaded
    NetworkManager::PlayerData = MakePlayer(playerClass, level);
    NetworkManager::RebuildWeaponFireStats();
    MeetPlayers(mode);
    GameManager::CurrentGameMode = mode;
    GameManager::MapIndex = 0;
}

void TrialMatch::OnStarted() {
    if (const auto last = NetworkManager::PlayerData) {  // the same again
        playerClass = static_cast<ClassType>(last->CID);
        level = last->CurrentCharacterLevel;
        mode = GameManager::CurrentGameMode;
    }
    Prepare(playerClass, mode, level);
    GameManager::MapIndex = lastMap = mapIndex;
    GameData::SceneReferences[SceneNames::MainMenu] = "scenes/NextTrial.scene";
    GameData::LoadGameplayData({});
    ChangeSceneManager::Instance->ChangeScene({
        .target = SceneType::Gameplay,
        .sceneNames = {GameData::GameModeDatas.at(mode)->mapNames.at(mapIndex), SceneNames::Gameplay},
        .onSceneLoaded = &TrialMatch::EnterMap,
        .onChangeSceneDone = {GameManager::Instance, &GameManager::OnMatchSceneReady},
        .fadeIn = false,
    });
}

void TrialMatch::EnterMap() {
    std::array<int, 3> taken{};  // by team
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        const auto place = MapInfo::Instance->GetSpawnPoint(player->TI, taken.at(player->TI)++);
        NetworkManager::Instance->SpawnPositions[name] = Share(PlayerSpawnedNews{
            .HP = player->HP, .Position = place->Position(), .Rotation = ToAngles(place->Rotation())});
    }
}
