/*
 * Lets the player choose a weapon slot by the direction in which he drags from the button. Holding
 * the button long enough opens the wheel, dragging highlights a sector, and letting go selects it.
 * The small items and those of the wheel are parallel lists, so one index serves both.
 * currentIndex is the weapon in hand, while highlightedIndex is only what the thumb points at,
 * with -1 for nothing.
 */
#include "game/hud/radial_selection.h"

#include "engine/canvas/rect_transform.h"
#include "engine/draw/screen.h"
#include "engine/time/time.h"
#include "game/data/item_look.h"
#include "game/hud/gameplay_ui.h"
#include "game/weapons/item_icon.h"

COMPONENT(RadialSelection, radialSelectionItems, radialSelectionItemFulls, currentWeapon, amountText,
          radialSelectionFull, timeDelayShowRadialSelectionFull)

void RadialSelection::BindSlot(int index, const Shared<ItemRecord>& item) {
    if (index >= std::ssize(radialSelectionItems)) return;
    const auto slot = static_cast<std::size_t>(index);
    radialSelectionItems[slot]->Bind(item, radialSelectionItemFulls[slot]);
}

void RadialSelection::ChangeWeapon(int index) {
    const auto count = static_cast<int>(radialSelectionItems.size());
    for (int i = 0; i < count; ++i)
        radialSelectionItems[static_cast<std::size_t>(i)]->SetSelected(i == index);
    currentIndex = index;
    // An index past the end leaves every item unselected and the old icon in place; SetAmmo checks
    // currentIndex for this reason.
    if (index >= count) return;
    const auto& item = radialSelectionItemFulls[static_cast<std::size_t>(index)]->ItemData;
    currentWeapon->sprite = item ? ItemIcon(*item) : Texture::Load(ItemLook(-1)->ItemIcon);
}

void RadialSelection::SetAmmo(int ammo) {
    amountText->text = ammo > 0 ? std::to_string(ammo) : "";
    const bool isKnown = currentIndex >= 0 && currentIndex < std::ssize(radialSelectionItemFulls);
    const bool isLow = isKnown && radialSelectionItemFulls[static_cast<std::size_t>(currentIndex)]->IsLowAmmo;
    currentWeapon->color = amountText->color = isLow ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1};
}

void RadialSelection::OnPointerDown(const Touch&) {
    isPressed = true;
    pressTime = Time::Now();
}

void RadialSelection::Update() {
    if (!isOpen && isPressed && Time::Now() - pressTime >= timeDelayShowRadialSelectionFull) Open();
}

// All of it is seen, also where the player has put it near an edge.
void RadialSelection::Open() {
    isOpen = true;
    radialSelectionFull->SetActive(true);
    const auto wheel = radialSelectionFull->Get<RectTransform>();
    // Back to its home place first, since the rectangle on the screen is measured from there and
    // an earlier shift would falsify it.
    wheel->anchoredPosition = {};
    const Rect place = wheel->ScreenRect();
    const auto wayIn = [](float from, float to, float end) {
        // On a screen 1000 wide, a wheel from -30 to 170 gets 30, one from 850 to 1050 gets -50,
        // and one that fits gets 0.
        return from < 0 ? -from : std::min(end - to, 0.f);
    };
    const Vec2 way{wayIn(place.xMin, place.XMax(), Screen::width),
                   wayIn(place.yMin, place.YMax(), Screen::height)};
    // The way is in pixels of the screen, the position in units of the canvas: a size of 400 seen
    // as 200 pixels doubles it.
    wheel->anchoredPosition = way * (wheel->size.x / place.width);
    Highlight(currentIndex);
}

void RadialSelection::OnDrag(const Touch& touch) {
    if (!isOpen) return;
    Highlight(SectorOf(WayOf(touch), static_cast<int>(radialSelectionItems.size())));
}

void RadialSelection::OnPointerUp(const Touch& touch) {
    isPressed = isOpen = false;
    radialSelectionFull->SetActive(false);
    Highlight(-1);
    // This does not ask whether the wheel was open, so a quick flick selects a slot too.
    const int index = SectorOf(WayOf(touch), static_cast<int>(radialSelectionItems.size()));
    GameplayUi::Instance->SelectSlot(index, false);
}

void RadialSelection::Highlight(int index) {
    if (index == highlightedIndex) return;
    const auto select = [this](int slot, bool isSelected) {
        if (slot < 0 || slot >= std::ssize(radialSelectionItemFulls)) return;
        radialSelectionItemFulls[static_cast<std::size_t>(slot)]->SetSelected(isSelected);
    };
    // Indices outside the list are skipped by select, so -1 simply clears the old highlight.
    select(std::exchange(highlightedIndex, index), false);
    select(index, true);
}

// Thumbs are not exact to the right and to the left: there the sectors reach 15 degrees further down.
int RadialSelection::SectorOf(Vec2 way, int count) {
    // Angles start at the left and grow over the top: left is 0, up 90, right 180. No movement is
    // handled apart, because atan2 of 0 and -0 would give 180 degrees and thus the right side
    // instead of sector 0.
    float angle = way == Vec2() ? 0 : std::atan2(way.y, -way.x) * 57.29578f;
    if (angle < 0) angle += 360;
    if (angle >= 345) return 0;
    // A way of (1, -0.2) has about 191 degrees and still counts as sector 2, where plain steps of
    // 60 would give 3.
    if (angle >= 120 && angle <= 195) return std::min(2, count - 1);
    return std::clamp(static_cast<int>(angle / 60), 0, count - 1);
}
