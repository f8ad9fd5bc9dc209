#pragma once

#include <deque>

#include "game/data/data3.h"
#include "game/data/inventory_records.h"
#include "game/net/reply_handlers.h"

class InventoryPanel;
class PendingChanges;

/// Where things lie: the player sorts a tab, gaps close when things have gone, and the server hears of it,
/// one tab after the other.
class TabOrders : public Component {
public:
    /// Another hero, whose things lie as the server says.
    void Load();
    /// In the next of four ways, of which each opening of the bag begins with the first.
    void Sort(InventoryTab tab);
    void BeginWithFirstWay() { way = -1; }
    /// Tells the server what the player has sorted.
    void Save(InventoryTab tab, bool isWaitedFor);

    /// Before things may go from a tab.
    void NoteCount(InventoryTab tab);
    /// After things may have come or gone. The tab is drawn anew, once the server knows.
    void CloseGaps();

    /// What was not answered yet is of no interest any more.
    void Forget() { waiting.clear(); }

private:
    using Items = std::vector<Shared<ItemRecord>>;
    struct Order {
        struct Entry {
            Shared<ItemRecord> item;
            int place, units;
        };
        InventoryOrderRequest request;
        NetworkMessageHandler onReply;
        float seconds;
        std::vector<Entry> items;  // as they were when it was sent
    };
    void Send(Items items, NetworkMessageHandler onReply, float seconds, bool isWaitedFor);
    void SendNext();
    void OnReply(int key, int resultCode);
    void OnGapsClosed(int key, int resultCode);

    Ref<InventoryPanel> panel;
    Ref<PendingChanges> changes;

    std::map<InventoryTab, std::size_t> counts;  // when it was numbered last
    int way = -1;
    bool isSorted = false;      // since the server was told
    std::deque<Order> waiting;  // the first one is on its way
};
