#include "game/startup/content_download.h"

#include <filesystem>

#include "engine/crypto/crypto.h"
#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "game/net/network_manager.h"

namespace {

constexpr double patience = 60;  // seconds in which nothing comes

std::string PlaceOf(const std::string& address) { return contentFolder + "/" + address; }

std::string VersionOf(const std::string& content) { return ToHex(Md5(content).substr(0, 4)); }

bool IsHere(const std::string& address, std::int64_t size, std::string_view version) {
    static std::unordered_map<std::string, std::string> versions;  // of the files that were here before
    std::error_code isMissing;
    const auto here = std::filesystem::file_size(PlaceOf(address), isMissing);
    if (isMissing || here != static_cast<std::uintmax_t>(size)) return false;
    auto& known = versions[PlaceOf(address)];
    if (known != version) known = VersionOf(ReadContent(address));
    return known == version;
}

}  // namespace

Task<bool> ContentDownload::Measure(std::vector<std::string> labels, double secondsForAList) {
    missing.clear();
    missingBytes = loadedBytes = 0;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const auto list = Join(NetworkManager::AssetBaseUrl, "/labels/", labels[i], ".txt");
        const auto asking = Http::Get(list, secondsForAList);
        const auto reply = co_await asking;
        if (!reply.Succeeded()) co_return false;
        for (const auto line : Parts(reply.body, '\n')) {  // "1024 5d41402a sounds/hit.ogg"
            const auto first = line.find(' ');
            const auto second = line.find(' ', first + 1);
            std::int64_t size = 0;
            if (first == line.npos || second == line.npos || !ReadNumber(line.substr(0, first), size))
                continue;
            const std::string address(line.substr(second + 1));
            if (!address.starts_with(labels[i] + "/") || address.find("..") != address.npos) continue;
            const std::string version(line.substr(first + 1, second - first - 1));
            if (IsHere(address, size, version)) continue;
            missing.push_back({address, size, version});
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

bool ContentDownload::HasRoom() {
    constexpr std::int64_t reserve = 10'000'000;
    std::error_code isUnknown;
    const auto room = std::filesystem::space(contentFolder, isUnknown).available;
    return isUnknown || room >= static_cast<std::uintmax_t>(missingBytes - loadedBytes + reserve);
}

Task<bool> ContentDownload::Complete(std::vector<std::string> labels) {
    constexpr double secondsForAList = 3;  // the player waits, and most often nothing is missing
    const auto measuring = Measure(std::move(labels), secondsForAList);
    if (!co_await measuring) co_return false;
    const auto fetching = Fetch();
    co_return co_await fetching;
}

Task<bool> ContentDownload::Fetch(File file) {
    arriving = std::make_shared<std::atomic<std::int64_t>>(0);
    const auto asking = Http::Get(Join(NetworkManager::AssetBaseUrl, "/", file.address), patience, arriving);
    const auto reply = co_await asking;
    arriving = nullptr;
    // Other networks than the internet answer with pages of their own.
    if (!reply.Succeeded() || VersionOf(reply.body) != file.version) co_return false;
    try {
        ReplaceFile(PlaceOf(file.address), reply.body);
    } catch (...) {
        LogException("keeping " + file.address);
        co_return false;
    }
    loadedBytes += file.size;
    co_return true;
}
