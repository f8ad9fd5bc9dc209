/*
 * Holds all texts in a map, which Open fills from a JSON file and Flush writes back whole. Set
 * changes only the map, so a change outlives the run only after a Flush that succeeds. Open also
 * takes the lock of the folder and holds it until the next Open or the end of the program. While
 * areDamaged is set, Flush refuses to write, and BeginAnew lifts that.
 */
#include "engine/storage/preferences.h"

#include <filesystem>
#include <map>
#include <optional>

#include "engine/data/json.h"
#include "engine/data/record.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"

struct StoredText {
    std::string key, text;
};
RECORD(StoredText, key, text)

namespace {

std::string openFolder;
std::optional<FolderLock> folderLock;
std::map<std::string, std::string> texts;
bool areDamaged = false;

std::string File() { return openFolder + "/preferences.json"; }
std::string FormerFile() { return File() + ".last"; }
std::string FormerPasswords() { return openFolder + "/protected.json"; }  // of older builds

/// False when there is no such file, or it cannot be read.
bool Read(const std::string& path) {
    if (!std::filesystem::exists(path)) return false;
    try {
        std::vector<StoredText> stored;
        FromJson(ReadFile(path), stored);
        // A key that is there already keeps its text, so the preferences win over the older
        // password file, which is read after them.
        for (auto& [key, text] : stored) texts.try_emplace(std::move(key), std::move(text));
        return true;
    } catch (...) {
        LogException("reading " + path);
        areDamaged = true;
        return false;
    }
}

}  // namespace

void Preferences::Open(std::string folder) {
    // The own lock goes first, or opening the same folder again would find it taken.
    folderLock.reset();
    openFolder = std::move(folder);
    BeginAnew();
    if (openFolder.empty()) return;
    const auto first = openFolder;
    // For "/a" the folders tried are "/a", "/a/player 2", "/a/player 3" and so on; each emplace
    // gives up the one before.
    for (int i = 2; folderLock.emplace(openFolder).IsTaken(); ++i)
        openFolder = Join(first, "/player ", std::to_string(i));

    if (!Read(File())) {
        // With neither file there, this is a first run and areDamaged stays false. If one was
        // there but could not be read, it stays true.
        if (!Read(FormerFile())) return;
        std::filesystem::rename(FormerFile(), File());  // before a damaged one takes its place
    }
    Read(FormerPasswords());
    areDamaged = false;
}

const std::string& Preferences::Folder() { return openFolder; }

std::string Preferences::Get(const std::string& key) { return texts[key]; }
void Preferences::Set(const std::string& key, std::string text) { texts[key] = std::move(text); }

bool Preferences::Flush() {
    // Nothing is meant to be kept without a folder, so this counts as success.
    if (openFolder.empty()) return true;
    if (areDamaged) return false;
    try {
        std::vector<StoredText> stored;
        for (const auto& [key, text] : texts) stored.push_back({key, text});
        ReplaceFile(File(), ToJson(stored), FormerFile());
        // Only after the write, as the texts that Open read from there now stand in the new file.
        std::filesystem::remove(FormerPasswords());
        return true;
    } catch (...) {
        LogException("writing the preferences");
        return false;
    }
}

bool Preferences::AreDamaged() { return areDamaged; }

void Preferences::BeginAnew() {
    texts.clear();
    areDamaged = false;
}
