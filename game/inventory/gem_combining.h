#pragma once

#include "engine/canvas/rect_transform.h"
#include "game/core/string_key.h"
#include "game/inventory/gem_socket_item.h"

class ItemInformationPanel;
using EnhanceReply = struct Respond10;

/// The page where gems of one grade become one of the next.
class GemCombining : public Component {
public:
    void ShowGemCombineTab();
    /// By socket; none where it is empty.
    const std::vector<Ref<InventorySlotItem>>& Chosen() const { return selectedMaterials; }
    void Click_CombineGem();

private:
    void OnCreated() override;
    void OnMaterialCellAction(SlotActionType action, const Ref<InventorySlotItem>& cell);
    void OnCombineSlotAction(SlotActionType action, const Ref<GemSocketItem>& socket);
    /// The text that says why this gem cannot be added; None: it can.
    TextKey ReasonAgainst(const ItemRecord& gem) const;
    void AddGemToCombine(const Ref<InventorySlotItem>& cell);
    void RemoveGemFromCombine(const Ref<InventorySlotItem>& cell);
    void ToggleFocus(const Ref<InventorySlotItem>& cell);
    Ref<InventorySlotItem>& CellIn(const GemSocketItem& socket) {
        return selectedMaterials.at(socket.SocketIndex);
    }
    std::size_t ChosenCount() const;
    void SendCombineGems();
    void OnCombineReply(int key, int result);
    void TakeNewGem(const Shared<ItemRecord>& gem);
    void TakeGemsBack(EnhanceReply& reply);

    Ref<ItemInformationPanel> panel;
    Ref<RectTransform> inventorySize;
    std::vector<Ref<GemSocketItem>> gemSocketItems;

    std::vector<Ref<InventorySlotItem>> selectedMaterials;
    int goldCost = 0;
};
