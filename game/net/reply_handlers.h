#pragma once

#include "engine/object/callback.h"

/// Hears of a message: its key, its result (0 is success) and its text, which is the message's JSON except
/// where the parser of the key passes a name.
using NetworkMessageHandler = Callback<int, int, std::string>;

/// Who hears of which messages, in the order in which they were added.
class ReplyHandlers {
public:
    enum class Source { Request, Push };  // one that waits for a reply, or one that stays

    void Add(int key, const NetworkMessageHandler& handler, Source source);
    /// Removes one that is equal, the one added last.
    void Remove(int key, const NetworkMessageHandler& handler);
    void Clear(int key);
    void ClearAll();
    /// Keeps those that stay.
    void ClearRequests();

    /// Calls those that are in it now. One that fails is logged and the others are called all the same.
    void Call(int key, int resultCode, const std::string& text) const;

private:
    struct Entry {
        NetworkMessageHandler handler;
        Source source;
    };
    using List = std::vector<Entry>;

    // A call that is walking a list keeps the old one.
    static List& Own(std::shared_ptr<List>& list);

    std::unordered_map<int, std::shared_ptr<List>> lists_;
};
