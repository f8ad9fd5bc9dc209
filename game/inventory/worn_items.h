#pragma once

#include "game/data/data2.h"

class PendingChanges;

/// What the character wears while his bag is open. The server hears of it when the player goes on to
/// something else.
class WornItems : public Component {
public:
    using Items = std::vector<Shared<ItemRecord>>;

    /// What the same hero has put on or taken off stays so: the server may not have heard of it.
    void Load(const Shared<CharacterRecord>& character, bool isSameHero);
    /// With the gems, which lie in sockets.
    Items All() const;
    bool HasAllWeapons() const;

    void Put(const Shared<ItemRecord>& item, int place);
    void TakeOff(const Shared<ItemRecord>& item);
    void Exchange(int one, int other);

    /// Tells the server, if it does not know. What is broken or has expired is taken off.
    void Save();
    /// The same while the player stays at his bag: what is broken lies where 'Repair all' finds it, unless
    /// he has changed something.
    void SaveChanges() { hasChanged ? Save() : RefreshEnhancements(); }

private:
    void Add(const Items& owned);
    void RefreshEnhancements();
    void OnReply(int key, int resultCode);
    Shared<ItemRecord> FindOwned(const ItemRecord& worn);

    Ref<PendingChanges> changes;

    Shared<CharacterRecord> character;
    Items items;
    int weaponCount = 0;
    bool hasChanged = false;  // and the server has not confirmed it
};
