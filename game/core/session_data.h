#pragma once

#include "engine/data/ordered_map.h"
#include "game/data/account_records.h"
#include "game/data/friend_records.h"
#include "game/data/inventory_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"

/// Hears every message of a key: the key and the JSON.
using MessageListener = Callback<int, std::string>;

/// What the servers have told, and what time it is there. The NetworkManager talks to them.
class SessionData : public Component {
public:
    static inline Ref<SessionData> Current;

    // ---- The servers

    static inline std::string ServerDomainUrl;
    static inline std::string AssetBaseUrl;
    static inline std::string ConfigServerUrl;

    /// Takes the addresses from the remote configuration; false: it does not name the servers.
    static bool UpdateServerDomain();

    virtual void AddMessageListener(int key, const MessageListener& listener) = 0;

    // ---- Their clock

    static const DateTime unixEpoch;
    static DateTime GetServerTime();
    static double SecondsSince(DateTime moment);
    static float SecondsSinceUnixMs(double milliseconds);
    static DateTime UnixMsToDateTime(double milliseconds);

    // ---- The player

    static inline Shared<Data2> PlayerData;                                // the current character
    static OrderedMap<std::int64_t, WeaponFireStats> WeaponFireStatsById;  // of its weapons
    static void RebuildWeaponFireStats();
    std::int64_t UserId = 0;
    bool isKicked = false;                           // the account was opened on another device
    Shared<std::vector<Shared<Data3>>> SharedItems;  // of all characters; none until they are loaded
    DateTime PenanceEndTime;
    DateTime NextDayStartTime;
    int DailyLoginDay = 0;
    std::vector<int> DailyLoginReceivedDays;
    bool InventoryFullNotice = false;  // until a screen has told the player
    bool IsMailRefreshNeeded = false;  // something may have come that the mailbox does not know

    // ---- The room and its match

    RoomState CurrentRoomState = RoomState::None;
    OrderedMap<std::string, Shared<Data2>> PlayersInRoom;  // by name; the player's own entry is PlayerData
    int BotCount = 0;
    std::int64_t MatchId = 0;  // or that of the room
    DateTime MatchStartTime;
    int MatchDurationSeconds = 0;
    static inline std::string StartScoreText;                   // of both teams: "0-0"
    OrderedMap<std::string, Shared<Respond35>> SpawnPositions;  // by name

    // ---- The last reply or push of each kind. Look at EC first: it may have failed.

    Shared<Respond10> EnhanceRespondData;
    Shared<Respond21> VarnokRoadRewardRespondData;
    Shared<Respond12> GiftCodeRespondData;
    Shared<Respond13> FriendListRespondData;
    Shared<Respond68> ShopRespondData;
    Shared<Respond15> PurchaseRespondData;
    Shared<Respond81> DailyLoginRespondData;
    Shared<Respond82> DailyLoginRewardRespondData;
    Shared<Respond83> DailyQuestRespondData;
    Shared<Respond84> QuestRewardRespondData;
    Shared<Respond85> NewQuestRespondData;
    Shared<Respond90> RankingConfigRespondData;
    Shared<Respond87> PreviousRankRespondData;
    Shared<Respond88> RankingResultRespondData;
    Shared<Respond89> RankingListRespondData;
    Shared<Respond91> RaceConfigRespondData;
    Shared<Respond92> GetResultRaceRespondData;
    Shared<Respond93> RaceStandingsRespondData;
    Shared<Respond94> RaceRewardRespondData;
    Shared<Respond29> RoomInfoRespondData;  // none outside a room
    Shared<Respond77> RoomInvitationRespondData;
    Shared<Respond78> RoomListRespondData;
    Shared<Respond53> MatchResultRespondData;
    Shared<Respond41> ConsumableUseRespondData;
    Shared<Respond36> OtherPlayerMoveRespondData;
    Shared<Respond38> BulletHitObstacleRespondData;
    Shared<Respond37> PlayerHitRespondData;

    // These are there only while the handlers of the message run.
    Shared<Respond25> ItemDetailRespondData;
    Shared<Respond23> EquipmentRespondData;
    Shared<Respond8> MailContentRespondData;
    Shared<Respond54> ResultRewardRespondData;
    Shared<Respond20> StarPointRespondData;
    Shared<Respond14> FriendSearchRespondData;
    Shared<Respond16> BoxContentRespondData;
    Shared<Respond34> MatchCountdownRespondData;
    Shared<Respond55> SpawnInfoRespondData;
    Shared<Respond42> ItemUseRespondData;
    Shared<Respond56> UseSkillRespondData;
    Shared<Respond50> HealItemRespondData;
    Shared<Respond49> FallDamageRespondData;
    Shared<Respond43> HealSkillRespondData;
    Shared<Respond44> ShockWaveRespondData;
    Shared<Respond48> MachineHealPlayerRespondData;
    Shared<Respond39> MachineHealHitRespondData;
    Shared<Respond45> BuffRespondData;
    Shared<Respond46> MachineHealPositionRespondData;
    Shared<Respond51> ItemHealRespondData;
    Shared<Respond57> ShieldBuffRespondData;
    Shared<Respond58> GallopBuffRespondData;
    Shared<Respond59> TenacityBuffRespondData;
    Shared<Respond60> PoisonDebuffRespondData;
    Shared<Respond61> SnareRemovedRespondData;
    Shared<Respond47> SnarePositionRespondData;
    Shared<Respond62> ContentionScoreRespondData;
    Shared<Respond63> ContentionCaptureRespondData;
    Shared<Respond64> OccupyScoreRespondData;
    Shared<Respond65> OccupyFlagsRespondData;
    Shared<Respond66> OccupyScorersRespondData;

protected:
    static OrderedMap<std::string, std::string> hostTable;
};
