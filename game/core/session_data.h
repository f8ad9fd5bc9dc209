#pragma once

#include "engine/data/ordered_map.h"
#include "game/data/data2.h"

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

    static inline Shared<CharacterRecord> PlayerData;                      // the current character
    static OrderedMap<std::int64_t, WeaponFireStats> WeaponFireStatsById;  // of its weapons
    static void RebuildWeaponFireStats();
    std::int64_t UserId = 0;
    bool isKicked = false;                                // the account was opened on another device
    Shared<std::vector<Shared<ItemRecord>>> SharedItems;  // of all characters; none until they are loaded
    DateTime PenanceEndTime;
    DateTime NextDayStartTime;
    int DailyLoginDay = 0;
    std::vector<int> DailyLoginReceivedDays;
    bool InventoryFullNotice = false;  // until a screen has told the player
    bool IsMailRefreshNeeded = false;  // something may have come that the mailbox does not know

    // ---- The room and its match

    RoomState CurrentRoomState = RoomState::None;
    OrderedMap<std::string, Shared<CharacterRecord>>
        PlayersInRoom;  // by name; the player's own entry is PlayerData
    int BotCount = 0;
    std::int64_t MatchId = 0;  // or that of the room
    DateTime MatchStartTime;
    int MatchDurationSeconds = 0;
    static inline std::string StartScoreText;                          // of both teams: "0-0"
    OrderedMap<std::string, Shared<struct Respond35>> SpawnPositions;  // by name

    // ---- The last reply or push of each kind. Look at EC first: it may have failed.

    Shared<struct Respond10> EnhanceRespondData;
    Shared<struct Respond21> VarnokRoadRewardRespondData;
    Shared<struct Respond12> GiftCodeRespondData;
    Shared<struct Respond13> FriendListRespondData;
    Shared<struct Respond68> ShopRespondData;
    Shared<struct Respond15> PurchaseRespondData;
    Shared<struct Respond81> DailyLoginRespondData;
    Shared<struct Respond82> DailyLoginRewardRespondData;
    Shared<struct Respond83> DailyQuestRespondData;
    Shared<struct Respond84> QuestRewardRespondData;
    Shared<struct Respond85> NewQuestRespondData;
    Shared<struct Respond90> RankingConfigRespondData;
    Shared<struct Respond87> PreviousRankRespondData;
    Shared<struct Respond88> RankingResultRespondData;
    Shared<struct Respond89> RankingListRespondData;
    Shared<struct Respond91> RaceConfigRespondData;
    Shared<struct Respond92> GetResultRaceRespondData;
    Shared<struct Respond93> RaceStandingsRespondData;
    Shared<struct Respond94> RaceRewardRespondData;
    Shared<struct Respond29> RoomInfoRespondData;  // none outside a room
    Shared<struct Respond77> RoomInvitationRespondData;
    Shared<struct Respond78> RoomListRespondData;
    Shared<struct Respond53> MatchResultRespondData;

    // These are there only while the handlers of the message run.
    Shared<struct Respond25> ItemDetailRespondData;
    Shared<struct Respond23> EquipmentRespondData;
    Shared<struct Respond8> MailContentRespondData;
    Shared<struct Respond54> ResultRewardRespondData;
    Shared<struct Respond20> StarPointRespondData;
    Shared<struct Respond14> FriendSearchRespondData;
    Shared<struct Respond16> BoxContentRespondData;

protected:
    static OrderedMap<std::string, std::string> hostTable;
};
