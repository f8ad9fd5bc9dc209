/*
 * Switches the weapon in the local player's hand and runs its reloads, keeping the bar, the wheel,
 * the crosshair and the ammunition display in step. A choice goes through SelectSlot to the
 * server, and the weapon changes when the answer reaches Accept and Hold; TakeForSkill and
 * TakeFirst call Hold without asking. A wish that must wait is kept in wantedSlot or wantsReload,
 * and LateUpdate tries it again. While IsWaitChangeWeaponRespond is set, IsBusy holds back further
 * switches and reloads.
 */
#include "game/hud/weapon_controls.h"

#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/match_records.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/player_status.h"
#include "game/hud/skill_button.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/ui/ui_manager.h"
#include "rules/skills.h"

COMPONENT(WeaponControls, emptySound, crosshairIcon, specialButton, fireButtonRight, fireButtonNormalSprite,
          fireButtonZoomAndShootSprite, reloadButton, reloadWeapon, reloadCountdownImage, OnViewDoubleTapped,
          Click_SwitchWeaponByDoubleTap, Click_ReloadAmmo)

static bool Flies() { return Gameplay::Current->LocalPlayer->CurrentFlyState == FlyState::Fly_Forward; }

void WeaponControls::OnCreated() {
    slots = object->Get<ItemSlots>();
    reloadWeapon->SetActive(false);
}

const Ref<GameplayItemUi>& WeaponControls::CurrentSlot() const {
    // Needs a weapon in hand: callers must rule out an index of -1 first.
    return slots->BarSlot(slots->SlotOfWeapon(currentWeaponIndex));
}

// When a roll has just ended, and before the hero could shoot with the weapon that he is to put away.
void WeaponControls::LateUpdate() {
    if (!CanPlayerAct() || currentWeaponIndex < 0) return;
    const auto& slot = CurrentSlot();
    reloadWeapon->SetActive(slot->IsCoolingDown && !Gameplay::Current->IsWaitChangeWeaponRespond);
    // The gauge shows what is left: a progress of 0.25 gives 0.75.
    reloadCountdownImage->amount = 1 - slot->CooldownProgress;
    // The click sets wantsReload anew from IsBusy, which is false here, so the wish is used up
    // even if CanReload then says no.
    if (wantsReload && !IsBusy()) Click_ReloadAmmo();
    // The wish is emptied before the call, because SelectSlot may store a new one and an old
    // wantedSlot must not be repeated.
    if (wantedSlot >= 0 && !IsSwitchBlocked(false)) SelectSlot(std::exchange(wantedSlot, -1), false);
}

// ---- Another weapon

bool WeaponControls::IsBusy() const {
    const auto& player = *Gameplay::Current->LocalPlayer;
    return player.IsDashing || player.IsSpinning || Gameplay::Current->IsWaitChangeWeaponRespond;
}

// Flight holds back only a choice by hand. Skills and reloads that await their replies hold back
// both kinds.
bool WeaponControls::IsSwitchBlocked(bool isAuto) const {
    return IsBusy() || (Flies() && !isAuto) || !Gameplay::Current->IsWaitUseSkillRespond.empty() ||
           !Gameplay::Current->NumberWeaponWaitReloadRespond.empty();
}

/// Or will be, when the server allows it.
static bool IsArmedBySkill() {
    const auto needsWeapon = [](SkillType skill) { return WeaponOf(skill) != SubItemType::None; };
    return Gameplay::Current->LocalPlayer->IsDashing ||
           std::ranges::any_of(Gameplay::Current->IsWaitUseSkillRespond, needsWeapon);
}

// Things that are no weapons are used at once and never reach the switch logic. For weapons the
// order matters: a waiting choice by hand beats an automatic one, then a blocked switch is kept or
// refused, and only then is a request sent.
void WeaponControls::SelectSlot(int slot, bool isAuto) {
    if (!CanPlayerAct() || !slots->HasSlot(slot) || !slots->BarSlot(slot)->HasItem()) return;
    const auto& button = slots->BarSlot(slot);
    if (!button->IsWeaponSlot) return slots->UseItem(slot);
    if (isAuto && wantedSlot >= 0) return;  // he has chosen himself
    if (IsSwitchBlocked(isAuto)) {
        // The skill brings its own weapon, and an automatic switch kept for later would take it
        // out of his hand again.
        if (isAuto && IsArmedBySkill()) return;
        // A newer press replaces the older wish. In flight the wish is dropped, and a press by
        // hand is visibly refused.
        wantedSlot = Flies() ? -1 : slot;  // a flight lasts too long
        if (!isAuto && wantedSlot < 0) slots->Refuse(slot);
        return;
    }
    if (button->Index == currentWeaponIndex) return;
    isAutoSwitchRequest = isAuto;
    if (!isAuto) Gameplay::Current->IsWeaponChosenByHand = true;
    // Counted when sent, not when failed; Accept sets it back to 0.
    ++switchFailureCount;
    requestedWeaponIndex = button->Index;
    Gameplay::Current->IsWaitChangeWeaponRespond = true;
    NetworkManager::Instance->SendDataToServer(NetworkKey::SwitchWeapon,
                                               SwitchWeaponRequest{.W = requestedWeaponIndex},
                                               {this, &WeaponControls::OnChangeWeaponRespond}, 5, 1);
}

void WeaponControls::OnChangeWeaponRespond(int resultCode, const Shared<SwitchWeaponReply>& reply) {
    // The request was settled or cancelled meanwhile, by FollowServer or TakeFirst, so this late
    // answer only ends the waiting.
    if (requestedWeaponIndex < 0) {
        Gameplay::Current->IsWaitChangeWeaponRespond = false;
    } else if (resultCode != 0) {
        RetrySwitch();
    } else {
        Accept(reply->T);
    }
}

// After some failures the device asks which weapon it holds, and waits for that.
void WeaponControls::RetrySwitch() {
    constexpr int mostFailures = 2;
    // The first request and two retries bring the count to 3, so the third failure in a row ends
    // here. The waiting flag stays set on this path, which keeps IsBusy true.
    if (switchFailureCount > mostFailures) {
        switchFailureCount = 0;
        return GameplayUi::Instance->RequestSpawnInfo();
    }
    // Must be cleared before SelectSlot, which would otherwise find the switch blocked and store a
    // wish instead of sending.
    Gameplay::Current->IsWaitChangeWeaponRespond = false;
    SelectSlot(slots->SlotOfWeapon(requestedWeaponIndex), isAutoSwitchRequest);
}

void WeaponControls::FollowServer(int weaponIndex, std::int64_t lastShot) {
    // Besides an index without a weapon, the one already in hand is ignored, so repeated news from
    // the server does not restart the switch.
    if (weaponIndex == currentWeaponIndex || weaponIndex < 0 || weaponIndex >= slots->WeaponCount()) return;
    // Takes the place of a request that may be under way, so that Accept serves both cases.
    requestedWeaponIndex = weaponIndex;
    Accept(lastShot);
}

// Needs requestedWeaponIndex to be a valid weapon. Hold comes first, since CurrentWeapon and
// CurrentSlot must mean the new weapon in all that follows.
void WeaponControls::Accept(std::int64_t lastShot) {
    switchFailureCount = 0;
    Hold(std::exchange(requestedWeaponIndex, -1), false);
    GameplayUi::Instance->SetZoomNone();
    const auto& weapon = Gameplay::Current->LocalPlayer->CurrentWeapon;
    if (weapon && lastShot != SwitchWeaponReply::noTime && weapon->IsReloading &&
        !CurrentSlot()->IsCoolingDown) {
        // Only the rest of the interval is shown: with a FireInterval of 1.5 and a last shot 0.6
        // seconds ago, 0.9 seconds remain.
        const float seconds = weapon->FireInterval - NetworkManager::SecondsSinceUnixMs(lastShot);
        slots->OnBoth(slots->SlotOfWeapon(currentWeaponIndex),
                      [=](GameplayItemUi& slot) { slot.StartCooldown(seconds, 0, true); });
    }
    ShowLook();
    ShowAmmo();
    Gameplay::Current->IsWaitChangeWeaponRespond = false;
}

void WeaponControls::Hold(int weaponIndex, bool isSkipAnimation) {
    // Deselects by the old index, so it must stand before the exchange. At the beginning of a life
    // there is no old one.
    if (currentWeaponIndex >= 0) CurrentSlot()->SetSelected(false);
    previousWeaponIndex = std::exchange(currentWeaponIndex, weaponIndex);
    CurrentSlot()->SetSelected(true);
    Gameplay::Current->LocalPlayer->ChangeWeapon(weaponIndex, isSkipAnimation);
    slots->Wheel()->ChangeWeapon(slots->SlotOfWeapon(weaponIndex));
}

void WeaponControls::TakeForSkill(SubItemType type) {
    const auto& held = Gameplay::Current->LocalPlayer->CurrentWeapon;
    const int weapon = slots->FindWeapon(type);
    // Does nothing if he has no such weapon or already holds one. Otherwise previousWeaponIndex
    // remembers what he held, so a double tap can bring it back.
    if (weapon < 0 || (held && held->subItemType == type)) return;
    Hold(weapon, true);
    ShowLook();
    ShowAmmo();
}

void WeaponControls::TakeFirst() {
    // Forgets the former life, including a request under way: its answer will find -1 and change
    // nothing.
    requestedWeaponIndex = currentWeaponIndex = wantedSlot = -1;
    wantsReload = false;
    switchFailureCount = 0;
    reloadWeapon->SetActive(false);
    if (slots->WeaponCount() == 0) return;
    Hold(0, false);
    // Hold has left -1 here. With three weapons this gives 1; with a single one it gives 0, the
    // weapon in hand, and a double tap then does nothing.
    previousWeaponIndex = 1 % slots->WeaponCount();
    ShowLook();
    ShowAmmo();
}

// A sniper rifle has a scope instead of a crosshair.
void WeaponControls::ShowLook() {
    const auto& weapon = Gameplay::Current->LocalPlayer->CurrentWeapon;
    const auto type = weapon ? weapon->subItemType : SubItemType::None;
    const bool hasScope = KindOf(type).attack == Attack::Scope;
    specialButton->SetActive(hasScope);
    fireButtonRight->sprite = hasScope ? fireButtonZoomAndShootSprite : fireButtonNormalSprite;
    crosshairIcon->SetEnabled(!hasScope);
    if (!hasScope) object->Get<PlayerStatus>()->ShowFireCooldownInScope(false);
    const auto crosshair = GameData::CrosshairDatas.find(type);
    // A kind without an entry keeps the icon shown before.
    if (crosshair == GameData::CrosshairDatas.end()) return;
    crosshairIcon->sprite = Texture::Load(crosshair->second);
    crosshairIcon->SetNativeSize();
}

// A thumb that taps fast on fire, and beside it by mistake, wants no other weapon.
void WeaponControls::OnViewDoubleTapped(const Touch& touch) {
    const float width = 122 / UiManager::uiScale;  // 7 mm on a phone
    // A square around the touch: with a uiScale of 2 it is 61 wide, so a touch at x 400 covers
    // 369.5 to 430.5.
    const Rect thumb{touch.position.x - width / 2, touch.position.y - width / 2, width, width};
    const auto isTouched = [&](const Ref<Button>& button) {
        const Rect common = Common(thumb, button->object->Get<RectTransform>()->ScreenRect());
        // Hidden buttons do not count, nor do those that merely share an edge with the square.
        return button->object->IsActive() && common.width > 0 && common.height > 0;
    };
    if (std::ranges::none_of(object->GetAllBelow<Button>(), isTouched)) Click_SwitchWeaponByDoubleTap();
}

void WeaponControls::Click_SwitchWeaponByDoubleTap() {
    if (!UserSettingManager::Current->EnableDoubleTap || !CanPlayerAct()) return;
    if (previousWeaponIndex != currentWeaponIndex)
        SelectSlot(slots->SlotOfWeapon(previousWeaponIndex), false);
}

// ---- Ammunition

void WeaponControls::ShowAmmo() {
    const auto& weapon = Gameplay::Current->LocalPlayer->CurrentWeapon;
    if (!weapon) return;
    object->Get<PlayerStatus>()->ShowAmmo(weapon->AmmoRatio(), CurrentSlot()->IsLowAmmo);
    const bool isBlade = Gameplay::Current->LocalPlayer->IsHoldingMeleeWeapon;
    // A blade has no rounds to count, so the wheel gets 0.
    slots->Wheel()->SetAmmo(isBlade ? 0 : weapon->Ammo);
}

void WeaponControls::UpdateWeaponSlot(const Ref<CharacterWeaponInGameplay>& weapon) {
    // A weapon beyond those in the slots has no button to update.
    if (weapon->WeaponIndex >= slots->WeaponCount()) return;
    slots->OnBoth(slots->SlotOfWeapon(weapon->WeaponIndex),
                  [&](GameplayItemUi& slot) { slot.ShowWeaponAmmo(weapon); });
    if (weapon->WeaponIndex == currentWeaponIndex) ShowAmmo();
}

void WeaponControls::UpdateWeaponSlotWithTime(const Ref<CharacterWeaponInGameplay>& weapon,
                                              float reloadSeconds) {
    UpdateWeaponSlot(weapon);
    if (weapon->WeaponIndex >= slots->WeaponCount()) return;
    const int slot = slots->SlotOfWeapon(weapon->WeaponIndex);
    // A countdown already running is left alone; starting it again would make the reload look
    // longer.
    if (!weapon->IsReloading || slots->BarSlot(slot)->IsCoolingDown) return;
    slots->OnBoth(slot, [=](GameplayItemUi& button) { button.StartReloadCooldown(reloadSeconds, 0); });
}

// ---- Reloads

void WeaponControls::Click_ReloadAmmo() {
    if (!CanPlayerAct()) return RefusePress();
    GameplayUi::Instance->SetZoomNone();
    // Amid a dash, a spin or a switch the press is kept for LateUpdate; otherwise this clears an
    // older wish. Flight alone is not kept but refused below.
    wantsReload = IsBusy();
    if (CanReload()) Reload(false, {});
    if (Flies()) RefusePress(reloadButton);
}

bool WeaponControls::CanReload() const {
    const auto& player = *Gameplay::Current->LocalPlayer;
    return !IsBusy() && !Flies() && player.CanReload() && !CurrentSlot()->IsCoolingDown;
}

// The reply may come inside the request: everybody waits for it by then.
void WeaponControls::Reload(bool isAutoSwitch, Callback<> onRespond) {
    const auto& slot = CurrentSlot();
    // A second call while waiting sends nothing, and its onRespond is dropped.
    if (slot->IsWaitingReloadRespond()) return;
    slots->OnWheel(slots->SlotOfWeapon(currentWeaponIndex),
                   [](RadialSelectionItemFull& button) { button.ListenReloadReply(); });
    Gameplay::Current->LocalPlayer->CurrentWeapon->MarkReloading();
    slot->RequestReload(isAutoSwitch, std::move(onRespond));
}

void WeaponControls::HandleEmptyMagazine() {
    if (!IsMatchPlaying() || currentWeaponIndex < 0) return;
    // A weapon with a magazine of one is empty after each shot, so it makes no sound.
    const bool isEmptied = Gameplay::Current->LocalPlayer->CurrentWeapon->MagazineSize > 1;
    if (isEmptied && SoundManager::Instance) SoundManager::Instance->PlayClip(emptySound);
    const bool isAuto = NextLoadedWeapon() >= 0;
    Reload(isAuto, isAuto ? Callback<>(this, &WeaponControls::AutoSwitchWeapon) : Callback<>());
}

void WeaponControls::AutoSwitchWeapon() {
    // Looked up anew, because a weapon that was ready at the request may be cooling down when the
    // reply comes.
    if (const int next = NextLoadedWeapon(); next >= 0) SelectSlot(slots->SlotOfWeapon(next), true);
}

// The last one or the next one, as he likes it; those that are loading are passed over. So is what one
// throws: he still holds the button that he has pressed for a gun.
int WeaponControls::NextLoadedWeapon() const {
    const int type = UserSettingManager::Current->AutoSwitchGunType, count = slots->WeaponCount();
    if (type == UserSettingData::AutoSwitchGunType_Off) return -1;
    const bool isRound = type == UserSettingData::AutoSwitchGunType_SwapRoundRobin;
    const int first = isRound ? currentWeaponIndex + 1 : previousWeaponIndex;
    // Goes once round all weapons. With four of them and 2 in hand, the round robin tries 3, 0 and
    // 1 and skips 2; starting from a previous weapon 0 it tries 0, 1 and 3.
    for (int i = first; i < first + count; ++i) {
        const int weapon = i % count;
        const auto& slot = *slots->BarSlot(slots->SlotOfWeapon(weapon));
        const bool isThrown = KindOf(slot.ItemData->SubItemType).isThrown;
        if (weapon != currentWeaponIndex && !slot.IsCoolingDown && !isThrown) return weapon;
    }
    return -1;
}
