// The course of a match: its places, its clock and its end.

#include "server/match.h"

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "game/common/common_utils.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/data/skill_records.h"
#include "rules/match_result.h"
#include "rules/respawn.h"
#include "server/map_places.h"
#include "server/match_results.h"
#include "server/match_start.h"
#include "server/tables.h"

namespace {

// Both the end of a deserted match and the time foretold to the waiting team come from this
// number, so they agree.
constexpr double longestSilence = 90;  // of a team

/// "x/y/z&yaw"
Vec3 PositionIn(const std::string& place) {
    Vec3 position;
    // Without a '&' the whole text is read as the position.
    ReadPlace(std::string_view(place).substr(0, place.find('&')), position);
    return position;
}

void GiveBack(Character& character, const std::vector<Item>& supplies) {
    for (const auto& stack : supplies) {
        if (auto* left = character.FindItem(stack.Id)) {
            // Sets the old count instead of adding to it, so that giving back twice does no harm.
            // A stack that is no longer there is put back whole.
            left->Units = stack.Units;
        } else {
            character.Items.push_back(stack);
        }
    }
}

}  // namespace

// Mode() reads room_, which is declared before book_ and therefore is set by then. The start must
// be known before the members are added, since Add places them at that time.
Match::Match(GameServer& server, Room& room) : server_(server), room_(room), book_(Mode()) {
    // The place is told in time for the end of the countdown.
    const auto& settings = Settings();
    // With a CRT of 5 and a DCRT of 3, the new place is told 7 seconds after the death.
    timeAway_ = TimeSpan::FromSeconds(settings.CRT + static_cast<float>(settings.DCRT) - 1);
    start_ = nextTick_ = *DateTime::Parse(room.record->T);
    for (const auto& member : room.members) Add(member);
    // Decided once, from the teams at the start. It tells a match whose enemies have left from one
    // that never had any, which must not end for lack of them.
    hasEnemies_ = Plays(1) && Plays(2);
    const auto goal = GoalOf(Mode());
    // Without objectives_ the score comes from the book; the other methods choose by whether it is
    // set.
    if (goal == Goal::Kills) return;
    const auto& map = GameData::GameModeDatas.at(Mode())->mapReferences.at(room.record->MId);
    objectives_.emplace(Mode(), PointsOf(map, goal == Goal::Zone ? "Contention" : "Occupy_"), settings);
}

void Match::Add(const Room::Member& member) {
    // The member must be connected and own a character of the name he plays, as neither lookup is
    // checked here.
    fighters_.push_back(std::make_unique<Fighter>(member, *member.session->account.Find(member.player->N)));
    auto& fighter = *fighters_.back();
    fighter.entrance = PositionIn(PlaceOf(*room_.record, *member.player));
    fighter.Place(fighter.entrance, start_);
    // The book, the machines and the snares are all kept by name, so no two fighters of a match
    // may share one.
    book_.scores[fighter.Name()] = fighter.score;
}

void Match::Begin() {
    // The match may have been cancelled while it waited for its start. Call this only once: the
    // first Tick plans the next one, and a second call would start a second chain of them.
    if (isOver_) return;
    room_.record->S = RoomState::Playing;
    for (const auto& fighter : fighters_) fighter->BeginLife(Now());
    TellAll(NetworkKey::MatchTime, MatchTimeNews{.TimeMatch = room_.record->TM, .T = room_.record->T});
    if (!EndIfAlone()) Tick();
}

/// It does not count, so nobody has used anything up.
void Match::Cancel() {
    isOver_ = true;
    for (const auto& fighter : fighters_) {
        // Only who has used an item needs his supplies back, so the other accounts are not
        // touched.
        if (!fighter->deeds.contains(GameEvent::Daily_Quest_Use_Item)) continue;
        server_.Change(fighter->account, [&](Visit& visit) {
            if (auto* character = visit.account.Find(fighter->Name()))
                GiveBack(*character, fighter->supplies);
        });
    }
    room_.Cancel();
}

Fighter* Match::Find(std::int64_t account) {
    // The pointer stays valid when others are admitted, as the vector holds pointers to the
    // fighters, but not after his own Leave.
    const auto found =
        std::ranges::find_if(fighters_, [=](const auto& fighter) { return fighter->account == account; });
    return found == fighters_.end() ? nullptr : found->get();
}

Fighter* Match::Find(const std::string& name) {
    const auto found =
        std::ranges::find_if(fighters_, [&](const auto& fighter) { return fighter->Name() == name; });
    return found == fighters_.end() ? nullptr : found->get();
}

void Match::Leave(std::int64_t account) {
    // What is kept by name has to go first, while the fighter still exists to tell his name.
    if (const auto* fighter = Find(account)) {
        book_.Remove(fighter->Name());
        machines_.erase(fighter->Name());
        snares_.erase(fighter->Name());
    }
    std::erase_if(fighters_, [=](const auto& fighter) { return fighter->account == account; });
    EndIfAlone();
}

/// When all others have gone, those who are left have won, unless it was too short to be a match.
bool Match::EndIfAlone() {
    const bool plays1 = Plays(1), plays2 = Plays(2);
    // Two teams that both still play, or are both empty, leave nobody to call the winner here.
    if (isOver_ || !hasEnemies_ || plays1 == plays2) return isOver_;
    constexpr double shortest = 60;
    // The truth values serve as the teams' results: if team 2 leaves after 75 seconds this is
    // End(1, 0), after 40 seconds the match is cancelled.
    Clock() >= shortest ? End(plays1, plays2) : Cancel();
    return true;
}

/// Nobody has to wait for a team whose devices are gone, whatever their connections say.
bool Match::EndIfDeserted() {
    constexpr double pause = 10;
    const auto isDeserted = [this](int team) {
        // 3 - team is the other team. It must have been heard within the pause; if both are
        // silent, the trouble may lie with the server's own connection, and neither wins. So both
        // can never count as deserted at once.
        return Silence(team) >= longestSilence && Silence(3 - team) < pause;
    };
    if (!hasEnemies_ || (!isDeserted(1) && !isDeserted(2))) return false;
    End(isDeserted(2), isDeserted(1));
    return true;
}

/// Else they would look for enemies, and not know that they only have to wait.
void Match::TellWhoIsAlone() {
    for (const int team : {1, 2}) {
        const bool isAlone = HasLostEnemies(team);
        // The exchange remembers the new state, so news goes out only when it changes, not at each
        // tick.
        if (std::exchange(isAlone_[team - 1], isAlone) == isAlone) continue;
        // A time on the clock of the match: at 200 seconds, with enemies silent for 30, it is 200
        // + 90 - 30 = 260. Zero says that the enemies are back.
        const double victory = isAlone ? Clock() + longestSilence - Silence(3 - team) : 0;
        for (const auto& fighter : fighters_) {
            if (fighter->Team() == team)
                Tell(*fighter, NetworkKey::EnemiesGone,
                     EnemiesGoneNews{.Victory = static_cast<float>(victory)});
        }
    }
}

bool Match::HasLostEnemies(int team) const {
    constexpr double longest = 30;  // the dead are silent, too
    return hasEnemies_ && Silence(3 - team) >= longest;
}

double Match::Silence(int team) const {
    // Counting from the start keeps a team that has not given any sign yet from seeming silent for
    // ages. The latest sign of any one member counts for the whole team.
    auto last = start_;
    for (const auto& fighter : fighters_) {
        if (fighter->Team() == team) last = std::max(last, fighter->lastSign);
    }
    return (Now() - last).TotalSeconds();
}

bool Match::Plays(int team) const {
    return std::ranges::any_of(fighters_, [=](const auto& each) { return each->Team() == team; });
}

void Match::Tick() {
    try {
        // Advance plans the next tick as its last step, so an exception in it would break the
        // chain.
        Advance();
    } catch (...) {  // else its players would wait for its end for ever
        LogException("match " + std::to_string(room_.record->TId));
        Cancel();
    }
}

void Match::Advance() {
    // Makes up for ticks that came late: when three are due, the objectives advance three times,
    // so their pace does not depend on the timer. It stops at once when one of them ends the
    // match.
    for (; !isOver_ && nextTick_ <= Now(); nextTick_ += TimeSpan::FromSeconds(Objectives::secondsOfATick)) {
        if (objectives_) TickObjectives();
    }
    for (const auto& fighter : fighters_) {
        if (isOver_) return;
        if (!fighter->isAlive && Now() >= fighter->death + timeAway_) ComeBack(*fighter);
        TickHeals(*fighter);
    }
    // Each way out above the last statement leaves no further tick planned, which is right only
    // because the match is over by then.
    if (Clock() >= room_.record->TM) return EndByScore();
    if (EndIfDeserted()) return;
    TellWhoIsAlone();
    // The wait is reckoned from nextTick_, so delays do not add up. The weak pointer lets the room
    // go while a tick is still pending; that tick then does nothing.
    server_.After((nextTick_ - Now()).TotalSeconds(), [weak = room_.weak_from_this()] {
        if (const auto room = weak.lock()) room->match->Tick();
    });
}

std::string Match::PlaceToComeBack(int team) const {
    const auto& map = GameData::GameModeDatas.at(Mode())->mapReferences.at(room_.record->MId);
    std::vector<LivingPlayer> players;
    for (const auto& fighter : fighters_)
        if (fighter->isAlive) players.push_back({fighter->Team(), fighter->position});
    const auto sees = [&](Vec3 eye, Vec3 place) { return IsInSight(map, eye, place); };
    // The choice is a number in the list of SpawnPlacesOf, and SpawnPlace counts in the same
    // sorted order, so the number leads to the place that was judged.
    return SpawnPlace(map, team, ChooseSpawnPlace(SpawnPlacesOf(map, team), team, players, sees));
}

void Match::ComeBack(Fighter& fighter) {
    PlayerSpawnedNews place;
    place.P = fighter.Name();
    // Has to come before BeginLife: while he is dead he is not among the living players, and his
    // old position does not sway the choice.
    place.N = PlaceToComeBack(fighter.Team());
    fighter.BeginLife(Now());
    place.HP = fighter.player->HP;
    fighter.hand = fighter.freeShots = 0;
    // Takes the position from the very text that is sent, so the server and his client start from
    // the same point.
    fighter.Place(PositionIn(place.N), Now());
    for (auto& gun : fighter.guns) gun.Load();
    // Forgets when skills and items were last used, so that no waiting time outlasts a death.
    for (auto& [type, skill] : fighter.skills) skill.last = {};
    fighter.itemCooldown.clear();
    Tell(fighter, NetworkKey::PlayerSpawned, place);
}

// ---- Zones and flags

void Match::TickObjectives() {
    std::vector<Objectives::Player> players;
    constexpr double patience = 5;  // whose program has ended stands there, but holds nothing
    for (const auto& fighter : fighters_) {
        if (!fighter->isAlive || (Now() - fighter->lastSign).TotalSeconds() > patience) continue;
        players.push_back({fighter->Team(), fighter->position, fighter->score});
    }
    // Generic, because each kind of news has its own types of key and record.
    const auto tell = [this](auto key, const auto& record) { TellAll(key, record); };
    // The news of this tick goes out before a possible end, so that the result comes after what
    // led to it.
    objectives_->Tell(objectives_->Advance(players), tell);
    if (objectives_->Winner() != 0) EndByScore();
}

// ---- The end

void Match::EndByScore() {
    // With objectives the ranks of the teams decide, not the points that Score shows.
    objectives_ ? End(objectives_->Rank(1), objectives_->Rank(2))
                : End(book_.TeamScore(1), book_.TeamScore(2));
}

void Match::EndIfWon() {
    const int best = std::max(book_.TeamScore(1), book_.TeamScore(2));
    // Matches with objectives are left out here, as TickObjectives asks them for their winner.
    if (!objectives_ && ScoringOf(Mode(), Settings()).IsWon(best)) EndByScore();
}

void Match::End(int team1, int team2) {
    // Several causes may end a match at nearly the same time; only the first one judges and pays.
    if (std::exchange(isOver_, true)) return;
    std::vector<Shared<ScoreRecord>> scores;
    for (const auto& fighter : fighters_) scores.push_back(fighter->score);
    const auto result = JudgeMatch(std::move(scores), team1, team2);
    for (const auto& fighter : fighters_) {
        // The places are known only from the result, so their quests are counted now, before
        // PayFighter gets the fighter with all his deeds.
        for (const auto quest : book_.QuestsOfPlaces(result, fighter->Name())) ++fighter->deeds[quest];
        const auto* member = room_.Find(fighter->account);
        // The last argument says whether he is still connected; who is not is handed over all the
        // same.
        PayFighter(server_, Mode(), *fighter, result, Clock(), member && member->session);
    }
    room_.record->S = RoomState::Result;
    TellAll(NetworkKey::MatchState, State());  // who has just come back would read old scores beside it
    TellAll(NetworkKey::MatchResult, result);
    // Comes last, since the messages above still need the sessions of the room.
    server_.rooms.Close(room_);
}

// ---- For those who come later, or come back

bool Match::IsUndecided() const {
    const auto scoring = ScoringOf(Mode(), Settings());
    const auto isFar = [&](int team) {
        // Less than half of the way to the goal, whether scores rise or fall: from 0 to 40, 19 is
        // still far and 20 is not. From 100 down to 0, 51 is.
        return std::abs(Score(team) - scoring.start) * 2 < std::abs(scoring.end - scoring.start);
    };
    return !isOver_ && Clock() * 2 < room_.record->TM && isFar(1) && isFar(2);
}

int Match::TeamInNeed() const {
    const auto strengthOf = [this](int team) {
        const auto isOfIt = [=](const auto& fighter) { return fighter->Team() == team; };
        // Pairs compare the number of players first and the standing only if that is equal: 3
        // players against 4 need help even when they lead. On a full tie it is team 2.
        return std::pair(std::ranges::count_if(fighters_, isOfIt),
                         objectives_ ? objectives_->Rank(team) : book_.TeamScore(team));
    };
    return strengthOf(1) < strengthOf(2) ? 1 : 2;
}

void Match::Admit(const Room::Member& member) {
    Add(member);
    auto& fighter = *fighters_.back();
    // The clock is negative before the start, hence the lower bound.
    fighter.clock = std::max(Clock(), 0.0);
    // Has to be set before Return, which would otherwise take a long silence for a comeback and
    // mark him as arriving.
    fighter.lastSign = Now();
    // If the match has not begun yet, Begin starts his life together with the others'.
    if (room_.record->S == RoomState::Playing) fighter.BeginLife(Now());
    Return(member.account);
}

int Match::Score(int team) const { return objectives_ ? objectives_->Score(team) : book_.TeamScore(team); }

void Match::Return(std::int64_t account) {
    constexpr double shortest = 3;  // seconds; who says that he comes back has been away
    if (auto* fighter = Find(account)) {
        if ((Now() - fighter->lastSign).TotalSeconds() > shortest) fighter->isArriving = true;
        for (auto& gun : fighter->guns) gun.hit.clear();  // its bullets may be numbered anew
    }
    // Team 1 comes first, as in "12-9". The scores of all fighters are copied below, not just his,
    // since the record describes the whole room.
    room_.record->SC = Join(std::to_string(Score(1)), "-", std::to_string(Score(2)));
    for (const auto& fighter : fighters_) {
        const auto& score = *fighter->score;
        auto& player = *fighter->player;
        player.NK = score.K;
        player.ND = score.D;
        player.NA = score.A;
        player.MP = static_cast<std::int16_t>(score.MP);
    }
}

MatchStateReply Match::State() const {
    MatchStateReply state{.Score1 = Score(1), .Score2 = Score(2)};
    for (const auto& fighter : fighters_) {
        const auto& score = *fighter->score;
        // The dead are reported with 0 health, whatever their last value was. Who has not come yet
        // counts as protected, just like one whose protection still runs.
        state.Fighters.push_back({.Name = fighter->Name(),
                                  .Kills = score.K,
                                  .Deaths = score.D,
                                  .Assists = score.A,
                                  .Points = score.MP,
                                  .Health = static_cast<std::int16_t>(fighter->isAlive ? fighter->health : 0),
                                  .IsProtected = !fighter->hasCome || Now() < fighter->protectionEnd});
    }
    for (const auto& [owner, machine] : machines_) {
        state.Machines.push_back(machine.news);
        // U is what has been used up: of 300 with 120 left, 180. It is written into the copy in
        // the reply, so the machine's own news stays as it was.
        state.Machines.back().U = static_cast<std::int16_t>(machine.news.H - machine.left);
    }
    for (const auto& [owner, snare] : snares_) state.Snares.push_back(snare.news);
    if (objectives_) {
        state.Zone = objectives_->ZoneState();
        state.ZoneOwner = objectives_->ZoneOwner();
        state.Flags = objectives_->FlagStates();
    }
    return state;
}

SpawnInfoReply Match::StateOf(std::int64_t account) {
    auto* found = Find(account);
    if (!found) throw Refusal(Reason::NotInMatch);
    // Done before anything is read, so that the ammunition reported is that of this moment. This
    // is why the method cannot be const.
    for (auto& gun : found->guns) gun.Settle(Now());
    const auto& fighter = *found;
    SpawnInfoReply state;
    state.HP = static_cast<std::int16_t>(fighter.isAlive ? fighter.health : 0);
    state.WI = fighter.hand;
    const auto now = std::to_string(UnixMilliseconds(Now()));
    for (std::size_t i = 0; i < fighter.guns.size(); ++i) {
        const auto& gun = fighter.guns[i];
        const auto since = gun.reload == DateTime() ? 0 : UnixMilliseconds(gun.reload);
        // Each gun becomes "index/ammo/reload/now", as in "0/25/0/NOW,1/1/0/NOW", where 0 means no
        // reload. Sending the server's time beside that of the reload lets the difference be taken
        // without equal clocks. A blade reports at least 1.
        state.WE += Join(i == 0 ? "" : ",", std::to_string(i), "/",
                         std::to_string(std::max(gun.ammo, gun.IsBlade() ? 1 : 0)), "/",
                         std::to_string(since), "/", now);
    }
    for (const auto& carried : fighter.items) {
        const auto& item = *carried;
        const auto ready = fighter.itemCooldown.find(item.SubItemType);
        // Only the end of the waiting time is kept, so the use is reckoned back from it: ready at
        // second 50 with a CD of 20 gives second 30. Items of the same SubItemType share one
        // entry, and 0 means that none is running.
        const auto used = ready == fighter.itemCooldown.end()
                              ? 0
                              : UnixMilliseconds(ready->second - TimeSpan::FromSeconds(item.CD));
        state.IE += Join(state.IE.empty() ? "" : ",", std::to_string(item.PK - 1), "/", std::to_string(used),
                         "/", std::to_string(item.TU));
    }
    state.SP = {fighter.position.x, fighter.position.y, fighter.position.z};
    return state;
}
