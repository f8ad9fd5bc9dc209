#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/round_gauge.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"

/// The health and ammunition of the local player: below, around the crosshair, and at the edges of the view.
class PlayerStatus : public Component {
public:
    void UpdateHp(float damageAngle, bool forceFlash);
    /// A new life, with all health.
    void ResetHp();
    /// Of the weapon in hand.
    void ShowAmmo(float ratio, bool isLow);
    void ShowFireCooldown(float seconds);
    void ShowFireCooldownInScope(bool isZoomed) { cooldownFire->SetActive(isZoomed && isFireCooldownShown); }
    void EndFireCooldown();

private:
    void OnCreated() override;
    void Update() override;

    void ShowHpText();
    void MoveHpBars(float hp);
    void ShowDamageFlash(float angle);
    void HideDamageFlash() { lostHp->object->SetActive(false); }
    void ShowLowHp(float percent);

    Ref<Text> hpText;
    Ref<Slider> hpBarSlider;
    Ref<Slider> hpBarEffectSlider;  // behind it: what has just gone, or comes
    Ref<Graphic> hpBarEffectFill;
    float hpBarRunTime = 0.5f;
    Color lostHpEffectColor, addHpEffectColor;
    Ref<CanvasGroup> lostHp;             // flashes when the player is hit
    Ref<RectTransform> damageDirection;  // in it, turned to the enemy
    Ref<CanvasGroup> tenPercentHp;       // while there is little health
    Ref<RoundGauge> hpBarInCenter, ammoBarInCenter;
    Ref<Object> cooldownFire;
    Ref<Image> cooldownFireImage;

    float shownHp = 0;
    Tween hpBarTween, lostHpFadeTween, fireCooldownTween;
    bool isFireCooldownShown = false;
    bool isAmmoLow = false;
    Color ammoColor;
};
