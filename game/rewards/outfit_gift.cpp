/*
 * Turns a table's outfit into the one that fits the player's hero; while no hero is known, the
 * given id stays.
 */
#include "game/rewards/outfit_gift.h"

#include "game/net/network_manager.h"
#include "rules/outfits.h"

int LookForHero(int outfit) {
    const auto& hero = NetworkManager::PlayerData;
    return hero && hero->AV ? FittingLook(outfit, static_cast<int>(hero->AV->SAI)) : outfit;
}

Shared<ItemRecord> OutfitGift(ItemRecord outfit) {
    // Both ids change before the name is fetched, so the text matches the outfit shown.
    outfit.SIID = outfit.ResourceAssetId = LookForHero(outfit.SIID);
    outfit.GetItemNameAndDescription();
    return Share(std::move(outfit));
}
