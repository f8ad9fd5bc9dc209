/*
 * Shows things that can be used up in a grid whose cells are kept and filled anew for each list.
 * Build fills them and then taps those whose numbers Remember has saved, so Remember has to come
 * before the Build that replaces the items. Focus moves the mark of the open card from one cell to
 * the next.
 */
#include "game/inventory/material_list.h"

COMPONENT(MaterialList, inventoryScrollRect, layout, cellSize, inventorySlotItemPrefab)

void MaterialList::OnCreated() { inventorySlotItemPrefab->object->SetActive(false); }

void MaterialList::Build(const std::vector<Shared<ItemRecord>>& candidates,
                         const InventorySlotItem::Action& onAction) {
    const auto inRow = static_cast<std::size_t>(layout->FillRows(cellSize));
    const float height = inventoryScrollRect->object->Get<RectTransform>()->LocalRect().height;
    // One row more than fits whole, for the piece of a row at the edge: a height of 350 with rows
    // of 100 gives 3 + 1 = 4.
    const auto seen =
        static_cast<std::size_t>(std::max(height / (layout->cellSize.y + layout->spacing.y), 0.f)) + 1;
    // Rounded up to whole rows: 7 things in rows of 5 need 2, but with 4 rows seen there are 20
    // cells.
    const auto count = std::max(seen, (candidates.size() + inRow - 1) / inRow) * inRow;
    focusedCell = nullptr;
    while (materialCells.size() < count)
        materialCells.push_back(Clone(inventorySlotItemPrefab, inventoryScrollRect->content->object));
    for (std::size_t i = 0; i < materialCells.size(); ++i) {
        // Cells past the last candidate get no item, which also clears what they held before.
        const auto item = i < candidates.size() ? candidates[i] : nullptr;
        materialCells[i]->Init(static_cast<int>(i), item, onAction, ItemInformationMode::Material_Enhance);
        materialCells[i]->object->SetActive(i < count);
    }
    // The numbers serve once, and are taken out first so that nothing a tap sets off can change
    // the list during the loop. Things that are gone match no cell and are dropped.
    for (const auto id : std::exchange(remembered, {})) {
        for (const auto& cell : materialCells) {
            if (cell->Item && cell->Item->PIID == id) cell->Click_Select();
        }
    }
}

void MaterialList::Remember(const std::vector<Ref<InventorySlotItem>>& chosen) {
    remembered.clear();
    for (const auto& cell : chosen) {
        if (cell && cell->Item) remembered.push_back(cell->Item->PIID);
    }
}

void MaterialList::ScrollToStart() {
    inventoryScrollRect->StopMovement();
    inventoryScrollRect->content->anchoredPosition = {};
}

Ref<InventorySlotItem> MaterialList::FirstFreeCell() const {
    const auto isFree = [](const auto& cell) { return cell->Item && !cell->Item->ISE; };
    const auto found = std::ranges::find_if(materialCells, isFree);
    return found == materialCells.end() ? nullptr : *found;
}

void MaterialList::Focus(const Ref<InventorySlotItem>& cell) {
    if (focusedCell && focusedCell != cell) focusedCell->HideSelectionEffect();
    focusedCell = cell;
    cell->Select();
}

void MaterialList::ClearFocus() {
    if (focusedCell) focusedCell->HideSelectionEffect();
    focusedCell = nullptr;
}
