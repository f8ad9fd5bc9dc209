#include "game/startup/content_download.h"

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/net/http.h"
#include "engine/storage/file.h"
#include "game/net/network_manager.h"

namespace {

constexpr double patience = 60;  // seconds for a file

std::string PlaceOf(const std::string& address) { return contentFolder + "/" + address; }

bool IsHere(const std::string& address, std::int64_t size) {
    std::error_code isMissing;
    const auto here = std::filesystem::file_size(PlaceOf(address), isMissing);
    return !isMissing && here == static_cast<std::uintmax_t>(size);
}

}  // namespace

Task<bool> ContentDownload::Measure(std::vector<std::string> labels) {
    missing.clear();
    missingBytes = loadedBytes = 0;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const auto asking = Http::Get(Join(NetworkManager::AssetBaseUrl, "/labels/", labels[i], ".txt"));
        const auto reply = co_await asking;
        if (!reply.Succeeded()) co_return false;
        for (const auto line : Parts(reply.body, '\n')) {  // "1024 sounds/hit.ogg"
            const auto space = line.find(' ');
            std::int64_t size = 0;
            if (space == line.npos || !ReadNumber(line.substr(0, space), size)) continue;
            const std::string address(line.substr(space + 1));
            if (address.find("..") != address.npos || IsHere(address, size)) continue;
            missing.push_back({address, size});
            missingBytes += size;
        }
    }
    co_return true;
}

Task<bool> ContentDownload::Fetch() {
    for (std::size_t i = 0; i < missing.size(); ++i) {
        const auto fetching = Fetch(missing[i]);
        const bool isHere = co_await fetching;
        if (!isHere) co_return false;
    }
    co_return true;
}

Task<bool> ContentDownload::Complete(std::vector<std::string> labels) {
    const auto measuring = Measure(std::move(labels));
    if (!co_await measuring) co_return false;
    const auto fetching = Fetch();
    co_return co_await fetching;
}

Task<bool> ContentDownload::Fetch(File file) {
    const auto asking = Http::Get(Join(NetworkManager::AssetBaseUrl, "/", file.address), patience);
    const auto reply = co_await asking;
    if (!reply.Succeeded()) co_return false;
    try {
        ReplaceFile(PlaceOf(file.address), reply.body);
    } catch (...) {
        LogException("keeping " + file.address);
        co_return false;
    }
    loadedBytes += file.size;
    co_return true;
}
