#pragma once

#include "engine/canvas/rect_transform.h"
#include "game/data/shop_records.h"
#include "game/inventory/inventory_slot_item.h"

/// Asks the server what a box or pack holds and keeps it with the offer. When it cannot be had, nobody hears
/// of it.
void RequestBoxContents(const Shared<OfferRecord>& offer, const Callback<>& onArrived);

/// A box can hold any of its contents and is shown itself; of a pack one gets all.
bool IsBox(const OfferRecord& offer);

/// Shows the items in a row of cells, which grows when it is too short.
void ShowPreviews(const std::vector<Shared<ItemRecord>>& items, std::vector<Ref<InventorySlotItem>>& cells,
                  const Ref<InventorySlotItem>& original, const Ref<RectTransform>& parent);
