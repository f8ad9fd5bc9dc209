/*
 * Keeps two pools of cells, one for things and one for looks, and uses the one that suits the open
 * tab. Begin has to come first, because Open hands its callbacks to the cells; Show then fills
 * what Open has prepared. Things go to the place their SEQ names, while looks follow the order of
 * the list.
 */
#include "game/inventory/inventory_grid.h"

#include "engine/data/text.h"

COMPONENT(InventoryGrid, list, layout, thing, look, thingSize, lookSize)

void InventoryGrid::OnCreated() {
    thing->object->SetActive(false);
    look->object->SetActive(false);
}

void InventoryGrid::Begin(InventorySlotItem::Action onThing, AvatarSlotItem::Action onLook) {
    this->onThing = std::move(onThing);
    this->onLook = std::move(onLook);
}

void InventoryGrid::Open(InventoryTab wanted, int count) {
    // Has to happen before tab changes, or the old position would be filed under the new tab.
    views[tab].position = list->content->anchoredPosition;
    tab = wanted;
    list->StopMovement();
    list->content->anchoredPosition = views[tab].position;

    const bool isOfLooks = tab == InventoryTab::Avatar;
    // With no places, CellOf and CellToBeginWith find nothing while looks are shown.
    placeCount = isOfLooks ? 0 : count;
    layout->FillRows(isOfLooks ? lookSize : thingSize);
    Prepare(lookCells, isOfLooks ? count : 0, look,
            [this](AvatarSlotItem& cell, int) { cell.Init(nullptr, onLook); });
    Prepare(thingCells, placeCount, thing, [this](InventorySlotItem& cell, int index) {
        cell.Init(index, nullptr, onThing, ItemInformationMode::Normal);
    });
}

/// Makes what is missing and hides what is not needed now.
template <class Cell>
void InventoryGrid::Prepare(std::vector<Ref<Cell>>& cells, int count, const Ref<Cell>& original,
                            const auto& begin) {
    // Cells are kept once made: a smaller tab hides the surplus, and a larger one takes it up
    // again.
    while (std::ssize(cells) < count) {
        const auto copy = Clone(original->object, layout->object);
        copy->name = Join("Cell", std::to_string(cells.size() + 1));
        cells.push_back(copy->template Get<Cell>());
    }
    for (int i = 0; i < std::ssize(cells); ++i)
        i < count ? begin(*cells[i], i) : cells[i]->object->SetActive(false);
}

void InventoryGrid::Show(const Items& items) {
    if (tab == InventoryTab::Avatar) {
        for (std::size_t i = 0; i < lookCells.size(); ++i)
            lookCells[i]->SetItem(i < items.size() ? items[i] : nullptr);
        return;
    }
    Items lying(placeCount);
    for (const auto& item : items) {
        // SEQ 3 lands in lying[2]. Of two things with the same SEQ the later one is shown, and a
        // SEQ outside the places is left out.
        if (item->SEQ >= 1 && item->SEQ <= placeCount) lying[item->SEQ - 1] = item;
    }
    for (int i = 0; i < placeCount; ++i) thingCells[i]->SetItem(lying[i]);
}

void InventoryGrid::MarkAvailable() {
    const auto mark = [](const auto& cells) {
        for (const auto& cell : cells) {
            cell->Deselect();
            cell->UpdateAvailableToSelect();
        }
    };
    tab == InventoryTab::Avatar ? mark(lookCells) : mark(thingCells);
}

Ref<InventorySlotItem> InventoryGrid::CellOf(const ItemRecord& item) const {
    return item.SEQ >= 1 && item.SEQ <= placeCount ? thingCells[item.SEQ - 1] : nullptr;
}

/// Into the middle, as far as there is something around it.
void InventoryGrid::ScrollTo(const InventorySlotItem& cell) {
    const auto heightOf = [](const Component& part) {
        return part.object->Get<RectTransform>()->ScreenRect().Center().y;
    };
    list->StopMovement();
    // The distance is measured on the screen and divided by the scale to suit the content. With
    // the list's middle at 500, the cell at 300 and a scale of 2, the content moves up by 100.
    list->content->anchoredPosition.y += (heightOf(*list) - heightOf(cell)) / list->object->Scale().y;
    // Near either end the cell stays off the middle, so that the list does not run past its edge.
    list->SetPosition({0, std::clamp(list->Position().y, 0.f, 1.f)});
}

Ref<InventorySlotItem> InventoryGrid::CellToBeginWith(const Items& items) const {
    const auto view = views.find(tab);
    const int chosen = view == views.end() ? -1 : view->second.chosen;
    // Below 0 nothing was chosen in this tab yet. A remembered choice is a place, not a thing, so
    // its cell is returned even if it is empty now.
    if (chosen < 0) return items.empty() ? nullptr : CellOf(*items.front());
    return chosen < placeCount ? thingCells[chosen] : nullptr;
}
