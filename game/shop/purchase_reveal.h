#pragma once

#include "engine/data/any.h"
#include "game/data/shop_records.h"

/// Shows what a purchase has brought, as the last reply of the server tells it; boxes are opened first. The
/// end is told at once when there is nothing to see.
void RevealPurchase(const Shared<Data7>& offer, const std::string& sourceName,
                    const Callback<Any>& onClosed = {});

/// For results without a text of their own. Without a reply only the server knows what has been bought: the
/// game begins anew with what it says.
void TellPurchaseFailure(int resultCode);
