#pragma once

#include <array>
#include <map>
#include <optional>

#include "game/common/game_event.h"
#include "rules/combat.h"

using ScoreRecord = struct Data11;
using PlayerHitNews = struct Respond37;
using MatchResultNews = struct Respond53;

/// Who has hurt and killed whom in a match, and what that brings. Whoever judges a match keeps such a book,
/// and so does a client that only hears of it: the same hits give the same scores. Moments are in seconds.
class ScoreBook {
public:
    /// What a kill brings besides the points that everybody is told of.
    struct Kill {
        bool isRevenge = false;            // for the killer's own last death
        std::vector<std::string> helpers;  // they have hurt the victim shortly before
    };

    ScoreBook() = default;
    explicit ScoreBook(GameMode mode) : mode_(mode) {}

    OrderedMap<std::string, Shared<ScoreRecord>> scores;  // by player

    void CountHit(const PlayerHitNews& hit, double now);
    Kill CountKill(const std::string& killer, const std::string& victim, double now);
    void CountFall(const std::string& victim);
    /// Nobody says who has killed him: it was whoever has just hurt him. Empty: nobody has.
    std::string BlameAttacker(const std::string& victim, double now);
    /// One who leaves the match. False: he has no score.
    bool Remove(const std::string& player);

    // ---- For the judge

    /// The whole points that somebody gets for something small. What is left of a point counts next time.
    int Earn(const std::string& player, float points);
    /// Decides what the damage of a hit does to an enemy, and writes it into the hit. None: he lives.
    std::optional<Kill> Judge(PlayerHitNews& hit, const Target& victim, double now);
    /// Who falls to his death while an enemy's dash throws him about, is killed by that: the hit to judge.
    /// None: it is his own fall.
    std::optional<PlayerHitNews> HitBehindFall(const std::string& victim, int health, double now) const;
    /// Its kills, and in a team fight the falls of the others.
    int TeamScore(int team) const { return teamScores_[team - 1]; }
    std::string TeamScores(std::string_view separator) const;
    /// Of a match that has begun before: "3-2".
    void SetTeamScores(std::string_view text);
    int MaxCombo(const std::string& player) const;
    /// The quests that ask for a place among the best, by points or by damage.
    std::vector<GameEvent> QuestsOfPlaces(const MatchResultNews& result, const std::string& player) const;

private:
    struct Player {
        std::map<std::string, double> recentDamagers;  // and when each has last hurt him
        std::string lastKiller;                        // until he has taken revenge
        Shared<PlayerHitNews> dash;                    // of an enemy, that has last thrown him about
        double thrown = 0;                             // and when
        int damageDealt = 0;
        int killStreak = 0, maxCombo = 0;  // kills in one life: in this one, and the most
        float owed = 0;                    // of a point
    };

    ScoreRecord* ScoreOf(const std::string& player);

    GameMode mode_ = {};
    std::map<std::string, Player> players_;
    std::array<int, 2> teamScores_{};
};
