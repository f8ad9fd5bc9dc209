#include "game/core/app_state.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/data/sign_in_records.h"
#include "game/data/skill_records.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"

void NetworkManager::RequestAccountCredentials(int loginType, const NetworkMessageHandler& handler) {
    const auto identity = SessionHost::Instance->GetIdentity();
    const Request1 request{.PID = identity.playerId, .N = identity.name};
    SendDataToServer(MessageKey<Request1, Respond5>{loginType}, request, handler, 10, 1);
}

void NetworkManager::SelectCharacter(const std::string& name, const NetworkMessageHandler& handler) {
    selectedCharacterName = name;
    SendDataToServer(NetworkKey::SelectCharacter, Request15{.N = name}, handler, 5, 1);
}

void NetworkManager::ChangeTeam(int teamId, const NetworkMessageHandler& handler) {
    requestedTeamId = teamId;
    SendDataToServer(NetworkKey::ChangeTeam, Request27{.TI = teamId}, handler, 5, 1);
}

void NetworkManager::LeaveRoom(std::int16_t leaveType, const NetworkMessageHandler& handler) {
    ResetRoomState();
    const bool tellsWhy = RemoteConfigManager::Config->IAPU;
    leftMatchByChoice = tellsWhy && leaveType == Request30::LeaveRoomType_PlayerLeave;
    const Request30 request{.L = tellsWhy ? leaveType : Request30::LeaveRoomType_LoadDataGameplayFailed};
    const bool isEarly =
        leaveType == Request30::LeaveRoomType_PlayerLeave || leaveType == Request30::LeaveRoomType_KickAfk;
    if (isEarly && PlayerData) PlayerData->IsNeedCheckInventoryDataFromServer = true;  // it has its cost
    ++leavesUnderWay;
    SendDataToServer(NetworkKey::LeaveRoom, request, handler, 5, 1);
}

void NetworkManager::RequestSpawnInfo(const NetworkMessageHandler& handler, float timeoutSeconds) {
    SendDataToServer(NetworkKey::SpawnInfo, nullptr, handler, timeoutSeconds, 1);
}

bool NetworkManager::IsSpawnRequested() const { return IsAsked(NetworkKey::SpawnInfo, ""); }

void NetworkManager::RequestPlayerInfo(const std::string& name, const NetworkMessageHandler& handler) {
    SendDataToServer(NetworkKey::PlayerInfo, Request28{.N = name}, handler, 5, 1);
}

void NetworkManager::SendBulletHitObstacle(int bulletId, const std::string& hitPoint, const std::string& pa,
                                           std::uint8_t b, const NetworkMessageHandler& handler) {
    const Request33 request{.I = bulletId, .PA = pa, .SP = hitPoint, .B = b};
    SendDataToServer(NetworkKey::BulletHitObstacle, request, handler, 5, 1);
}

void NetworkManager::UseSkill(int skillId, const NetworkMessageHandler& handler) {
    const Request38 request{.K = static_cast<std::uint8_t>(skillId)};
    SendDataToServer(NetworkKey::UseSkill, request, handler, 5, 1);
}

void NetworkManager::RequestItemDetail(const Shared<Data3>& item, const NetworkMessageHandler& handler) {
    requestedItemSiid = -1;
    const bool changes = item->MainItemType == MainItemType::Rings && item->CurrentEnhanceLevel >= 1;
    if (!changes) {
        const auto known = itemDetailCache.find(item->SIID);
        if (known != itemDetailCache.end() && known->second->PIID == item->PIID) {
            const auto detail = Share<Respond25>();
            detail->Ide = known->second;
            const auto outer = std::exchange(ItemDetailRespondData, detail);
            handler(NetworkKey::ItemDetail, 0, "");
            ItemDetailRespondData = outer;
            return;
        }
        requestedItemSiid = item->SIID;
    }
    const auto key = item->ISS ? NetworkKey::SharedItemDetail : NetworkKey::ItemDetail;
    SendDataToServer(key, Request23{.Id = item->PIID}, handler, 5, 1);
}

void NetworkManager::ResetRoomState() {
    matchErrorSince = -1;
    matchErrorGraceSeconds = RemoteConfigManager::Config->TTRMI;
    leftMatchByChoice = false;
    MatchResultRespondData = nullptr;
    RoomInfoRespondData = nullptr;
    SpawnPositions.clear();
    PlayersInRoom.clear();
    MatchId = 0;
    CurrentRoomState = RoomState::None;
    BotCount = 0;
    if (PlayerData) PlayerData->IsHost = false;
    UseFakeServer = false;
    if (serverFake) serverFake->ResetState();
    AppState::MapIndex = -1;
}
