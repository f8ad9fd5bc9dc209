/*
 * Sends what the player asks for around a room and a match, and clears the local state of the
 * room. Some requests first remember what they asked, such as requestedTeamId, because the reply
 * is handled using that value. LeaveRoom clears the state before anything is sent, and may ask for
 * the inventory afterwards. RequestItemDetail can answer from its cache without the server.
 */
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
    const SignInRequest request{.PID = identity.playerId, .N = identity.name};
    // The login type itself serves as the message key, so every kind of login shares one request
    // and one reply type.
    SendDataToServer(MessageKey<SignInRequest, SignInReply>{loginType}, request, handler, 10, 1);
}

void NetworkManager::SelectCharacter(const std::string& name, const NetworkMessageHandler& handler) {
    selectedCharacterName = name;
    SendDataToServer(NetworkKey::SelectCharacter, SelectCharacterRequest{.N = name}, handler, 5, 1);
}

void NetworkManager::ChangeTeam(int teamId, const NetworkMessageHandler& handler) {
    requestedTeamId = teamId;
    SendDataToServer(NetworkKey::ChangeTeam, ChangeTeamRequest{.TI = teamId}, handler, 5, 1);
}

/// Of each kind that the hero has taken into a match: what he owned then without what is left.
static OrderedMap<int, int> UsedBy(Data2& hero) {
    OrderedMap<int, int> used;
    const auto& stacks = hero.InventoryItemDatas[InventoryTab::Items];
    for (const auto& item : hero.WE) {
        if (!stacks || item->MainItemType != MainItemType::Items) continue;
        int units = -item->TU;
        for (const auto& stack : *stacks) units += stack->SIID == item->SIID ? stack->UN : 0;
        if (units > 0) used[item->SIID] = units;
    }
    return used;
}

void NetworkManager::LeaveRoom(std::int16_t leaveType, const NetworkMessageHandler& handler) {
    // Comes first for two reasons: it clears leftMatchByChoice, which is set just below, and it
    // turns UseFakeServer off, without which Send could hand the leave to the substitute.
    ResetRoomState();
    const bool tellsWhy = RemoteConfigManager::Config->IAPU;
    leftMatchByChoice = tellsWhy && leaveType == LeaveRoomRequest::LeaveRoomType_PlayerLeave;
    // With IAPU off the server is told LoadDataGameplayFailed, whatever the real reason was. The
    // check for an early leave below still uses the real one.
    LeaveRoomRequest request{.L = tellsWhy ? leaveType
                                           : LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed};
    if (PlayerData) request.U = UsedBy(*PlayerData);
    const bool isEarly = leaveType == LeaveRoomRequest::LeaveRoomType_PlayerLeave ||
                         leaveType == LeaveRoomRequest::LeaveRoomType_KickAfk;
    const bool hasFought = SceneState::CurrentSceneType == SceneType::Gameplay;  // and used things up
    if (IsConnected()) ++leavesUnderWay;  // else nobody answers, and all news of the next room would be lost
    SendDataToServer(NetworkKey::LeaveRoom, request, handler, 5, 1);
    const bool hasCost = isEarly || hasFought || !request.U.empty();
    // Asked after the leave, so that the request follows the list of used items. No handler is
    // given, but SendJsonToServer puts in an empty one for this key so that the reply is waited
    // for.
    if (hasCost) SendDataToServer(NetworkKey::Inventory, nullptr, {}, 5, 1);
}

void NetworkManager::RequestSpawnInfo(const NetworkMessageHandler& handler, float timeoutSeconds) {
    SendDataToServer(NetworkKey::SpawnInfo, nullptr, handler, timeoutSeconds, 1);
}

// Also true for a request that was sent without a handler, since SendJsonToServer keeps those of
// this key pending.
bool NetworkManager::IsSpawnRequested() const { return IsAsked(NetworkKey::SpawnInfo, ""); }

void NetworkManager::RequestPlayerInfo(const std::string& name, const NetworkMessageHandler& handler) {
    SendDataToServer(NetworkKey::PlayerInfo, PlayerInfoRequest{.N = name}, handler, 5, 1);
}

void NetworkManager::SendBulletHitObstacle(int bulletId, const std::string& hitPoint, const std::string& pa,
                                           std::uint8_t b, const NetworkMessageHandler& handler) {
    const BulletHitObstacleRequest request{.I = bulletId, .PA = pa, .SP = hitPoint, .B = b};
    SendDataToServer(NetworkKey::BulletHitObstacle, request, handler, 5, 1);
}

void NetworkManager::UseSkill(int skillId, const NetworkMessageHandler& handler) {
    // The id travels as one byte, so it must lie between 0 and 255; 256 would be sent as 0.
    const UseSkillRequest request{.K = static_cast<std::uint8_t>(skillId)};
    SendDataToServer(NetworkKey::UseSkill, request, handler, 5, 1);
}

void NetworkManager::RequestItemDetail(const Shared<ItemRecord>& item, const NetworkMessageHandler& handler) {
    // Stays -1 for details that are not to be tied to a kind of item, so that the id of an earlier
    // request does not linger.
    requestedItemSiid = -1;
    // A ring of level 0 may be answered from the cache, but one of level 1 or more is asked for
    // every time.
    const bool changes = item->MainItemType == MainItemType::Rings && item->CurrentEnhanceLevel >= 1;
    if (!changes) {
        const auto known = itemDetailCache.find(item->SIID);
        // The cache is keyed by SIID, so the PIID must match too. Another piece of the same kind
        // goes to the server.
        if (known != itemDetailCache.end() && known->second->PIID == item->PIID) {
            const auto detail = Share<ItemDetailReply>();
            detail->Ide = known->second;
            // Handlers read the detail from this field, so the cached one is put there just for
            // the call, and the earlier reply is restored afterwards. The handler runs before this
            // method returns.
            const auto outer = std::exchange(ItemDetailRespondData, detail);
            handler(NetworkKey::ItemDetail, 0, "");
            ItemDetailRespondData = outer;
            return;
        }
        requestedItemSiid = item->SIID;
    }
    const auto key = item->ISS ? NetworkKey::SharedItemDetail : NetworkKey::ItemDetail;
    SendDataToServer(key, ItemDetailRequest{.Id = item->PIID}, handler, 5, 1);
}

// Runs when a room is left, when matchmaking answers and before each new room record is taken, so
// it must leave nothing of the old room behind.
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
    // PlayerData outlives the cleared map, so its host flag has to be reset separately.
    if (PlayerData) PlayerData->IsHost = false;
    UseFakeServer = false;
    if (serverFake) serverFake->ResetState();
    AppState::MapIndex = -1;
}
