#pragma once

#include <map>

#include "engine/time/task.h"

/// Loads models and other templates by their address, each once for all who ask. They stay until they are
/// released; every scene change releases all.
class AddressableManager {
public:
    /// None when it cannot be loaded; after a release it can be tried again.
    static Task<Ref<Object>> LoadAssetAsync(std::string address);
    /// Tells in each frame how much has come: "45.6%".
    static Task<Ref<Object>> LoadAssetWithProgressAsync(std::string address,
                                                        Callback<std::string> onProgress);

    static void ReleaseAsset(const std::string& address);
    static void ReleaseAllAssets();

private:
    static Task<Ref<Object>>& Handle(const std::string& address);
    static Ref<Object> Finish(const std::string& address, const char* tag, Ref<Object> asset);

    static inline std::map<std::string, Task<Ref<Object>>> assetHandles;
};
