/*
 * Compares the content host's lists with the files on this device and loads those that differ.
 * Measure asks for a list per label, has FindMissing check it in the background and fills missing
 * and missingBytes; Fetch then sends four lanes of FetchNext through missing, which share the
 * index next. A loaded file is written only if its version fits. This state is static, so Measure
 * must have ended before Fetch begins, as Complete arranges, and must not run during a fetch.
 */
#include "game/startup/content_download.h"

#include <filesystem>
#include <mutex>

#include "engine/crypto/crypto.h"
#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"
#include "engine/time/background.h"
#include "game/net/network_manager.h"

namespace {

std::string PlaceOf(const std::string& address) { return contentFolder + "/" + address; }

// Four bytes of the hash make eight hex digits, as in the lists: the content "hello" gives
// 5d41402a.
std::string VersionOf(const std::string& content) { return ToHex(Md5(content).substr(0, 4)); }

bool IsHere(const std::string& address, std::int64_t size, std::string_view version) {
    static std::mutex oneAtATime;  // the check of a match may begin before that of another one has ended
    static std::unordered_map<std::string, std::string> versions;  // of the files that were here before
    const std::lock_guard lock(oneAtATime);
    std::error_code isMissing;
    const auto here = std::filesystem::file_size(PlaceOf(address), isMissing);
    // The cheap test comes first: only a file of the right size is read and hashed below.
    if (isMissing || here != static_cast<std::uintmax_t>(size)) return false;
    auto& known = versions[PlaceOf(address)];
    // A remembered version that fits spares the reading. Any other, also the empty one of a new
    // entry, has the file hashed again, as it may have been replaced by one of the same size.
    if (known != version) known = VersionOf(ReadContent(address));
    return known == version;
}

}  // namespace

Task<bool> ContentDownload::Measure(Component& owner, std::vector<std::string> labels,
                                    double secondsForAList) {
    missing.clear();
    arrived.clear();
    missingBytes = 0;
    std::vector<std::string> addresses;
    for (const auto& label : labels)
        addresses.push_back(Join(NetworkManager::AssetBaseUrl, "/labels/", label, ".txt"));
    const auto lists = Http::GetAll(addresses, secondsForAList);
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const auto& asking = lists[i];
        const auto reply = co_await asking;
        // One list that fails ends the measuring; missing and missingBytes then cover just the
        // labels before it.
        if (!reply.Succeeded()) co_return false;
        const auto checking =
            InBackground(owner, [label = labels[i], list = reply.body] { return FindMissing(label, list); });
        const auto found = co_await checking;
        missing.insert(missing.end(), found.begin(), found.end());
        for (const auto& file : found) missingBytes += file.size;
    }
    co_return true;
}

std::vector<ContentDownload::File> ContentDownload::FindMissing(const std::string& label,
                                                                const std::string& list) {
    std::vector<File> found;
    for (const auto line : Parts(list, '\n')) {  // "1024 5d41402a sounds/hit.ogg"
        const auto first = line.find(' ');
        const auto second = line.find(' ', first + 1);
        std::int64_t size = 0;
        // Lines of another form are skipped. In the example the spaces stand at 4 and 13: the
        // version is the 8 characters from 5, the address everything from 14, further spaces
        // included.
        if (first == line.npos || second == line.npos || !ReadNumber(line.substr(0, first), size)) continue;
        const std::string address(line.substr(second + 1));
        // The address becomes a path under contentFolder, so it must begin with the label's folder
        // and may not climb out of it.
        if (!address.starts_with(label + "/") || address.find("..") != address.npos) continue;
        const std::string version(line.substr(first + 1, second - first - 1));
        if (!IsHere(address, size, version)) found.push_back({address, size, version});
    }
    return found;
}

std::int64_t ContentDownload::LoadedBytes() {
    std::int64_t sum = 0;
    for (const auto& bytes : arrived) sum += *bytes;
    return sum;
}

bool ContentDownload::HasRoom() {
    constexpr std::int64_t reserve = 10'000'000;
    std::error_code isUnknown;
    const auto room = std::filesystem::space(contentFolder, isUnknown).available;
    // With 50,000,000 bytes missing and 20,000,000 of them loaded, 40,000,000 must be free. If the
    // room cannot be read, the answer is yes.
    return isUnknown || room >= static_cast<std::uintmax_t>(missingBytes - LoadedBytes() + reserve);
}

Task<bool> ContentDownload::Complete(Component& owner, std::vector<std::string> labels) {
    constexpr double secondsForAList = 3;  // the player waits, and most often nothing is missing
    const auto measuring = Measure(owner, std::move(labels), secondsForAList);
    if (!co_await measuring) co_return false;
    const auto fetching = Fetch();
    co_return co_await fetching;
}

/// A few files at once: to ask for a small one takes longer than to load it.
Task<bool> ContentDownload::Fetch() {
    constexpr int atOnce = 4;
    next = 0;
    std::vector<Task<bool>> lanes;
    for (int i = 0; i < atOnce; ++i) lanes.push_back(FetchNext());
    bool isComplete = true;
    for (const auto& lane : lanes) {
        // Each lane is awaited even after a failure, so none is still running when this returns.
        const bool isDone = co_await lane;
        isComplete = isComplete && isDone;
    }
    co_return isComplete;
}

Task<bool> ContentDownload::FetchNext() {
    while (next < missing.size()) {
        // The index moves on before the wait, so no two lanes take the same file. It is a plain
        // number: the lanes must share one thread.
        const auto fetching = Fetch(missing[next++]);
        const bool isHere = co_await fetching;
        if (!isHere) {
            // Keeps the other lanes from beginning another file; what they are loading may still
            // arrive and be kept.
            next = missing.size();
            co_return false;
        }
    }
    co_return true;
}

Task<bool> ContentDownload::Fetch(File file) {
    // The request gets this counter too. A file that is refused or cannot be written sets it back
    // to 0, so LoadedBytes leaves it out.
    const auto progress = arrived.emplace_back(std::make_shared<std::atomic<std::int64_t>>(0));
    const auto asking =
        Http::Get(Join(NetworkManager::AssetBaseUrl, "/", file.address), Http::patience, progress);
    const auto reply = co_await asking;
    try {
        // Other networks than the internet answer with pages of their own.
        if (reply.Succeeded() && VersionOf(reply.body) == file.version) {
            ReplaceFile(PlaceOf(file.address), reply.body);
            co_return true;
        }
    } catch (...) {
        LogException("keeping " + file.address);
    }
    *progress = 0;
    co_return false;
}
