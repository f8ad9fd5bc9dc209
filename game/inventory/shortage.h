#pragma once

#include <cstdint>
#include <string>

#include "engine/object/callback.h"
#include "game/data/protocol_enumerations.h"

/// Tells the player what he lacks for something, and leads to the page of the shop that sells it. A supply is
/// named by its picture in texts. Who must leave before it opens is called first.
void OfferMissing(ShopTab tab, std::int64_t missing, const std::string& supply = "",
                  const Callback<>& onAccepted = {});
