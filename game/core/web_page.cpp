/*
 * Opens a page at its own address when that holds "://", otherwise on the content host, with the
 * current language's name after a "#".
 */
#include "game/core/web_page.h"

#include "engine/data/text.h"
#include "engine/device/device.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"

void OpenWebPage(const std::string& page) {
    const bool hasHost = page.find("://") != page.npos;
    Device::OpenPage(hasHost ? page
                             : Join(FirebaseManager::Config.ServerAsset, "/", page, "#",
                                    NameOf(LocalizeSystem::CurrentLanguage)));
}
