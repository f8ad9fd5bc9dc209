#include "game/core/picture_cache.h"

#include <map>

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/net/http.h"

namespace {

Task<Shared<Texture>> Fetch(std::string address) {
    const auto asking = Http::Get(address);
    const auto reply = co_await asking;
    if (!reply.Succeeded()) {
        LogWarning(Join("no picture from ", address, ": ", reply.error));
        co_return nullptr;
    }
    try {
        co_return std::make_shared<Texture>(Picture::Decode(reply.body));
    } catch (const std::exception& error) {
        LogWarning(Join("the picture from ", address, " is damaged: ", error.what()));
    }
    co_return nullptr;
}

}  // namespace

Task<Shared<Texture>> PictureCache::Get(const std::string& address) {
    static std::map<std::string, Task<Shared<Texture>>> fetched;
    const auto known = fetched.find(address);
    if (known != fetched.end()) {
        const auto& task = known->second;
        if (task.IsRunning() || (task.Result() && *task.Result())) return task;
    }
    return fetched.insert_or_assign(address, Fetch(address)).first->second;
}
