#pragma once

#include "game/data/match_state_records.h"
#include "rules/objectives.h"
#include "rules/score_book.h"
#include "server/fighter.h"
#include "server/game_server.h"

/// The judge of a match between people. Clients tell it what they do and whom they think they have hit; it
/// decides what comes of that, and tells everybody.
class Match {
public:
    /// The players of the room have their teams.
    Match(GameServer& server, Room& room);

    void Begin();
    bool IsOver() const { return isOver_; }
    /// None when he does not play.
    Fighter* Find(std::int64_t account);
    /// One who will not come back.
    void Leave(std::int64_t account);
    /// Whether the enemies of a team seem to have gone, though they may still come back.
    bool HasLostEnemies(int team) const;
    /// Whether it is worth while for somebody to come now.
    bool IsUndecided() const;
    /// The one that has fewer players, or is behind.
    int TeamInNeed() const;
    /// A new member of the room comes into the match that goes on.
    void Admit(const Room::Member& member);
    /// How he stands, for a client that has come back or has lost count.
    SpawnInfoReply StateOf(std::int64_t account);
    /// How the match stands, for one that may have missed something of it.
    MatchStateReply State() const;
    /// His client may begin anew. The room's record then shows how the match stands.
    void Return(std::int64_t account);

    // What players do
    void Move(Fighter& fighter, const MoveSamplesRequest& samples);
    void Fire(Fighter& fighter);
    void HitObstacle(Fighter& fighter, const BulletHitObstacleRequest& hit);
    void SwitchWeapon(Fighter& fighter, const SwitchWeaponRequest& request);
    void Reload(Fighter& fighter, const ReloadWeaponRequest& request);
    void HitPlayer(Fighter& fighter, const HitPlayerRequest& hit);
    void Fall(Fighter& fighter, const FallRequest& fall);
    void UseSkill(Fighter& fighter, const UseSkillRequest& request);
    void UseItem(Fighter& fighter, const UseItemRequest& request);
    void PlaceMachine(Fighter& fighter, const PlaceMachineHealRequest& machine);
    void AskMachine(Fighter& fighter, const AskMachineHealRequest& request);
    void HitMachine(Fighter& fighter, const HitMachineHealRequest& hit);
    void PlaceSnare(Fighter& fighter, const PlaceSnareRequest& snare);
    void RemoveSnare(Fighter& fighter, const RemoveSnareRequest& snare);
    void Ignore(Fighter&) {}  // what the server knows itself

private:
    struct Machine : HealMachine {
        using HealMachine::HealMachine;
        MachineHealPlacedNews news;
        Vec3 position;
        std::map<std::string, DateTime> healed;  // last, by player
    };
    struct Snare {
        SnarePlacedNews news;
        Vec3 position;
        std::vector<std::string> hit;
    };

    template <class Request, class Record>
    void TellAll(MessageKey<Request, Record> key, const Record& record) const {
        server_.Push(room_.Sessions(), key, record);
    }
    template <class Request, class Record>
    void Tell(const Fighter& fighter, MessageKey<Request, Record> key, const Record& record) const {
        const auto* member = room_.Find(fighter.account);
        if (member && member->session) server_.Push(member->session, key, record);
    }
    template <class Request, class Record>
    void TellOthers(const Fighter& fighter, MessageKey<Request, Record> key, const Record& record,
                    std::int64_t mover = 0, bool isFleeting = false) const {
        const auto* member = room_.Find(fighter.account);
        auto sessions = room_.Sessions();
        if (member) std::erase(sessions, member->session);
        server_.Push(sessions, key, record, mover, isFleeting);
    }

    GameMode Mode() const { return room_.record->GameMode; }
    DateTime Now() const { return server_.Now(); }
    double Clock() const { return (Now() - start_).TotalSeconds(); }
    void Add(const Room::Member& member);
    int Score(int team) const;
    Fighter* Find(const std::string& name);
    std::vector<Fighter*> AlliesNear(const Fighter& caster, float radius);  // he is the first

    void Tick();
    void Advance();
    void Cancel();
    void TickHeals(Fighter& fighter);
    void EndPoison(Fighter& fighter);
    void TickObjectives();

    // Hits
    bool HasHit(Fighter& shooter, const Fighter& victim, const HitPlayerRequest& hit);
    void Hurt(Fighter& shooter, Fighter& victim, const HitPlayerRequest& hit, PlayerHitNews& answer);
    void Suffer(Fighter& shooter, Fighter& victim, const Target& target, PlayerHitNews& answer);
    void Afflict(Fighter& shooter, Fighter& victim, HitEffects effects);
    void CountDeeds(Fighter& killer, const Fighter& victim, int weapon, const ScoreBook::Kill& kill);
    void Die(Fighter& fighter);
    std::string PlaceToComeBack(int team) const;
    void ComeBack(Fighter& fighter);
    void EndIfWon();

    // Skills
    void Heal(Fighter& caster, const SkillStats& stats);
    void Shield(Fighter& caster, const SkillStats& stats);
    void ShockWave(Fighter& caster, const SkillStats& stats);
    void Gallop(Fighter& caster, const SkillStats& stats);
    void Tenacity(Fighter& caster, const SkillStats& stats);

    void End(int team1, int team2);
    void EndByScore();
    bool EndIfAlone();
    bool EndIfDeserted();
    void TellWhoIsAlone();
    bool Plays(int team) const;
    /// Since somebody of the team has given a sign.
    double Silence(int team) const;

    GameServer& server_;
    Room& room_;
    DateTime start_, nextTick_;
    TimeSpan timeAway_;  // between a death and the new place
    std::vector<std::unique_ptr<Fighter>> fighters_;
    ScoreBook book_;
    std::map<std::string, Machine> machines_;  // by owner
    std::map<std::string, Snare> snares_;      // by owner
    std::optional<Objectives> objectives_;
    bool hasEnemies_ = false;        // friends may also look at a map together
    std::array<bool, 2> isAlone_{};  // whether a team knows that its enemies are gone
    bool isOver_ = false;
};
