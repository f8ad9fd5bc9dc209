/*
 * Shares one loading task per address among all who ask for it. Both ways of loading take the task
 * from the map, await it and report an empty result under their own tag. A failed task stays in
 * the map too, so asking again brings the same failure until the address is released.
 */
#include "game/core/addressable_manager.h"

#include "engine/content/content.h"
#include "engine/data/text.h"
#include "game/core/firebase_manager.h"

Task<Ref<Object>>& AddressableManager::Handle(const std::string& address) {
    const auto found = assetHandles.find(address);
    return found != assetHandles.end() ? found->second
                                       : assetHandles.emplace(address, Content::Load(address)).first->second;
}

Ref<Object> AddressableManager::Finish(const std::string& address, const char* tag, Ref<Object> asset) {
    if (!asset) FirebaseManager::LogError(tag, Join("assetGUID: ", address, " - it could not be loaded"));
    return asset;
}

Task<Ref<Object>> AddressableManager::LoadAssetAsync(std::string address) {
    // A copy, because a release during the wait may erase the entry that the reference points to.
    const auto loading = Handle(address);
    const auto asset = co_await loading;
    co_return Finish(address, "Addressable Manager Load Asset", asset);
}

Task<Ref<Object>> AddressableManager::LoadAssetWithProgressAsync(std::string address,
                                                                 Callback<std::string> onProgress) {
    const auto loading = Handle(address);
    // A load that is finished on entry skips the loop, so the callback is never called for it.
    while (loading.IsRunning()) {
        co_await NextFrame();
        onProgress(loading.IsRunning() ? "0%" : "100%");  // what lies on the device comes at once
    }
    const auto asset = co_await loading;
    co_return Finish(address, "Addressable Manager Load Asset With Progress", asset);
}

void AddressableManager::ReleaseAsset(const std::string& address) {
    if (assetHandles.erase(address) > 0) Content::Release(address);
}

void AddressableManager::ReleaseAllAssets() {
    // The map is emptied before the first release, so nothing that a release sets off can change
    // what the loop walks through.
    for (const auto& [address, handle] : std::exchange(assetHandles, {})) Content::Release(address);
}
