/*
 * Keeps a lasting random id for the device, and counts the requests to cover the screen so that
 * overlapping waits share one cover.
 */
#include "game/core/app_state.h"

#include "engine/storage/preferences.h"
#include "engine/time/time.h"
#include "game/common/cipher_utility.h"

std::string AppState::GetDeviceId() {
    constexpr auto key = "DeviceId";
    if (const auto id = Preferences::Get(key); !id.empty()) return id;
    Preferences::Set(key, CipherUtility::RandomString(32));
    return Preferences::Get(key);
}

void AppState::ShowLoading(bool show, float delay, bool force) {
    // A hide too many stops at 0 and does not swallow the next show. Force clears the count and
    // hides, even together with show.
    loadingCount = force ? 0 : std::max(loadingCount + (show ? 1 : -1), 0);
    if (!loading) return;
    static long hiddenIn = -1;  // the frame
    if (loadingCount == 0) {
        if (loading->object->IsSwitchedOn()) hiddenIn = Time::Frame();
        return loading->object->SetActive(false);
    }
    if (!show || loading->object->IsSwitchedOn()) return;
    // A cover hidden in this same frame keeps its alpha, which avoids a flicker.
    if (hiddenIn != Time::Frame()) loading->alpha = 0;  // or one wait follows the other
    loading->object->SetActive(true);
    loadingTween.Kill();
    loadingTween = Tween::To(loading, &CanvasGroup::alpha, 1, {.delay = delay});
}
