/*
 * Keeps the score of a match from its hits, kills and falls. Judge decides a hit, writes the
 * results into it, and then passes it through CountHit and CountKill, the same two that a client
 * can call for a hit it hears of. What the book remembers of a player begins with his first
 * mention, but points, kills and deaths are counted only for those who have an entry in `scores`.
 * All moments must come from the same clock, since they are compared with each other.
 */
#include "rules/score_book.h"

#include "engine/data/lookup.h"
#include "engine/data/text.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "rules/game_modes.h"

ScoreRecord* ScoreBook::ScoreOf(const std::string& player) {
    const auto score = scores.find(player);
    return score == scores.end() ? nullptr : score->second.get();
}

void ScoreBook::CountHit(const PlayerHitNews& hit, double now) {
    players_[hit.N].damageDealt += hit.D;
    // A later hit by the same attacker replaces the time, so he is listed once however often he
    // has hit.
    players_[hit.PA].recentDamagers[hit.N] = now;
    // Adds the points that the hit already carries, so they must be written into it before this
    // call.
    if (auto* score = ScoreOf(hit.N)) score->MP += hit.KP + hit.CP + hit.OP + hit.MP;
}

// Adds only what the hit doesn't carry: the kill, the death, the assists and the points for
// revenge. The points for the kill itself come through CountHit.
ScoreBook::Kill ScoreBook::CountKill(const std::string& killer, const std::string& victim, double now) {
    auto& dead = players_[victim];
    // Looking up the killer may insert him, but a std::map keeps the reference to the victim
    // valid.
    auto& lastKiller = players_[killer].lastKiller;
    Kill kill{.isRevenge = lastKiller == victim};
    // One death allows one revenge: killing the same player again brings no more points for it.
    if (kill.isRevenge) lastKiller.clear();
    dead.lastKiller = killer;
    if (auto* score = ScoreOf(victim)) ++score->D;
    if (auto* score = ScoreOf(killer)) {
        ++score->K;
        if (kill.isRevenge) score->MP += pointsForRevenge;
    }
    for (const auto& [name, time] : dead.recentDamagers) {
        auto* score = name != killer && now - time <= assistSeconds ? ScoreOf(name) : nullptr;
        if (!score) continue;
        ++score->A;
        score->MP += pointsForAssist;
        kill.helpers.push_back(name);
    }
    return kill;
}

void ScoreBook::CountFall(const std::string& victim) {
    players_[victim].killStreak = 0;
    auto* score = ScoreOf(victim);
    if (!score) return;
    ++score->D;
    // The point goes to the other team: when one of team 1 falls, it is index 1, the score of team
    // 2, that rises.
    if (GoalOf(mode_) == Goal::Kills) ++teamScores_[score->TI == 1 ? 1 : 0];
}

// Takes the latest attacker, if his hit is no more than a second old: a hit at 10.4 is blamed at
// 11.2, but not at 11.5. He is also noted as the last killer, so that the victim can take revenge
// on him.
std::string ScoreBook::BlameAttacker(const std::string& victim, double now) {
    constexpr double justNow = 1;
    auto& player = players_[victim];
    const auto last =
        std::ranges::max_element(player.recentDamagers, {}, [](const auto& each) { return each.second; });
    if (last == player.recentDamagers.end() || now - last->second > justNow) return "";
    return player.lastKiller = last->first;
}

bool ScoreBook::Remove(const std::string& player) {
    players_.erase(player);
    // Without this, others could still take revenge on someone who has left, or have a fall judged
    // as his dash.
    for (auto& [name, other] : players_) {
        if (other.lastKiller == player) other.lastKiller.clear();
        if (other.dash && other.dash->N == player) other.dash = nullptr;
    }
    return scores.erase(player) > 0;
}

// ---- For the judge

int ScoreBook::Earn(const std::string& player, float points) {
    constexpr float rounding = 0.001f;
    auto& owed = players_[player].owed;
    owed += points;
    // Two gains of 0.6 pay 0 and then 1, and 0.2 stays owed. The small addition lets a sum that
    // rounding has left at 0.9999 pay its point now; what is owed then falls just below 0 and
    // evens out later.
    const int whole = static_cast<int>(owed + rounding);
    owed -= static_cast<float>(whole);
    return whole;
}

std::optional<ScoreBook::Kill> ScoreBook::Judge(PlayerHitNews& hit, const Target& victim, double now) {
    const auto outcome = TakeDamage(victim, hit.D);
    hit.HP = outcome.health;
    // Points follow the health that was really lost, not the damage that the hit came with.
    const auto taken = static_cast<float>(victim.health - outcome.health);
    hit.OP = static_cast<std::int16_t>(Earn(hit.N, taken * pointsForDamage));
    if (outcome.isKill) {
        auto& killer = players_[hit.N];
        // The streak grows first, so the first kill of a life is priced as number 1.
        const auto points = PointsForKill(mode_, ++killer.killStreak);
        killer.maxCombo = std::max(killer.maxCombo, killer.killStreak);
        players_[hit.PA].killStreak = 0;
        hit.KP = static_cast<std::int16_t>(points.kill);
        hit.CP = static_cast<std::int16_t>(points.streak);
        if (const auto* score = ScoreOf(hit.N)) ++teamScores_[score->TI == 1 ? 0 : 1];
        // Taken after the team's score has risen, so that the hit tells the new score.
        hit.DP = TeamScores("/");
    }
    // It has to stand between the two: after the points are written, because it adds them up, and
    // before CountKill, so that this hit is already on record.
    CountHit(hit, now);
    if (outcome.isKill) return CountKill(hit.N, hit.PA, now);
    // Only a victim who survives the dash can still fall because of it.
    if (hit.F == HitKind::ByDash) {
        players_[hit.PA].dash = Share(hit);
        players_[hit.PA].thrown = now;
    }
    return {};
}

std::optional<PlayerHitNews> ScoreBook::HitBehindFall(const std::string& victim, int health,
                                                      double now) const {
    constexpr double longestWay = 5;  // seconds through the air, and until his device has told of it
    const auto player = players_.find(victim);
    if (player == players_.end() || !player->second.dash || now - player->second.thrown > longestWay)
        return {};
    // A copy, so the remembered dash stays as it was. Its damage becomes the given health, and the
    // caller still has to pass the hit to Judge.
    auto hit = *player->second.dash;
    hit.D = health;
    return hit;
}

std::string ScoreBook::TeamScores(std::string_view separator) const {
    return Join(std::to_string(TeamScore(1)), separator, std::to_string(TeamScore(2)));
}

void ScoreBook::SetTeamScores(std::string_view text) {
    teamScores_ = {};
    const auto scores = Parts(text, '-');
    // Text that isn't two parts with a dash between them leaves the score at 0 to 0; "3/2" isn't
    // read.
    if (scores.size() != teamScores_.size()) return;
    for (std::size_t i = 0; i < scores.size(); ++i) ReadNumber(scores[i], teamScores_[i]);
}

int ScoreBook::MaxCombo(const std::string& player) const { return Lookup(players_, player).maxCombo; }

std::vector<GameEvent> ScoreBook::QuestsOfPlaces(const MatchResultNews& result,
                                                 const std::string& player) const {
    using enum GameEvent;
    std::vector<GameEvent> quests;
    // `better` is how many are ahead. The second player has 1 ahead and gets all three quests; the
    // fourth has 3 ahead and gets the top five only.
    const auto add = [&](std::ptrdiff_t better, GameEvent top5, GameEvent top3, GameEvent top2) {
        if (better < 5) quests.push_back(top5);
        if (better < 3) quests.push_back(top3);
        if (better < 2) quests.push_back(top2);
    };
    const auto row = std::ranges::find(result.LP, player, [](const auto& score) { return score->N; });
    // The index of the row serves as the number of better players, so LP must be sorted from the
    // best down.
    add(row - result.LP.begin(), Daily_Quest_Top_5_Users, Daily_Quest_Top_3_Users, Daily_Quest_Top_2_Users);
    const int damage = Lookup(players_, player).damageDealt;
    // Only greater damage counts as better, so players with equal damage share a place.
    add(std::ranges::count_if(players_, [=](const auto& other) { return other.second.damageDealt > damage; }),
        Daily_Quest_Top_5_Damage, Daily_Quest_Top_3_Damage, Daily_Quest_Top_2_Damage);
    return quests;
}
