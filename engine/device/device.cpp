#include "engine/device/device.h"

#include <SDL2/SDL_filesystem.h>
#include <SDL2/SDL_locale.h>
#include <SDL2/SDL_stdinc.h>
#include <SDL2/SDL_video.h>

#include <memory>

std::string Device::Language() {
    const std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
    return locales && locales->language ? locales->language : "en";
}

std::string Device::DataFolder(const std::string& program) {
    const std::unique_ptr<char, void (*)(void*)> folder(SDL_GetPrefPath(nullptr, program.c_str()), SDL_free);
    return folder ? folder.get() : program;
}

void Device::KeepAwake(bool isAwake) { isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
