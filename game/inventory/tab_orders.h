#pragma once

#include <deque>

#include "game/data/data3.h"
#include "game/data/inventory_records.h"
#include "game/net/reply_handlers.h"

/// Tells the server where things lie, one tab after the other.
class TabOrders : public Component {
public:
    /// The handler hears of the answer once the things know that it was taken.
    void Send(std::vector<Shared<Data3>> items, NetworkMessageHandler onReply, float seconds);
    /// What was not answered yet is of no interest any more.
    void Forget() { waiting.clear(); }

private:
    struct Order {
        struct Entry {
            Shared<Data3> item;
            int place, units;
        };
        Request18 request;
        NetworkMessageHandler onReply;
        float seconds;
        std::vector<Entry> items;  // as they were when it was sent
    };
    void SendNext();
    void OnReply(int key, int resultCode);

    std::deque<Order> waiting;  // the first one is on its way
};
