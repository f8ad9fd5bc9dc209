/*
 * Shows one effect with a cover that empties while its time runs, then hands itself back to the
 * BuffList above it. The limited time and the cooldown of a passive skill share one tween, so
 * whatever starts or ends a state kills the running one first.
 */
#include "game/hud/buff_icon.h"

#include "game/data/game_data.h"
#include "game/hud/buff_list.h"

COMPONENT(BuffIcon, canvasGroup, buffIcon, buffCountdown, ground, buffColor, debuffColor)

void BuffIcon::ShowBuff(::BuffType type, float seconds, bool isEmpty) {
    object->SetActive(true);
    canvasGroup->alpha = 1;
    BuffType = type;
    // The order of the enumeration decides the colour. BuffList::RowOf draws the same border to
    // choose the row, so the two must change together.
    ground->color = type <= ::BuffType::Buff_Auto_Heal ? buffColor : debuffColor;
    if (const auto icon = GameData::BuffIconDatas.find(type); icon != GameData::BuffIconDatas.end()) {
        buffIcon->sprite = Texture::Load(icon->second);
    }
    emptyCountdown = isEmpty;
    duration = seconds;
    countdown.Kill();
    if (duration <= 0) return SetCountdownFill(emptyCountdown);
    buffCountdown->fillAmount = 1;
    countdown = Tween::To(buffCountdown, &Image::fillAmount, 0,
                          {.seconds = duration, .onEnd = {this, &BuffIcon::Return}});
}

void BuffIcon::StartCooldown(float cooldownTime, Callback<> cooldownCallback) {
    canvasGroup->alpha = 0.5f;
    buffCountdown->fillAmount = 1;
    countdown.Kill();
    const auto end = [this, cooldownCallback] {
        canvasGroup->alpha = 1;
        cooldownCallback();
    };
    // A negative time becomes 0, so that even a cooldown already over ends through the tween and
    // its callback.
    countdown = Tween::To(buffCountdown, &Image::fillAmount, 0,
                          {.seconds = std::max(cooldownTime, 0.0f), .onEnd = {this, end}});
}

bool BuffIcon::Refresh() {
    countdown.Kill();
    if (duration > 0) {
        // Return takes the icon out of its row, so a caller that walks the row needs a copy.
        Return();
        return false;
    }
    canvasGroup->alpha = 1;
    SetCountdownFill(emptyCountdown);
    return true;
}

void BuffIcon::Stop() {
    countdown.Kill();
    object->SetActive(false);
}

void BuffIcon::Return() { object->GetAbove<BuffList>()->ReturnBuffIcon(this); }
