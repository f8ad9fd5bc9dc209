#include "game/net/login_request_builder.h"

#include "engine/data/json.h"
#include "engine/device/device.h"
#include "game/core/app_state.h"
#include "game/core/save_load_data.h"

static std::string PlatformCode() {
    switch (Device::Platform()) {
        case DevicePlatform::Android:
            return "Android";
        case DevicePlatform::Ios:
            return "IOS";
        default:
            return "Web";
    }
}

DeviceSessionRequest LoginRequestBuilder::BuildDevice() {
    return {.DID = AppState::GetDeviceId(), .Pf = PlatformCode()};
}

std::string LoginRequestBuilder::BuildLoginJson() {
    const auto& saved = SaveLoadData::Data;
    const LoginRequest request{
        .Ss = saved.SessionGetByLogin.empty() ? saved.SessionGetByConfig : saved.SessionGetByLogin,
        .Un = saved.LastUsername,
        .Pw = saved.LastPassword,
        .N = saved.LastCharacterNicknamePlay,
    };
    return ToJson(request);
}
