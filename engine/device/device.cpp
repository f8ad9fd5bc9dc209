/*
 * Answers questions about the device and passes small requests to it, through SDL and, for memory,
 * the C library. The functions keep no state of their own.
 */
#include "engine/device/device.h"

#include <SDL2/SDL_filesystem.h>
#include <SDL2/SDL_locale.h>
#include <SDL2/SDL_misc.h>
#include <SDL2/SDL_platform.h>
#include <SDL2/SDL_stdinc.h>
#include <SDL2/SDL_video.h>
#include <unistd.h>

#include <fstream>
#include <memory>
#include <string_view>

#include "engine/log/log.h"

#if __has_include(<malloc.h>)
#include <malloc.h>
#endif

std::string Device::Language() {
    // SDL gives the locales as one block, the preferred first, and ends them with an entry whose
    // language is null; so an empty list gives "en" too.
    const std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
    return locales && locales->language ? locales->language : "en";
}

std::string Device::DataFolder(const std::string& program) {
    const std::unique_ptr<char, void (*)(void*)> folder(SDL_GetPrefPath(nullptr, program.c_str()), SDL_free);
    return folder ? folder.get() : program;
}

DevicePlatform Device::Platform() {
    const std::string_view name = SDL_GetPlatform();
    return name == "Android" ? DevicePlatform::Android
           : name == "iOS"   ? DevicePlatform::Ios
                             : DevicePlatform::Desktop;
}

void Device::OpenPage(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) LogWarning("no browser opens " + address);
}

void Device::KeepAwake(bool isAwake) { isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

MemoryUse Device::Memory() {
    std::size_t pages = 0, residentPages = 0;
    // Counted in pages: 5000 resident pages of 4096 bytes are 20,480,000 bytes. Without this file
    // both stay 0.
    std::ifstream("/proc/self/statm") >> pages >> residentPages;
    MemoryUse use{.resident = residentPages * sysconf(_SC_PAGESIZE)};
#ifdef __GLIBC__
    const auto heap = mallinfo2();
    // Large blocks that are mapped on their own lie outside the arena, so they are added to both
    // sums.
    use.allocated = heap.uordblks + heap.hblkhd;
    use.reserved = heap.arena + heap.hblkhd;
#endif
    return use;
}

void Device::KeepLittleMemory() {
#ifdef M_MMAP_THRESHOLD
    // Blocks of this size and above get a mapping of their own, which ends when they are freed.
    // Setting the threshold also stops glibc from raising it by itself.
    mallopt(M_MMAP_THRESHOLD, 128 * 1024);
#endif
}

void Device::GiveBackMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
#elif defined(M_PURGE)
    mallopt(M_PURGE, 0);
#endif
}
