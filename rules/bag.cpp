/*
 * Renumbers places in one sorted sweep: things 9, 4 and 7 at places 2, 2 and 5 end up at 2, 1 and
 * 3.
 */
#include "rules/bag.h"

#include <algorithm>

void CloseGaps(std::vector<BagPlace> things) {
    std::ranges::sort(things, {}, [](const BagPlace& each) { return std::pair(*each.place, each.thing); });
    int place = 0;
    for (const auto& each : things) *each.place = ++place;
}

void CloseGaps(const std::vector<Shared<ItemRecord>>& items) {
    std::vector<BagPlace> things;
    for (const auto& item : items) things.push_back({item->PIID, &item->SEQ});
    CloseGaps(std::move(things));
}
