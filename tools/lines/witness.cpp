/*
 * Notes for each frame how every player looks on this device, and later compares two such records
 * of one person: what a viewer saw and what the person noted of himself. Differences are looked
 * for both ways, in words such as pose or weapon, and in places as leaps. Times near a hole in
 * either record are excused. What remains is summed up by kind over all pairs until it is printed.
 */
#include "tools/lines/witness.h"

#include <algorithm>
#include <cstdio>

#include "engine/animation/model_animator.h"
#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/weapons/character_weapon_in_gameplay.h"

namespace {

// In the order in which NoteSights writes the words; both have to change together, since words are
// found by their index here.
constexpr const char* topics[]{"life",   "body",       "pose",   "flight", "weapon",
                               "hiding", "protection", "shield", "health"};
constexpr double latest = 1;      // seconds; others are shown later than they act
constexpr double shortest = 0.3;  // seconds that somebody notices

const char* Say(bool isSo) { return isSo ? "yes" : "no"; }

/// Where people glide down, others see them fall.
std::string PoseOf(const Object& body) {
    const auto pose = body.GetBelow<ModelAnimator>()->Current(0);
    return pose == "Fly Down" ? "Fall" : std::string(pose);
}

// Only flying up or forward counts as flight. All other states are noted as Idle and cannot
// differ.
std::string FlightOf(const IPlayerInGameplay& player) {
    const auto state = player.CurrentFlyState;
    const bool flies = state == FlyState::Fly_Up || state == FlyState::Fly_Forward;
    return std::string(NameOf(flies ? state : FlyState::Idle));
}

std::vector<Glimpse>::const_iterator From(const std::vector<Glimpse>& glimpses, double time) {
    return std::ranges::lower_bound(glimpses, time, {}, &Glimpse::time);
}

// Keeps both ends of each hole, as IsHeldUp asks for single moments.
void FindGaps(const std::vector<Glimpse>& glimpses, std::vector<double>& gaps) {
    constexpr double longestFrame = 0.25;
    for (std::size_t i = 1; i < glimpses.size(); ++i) {
        const double before = glimpses[i - 1].time, now = glimpses[i].time;
        if (now - before > longestFrame) gaps.insert(gaps.end(), {before, now});
    }
}

}  // namespace

void NoteSights(std::string& notes, double now) {
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player->LifeState <= PlayerLifeState::Spawn_First_Time) continue;
        const auto& body = *player->RootTransform();
        const Vec3 place = body.Position();
        const auto& weapon = player->CurrentWeapon;
        const bool lives = player->LifeState == PlayerLifeState::Alive;
        std::vector<std::string> words{name, std::to_string(now)};
        for (const float each : {place.x, place.y, place.z}) words.push_back(std::to_string(each));
        words.insert(words.end(), {Say(lives), Say(body.IsActive()), PoseOf(body)});
        if (lives) {
            words.insert(words.end(),
                         {FlightOf(*player), std::to_string(weapon ? weapon->WeaponIndex : -1),
                          Say(player->IsLatent), Say(player->IsImmortal), Say(player->MaxShieldHp > 0),
                          std::to_string(static_cast<int>(player->Hp))});
        }
        // The dead have only three of the nine words. Filled up, each line has fourteen, and two
        // dead agree in the rest.
        words.resize(5 + std::size(topics), "none");  // of the dead
        for (const auto& word : words) notes += word + '\t';
        // Replaces the last tab. Tabs part the words because a pose such as Fly Down has a space
        // in it.
        notes.back() = '\n';
    }
}

Sights ReadSights(const std::string& notes) {
    Sights sights;
    for (const auto line : Parts(notes, '\n')) {
        const auto words = Parts(line, '\t');
        Glimpse glimpse;
        ReadNumber(words.at(1), glimpse.time);
        ReadNumber(words.at(2), glimpse.place.x);
        ReadNumber(words.at(3), glimpse.place.y);
        ReadNumber(words.at(4), glimpse.place.z);
        glimpse.words.assign(words.begin() + 5, words.end());
        sights[std::string(words[0])].push_back(std::move(glimpse));
    }
    return sights;
}

// Neither record may be empty, as first and last times are taken from them. The seconds add up
// over all calls, the holes are found anew for each pair.
void Witness::Compare(const std::vector<Glimpse>& seen, const std::vector<Glimpse>& truth,
                      const std::string& who) {
    gaps_.clear();
    FindGaps(seen, gaps_);
    FindGaps(truth, gaps_);
    begin_ = truth.front().time;
    seconds_ += seen.back().time - seen.front().time;
    // What is seen may be up to 1 s old, so the truth is searched from 1 s before to 0.15 s after.
    // The other way round the window is turned about.
    CompareWords(seen, truth, "shown wrongly", -latest, 0.15, who);
    CompareWords(truth, seen, "not shown", -0.15, latest, who);
    LookForLeaps(seen, truth, who);
}

/// Looks for what these say, and those do not between the two times around it.
void Witness::CompareWords(const std::vector<Glimpse>& these, const std::vector<Glimpse>& those,
                           const char* how, double from, double to, const std::string& who) {
    for (std::size_t topic = 0; topic < std::size(topics); ++topic) {
        double since = 0;
        std::string what;
        for (const auto& [time, place, words] : these) {
            const auto& word = words[topic];
            const auto first = From(those, time + from), last = From(those, time + to);
            const auto isSame = [&](const Glimpse& other) { return other.words[topic] == word; };
            // Right if the word occurs anywhere in the window. With nothing in the window to
            // compare there is no blame either.
            const bool isRight = first == last || IsHeldUp(time) || std::any_of(first, last, isSame);
            // A spell ends when the word is right again or becomes another wrong one, which then
            // begins its own below. One from 10.0 to 10.5 s is added, one to 10.2 s is too short
            // to be noticed.
            if (since > 0 && (isRight || word != what)) {
                if (time - since > shortest)
                    Add(Join(topics[topic], " ", how), time - since, since, Join(who, ": ", what));
                since = 0;
            }
            if (!isRight && since == 0) since = time, what = word;
        }
    }
}

/// Farther in one frame than he has gone as fast lately.
void Witness::LookForLeaps(const std::vector<Glimpse>& seen, const std::vector<Glimpse>& truth,
                           const std::string& who) {
    constexpr double frame = 1 / 60.0;
    const auto stepOf = [](const Glimpse& before, const Glimpse& now) {
        // A step into or out of death counts as none, so that coming back elsewhere is no leap.
        const bool lives = before.words[0] == "yes" && now.words[0] == "yes";
        return lives ? Length(now.place - before.place) : 0;
    };
    for (std::size_t i = 1; i < seen.size(); ++i) {
        const double now = seen[i].time, seconds = std::max(now - seen[i - 1].time, frame);
        double fastest = 0;
        // The highest true speed of the second before, as what is shown now may have happened
        // anywhere in it.
        for (auto at = From(truth, now - latest); at != truth.end() && at->time < now; ++at) {
            if (at != truth.begin())
                fastest = std::max(fastest, stepOf(at[-1], *at) / std::max(at->time - at[-1].time, frame));
        }
        // Half as fast again is allowed. At 6 m/s a frame of 1/60 s may bring 0.15 m; a step of
        // 0.5 m leaves 0.35 m, which is over the limit.
        const double leap = stepOf(seen[i - 1], seen[i]) - 1.5 * fastest * seconds;
        if (leap > 0.2 && !IsHeldUp(now)) Add("leaps, m", leap, now, who);
    }
}

bool Witness::IsHeldUp(double time) const {
    constexpr double rest = 4;  // seconds after which all see the same again
    // A hole that ends at 50 s excuses what lies between 49 and 54 s.
    return std::ranges::any_of(gaps_, [&](double gap) { return time - rest < gap && gap < time + latest; });
}

void Witness::Add(const std::string& what, double size, double time, const std::string& where) {
    auto& fault = faults_[what];
    ++fault.count;
    // Every case is counted, but time and place are kept only of the worst.
    if (size <= fault.worst) return;
    fault.worst = size;
    fault.where = Format("{0} s, {1}", static_cast<int>(time - begin_), where);
}

void Witness::Print() const {
    std::printf("%-26s an hour  worst  when, by whom\n", "");
    // Three cases in 1800 seconds of watching make 6 an hour.
    for (const auto& [what, fault] : faults_)
        std::printf("%-26s %7.0f %6.2f  %s\n", what.c_str(), fault.count * 3600 / seconds_, fault.worst,
                    fault.where.c_str());
}
