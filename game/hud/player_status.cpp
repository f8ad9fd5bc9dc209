/*
 * Shows the health, ammunition and fire cooldown of the local player. UpdateHp compares his health
 * with the value shown last, and from the difference come the flash, the two bars that run after
 * each other and the warning of low health. ResetHp sets the same elements without animation and
 * must bring shownHp along, or the next update would take the difference for a hit. Running tweens
 * are killed before new ones start on the same element.
 */
#include "game/hud/player_status.h"

#include "engine/data/format.h"
#include "engine/time/time.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"

COMPONENT(PlayerStatus, hpText, hpBarSlider, hpBarEffectSlider, hpBarEffectFill, hpBarRunTime,
          lostHpEffectColor, addHpEffectColor, lostHp, damageDirection, tenPercentHp, hpBarInCenter,
          ammoBarInCenter, cooldownFire, cooldownFireImage)

void PlayerStatus::OnCreated() {
    // Taken before Update mixes red into it, as the colour to return to.
    ammoColor = ammoBarInCenter->color;
    EndFireCooldown();
}

// ---- Health

void PlayerStatus::ShowHpText() {
    const auto& player = *Gameplay::Current->LocalPlayer;
    // Rounded up, so that a rest of 0.3 reads as 1 and not as 0.
    hpText->text = Format("{0}<size=75%>/{1}", static_cast<int>(std::ceil(player.Hp)), player.MaxHp);
}

void PlayerStatus::ResetHp() {
    const auto& player = *Gameplay::Current->LocalPlayer;
    hpBarTween.Kill();
    for (const auto& bar : {hpBarSlider, hpBarEffectSlider}) {
        bar->minimum = 0;
        bar->maximum = static_cast<float>(player.MaxHp);
        bar->SetValueSilently(player.Hp);
    }
    shownHp = player.Hp;
    ShowHpText();
    lostHpFadeTween.Kill();
    HideDamageFlash();
    tenPercentHp->object->SetActive(false);
    hpBarInCenter->amount = 1;
}

void PlayerStatus::UpdateHp(float damageAngle, bool forceFlash) {
    const auto& player = *Gameplay::Current->LocalPlayer;
    // shownHp still holds the old health here; it is overwritten only after this test.
    if (shownHp > player.Hp || forceFlash) {
        damageDirection->object->SetActive(forceFlash);  // poison and falls come from nowhere
        ShowDamageFlash(damageAngle);
    }
    shownHp = player.Hp;
    ShowHpText();
    MoveHpBars(shownHp);
    const float percent = player.MaxHp > 0 ? shownHp * 100 / static_cast<float>(player.MaxHp) : 0;
    ShowLowHp(percent);
    // At zero the gauge in the middle keeps its last amount.
    if (shownHp > 0) hpBarInCenter->amount = percent / 100;
}

// One bar jumps, the other follows: the difference is seen for a moment.
void PlayerStatus::MoveHpBars(float hp) {
    const bool isLoss = hpBarSlider->Value() >= hp;
    const auto& first = isLoss ? hpBarSlider : hpBarEffectSlider;
    const auto& second = isLoss ? hpBarEffectSlider : hpBarSlider;
    first->SetValueSilently(hp);
    hpBarEffectFill->color = isLoss ? lostHpEffectColor : addHpEffectColor;
    hpBarTween.Kill();
    // The follower starts from where it stands, even in the middle of an earlier run. On a fall
    // from 80 to 50 the front bar is at 50 at once, and the one behind runs from 80 to 50.
    const auto step = [second, from = second->Value(), hp](float share) {
        second->SetValueSilently(Mix(from, hp, share));
    };
    hpBarTween = Tween::Run({second, step}, {.seconds = hpBarRunTime});
}

void PlayerStatus::ShowDamageFlash(float angle) {
    damageDirection->object->SetLocalRotation(FromAngles({0, 0, angle}));
    lostHp->alpha = 1;
    lostHp->object->SetActive(false);  // each hit is heard
    lostHp->object->SetActive(true);
    // Otherwise the end of an earlier fade would hide this newer flash.
    lostHpFadeTween.Kill();
    lostHpFadeTween = Tween::To(lostHp, &CanvasGroup::alpha, 0,
                                {.seconds = 1, .onEnd = {this, &PlayerStatus::HideDamageFlash}});
}

// It begins with half the health and is complete at 30 percent.
void PlayerStatus::ShowLowHp(float percent) {
    // At 50 percent the alpha is 0.5, at 40 it is 0.75, and from 30 down it is 1.
    tenPercentHp->alpha = 1 - 0.5f * std::clamp((percent - 30) / 20, 0.0f, 1.0f);
    tenPercentHp->object->SetActive(percent > 0 && percent <= 50);
}

// ---- Ammunition

void PlayerStatus::ShowAmmo(float ratio, bool isLow) {
    ammoBarInCenter->amount = ratio;
    isAmmoLow = isLow;
    // Update no longer touches the colour when ammunition is not low, so the red must be taken out
    // here.
    ammoBarInCenter->color = ammoColor;
}

void PlayerStatus::Update() {
    if (!isAmmoLow) return;
    // Two full waves a second. Taking the time modulo 1 keeps the float exact, and the wave joins
    // without a jump because it is complete at 1.
    const auto wave = 0.5f + 0.5f * std::sin(static_cast<float>(std::fmod(Time::Now(), 1.0)) * 12.566371f);
    ammoBarInCenter->color = Mix(ammoColor, {1, 0, 0, 1}, wave);
}

void PlayerStatus::ShowFireCooldown(float seconds) {
    // Remembered apart from the visibility, so that ShowFireCooldownInScope can hide the display
    // and bring it back during the cooldown.
    isFireCooldownShown = true;
    cooldownFire->SetActive(true);
    fireCooldownTween.Kill();
    cooldownFireImage->fillAmount = 1;
    fireCooldownTween = Tween::To(cooldownFireImage, &Image::fillAmount, 0,
                                  {.seconds = seconds, .onEnd = {this, &PlayerStatus::EndFireCooldown}});
}

void PlayerStatus::EndFireCooldown() {
    fireCooldownTween.Kill();
    isFireCooldownShown = false;
    cooldownFire->SetActive(false);
}
