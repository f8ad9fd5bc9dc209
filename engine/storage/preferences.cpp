#include "engine/storage/preferences.h"

#include "engine/log/log.h"
#include "engine/storage/text_file.h"

namespace {
std::string openFolder;
TextMap texts;

std::string File() { return openFolder + "/preferences.json"; }
}  // namespace

void Preferences::Open(std::string folder) {
    openFolder = std::move(folder);
    texts = openFolder.empty() ? TextMap() : ReadTexts(File());
}

const std::string& Preferences::Folder() { return openFolder; }

std::string Preferences::Get(const std::string& key) { return texts[key]; }
void Preferences::Set(const std::string& key, std::string text) { texts[key] = std::move(text); }

bool Preferences::Flush() {
    if (openFolder.empty()) return true;
    try {
        WriteTexts(File(), texts);
        return true;
    } catch (...) {
        LogException("writing the preferences");
        return false;
    }
}
