#pragma once

#include "engine/crypto/crypto.h"
#include "game/core/app_state.h"

/// Tells devices apart in reports. The id itself would open accounts.
inline std::string DeviceAlias() { return ToHex(Md5(AppState::GetDeviceId()).substr(0, 6)); }
