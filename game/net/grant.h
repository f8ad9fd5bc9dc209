#pragma once

#include "game/data/data3.h"

using WeaponSkinRecord = struct Data16;
using SkinTextureRecord = struct Data17;

/// Gives the current character what a reply brings, and lists it for the screen that shows it.
class Grant {
public:
    /// The list begins with the items of the reply.
    explicit Grant(std::vector<Shared<ItemRecord>>& shown) : shown(shown) {}

    void Items();
    /// Those that the character does not have yet.
    void Avatars(const std::vector<Shared<AvatarRecord>>& avatars);
    void SkinTextures(const std::vector<Shared<SkinTextureRecord>>& textures);

    /// All three.
    void Goods(const std::vector<Shared<AvatarRecord>>& avatars,
               const std::vector<Shared<SkinTextureRecord>>& textures);

    /// Nothing has fitted into the inventory: it waits in the mailbox.
    static void Mailed();

    /// Takes over the new balances of gold and gems.
    void Balances(std::int64_t gold, std::int64_t gems);
    /// Lists what the balances gain.
    void ShowGains(std::int64_t gold, std::int64_t gems);
    /// Both, for replies that only give.
    void Gains(std::int64_t gold, std::int64_t gems);

    void ShowGold(std::int64_t amount);
    void ShowGems(std::int64_t amount);

private:
    std::vector<Shared<ItemRecord>>& shown;
};
