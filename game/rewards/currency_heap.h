#pragma once

#include "engine/draw/texture.h"
#include "game/common/common_utils.h"

/// The picture of an amount of gold or gems: that of the largest pack in the shop that holds no more.
inline Shared<Texture> CurrencyHeap(const std::vector<Shared<Texture>>& heaps, const std::vector<int>& packs,
                                    int amount) {
    if (heaps.empty()) return nullptr;
    const auto pack = static_cast<std::size_t>(CommonUtils::FindRangeIndex(packs, amount, 0));
    return heaps[std::min(pack, heaps.size() - 1)];
}
