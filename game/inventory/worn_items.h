#pragma once

#include "game/data/data2.h"

class PendingChanges;

/// What the character wears while his bag is open. The server hears of it when the player goes on to
/// something else.
class WornItems : public Component {
public:
    using Items = std::vector<Shared<Data3>>;

    void Load(const Shared<Data2>& character);
    /// With the gems, which lie in sockets.
    const Items& All() const { return items; }
    bool HasAllWeapons() const;

    void Put(const Shared<Data3>& item, int place);
    void TakeOff(const Shared<Data3>& item);
    void Exchange(int one, int other);

    /// Tells the server, if it does not know.
    void Save();

private:
    void Add(const Items& owned);
    void RefreshEnhancements();
    void OnReply(int key, int resultCode);
    Shared<Data3> FindOwned(const Data3& worn);

    Ref<PendingChanges> changes;

    Shared<Data2> character;
    Items items;
    int weaponCount = 0;
};
