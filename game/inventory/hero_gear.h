#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/time/tween.h"
#include "game/inventory/inventory_slot_equip.h"

/// The places around a hero, which show what he wears. Their second row opens and closes.
class HeroGear : public Component {
public:
    using Items = std::vector<Shared<ItemRecord>>;

    /// Who hears of taps on them.
    void Begin(const InventorySlotEquip::Action& onAction);
    /// Gems have no place here.
    void Show(const Items& worn);
    /// By number, from 1 on.
    const std::vector<Ref<InventorySlotEquip>>& Places() const { return places; }

    bool IsOpen() const { return isOpen; }
    void SetOpen(bool open);
    /// Without the rows, where nobody needs them.
    void ShowStrip(bool show) { strip->object->SetActive(show); }
    Event<> toggled;

    void Click_ShowItemEquipped() { SetOpen(!isOpen); }
    /// Degrees; up opens the second row, down closes it.
    void SwipeScreen(float angleSwipe);

private:
    std::vector<Ref<InventorySlotEquip>> places;
    Ref<RectTransform> strip;
    Ref<Object> secondRow, arrow;
    float openHeight = 0, closedHeight = 0;
    float seconds = 0.2f;

    bool isOpen = true;
    Tween moving;
};
