#pragma once

#include "game/data/data3.h"

using ScoreRecord = struct Data11;
using ItemKindsReply = struct Respond26;
using RoomPlayerRecord = struct Respond27;

/// A skill of a character; also the request to learn its next level.
struct Data5 {
    int SkillIdType() const { return SID; }

    int SID = 0;            // SkillType
    int LV = 0;             // 0: not learned
    std::int64_t PSID = 0;  // this skill of this character
    int PK = 0;             // order and slot
};
using SkillRecord = Data5;

/// A place reached in an earlier period.
struct Data23 {
    int rank = 0;  // 1 to 3; 4 is every place below
    RankCategory rankTop = {};
    RankingPeriod rankType = {};
    Local<std::string> achiveIcon;  // address of the picture
};
using AchievementRecord = Data23;

/// A character: one of the account's own, or a player of the room.
struct Data2 : std::enable_shared_from_this<Data2> {
    explicit Data2(std::uint8_t classId);
    Data2() : Data2(0) {}
    static Shared<Data2> OfRoomPlayer(const RoomPlayerRecord& player);

    /// After it has arrived from the server.
    void Initialize();
    void CalculateCharacterLevel_BinarySearch();
    void UpdateScoreLastBattle(const RoomPlayerRecord& player);
    void UpdateData(const RoomPlayerRecord& player);

    /// Calls back once the combat values of the equipped weapons are known, or could not be had.
    void TryGetInfoAllWeapon(Callback<bool, Shared<Data2>> callback, float delay);
    void GetDataAllWeaponDone(bool success, const Shared<ItemKindsReply>& reply);

    void AddWeaponSkin(const Shared<WeaponSkinRecord>& skin);
    /// Skin -1 is the one that the weapon wears.
    void RemoveWeaponSkin(std::int64_t itemId, std::int64_t skinId);
    void UpdateWeaponSkinList();

    void UpdateStats(const ScoreRecord& score);  // at the end of a match
    void AddGold(std::int64_t amount);           // a negative amount is spent
    void UpdateVarnoksStarPoint();

    void AddNewItemsToInventory(const std::vector<Shared<ItemRecord>>& items, bool initialise);
    void AddNewItemToInventory(const Shared<ItemRecord>& item, bool initialise);
    /// What he wears becomes as it is in the inventory. Of what is used up he takes all worn stacks along.
    void UpdateWornItems();
    /// Sets the quantity and returns the gain.
    int AddNewSkinText(const Shared<SkinTextureRecord>& skinTexture);
    /// Adds to the quantities.
    void AddNewsSkinText(const std::vector<Shared<SkinTextureRecord>>& skinTextures);

    std::int64_t Id = 0;
    std::string N;         // name, which no other character has
    std::uint8_t CID = 0;  // ClassType
    int E = 0;             // experience
    int TargetExpNextLevel = 0;
    int CurrentExp = 0;
    int CurrentCharacterLevel = 1;
    bool IsMaxCharacterLevel = false;
    int TI = 0;       // team, 1 or 2
    bool SR = false;  // ready
    bool IsHost = false;
    std::int64_t G = 0;                   // gold
    std::int16_t WS = 0;                  // active slots: weapons
    std::int16_t IS = 0;                  // items
    std::int16_t ES = 0;                  // unused
    std::int16_t AS = 0;                  // avatars
    std::int16_t PS = 0;                  // unused
    std::int16_t SS = 0;                  // shared storage
    std::int16_t WIS = 0;                 // wings
    std::int16_t RIS = 0;                 // rings
    std::int16_t GS = 0;                  // gems
    std::int16_t AMS = 0;                 // unused
    float RS = 0;                         // running, in metres a second
    std::uint8_t RO = 0;                  // rolling, in metres a second
    std::int16_t SP = 0;                  // skill points earned
    std::int16_t HP = 0;                  // health
    std::vector<Shared<ItemRecord>> WE;   // equipped, in slots as in ItemRecord::PK
    std::vector<Shared<SkillRecord>> SE;  // learned skills
    OrderedMap<int, Shared<SkillRecord>> Skills;
    int TotalSkillPointRemain = 0;
    bool IsBot = false;
    Shared<AvatarRecord> AV = Share<AvatarRecord>();  // the avatar that it wears
    std::vector<Shared<SkinTextureRecord>> ST;        // skin textures
    std::vector<Shared<WeaponSkinRecord>> WST;        // worn skins, one for a weapon
    Shared<ScoreRecord> ScoreLastBattle;
    bool IsNeedCheckInventoryDataFromServer = false;  // it has changed outside the lobby
    Shared<AchievementRecord> HighestLastRank = Share<AchievementRecord>();
    OrderedMap<InventoryTab, Shared<std::vector<Shared<ItemRecord>>>> InventoryItemDatas;
    OrderedMap<InventoryTab, int> NumberInventorySlotActive;
    int IndexVarnokStarPassed = -1;  // highest tier of the reward road
    int VarnokStarPoint = -1;
    std::vector<int> VarnokStarRewardReceived;
    WeaponInfoLoadState GetDataWeaponStatus = WeaponInfoLoadState::Success;

private:
    void WearItems(const RoomPlayerRecord& player);
    void StartWeaponInformation();
    void RequestWeaponInformation(float delay);
    bool IsRoadTierClaimed(int tier) const;

    std::vector<int> weaponIds_;  // whose combat values are fetched
    Event<bool, Shared<Data2>> onWeaponInformation_;
};
using CharacterRecord = Data2;
