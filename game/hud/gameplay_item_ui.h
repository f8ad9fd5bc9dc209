#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/data/data3.h"

class CharacterWeaponInGameplay;
using ReloadWeaponReply = struct Respond42;

/// The button of a weapon or of a thing to use up: how much of it there is, and when it can be used again.
/// The server decides both.
class GameplayItemUi : public Component {
public:
    void Init(int slot);
    /// The number is the one that the item gets when it is a weapon. True for a weapon.
    virtual bool Bind(const Shared<ItemRecord>& item, int weaponIndex);
    void ResetState();  // for a new life

    Shared<ItemRecord> ItemData;
    int Index = -1;  // for the server: among the weapons, or the slot of another thing
    bool IsWeaponSlot = false;
    bool Holds(SubItemType type) const { return ItemData && ItemData->SubItemType == type; }
    /// Something is in it, and not used up.
    bool HasItem() const { return ItemData && ItemData->TU > 0; }

    virtual void SetSelected(bool selected);
    void Click_UseItem();

    // ---- Weapons

    void ShowWeaponAmmo(const Ref<CharacterWeaponInGameplay>& weapon);
    bool IsLowAmmo = false;

    /// Asks the server. The callback hears when it is settled.
    void RequestReload(bool isAutoSwitch, Callback<> onRespond);
    bool IsWaitingReloadRespond() const { return isWaitingReloadRespond; }
    virtual void OnReloadRespond(int resultCode, const Shared<ReloadWeaponReply>& reply);
    void StartReloadCooldown(float seconds, std::int64_t lastTimeCooldown);

    // ---- Time until it can be used again

    /// Without seconds it is over at once.
    void StartCooldown(float reloadTime, std::int64_t lastTimeCooldown, bool isInvokeCallbackWhenDone);
    bool IsCoolingDown = false;
    float CooldownProgress = 0;  // from 1 to 0
    float CooldownLeft() const { return CooldownProgress * cooldownSeconds; }
    Callback<float> onCooldownProgress;  // hears of it

    // ---- Things to use up. Times are Unix milliseconds of the server; older answers change nothing.

    void DecreaseAmount(int usedAmount, std::int64_t time);
    void SetAmountFromServer(std::int64_t time, int amount);
    void ClearAmount();
    bool IsNewerThanLastUse(std::int64_t time) const { return time > lastUseTime; }
    void MarkUse(std::int64_t time) { lastUseTime = time; }

protected:
    /// How long a reload still takes by the server's answer; at most 0: it is over. None: it was refused.
    std::optional<float> ReloadSeconds(int resultCode, const ReloadWeaponReply& reply) const;

    Ref<Graphic> background;
    Color backgroundColorNormal, backgroundColorSelected;
    Ref<Image> itemIcon;
    Ref<Text> amountText;
    Ref<Image> cooldownImage;
    int slotIndex = 0;

private:
    bool SharesReload() const;  // with others of its kind
    float SharedReloadTime() const;
    void EndWaiting();
    void ShowCooldown(float share);
    void EndCooldown();
    void ShowAmount();

    Ref<CanvasGroup> canvasGroup;
    float canvasGroupAnphaWhenCooldown = 0.5f;
    Vec2 cooldownFillAmountRange{0, 1};  // without a cooldown, and at its beginning

    Ref<CharacterWeaponInGameplay> boundWeapon;
    Color amountTextColor;
    bool isWaitingReloadRespond = false;
    bool isAutoSwitchReload = false;
    Callback<> onReloadRespond;
    std::int64_t lastUseTime = 0;

    Tween cooldown;
    float cooldownSeconds = 0;
    std::int64_t cooldownStamp = 0;
    bool finishesReload = false;
};
