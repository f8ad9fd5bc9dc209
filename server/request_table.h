/*
 * Turns a message key and a JSON text into a call of a typed function, so that the caller needs to
 * know neither the request type nor the reply type. Add and AddDeed wrap a function in a closure
 * that parses the text; Add's closure also writes the reply as short JSON, while a deed returns
 * nothing. Find and FindDeed hand out what was stored under a key. Requests and deeds lie in
 * separate maps, so a key must be unique only within its own map. The functions at the end fill a
 * table, one topic each, and must run before its keys can be found.
 */
#pragma once

#include "engine/data/short_json.h"
#include "game/data/respond.h"
#include "server/visit.h"

template <class Record>
constexpr JsonForm FormOf() {
    // Only the presence of a member called hasTimes counts, not its value: a record that declares
    // it as false would still be written in the full form.
    constexpr bool hasTimes = requires { Record::hasTimes; };
    return hasTimes ? JsonForm::Full : JsonForm::Plain;
}

template <class Record>
std::string TextOf(const Record& record) {
    return ToJson(record, FormOf<Record>());
}
/// For replies: who owns much would wait long for his inventory on a slow line.
template <class Record>
std::string ShortTextOf(const Record& record) {
    return ToShortJson(record, FormOf<Record>());
}

class Match;
struct Fighter;

/// How each kind of request is answered.
class RequestTable {
public:
    /// Something that a player does in a match.
    using Deed = std::function<void(Match&, Fighter&, const std::string& text)>;
    template <class Request, class Reply, class... Read>
    void AddDeed(MessageKey<Request, Reply> key, void (Match::*deed)(Fighter&, const Read&...)) {
        // Read is deduced from the function's own parameters, so a function that takes the wrong
        // record for its key fails to compile here. An empty pack passes, which allows deeds
        // without a record.
        static_assert((std::is_same_v<Read, Request> && ...));
        Put(deeds_, key, [deed](Match& match, Fighter& fighter, const std::string& text) {
            (match.*deed)(fighter, FromJson<Read>(text)...);
        });
    }
    const Deed* FindDeed(int key) const {
        const auto found = deeds_.find(key);
        return found == deeds_.end() ? nullptr : &found->second;
    }

    enum class From { Device, Account };

    struct Entry {
        From from;
        bool changes;  // the account may be another one afterwards
        std::function<std::string(Visit&, const std::string& text)> answer;
    };

    /// The function takes the visit and the record of the request, if it has one. One that takes the visit as
    /// const changes nothing.
    template <class Request, class Reply, class VisitType, class... Read>
    void Add(MessageKey<Request, Reply> key, Reply (*answer)(VisitType&, const Read&...),
             From from = From::Account) {
        static_assert((std::is_same_v<Read, Request> && ...));
        // Whether the account changes is read off the parameter type: a function taking const
        // Visit& gives false, one taking Visit& gives true. The const covers the visit itself, not
        // what its pointers lead to, such as the session.
        const Entry entry = {
            .from = from,
            .changes = !std::is_const_v<VisitType>,
            .answer =
                [answer](Visit& visit, const std::string& text) {
                    // The branch must be chosen at compile time, because FromJson without a record
                    // type would not compile. The text of such a request is ignored.
                    if constexpr (sizeof...(Read) == 0) {
                        return ShortTextOf(answer(visit));
                    } else {
                        return ShortTextOf(answer(visit, FromJson<Read...>(text)));
                    }
                },
        };
        Put(entries_, key, entry);
    }

    const Entry* Find(int key) const {
        const auto found = entries_.find(key);
        return found == entries_.end() ? nullptr : &found->second;
    }

private:
    static void Put(auto& table, int key, const auto& answer) {
        // try_emplace leaves an existing entry alone and reports false, so a second registration
        // stops with an exception instead of being dropped silently.
        if (!table.try_emplace(key, answer).second)
            throw std::logic_error("two requests have the key " + std::to_string(key));
    }

    std::unordered_map<int, Entry> entries_;
    std::unordered_map<int, Deed> deeds_;
};

// The requests of one topic each.
void AddSignInRequests(RequestTable& requests);
void AddCharacterRequests(RequestTable& requests);
void AddChatRequests(RequestTable& requests);
void AddDeeds(RequestTable& requests);
void AddFriendRequests(RequestTable& requests);
void AddFriendsServiceRequests(RequestTable& requests);
void AddInventoryRequests(RequestTable& requests);
void AddMatchRequests(RequestTable& requests);
void AddMatchResultRequests(RequestTable& requests);
void AddQuestRequests(RequestTable& requests);
void AddRaceRequests(RequestTable& requests);
void AddRankingRequests(RequestTable& requests);
void AddRewardRequests(RequestTable& requests);
void AddRoomRequests(RequestTable& requests);
void AddShopRequests(RequestTable& requests);
void AddUpgradeRequests(RequestTable& requests);
void AddWeaponSkinRequests(RequestTable& requests);
