/*
 * Loads the prefab and the preview of an item's look on demand and gives them back on Release.
 * Both work alike: with nothing to load the callback comes at once, otherwise it joins an event
 * and the caller gets the task of the load that is running. That load stores the asset, sets the
 * done flag and raises the event. Prefabs also wait for a turn in the frame, previews do not.
 */
#include "game/data/item_icon_data.h"

#include "engine/time/time.h"
#include "game/core/addressable_manager.h"
#include "game/core/app_state.h"
#include "game/data/data3.h"

namespace {

/// The loading overlay, while it stands.
class Overlay {
public:
    explicit Overlay(bool isShown) : isShown_(isShown) { Show(true); }
    ~Overlay() { Show(false); }

private:
    void Show(bool show) const {
        // Current is tested on each call, since it can change between the start and the end of a
        // load.
        if (isShown_ && AppState::Current) AppState::Current->ShowLoading(show, 0, false);
    }
    const bool isShown_;
};

Task<> Nothing() { co_return; }

/// A list shows many models for the first time. All at once that frame would take long, one by one players
/// would see them come.
Task<> TakeTurn() {
    constexpr int mostInFrame = 4;
    // Static, so that the loads of different items count together. Of ten asked for in frame 100,
    // four go on at once, four in frame 101 and two in frame 102.
    static long lastTurn = -1;
    static int turns = 0;
    while (lastTurn == Time::Frame() && turns == mostInFrame) co_await NextFrame();
    turns = lastTurn == Time::Frame() ? turns + 1 : 1;
    lastTurn = Time::Frame();
}

}  // namespace

Task<> ItemIconData::LoadPrefab(bool isShowLoading, PrefabCallback loadPrefabDoneCallback) {
    const Shared<ItemIconData> self = shared_from_this();
    if (IsLoadPrefabDone || !HavePrefab) {
        loadPrefabDoneCallback(self);
        return Nothing();
    }
    onLoadPrefabDoneCallback.Add(std::move(loadPrefabDoneCallback));
    // A load that failed is no longer running and has left IsLoadPrefabDone false, so the next
    // call tries again.
    if (!prefabLoad_ || !prefabLoad_->IsRunning()) prefabLoad_ = RunPrefabLoad(self, isShowLoading);
    return *prefabLoad_;
}

// Works on entry instead of this: the shared pointer lives in the coroutine and keeps the object
// alive across the waits.
Task<> ItemIconData::RunPrefabLoad(Shared<ItemIconData> entry, bool isShowLoading) {
    {
        const Overlay overlay(isShowLoading);
        const auto turn = TakeTurn();
        co_await turn;
        const auto loading = AddressableManager::LoadAssetAsync(entry->PrefabReference);
        entry->Prefab = co_await loading;
        entry->IsLoadPrefabDone = bool(entry->Prefab);
    }
    // The inner block has ended, so the overlay is down before the callbacks run. They are called
    // after a failure too and have to look at IsLoadPrefabDone.
    std::exchange(entry->onLoadPrefabDoneCallback, {})(entry);
}

Task<> ItemIconData::LoadPreview(const Shared<ItemRecord>& item, bool isShowLoading,
                                 PreviewCallback loadPreviewDoneCallback,
                                 Callback<std::string> progressCallback) {
    const Shared<ItemIconData> self = shared_from_this();
    if (IsLoadPreviewDone || !HavePreview) {
        loadPreviewDoneCallback(self, item);
        return Nothing();
    }
    onLoadPreviewDoneCallback.Add(std::move(loadPreviewDoneCallback));
    if (!previewLoad_ || !previewLoad_->IsRunning()) {
        // The overlay and the progress callback are those of the call that starts the load; calls
        // that join it bring neither.
        previewLoad_ = RunPreviewLoad(self, item, isShowLoading, std::move(progressCallback));
    }
    return *previewLoad_;
}

Task<> ItemIconData::RunPreviewLoad(Shared<ItemIconData> entry, Shared<ItemRecord> item, bool isShowLoading,
                                    Callback<std::string> progress) {
    {
        const Overlay overlay(isShowLoading);
        const auto loading =
            AddressableManager::LoadAssetWithProgressAsync(entry->PreviewReference, progress);
        entry->Preview = co_await loading;
        entry->IsLoadPreviewDone = bool(entry->Preview);
    }
    std::exchange(entry->onLoadPreviewDoneCallback, {})(entry, item);
}

void ItemIconData::Release() {
    // Reading the flag also clears it, so a second Release does not give the same asset back
    // twice.
    if (std::exchange(IsLoadPrefabDone, false)) AddressableManager::ReleaseAsset(PrefabReference);
    if (std::exchange(IsLoadPreviewDone, false)) AddressableManager::ReleaseAsset(PreviewReference);
    Prefab = Preview = nullptr;
}
