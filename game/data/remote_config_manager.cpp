/*
 * Creates the shared configuration with its built-in values, so it starts non-null.
 */
#include "game/data/remote_config_manager.h"

Shared<RCD> RemoteConfigManager::Config = Share<RCD>();
