/*
 * Seats searchers in a match that goes on, together with each other, or against bots. Search tries
 * a running match first and otherwise queues the player; Gather later takes those of one mode out
 * of the queue and starts their match. Timers are not cancelled: queue entries and timers carry
 * the number of their search, and raising the number in the session makes them stale. Whoever is
 * seated must therefore be stopped first.
 */
#include "server/matchmaker.h"

#include "engine/data/random.h"
#include "engine/log/log.h"
#include "game/data/room_records.h"
#include "rules/game_modes.h"
#include "server/bot_match.h"
#include "server/game_server.h"
#include "server/presence.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr double secondsBetweenLooks = 0.5;  // for others who could come
constexpr double longestSearch = 20;

}  // namespace

// The session must have a current hero, since it is dereferenced without a check.
static bool IsOpen(GameMode mode, const Session& session) {
    return LevelOf(*session.account.Current()) >= GameData::GameModeDatas.at(mode)->levelUnlock;
}

/// One who cannot be seated must not keep the others from their match.
static bool CanPlay(const Session& session) {
    try {
        const auto* hero = session.account.Current();
        // The player record is built only as a trial. Whatever it throws is logged and counts as
        // no.
        return hero && RoomPlayerOf(*hero);
    } catch (...) {
        LogException("seating account " + std::to_string(session.account.Id));
        return false;
    }
}

void Matchmaker::Search(const std::shared_ptr<Session>& session, GameMode wish) {
    const bool takesAny = wish == GameMode::RANDOM;
    const auto mode = takesAny ? WantedMode(*session) : wish;
    // Raising the number retires earlier entries of this session: after 4 becomes 5, an entry with
    // 4 is no longer there.
    const Seeker seeker{session, ++session->search, mode, takesAny};
    session->lastSearch = server_.Now();
    session->lastWish = wish;
    server_.Push(session, NetworkKey::MatchFound, Respond());
    const auto match = FindMatch([=](GameMode each) { return each == mode; });
    if (match && CanPlay(*session)) return server_.rooms.Enter(match, session);
    for (auto& each : seekers_) {
        // Those who take any mode move to this one if their level allows it, so that they count as
        // company below.
        if (each.takesAny && each.IsThere() && IsOpen(mode, *each.session)) each.mode = mode;
    }
    const auto isOther = [=](const auto& each) { return each.mode == mode && each.IsThere(); };
    // This must be asked before the newcomer is added, or he would be his own company.
    const bool hasCompany = std::ranges::any_of(seekers_, isOther);
    seekers_.push_back(seeker);
    if (hasCompany) return Gather(mode);  // others may still come while they play
    AwaitOthers(seeker);
    // Only these seekers can end up with no match at all; Gather gives the others bots.
    if (GoalOf(mode) != Goal::Kills && !takesAny)
        server_.After(longestSearch, [this, seeker] { GiveUp(seeker); });
}

void Matchmaker::AwaitOthers(const Seeker& seeker) {
    server_.After(secondsBetweenLooks, [this, seeker] {
        if (!seeker.IsThere()) return;
        const auto isOther = [&](const Session& each) {
            return &each != seeker.session.get() && MayComeSoon(each, seeker);
        };
        const double waited = (server_.Now() - seeker.session->lastSearch).TotalSeconds();
        // The timer renews itself until 20 seconds are over or nobody else may come. With nobody
        // in sight, Gather follows after the first half second.
        if (waited < longestSearch && server_.IsAnybody(isOther)) return AwaitOthers(seeker);
        Gather(seeker.mode);
    });
}

bool Matchmaker::MayComeSoon(const Session& other, const Seeker& seeker) const {
    constexpr double longestRound = 420;  // a whole match, and what one does before the next
    // The later sign counts: who signed in ten minutes ago but searched three minutes ago (180 of
    // 420 seconds) may still come.
    const auto lastSign = std::max(other.lastSearch, other.account.LastSignIn);
    const bool mayMeet =
        seeker.takesAny || other.lastWish == GameMode::RANDOM || other.lastWish == seeker.mode;
    return mayMeet && !RoomOf(server_, other.account) &&
           (server_.Now() - lastSign).TotalSeconds() < longestRound;
}

std::shared_ptr<Room> Matchmaker::FindMatch(const std::function<bool(GameMode)>& isWanted) const {
    for (const auto& [id, room] : server_.rooms.All()) {
        if (room->TakesSearchers() && isWanted(room->record->GameMode)) return room;
    }
    return nullptr;
}

GameMode Matchmaker::WantedMode(const Session& session) const {
    const auto isOpen = [&](GameMode mode) { return IsOpen(mode, session); };
    // The queue is in order of arrival, so the first hit has waited longest. Running matches come
    // second, and TEAM_DEATH is the answer when neither offers an open mode.
    const auto first = std::ranges::find_if(
        seekers_, [=](const auto& seeker) { return seeker.IsThere() && isOpen(seeker.mode); });
    if (first != seekers_.end()) return first->mode;
    const auto match = FindMatch(isOpen);
    return match ? match->record->GameMode : GameMode::TEAM_DEATH;
}

void Matchmaker::GiveUp(const Seeker& seeker) {
    if (!seeker.IsThere()) return;
    Stop(*seeker.session);
    TellFailure(seeker.session, Reason::NoMatch);
}

void Matchmaker::TellFailure(const std::shared_ptr<Session>& session, Reason reason) {
    server_.Push(session, NetworkKey::MatchFound, Respond{.EC = static_cast<std::int16_t>(reason)});
}

/// Those of a mode who have waited longest.
void Matchmaker::Gather(GameMode mode) {
    std::erase_if(seekers_, [](const auto& seeker) { return !seeker.IsThere(); });
    std::vector<Seeker> players;
    for (const auto& seeker : seekers_) {
        // Both teams together are the limit: if NPPTL is 5, ten are taken and the rest stay
        // queued.
        if (seeker.mode != mode || std::ssize(players) >= Settings().NPPTL * 2) continue;
        // GiveUp makes the entry stale but does not erase it, so the loop over seekers_ stays
        // valid.
        CanPlay(*seeker.session) ? players.push_back(seeker) : GiveUp(seeker);
    }
    const bool isAlone = players.size() == 1 && GoalOf(mode) != Goal::Kills && !players[0].takesAny;
    // Whoever is alone in a mode without bots has not been stopped yet, so he keeps his place in
    // the queue until others come or GiveUp runs.
    if (players.empty() || isAlone) return;
    // This retires their entries and pending timers, so that nobody is seated twice.
    for (const auto& player : players) Stop(*player.session);
    if (players.size() > 1) return StartMatch(mode, players);
    const auto played = GoalOf(mode) == Goal::Kills ? mode : GameMode::TEAM_DEATH;
    const auto& session = players[0].session;
    // He is out of the queue already, so without this message he would wait for nothing.
    if (!server_.Change(session, [=](Visit& visit) { StartBotMatch(visit, played); }))
        TellFailure(session, Reason::BadRequest);
}

void Matchmaker::StartMatch(GameMode mode, const std::vector<Seeker>& players) {
    const auto& maps = GameData::GameModeDatas.at(mode)->mapNames;
    const auto room = server_.rooms.Open(mode, Random::Between(0, static_cast<int>(maps.size())));
    std::vector<std::shared_ptr<Session>> sessions;
    for (const auto& player : players) sessions.push_back(player.session);
    server_.rooms.Gather(room, sessions);
}
