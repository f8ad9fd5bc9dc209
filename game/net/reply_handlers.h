#pragma once

#include "engine/object/callback.h"

/// Hears of a message: its key, its result (0 is success) and its text, which is the message's JSON except
/// where the parser of the key passes a name. A method can take the record instead:
///     void OnHit(const PlayerHitNews& hit)                          only of messages that have succeeded
///     void OnReload(int result, const Shared<ReloadWeaponReply>& reply)    none when no reply came
using NetworkMessageHandler = Callback<int, int, std::string>;

/// Who hears of every message of a key, in the order in which they were added.
class ReplyHandlers {
public:
    void Add(int key, const NetworkMessageHandler& handler);
    /// Removes one that is equal, the one added last.
    void Remove(int key, const NetworkMessageHandler& handler);
    void Clear(int key);
    void ClearAll();

    /// Calls those that are in it now. One that fails is logged and the others are called all the same.
    void Call(int key, int resultCode, const std::string& text) const;
    static void Call(const NetworkMessageHandler& handler, int key, int resultCode, const std::string& text);

private:
    using List = std::vector<NetworkMessageHandler>;

    // A call that is walking a list keeps the old one.
    static List& Own(std::shared_ptr<List>& list);

    std::unordered_map<int, std::shared_ptr<List>> lists_;
};
