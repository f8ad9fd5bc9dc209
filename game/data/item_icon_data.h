#pragma once

#include "engine/time/task.h"

using ItemRecord = struct Data3;

/// What an item looks like: its icon, and the objects that show it in a match and in the item screens. These
/// are loaded when somebody needs them.
class ItemIconData : public std::enable_shared_from_this<ItemIconData> {
public:
    using PrefabCallback = Callback<Shared<ItemIconData>>;
    using PreviewCallback = Callback<Shared<ItemIconData>, Shared<ItemRecord>>;

    void ResetLoadFlags();

    /// Calls back when the template is there or cannot be had; IsLoadPrefabDone tells. All who ask while it
    /// loads share one load.
    Task<> LoadPrefab(bool isShowLoading = false, PrefabCallback loadPrefabDoneCallback = {});
    Task<> LoadPreview(const Shared<ItemRecord>& item, bool isShowLoading,
                       PreviewCallback loadPreviewDoneCallback, Callback<std::string> progressCallback = {});
    /// Lets the loaded templates go.
    void Release();

    std::string Name;
    int ItemId = 0;  // ResourceAssetId of the items that it presents
    std::string ItemIcon;
    std::string PrefabReference;
    bool HavePrefab = false;
    bool IsLoadPrefabDone = false;
    Ref<Object> Prefab;  // to hold in a match
    std::string PreviewReference;
    bool HavePreview = false;
    bool IsLoadPreviewDone = false;
    Ref<Object> Preview;

private:
    static Task<> RunPrefabLoad(Shared<ItemIconData> entry, bool isShowLoading);
    static Task<> RunPreviewLoad(Shared<ItemIconData> entry, Shared<ItemRecord> item, bool isShowLoading,
                                 Callback<std::string> progress);

    Event<Shared<ItemIconData>> onLoadPrefabDoneCallback;
    Event<Shared<ItemIconData>, Shared<ItemRecord>> onLoadPreviewDoneCallback;
    std::optional<Task<>> prefabLoad_;
    std::optional<Task<>> previewLoad_;
};
