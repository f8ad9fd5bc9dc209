#include "game/startup/authentication_service_manager.h"

COMPONENT(AuthenticationServiceManager)

void AuthenticationServiceManager::OnCreated() {
    if (Instance) return;
    Instance = this;
    object->KeepAcrossScenes();
}
