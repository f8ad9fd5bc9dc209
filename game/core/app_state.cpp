#include "game/core/app_state.h"

#include "engine/storage/preferences.h"
#include "game/common/cipher_utility.h"

std::string AppState::GetDeviceId() {
    constexpr auto key = "DeviceId";
    if (const auto id = Preferences::Get(key); !id.empty()) return id;
    Preferences::Set(key, CipherUtility::RandomString(32));
    return Preferences::Get(key);
}

void AppState::ShowLoading(bool show, float delay, bool force) {
    loadingCount = force ? 0 : std::max(loadingCount + (show ? 1 : -1), 0);
    if (!loading) return;
    if (loadingCount == 0) return loading->object->SetActive(false);
    if (!show || loading->object->IsSwitchedOn()) return;
    loading->alpha = 0;
    loading->object->SetActive(true);
    loadingTween.Kill();
    loadingTween = Tween::To(loading, &CanvasGroup::alpha, 1, {.delay = delay});
}
