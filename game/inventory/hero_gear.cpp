/*
 * Puts worn things into their numbered places and slides the strip between an open and a closed
 * height. The button and the swipe both end in SetOpen, which alone changes isOpen and fires
 * toggled. Begin hands the owner's callback to the places.
 */
#include "game/inventory/hero_gear.h"

#include "game/inventory/inventory_panel.h"

COMPONENT(HeroGear, places, strip, secondRow, arrow, openHeight, closedHeight, seconds,
          Click_ShowItemEquipped, SwipeScreen)

void HeroGear::Begin(const InventorySlotEquip::Action& onAction) {
    for (int i = 0; i < std::ssize(places); ++i) places[i]->Init(i, nullptr, onAction);
}

void HeroGear::Show(const Items& worn) {
    Items shown(places.size());
    for (const auto& item : worn) {
        const bool hasPlace = item->PK >= 1 && item->PK <= std::ssize(shown);
        // The first thing for a place keeps it. Places that get none are passed null below, so old
        // things do not linger.
        if (hasPlace && item->MainItemType != MainItemType::Gems && !shown[item->PK - 1])
            shown[item->PK - 1] = item;
    }
    for (std::size_t i = 0; i < shown.size(); ++i) places[i]->SetItem(shown[i]);
}

void HeroGear::SetOpen(bool open) {
    // isOpen starts as true, so a first SetOpen(true) returns here without moving or telling
    // anyone.
    if (std::exchange(isOpen, open) == open) return;
    secondRow->SetActive(open);
    arrow->SetLocalScale({1, open ? 1.f : -1.f, 1});
    const Vec2 place{strip->anchoredPosition.x, open ? openHeight : closedHeight};
    // A slide still under way would pull the strip towards the other height.
    moving.Kill();
    if (strip->object->IsActive()) {
        moving = Tween::To(strip, &RectTransform::anchoredPosition, place,
                           {.seconds = seconds, .ease = Ease::OutQuart});
    } else {
        strip->anchoredPosition = place;
    }
    toggled();
}

void HeroGear::SwipeScreen(float angleSwipe) {
    if (InventoryPanel::Mode > InventoryActionMode::Normal) return;  // the thumb picks things
    // An angle of 90 opens and -90 closes; sideways swipes such as 45 do nothing.
    if (angleSwipe >= 60 && angleSwipe <= 120) SetOpen(true);
    if (angleSwipe >= -120 && angleSwipe <= -60) SetOpen(false);
}
