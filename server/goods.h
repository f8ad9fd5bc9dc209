#pragma once

#include "game/data/currency.h"
#include "server/visit.h"

using PrizeRecord = struct Data25;

/// What a player has just got, as replies list it.
struct Goods {
    std::vector<Shared<ItemRecord>> items;
    std::vector<Shared<AvatarRecord>> avatars;
    std::vector<Shared<SkinTextureRecord>> textures;  // with the new quantities
    bool isInMail = false;                            // the inventory is full
};

/// Without what is 0.
std::vector<Gift> Money(int gold, int gems);
/// As tables of prizes list it.
std::vector<Shared<PrizeRecord>> PrizeLines(const std::vector<Gift>& money);

/// A crate gives one of its contents, other packs give all.
bool IsCrate(int kind);
/// Crates and packs are opened at once: players never own a closed one.
std::vector<Gift> Unpack(const std::vector<Gift>& gifts);

/// For what was unpacked.
bool HasRoomFor(const Character& character, const std::vector<Gift>& gifts);

/// All of it goes into the mailbox when the inventory has no room for the things. Clients see by the money
/// that nothing has arrived, so that comes with them.
Goods Give(Visit& visit, const std::vector<Gift>& gifts);

/// The reply that all rewards share, though not the names of its lists. G and D are the new balances.
template <class Reply>
Reply RewardReply(const Visit& visit, Goods goods) {
    Reply reply;
    if constexpr (requires { reply.I; }) reply.I = std::move(goods.items);
    if constexpr (requires { reply.Items; }) reply.Items = std::move(goods.items);
    if constexpr (requires { reply.A; }) reply.A = std::move(goods.avatars);
    if constexpr (requires { reply.AV; }) reply.AV = std::move(goods.avatars);
    if constexpr (requires { reply.ST = goods.textures; }) reply.ST = std::move(goods.textures);
    if constexpr (requires { reply.F; }) reply.F = goods.isInMail;
    reply.G = visit.PlayedCharacter().Gold;
    reply.D = visit.account.Gems;
    return reply;
}

/// The texts are names of localisation keys.
void SendMail(Visit& visit, std::string title, std::string content, std::vector<Gift> gifts);

/// Refuses who does not have so much.
void PayGold(Character& character, std::int64_t price);
void PayGems(Account& account, std::int64_t price);

/// In the bag, wherever something came or went.
void CloseGaps(Character& character);

/// Units of a kind come one after the other, each to a place of their own; from now on they share one.
void JoinStacks(Character& character);
/// A match knows them by their places, and so does the report of one that is not paid yet.
bool MayJoinStacks(const Visit& visit);

/// Takes units of a kind from all stacks, the oldest first; refuses when there are too few.
void UseUp(Character& character, int kind, int units);
