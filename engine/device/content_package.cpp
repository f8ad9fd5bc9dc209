/*
 * Unpacks a package into a folder named after the MD5 of its file list, so that different content
 * gets a different folder. Open reads the list, finds out whether unpacking was finished before,
 * and sets a hook that unpacks a listed file just before it is read. Unpack goes through the whole
 * list and writes the list itself last, as the mark of completeness. Both ways meet in UnpackFile,
 * which works under a lock.
 */
#include "engine/device/content_package.h"

#include <SDL2/SDL_rwops.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <memory>
#include <mutex>

#include "engine/crypto/crypto.h"
#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"

namespace {

constexpr auto listName = "files.txt";  // unpacked as the last one
constexpr auto folderName = "content-";

std::string packageFolder;
std::string list;
// True until Open finds otherwise, so HasRoom and Unpack succeed at once when no package is
// opened. Atomic, as Unpack may set it while the hook reads it on another thread.
std::atomic<bool> isComplete = true;

std::string ReadPackaged(const std::string& address) {
    std::size_t size = 0;
    const std::unique_ptr<void, void (*)(void*)> bytes(
        SDL_LoadFile((packageFolder + "/" + address).c_str(), &size), SDL_free);
    if (!bytes) throw std::runtime_error("the package lacks " + address);
    return {static_cast<const char*>(bytes.get()), size};
}

void UnpackFile(const std::string& address) {
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    const std::filesystem::path path = contentFolder + "/" + address;
    // Tested under the lock, so a second thread that wants the same file waits until the first has
    // written it.
    if (std::filesystem::exists(path)) return;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    // Flushed before the test below, since a full disk may show only when the buffer is written
    // out.
    file << ReadPackaged(address) << std::flush;
    if (file) return;
    std::filesystem::remove(path);
    throw std::runtime_error("there is no room for " + address);
}

/// What an older program had, and what was unpacked only in part: only the whole is known to be on the disk.
void ForgetContent(const std::string& dataFolder) {
    std::error_code isMissing;
    for (const auto& entry : std::filesystem::directory_iterator(dataFolder, isMissing)) {
        if (entry.path().filename().string().starts_with(folderName)) std::filesystem::remove_all(entry);
    }
}

// The blanks and the line end make this match whole addresses: "hit.ogg" is not found in
// "sounds/hit.ogg".
bool IsListed(const std::string& address) { return list.find("  " + address + "\n") != list.npos; }

}  // namespace

void ContentPackage::Open(const std::string& package, const std::string& dataFolder) {
    packageFolder = package;
    list = ReadPackaged(listName);
    contentFolder = Join(dataFolder, "/", folderName, ToHex(Md5(list)));
    isComplete = std::filesystem::exists(contentFolder + "/" + listName);
    if (!isComplete) ForgetContent(dataFolder);
    beforeContentIsRead = [](const std::string& address) {
        if (!isComplete && IsListed(address)) UnpackFile(address);
    };
}

bool ContentPackage::HasRoom() {
    constexpr std::uintmax_t size = 60'000'000;
    std::error_code isUnknown;
    // The parent is asked because the content folder may not exist yet. When space() fails it
    // gives the largest number, so an unknown amount counts as enough.
    return isComplete ||
           std::filesystem::space(std::filesystem::path(contentFolder).parent_path(), isUnknown).available >=
               size;
}

bool ContentPackage::Unpack() {
    if (isComplete) return true;
    try {
        for (const auto line : Parts(list, '\n')) {  // "5d41402abc4b2a76b9719d911017c592  sounds/hit.ogg"
            if (const auto blanks = line.find("  "); blanks != line.npos)
                UnpackFile(std::string(line.substr(blanks + 2)));
        }
        // The files must reach the disk before the list does, or a power cut could leave a list
        // that vouches for missing files.
        sync();
        ReplaceFile(contentFolder + "/" + listName, list);
    } catch (...) {
        LogException("unpacking content");
        return false;
    }
    return isComplete = true;
}
