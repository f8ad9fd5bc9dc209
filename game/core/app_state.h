#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/data/date_time.h"
#include "engine/time/task.h"
#include "engine/time/tween.h"
#include "game/data/data_load_state.h"
#include "game/data/protocol_enumerations.h"

using TakenStackRecord = struct Data12;
using RemainingStackRecord = struct Data13;
using ItemRecord = struct Data3;
using ItemKindsReply = struct Respond26;

ENUM(SceneType, Loading, Main_Menu, Gameplay, Scoreboard)

/// What everybody may know of the scenes. ChangeSceneManager changes them.
struct SceneState {
    /// The scene that is shown, or on its way.
    static inline SceneType CurrentSceneType = SceneType::Loading;
    static inline bool IsChangingScene = false;
};

/// What everybody may know and ask of the running program. The GameManager is the one that there is.
class AppState : public Component {
public:
    static inline Ref<AppState> Current;

    static inline int VersionCode = 0;    // of this build
    static inline bool HasServer = true;  // a trial match has none
    /// The same for this device at every start.
    static std::string GetDeviceId();

    // ---- The program and its device

    /// A screen of the platform is in front, such as its sign-in: what happens to the connection meanwhile is
    /// expected.
    static inline bool IsInPlatformFlow = false;
    static inline bool IsRequestingPermission = false;  // of the microphone
    /// The program is in the background.
    bool IsAppInactive() const { return isPaused || !isFocused; }

    /// Covers the screen, while something is awaited, until it was hidden as often as shown. It becomes
    /// visible after the delay. With force it goes at once, whatever the count.
    void ShowLoading(bool show, float delay, bool force);
    /// At once; nothing happens while there is no manager.
    static void ShowLoading(bool show) {
        if (Current) Current->ShowLoading(show, 0, false);
    }
    int loadingCount = 0;

    virtual void OpenSettings() = 0;
    static inline bool AreSettingsOpen = false;

    // ---- The match that is played or about to start

    static inline int MapIndex = -1;  // -1: none
    static inline GameMode CurrentGameMode = {};
    static inline DateTime MatchStartTime;

    virtual void LeaveMatchForAfk() = 0;
    /// Out of a match that goes on without the player.
    virtual void ReturnToMainMenu() = 0;
    /// Back to the lobby from a match that could not be loaded.
    virtual void LeaveRoomToLobby() = 0;

    // What the last match has used up
    std::vector<Shared<RemainingStackRecord>>
        UsedItemUnits;  // stacks that were taken from, with what is left of them
    std::vector<Shared<TakenStackRecord>>
        RepackedItems;  // stacks that have taken the place of an emptied one

    // ---- The account

    static inline std::int64_t GemBalance = 0;

    // Gold and gems as items, for lists of rewards; copy them to set an amount. None until they are known.
    static inline Shared<ItemRecord> GoldItemInfo;
    static inline Shared<ItemRecord> GemItemInfo;

    // ---- The tables of the game

    static inline DataLoadState GameDataLoadState = DataLoadState::None;
    static inline int GameDataErrorCode = 0;  // the step that failed

    /// Asks what kinds of items are like; none without an answer. Requests within the first one's delay go
    /// together, so that the answer may hold more than was asked for.
    using ItemInfoCallback = Callback<bool, Shared<ItemKindsReply>>;
    virtual void RequestItemInfo(const std::vector<int>& itemIds, float delay, ItemInfoCallback callback) = 0;

protected:
    Ref<CanvasGroup> loading;
    bool isPaused = false;
    bool isFocused = true;

private:
    Tween loadingTween;
};
