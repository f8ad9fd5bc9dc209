/*
 * Runs a countdown that the player must stop with a button. Show and OnRevealed both start it
 * through Ask, and Update lowers it in each frame. The button, or a match that is no longer
 * played, leads to End; reaching zero leads out of the match. A countdown above zero is the sign
 * that the question is still open.
 */
#include "game/match/warning_afk_popup.h"

#include "engine/data/random.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/texts/warning_afk_popup.h"

COMPONENT(WarningAfkPopup, confirmButton, confirmButtonPositionRange, confirmButtonText, Click_Confirm)

void WarningAfkPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, std::move(data), std::move(onClosed), dim);
    Ask();
}

// A death has hidden it. The player may have come back meanwhile, and gets all the time that it takes.
void WarningAfkPopup::OnRevealed(Any) { Ask(); }

void WarningAfkPopup::Ask() {
    if (!Gameplay::Current->IsPlaying()) return End();
    countdown = RemoteConfigManager::Config->TAPS;
    // Running out of time hides the button, so asking again has to bring it back.
    confirmButton->object->SetActive(true);
    const auto& [left, right, low, high] = confirmButtonPositionRange;
    confirmButton->anchoredPosition = {Random::Between(left, right), Random::Between(low, high)};
    ShowCountdown(CommonUtils::FormatDouble(countdown));
}

void WarningAfkPopup::Update() {
    // Stops here after End and after the time has run out, so leaving is asked for once per
    // countdown.
    if (countdown <= 0) return;
    if (!Gameplay::Current->IsPlaying()) return End();
    countdown -= Time::Delta();
    // Rounded up: 4.2 shows 5 and 0.3 shows 1, so 0 is not shown while time is left.
    if (countdown > 0) return ShowCountdown(std::to_string(std::lround(std::ceil(countdown))));
    confirmButton->object->SetActive(false);
    AppState::Current->LeaveMatchForAfk();
}

void WarningAfkPopup::ShowCountdown(const std::string& seconds) {
    confirmButtonText->text = Join(LocalizeSystem::GetText(StringKey::Button_ok), " (", seconds, ")");
}

void WarningAfkPopup::Click_Confirm() { End(); }

void WarningAfkPopup::End() {
    countdown = -1;
    Close(true);
}
