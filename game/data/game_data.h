#pragma once

#include "game/data/data_load_state.h"
#include "game/data/game_assets.h"
#include "game/data/game_tables.h"

/// A table that the content host sends enciphered.
struct GameTable {
    std::string file;        // below content/
    std::string encryptKey;  // the setting that holds its key
    void (*parse)(const std::string& text);
};

/// The tables that the whole game reads.
class GameData {
public:
    // What comes with the game
    static OrderedMap<GameMode, Shared<GameModeData>> GameModeDatas;
    static OrderedMap<SubItemType, std::string> CrosshairDatas;
    static OrderedMap<BuffType, std::string> BuffIconDatas;
    static OrderedMap<std::int64_t, Shared<ItemIconData>> ItemIconDatas;  // unknown items look like -1
    static OrderedMap<std::string, std::string> SceneReferences;          // of scenes and maps, by name
    static OrderedMap<int, Shared<ClassData>> ClassDatas;
    static OrderedMap<SoundId, Shared<SoundData>> SoundDatas;
    static OrderedMap<std::int64_t, Shared<AvatarData>> AvatarDatas;
    static OrderedMap<std::int64_t, Shared<WeaponSkinTextureData>> WeaponSkinDatas;
    static OrderedMap<RankingPeriod, OrderedMap<int, std::string>> RankAchiveIcons;
    static std::vector<int> GoldIconIndexByAmount;  // filled with the shop
    static std::vector<int> GemIconIndexByAmount;

    // What the content host sends
    static OrderedMap<int, Shared<SkillDatabase>> SkillData;
    static std::vector<Shared<ExpUpgradeItemData>> ExpUpgradeItemDatas;  // from grade 2
    static std::vector<int> ExpCharacterDatas;                           // where each level begins
    static std::vector<Shared<CardRewardData>> CardRewardWinDatas;
    static std::vector<Shared<CardRewardData>> CardRewardLoseDatas;
    static OrderedMap<int, std::vector<Shared<VarnokRoadRewardData>>> VarnokRoadRewardDatas;  // by class
    static std::vector<int> varnokRoadMedalPoint;
    static OrderedMap<int, std::string> VarnokMedalIcons;
    static std::vector<int> PenanceUserAfk;
    static std::vector<int> PenanceUserLeaveRoom;

    static inline DataLoadState IsInitialized = DataLoadState::None;

    static Shared<CardRewardData> FindCardRewardWin(int siid);
    static Shared<CardRewardData> FindCardRewardLose(int siid);
    static Shared<CardRewardData> RollCardRewardWin();  // none while there are no cards
    static Shared<CardRewardData> RollCardRewardLose();
    static int GetMedalIndex(int starPoints);
    /// The tier of the class's road that the stars reach; -1: none.
    static int GetVarnokRoadIndex(int classId, int starPoints);

    /// Makes the tables of what comes with the game. Throws with file and line of a mistake.
    static void LoadAssets();

    /// What the content host has, in the order of its catalog.
    static const std::vector<GameTable> DownloadedTables;
    // Each makes its part of the tables anew. They throw when the text is malformed.
    static void ParseSkillData(const std::string& text);
    static void ParseExpUpgradeItemData(const std::string& text);
    static void ParseExpCharacterData(const std::string& text);
    static void ParseCardRewardWin(const std::string& text);
    static void ParseCardRewardLose(const std::string& text);
    static void ParseVarnokRoadRewardData(const std::string& text);
    static void ParsePenanceUserData(const std::string& text);

    /// Loads what is not there yet, and calls back with success and the step that it came to. After a failure
    /// the next call goes on with the step that failed.
    static void Initialize(Callback<bool, int> gameDataInitialized);

    // The templates that a match needs
    static constexpr int LoadGameplayDataState_NotLoad = -1;
    static constexpr int LoadGameplayDataState_Loading = 0;
    static constexpr int LoadGameplayDataState_LoadSuccess = 1;
    static constexpr int LoadGameplayDataState_LoadFailed = 2;
    static inline int LoadGameplayDataState = LoadGameplayDataState_NotLoad;
    static inline Ref<Object> LocalPlayerPrefabLoaded;
    static inline Ref<Object> RemotePlayerPrefabLoaded;
    static inline Ref<Object> BotPrefabLoaded;
    static inline Ref<Object> MachineHealPrefabLoaded;
    static inline Ref<Object> SnarePrefabLoaded;

    /// Loads them and what the character wears; calls back when all have ended, well or not.
    static void LoadGameplayData(Callback<> onLoaded);
    static void ReleaseItemAssets();
};
