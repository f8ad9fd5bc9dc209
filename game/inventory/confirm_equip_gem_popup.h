#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/ui/game_popup.h"

struct ConfirmEquipGemPopupData {
    bool isEquip = true;  // false: it is taken out
    Shared<ItemRecord> gem;
    Callback<> onConfirm;  // the player agrees and can pay
    Callback<> onCancel;
};

/// The price of putting a gem into a socket, in gold, or of taking it out, in gems.
class ConfirmEquipGemPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_Confirm();
    void Click_Cancel();

private:
    Ref<Text> titleText;
    Ref<Text> contentText;
    Ref<InventorySlotItem> inventorySlotItem;
    Ref<Image> costIcon;
    std::vector<Shared<Texture>> costIconSprites;  // gold, gems
    Ref<Text> costText;
    Ref<Object> cancelButton;
    Ref<Object> confirmButton;

    Shared<ConfirmEquipGemPopupData> request;
    int price = 0;
};
