/*
 * Downloads pictures and shares them by address. Get makes sure that there is an entry with a
 * file, finished or on its way, and Show awaits that file and decodes it. As the entry holds the
 * picture only weakly, one that nobody uses any more is decoded again from the kept file without a
 * new download.
 */
#include "game/core/picture_cache.h"

#include <map>

#include "engine/data/text.h"
#include "engine/draw/picture_reading.h"
#include "engine/log/log.h"
#include "engine/net/http.h"
#include "engine/time/waits.h"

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
    // The empty text marks the failure: Show returns no picture for it, and the next Get downloads
    // again.
    co_return "";
}

Shared<Texture> FindPicture(const std::string& address) {
    const auto found = Entries().find(address);
    return found == Entries().end() ? nullptr : found->second.picture.lock();
}

Task<Shared<Texture>> Show(std::string address) {
    // A copy of the task, as the entry may be replaced or erased during the wait.
    const auto fetching = Entries().at(address).file;
    const auto file = co_await fetching;
    if (file.empty()) co_return nullptr;
    // Whoever waited for the same file may have made the picture by now. The decoding below is
    // another wait, so the question is repeated after it; otherwise two callers could end up with
    // separate textures.
    if (const auto picture = FindPicture(address)) co_return picture;
    PictureReading reading(file);
    co_await Until([&reading] { return reading.IsDone(); });
    if (const auto picture = FindPicture(address)) co_return picture;  // somebody else has asked, too
    try {
        const auto picture = std::make_shared<Texture>(reading);
        Entries().at(address).picture = picture;
        co_return picture;
    } catch (const std::exception& error) {
        LogWarning(Join("the picture from ", address, " is damaged: ", error.what()));
        // Without its entry, the damaged file is fetched afresh at the next request instead of
        // failing from the cache for good.
        Entries().erase(address);
    }
    co_return nullptr;
}

}  // namespace

Task<Shared<Texture>> PictureCache::Get(const std::string& address) {
    auto& entries = Entries();
    const auto known = entries.find(address);
    const auto hasFile = [](const Task<std::string>& file) {
        // A running download counts as a file, so that later callers join it.
        return file.IsRunning() || (file.Result() && !file.Result()->empty());
    };
    // The entry has to be in place before Show starts, which looks it up with at and would throw
    // without it.
    if (known == entries.end() || !hasFile(known->second.file))
        entries.insert_or_assign(address, Entry{Fetch(address), {}});
    return Show(address);
}
