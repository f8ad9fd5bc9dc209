/*
 * Replaces files in whole and keeps folders for one program. ReplaceFile writes a neighbour with
 * the ending .next, syncs it and only then renames it, so half a file never stands under the real
 * name. FolderLock rests on flock, which the system releases when the program ends, however that
 * happens.
 */
#include "engine/storage/file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <thread>

namespace {

// Closes it when a step fails.
class Descriptor {
public:
    // The mode counts only for a file that this call creates.
    Descriptor(const std::string& path, int flags) : path_(path), number_(open(path.c_str(), flags, 0600)) {
        Check(number_);
    }
    ~Descriptor() { close(number_); }

    // The system may take fewer bytes than offered; the loop goes on with the rest.
    void Write(std::string_view content) {
        while (!content.empty()) content.remove_prefix(Check(write(number_, content.data(), content.size())));
    }
    void Sync() { Check(fsync(number_)); }

private:
    ssize_t Check(ssize_t result) const {
        if (result < 0) throw std::system_error(errno, std::generic_category(), path_);
        return result;
    }

    // Only a reference: the string must outlive this object, as the temporary made from the folder
    // does in the last line of ReplaceFile.
    const std::string& path_;
    const int number_;
};

}  // namespace

void ReplaceFile(const std::string& path, const std::string& content, const std::string& former) {
    const auto folder = std::filesystem::path(path).parent_path();
    std::filesystem::create_directories(folder);
    const auto next = path + ".next";
    try {
        Descriptor file(next, O_WRONLY | O_CREAT | O_TRUNC);
        file.Write(content);
        file.Sync();
    } catch (...) {
        std::filesystem::remove(next);  // a full disk needs the room
        throw;
    }
    // Between the two renames the old content is found only under its former name, so whoever
    // reads must look there too, as Preferences::Open does.
    if (!former.empty() && std::filesystem::exists(path)) std::filesystem::rename(path, former);
    std::filesystem::rename(next, path);
    Descriptor(folder, O_RDONLY).Sync();  // the new name too is on the disk
}

std::string ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

FolderLock::FolderLock(const std::string& folder) {
    std::error_code whyNot;
    std::filesystem::create_directories(folder, whyNot);
    // The lock belongs to the open folder, so a child program that inherited it would go on
    // holding it.
    folder_ = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    // Only a lock held elsewhere counts as a refusal. When flock fails for another reason, the
    // folder passes as free, as does one that cannot be opened.
    const auto take = [this] { return flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; };
    isTaken_ = folder_ >= 0 && !take();
    for (int i = 0; isTaken_ && i < 10; ++i) {  // a program that was killed needs a moment to end
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        isTaken_ = !take();
    }
}

FolderLock::~FolderLock() {
    if (folder_ >= 0) close(folder_);
}
