#include "server/matchmaker.h"

#include "engine/data/random.h"
#include "engine/log/log.h"
#include "game/data/room_records.h"
#include "rules/game_modes.h"
#include "server/bot_match.h"
#include "server/game_server.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr double secondsAlone = 2;     // until bots take the places of others
constexpr double secondsLonely = 0.3;  // when nobody else has signed in who could come
constexpr double secondsOfSearch = 5;  // in which more may join those who have met
constexpr double longestSearch = 20;   // for those who cannot play with bots

}  // namespace

void Matchmaker::Search(const std::shared_ptr<Session>& session, GameMode wish) {
    const bool takesAny = wish == GameMode::RANDOM;
    const auto mode = takesAny ? WantedMode(LevelOf(*session->account.Current())) : wish;
    const Seeker seeker{session, ++session->search, mode, takesAny};
    seekers_.push_back(seeker);
    server_.Push(session, NetworkKey::MatchFound, Respond());
    const auto places = Settings().NPPTL * 2;
    const auto countSeekers = [this, mode] {
        return std::ranges::count_if(seekers_,
                                     [=](const auto& each) { return each.mode == mode && each.IsThere(); });
    };
    if (countSeekers() >= places) return Gather(mode);
    server_.After(server_.CountOnline() > 1 ? secondsAlone : secondsLonely, [this, seeker, countSeekers] {
        if (seeker.IsThere() && countSeekers() == 1) Gather(seeker.mode);
    });
    server_.After(secondsOfSearch, [this, seeker] {
        if (seeker.IsThere()) Gather(seeker.mode);
    });
    if (GoalOf(mode) != Goal::Kills && !takesAny)
        server_.After(longestSearch, [this, seeker] {
            if (seeker.IsThere()) Gather(seeker.mode);  // somebody may just have come
            GiveUp(seeker);
        });
}

GameMode Matchmaker::WantedMode(int level) const {
    const auto isOpen = [=](const auto& seeker) {
        return seeker.IsThere() && level >= GameData::GameModeDatas.at(seeker.mode)->levelUnlock;
    };
    const auto first = std::ranges::find_if(seekers_, isOpen);
    return first == seekers_.end() ? GameMode::TEAM_DEATH : first->mode;
}

void Matchmaker::GiveUp(const Seeker& seeker) {
    if (!seeker.IsThere()) return;
    Stop(*seeker.session);
    server_.Push(seeker.session, NetworkKey::MatchFound,
                 Respond{.EC = static_cast<std::int16_t>(Reason::NoMatch)});
}

/// One who cannot be seated must not keep the others from their match.
static bool CanPlay(const Session& session) {
    try {
        const auto* hero = session.account.Current();
        return hero && RoomPlayerOf(*hero);
    } catch (...) {
        LogException("seating account " + std::to_string(session.account.Id));
        return false;
    }
}

/// Those of a mode who have waited longest.
void Matchmaker::Gather(GameMode mode) {
    std::erase_if(seekers_, [](const auto& seeker) { return !seeker.IsThere(); });
    std::vector<Seeker> players;
    for (const auto& seeker : seekers_) {
        if (seeker.mode != mode || std::ssize(players) >= Settings().NPPTL * 2) continue;
        CanPlay(*seeker.session) ? players.push_back(seeker) : GiveUp(seeker);
    }
    const bool isAlone = players.size() == 1 && GoalOf(mode) != Goal::Kills && !players[0].takesAny;
    if (players.empty() || isAlone) return;
    for (const auto& player : players) Stop(*player.session);
    if (players.size() > 1) return StartMatch(mode, players);
    const auto played = GoalOf(mode) == Goal::Kills ? mode : GameMode::TEAM_DEATH;
    server_.Change(players[0].session, [=](Visit& visit) { StartBotMatch(visit, played); });
}

void Matchmaker::StartMatch(GameMode mode, const std::vector<Seeker>& players) {
    const auto& maps = GameData::GameModeDatas.at(mode)->mapNames;
    const auto room = server_.rooms.Open(mode, Random::Between(0, static_cast<int>(maps.size())));
    std::vector<std::shared_ptr<Session>> sessions;
    for (const auto& player : players) sessions.push_back(player.session);
    server_.rooms.Gather(room, sessions);
}
