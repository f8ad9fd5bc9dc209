// What the lobby shows, as far as it only tells what there is.

#include "game/data/inventory_records.h"
#include "game/data/network_key.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "server/game_server.h"
#include "server/replies.h"

namespace {

// Reads the character that is being played, not the account, so the answer changes with the
// character. One without items gets an empty list.
Respond22 TellInventory(const Visit& visit) {
    Respond22 reply;
    for (const auto& item : visit.PlayedCharacter().Items) reply.Items.push_back(ReplyOf(item));
    return reply;
}

Respond71 TellSharedItems(const Visit& visit) {
    // These belong to the account, so the reply is the same whichever of its characters is played.
    Respond71 reply;
    for (const auto& item : visit.account.SharedItems) reply.Items.push_back(ReplyOf(item));
    return reply;
}

Respond20 TellStars(const Visit& visit) {
    const auto& character = visit.PlayedCharacter();
    Respond20 reply{.P = character.Stars};
    for (const int stars : character.ClaimedStars) {
        // The comma goes before every number but the first: claimed 5 and 10 become "5,10", and
        // none at all leaves R empty.
        if (!reply.R.empty()) reply.R += ',';
        reply.R += std::to_string(stars);
    }
    return reply;
}

// From here on the visit is not even read: the reply goes out with its default values, so that the
// request still gets an answer of the right type.
Respond11 TellPenance(const Visit&) { return {}; }
Respond68 ListOffers(const Visit&) { return {}; }
Respond7 ListMail(const Visit&) { return {}; }
Respond81 TellDailyLogin(const Visit&) { return {}; }
Respond83 ListQuests(const Visit&) { return {}; }
Respond90 TellRankings(const Visit&) { return {}; }
Respond87 TellPreviousRanks(const Visit&) { return {}; }
Respond88 TellRankingResults(const Visit&) { return {}; }

}  // namespace

// Ties each key to the function that answers it. The functions take the visit as const, so none of
// these requests can change an account through it.
void AddLobbyRequests(RequestTable& requests) {
    requests.Add(NetworkKey::Inventory, TellInventory);
    requests.Add(NetworkKey::SharedItems, TellSharedItems);
    requests.Add(NetworkKey::StarPoints, TellStars);
    requests.Add(NetworkKey::Penance, TellPenance);
    requests.Add(NetworkKey::ShopList, ListOffers);
    requests.Add(NetworkKey::MailList, ListMail);
    requests.Add(NetworkKey::DailyLogin, TellDailyLogin);
    requests.Add(NetworkKey::DailyQuests, ListQuests);
    requests.Add(NetworkKey::RankingConfig, TellRankings);
    requests.Add(NetworkKey::PreviousRanks, TellPreviousRanks);
    requests.Add(NetworkKey::RankingResult, TellRankingResults);
}
