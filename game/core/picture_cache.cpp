#include "game/core/picture_cache.h"

#include <map>

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/net/http.h"

namespace {

// The file stays; the picture, fifty times as large, only as long as somebody shows it.
struct Entry {
    Task<std::string> file;
    std::weak_ptr<Texture> picture;
};

std::map<std::string, Entry>& Entries() {
    static std::map<std::string, Entry> entries;  // by address
    return entries;
}

Task<std::string> Fetch(std::string address) {
    const auto asking = Http::Get(address);
    const auto reply = co_await asking;
    if (reply.Succeeded()) co_return reply.body;
    LogWarning(Join("no picture from ", address, ": ", reply.error));
    co_return "";
}

Task<Shared<Texture>> Show(std::string address) {
    auto& entries = Entries();
    const auto fetching = entries.at(address).file;
    const auto file = co_await fetching;
    const auto found = entries.find(address);
    if (file.empty() || found == entries.end()) co_return nullptr;
    if (const auto picture = found->second.picture.lock()) co_return picture;
    try {
        const auto picture = std::make_shared<Texture>(Picture::Decode(file));
        found->second.picture = picture;
        co_return picture;
    } catch (const std::exception& error) {
        LogWarning(Join("the picture from ", address, " is damaged: ", error.what()));
        entries.erase(found);
    }
    co_return nullptr;
}

}  // namespace

Task<Shared<Texture>> PictureCache::Get(const std::string& address) {
    auto& entries = Entries();
    const auto known = entries.find(address);
    const auto hasFile = [](const Task<std::string>& file) {
        return file.IsRunning() || (file.Result() && !file.Result()->empty());
    };
    if (known == entries.end() || !hasFile(known->second.file))
        entries.insert_or_assign(address, Entry{Fetch(address), {}});
    return Show(address);
}
