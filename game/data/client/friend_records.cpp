/*
 * Keeps a friend's record in step with server records and presence messages, and reports when he
 * comes or goes. Both update paths end in SetOnline, which raises a hub event on a real change of
 * state, followed by a change hook. Presence, when there is one, outweighs the times in the server
 * record.
 */
#include "game/data/friend_records.h"

#include "game/core/game_event_hub.h"

namespace {

void TakeActivity(FriendRecord& person) {
    if (!person.CurrentPresence || !person.CurrentPresence->Activity) return;
    const auto& activity = *person.CurrentPresence->Activity;
    person.CL = activity.ListCharacterId;
    person.PN = activity.CharacterName;
    person.PC = activity.CharacterId;
    person.CurrentCharacterLevel = activity.CharacterLevel;
    person.LS = activity.VarnokStarPoint;
}

}  // namespace

/// Who is there already is no news.
void Data19::Initialize() {
    IsOnline = CurrentPresence && CurrentPresence->Availability == Availability::Online;
    TakeActivity(*this);
}

void Data19::SetOnline(bool online) {
    // exchange stores the new state and yields the old one, so a repeated report ends here without
    // an event.
    if (std::exchange(IsOnline, online) == online) return;
    if (online) {
        GameEventHub::Trigger(GameEvent::Have_Friend_Online, Shared<FriendRecord>(weak_from_this().lock()));
    } else {
        GameEventHub::Trigger(GameEvent::Have_Friend_Offline);
    }
}

void Data19::UpdateFriendType(FriendRelationType relation) {
    DataType = relation;
    OnFriendTypeChanged();
}

void Data19::UpdateDataFromServer(const FriendRecord& newer) {
    UID = newer.UID;
    FI = newer.FI;
    FN = newer.FN;
    CL = newer.CL;
    PN = newer.PN;
    PC = newer.PC;
    LS = newer.LS;
    LL = newer.LL;
    LO = newer.LO;
    AT = newer.AT;
    FBI = newer.FBI;
    // The relation is read from this record, not from newer, so a changed relation has to come
    // through UpdateFriendType first.
    const bool isFriend = DataType == FriendRelationType::Friend || DataType == FriendRelationType::Favorite;
    if (!isFriend) CurrentPresence = nullptr;  // nobody tells when it changes
    if (CurrentPresence) {
        SetOnline(CurrentPresence->Availability == Availability::Online);
    } else {
        // Without presence the times decide: LL 10:00 with LO 09:00 is online, equal times are
        // offline.
        SetOnline(LO.empty() || DateTime::Parse(LL) > DateTime::Parse(LO));
    }
    OnDataChanged();
}

void Data19::UpdatePresenceData(const Shared<FriendPresence>& presence) {
    CurrentPresence = presence;
    const bool online = presence && presence->Availability == Availability::Online;
    // An offline message copies nothing, so the last known character stays on the record.
    if (online) TakeActivity(*this);
    SetOnline(online);
    OnPresenceChanged();
}
