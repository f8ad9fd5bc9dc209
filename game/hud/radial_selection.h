#pragma once

#include "engine/canvas/touch_handlers.h"
#include "game/hud/radial_selection_item.h"
#include "game/hud/radial_selection_item_full.h"

/// The weapon wheel: it shows the weapon in hand, and around it how soon the others are ready. Held, it
/// opens; the direction in which the finger leaves chooses. A flick chooses without opening it.
class RadialSelection : public Component, public PressHandler, public DragHandler {
public:
    void BindSlot(int index, const Shared<ItemRecord>& item);
    /// The slot of the weapon in hand.
    void ChangeWeapon(int index);
    void SetAmmo(int ammo);
    bool IsWheelOpen() const { return isOpen; }

    void OnPointerDown(const Touch& touch) override;
    void OnPointerUp(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;

    /// The slot in this direction, clockwise from the left.
    static int SectorOf(Vec2 way, int count);

private:
    void Update() override;
    void Open();
    void Highlight(int index);

    std::vector<Ref<RadialSelectionItem>> radialSelectionItems;
    std::vector<Ref<RadialSelectionItemFull>> radialSelectionItemFulls;
    Ref<Image> currentWeapon;
    Ref<Text> amountText;
    Ref<Object> radialSelectionFull;
    float timeDelayShowRadialSelectionFull = 0.2f;

    int currentIndex = -1, highlightedIndex = -1;
    bool isPressed = false, isOpen = false;
    double pressTime = 0;
};
