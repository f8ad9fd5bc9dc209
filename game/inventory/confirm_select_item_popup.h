/*
 * Declares a popup that serves four inventory actions with one set of state. Show fills that state
 * for the current mode, one Send method passes it to the server, and the matching reply method
 * uses it to update the character.
 */
#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "game/data/data2.h"
#include "game/data/message_key.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/ui/game_popup.h"

/// Asks before things are deleted, repaired, shared or taken, and does it. Which of them the mode of the
/// inventory says. Closes with true once it is done, or with false.
class ConfirmSelectItemPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_Confirm();
    void Click_Cancel();

private:
    using Items = std::vector<Shared<ItemRecord>>;

    void BuildPreviewCells(const Ref<RectTransform>& content);
    template <class Request, class Reply>
    void Send(MessageKey<Request, Reply> key,
              void (ConfirmSelectItemPopup::*onReply)(int key, int resultCode));
    void SendDeleteRequest();
    void SendRepairRequest();
    void SendShareRequest();
    void SendReceiveRequest();
    // Also ends the loading display; true means that the handler must stop.
    bool IsRefused(int key, int resultCode);
    void OnDeleteReply(int key, int resultCode);
    void OnRepairReply(int key, int resultCode);
    void OnShareReply(int key, int resultCode);
    void OnReceiveReply(int key, int resultCode);

    Ref<Text> titleText;
    Ref<InventorySlotItem> inventorySlotItem;
    Ref<Object> deleteItem;
    Ref<ScrollView> itemsDeletedScrollView;
    Ref<Text> goldRecoveredText;
    Ref<Object> repairItem;
    Ref<ScrollView> itemsRepairScrollView;
    Ref<Text> repairRequireText;
    Ref<Object> shareItem;
    Ref<ScrollView> itemsShareScrollView;
    Ref<Text> shareRequireText;
    Ref<Object> receiveItem;
    Ref<Text> receiveItemDescriptionText;
    Ref<ScrollView> itemsReceiveScrollView;

    // Grows to the largest selection seen and is moved between the four lists.
    std::vector<Ref<InventorySlotItem>> previewCells;
    // Emptied by the first confirm and set again by Show.
    Callback<> confirmAction;
    // The record that Show checked the items against; replies change this one.
    Shared<CharacterRecord> character;
    Items items;
    // In the order of items, rebuilt along with the preview cells.
    std::vector<std::int64_t> itemIds;
    int goldAmount = 0;
    InventoryTab deleteTab = InventoryTab::None;
};
