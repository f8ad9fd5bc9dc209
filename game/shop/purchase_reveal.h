#pragma once

#include "engine/data/any.h"
#include "game/data/shop_records.h"
#include "game/net/reply_handlers.h"

/// Shows what a purchase has brought, as the last reply of the server tells it; boxes are opened first. Then
/// tells where the things are when the inventory is full. The end comes at once when there is nothing to see.
void RevealPurchase(const Shared<OfferRecord>& offer, const std::string& sourceName,
                    const Callback<Any>& onClosed = {});

/// Why the server has sold nothing. An answer that comes late goes to the handler after all.
void TellPurchaseFailure(OfferRecord& offer, int resultCode, const NetworkMessageHandler& onReply);
