#pragma once

#include "engine/time/routine.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/skill_records.h"
#include "game/net/network_manager.h"
#include "rules/equipment_stats.h"
#include "rules/hits.h"
#include "rules/objectives.h"
#include "rules/score_book.h"
#include "rules/skills.h"

class IPlayerInGameplay;
struct DailyQuestInfo;
using QuestRecord = struct Data21;

/// Takes the server's place in a match against nine bots: answers what players tell of their shots and
/// skills, brings the dead back, and ends the match. Its answers go the way of all messages, often before the
/// question returns.
class ServerFake : public ServerSubstitute {
public:
    using Stats = SkillStats;

    /// Whether it leads the match of this room.
    static bool IsNeeded();
    bool HasHandler(int key) const override { return requestHandlers.contains(key); }
    void HandleRequest(int key, const Any& request) override { requestHandlers.at(key)(request); }
    void ResetState() override;

    /// Heals those of the team who stand near.
    void ApplyBotHealSkill(const Ref<IPlayerInGameplay>& caster, const Stats& stats);

private:
    void OnCreated() override;
    void OnStarted() override;
    void LateUpdate() override;

    void OnSceneChange();
    void OnStartNewGame();
    void PrepareMatch();
    void FollowQuests();
    template <class Record, class Reply>
    void Handle(MessageKey<Record, Reply> key, void (ServerFake::*handler)(const Record&));
    template <class Request, class Record>
    static void Push(MessageKey<Request, Record> key, const Record& record) {
        NetworkManager::Instance->DispatchMessage(key, ToJson(record));
    }

    // Hits
    void HandleHit(const HitPlayerRequest& request);
    void HandleObstacleHit(const BulletHitObstacleRequest& request);
    void HandleFall(const FallRequest& request);
    void HandleBotMovement(const MoveSamplesRequest& samples);
    void DieByFall(const Ref<IPlayerInGameplay>& player);
    static void Afflict(const IPlayerInGameplay& shooter, const IPlayerInGameplay& victim,
                        HitEffects effects);
    float Learned(const Ref<IPlayerInGameplay>& player, SkillType skill, SkillStatKey stat) const;
    Target TargetOf(const IPlayerInGameplay& player) const;
    void EndOrRespawn(const Ref<IPlayerInGameplay>& dead);
    Routine RespawnAfterDeath(Ref<IPlayerInGameplay> player);

    // Weapons, skills and what is used up
    void HandleWeaponSwitch(const SwitchWeaponRequest&) { AnswerWeaponSwitch(); }
    void HandleUseItemSlot(const ReloadWeaponRequest& request) { AnswerUseItemSlot(request.W); }
    Task<> AnswerWeaponSwitch();
    Task<> AnswerUseItemSlot(int slot);
    void HandleUseSkill(const UseSkillRequest& request);
    void ApplyShieldSkill(const Ref<IPlayerInGameplay>& caster, const Stats& stats);
    void ApplyShockWave(const Ref<IPlayerInGameplay>& caster, const Stats& stats);
    void ApplyGallop(const Ref<IPlayerInGameplay>& caster, const Stats& stats);
    void ApplyTenacity(const Ref<IPlayerInGameplay>& caster, const Stats& stats);
    void HandleMachineHealPlaced(const PlaceMachineHealRequest& request);
    void HandleMachineHealTick(const AskMachineHealRequest& request);
    void HandleBotMachineHealTick(const AskMachineHealRequest& request);
    Task<> HealByMachine(AskMachineHealRequest request, bool isBot);
    void HandleMachineHealHit(const HitMachineHealRequest& request);
    void HandleUseConsumable(const UseItemRequest& request);
    Routine HealOverTime(Shared<ItemRecord> item, ItemHeal heal);
    Routine LetRecover();
    std::int16_t Healed(const IPlayerInGameplay& player, float heal) const;
    /// What his rings and gems give him.
    EquipmentStats WornBy(const IPlayerInGameplay& player) const;

    // The program may end before the match does
    Routine KeepScores();
    void TakeKeptScores();
    void TakeKeptReport();
    static void ForgetKeptScores();
    Task<> TellOfReward(std::int64_t gold);

    // Zones and flags
    Routine CountObjectives();

    // The end
    void EndMatch();
    MatchResultNews MakeResult() const;
    static void ListEquipment(OfflineScoreRecord& deeds);
    void ReportMatch(const MatchResultNews& result, OfflineResultRequest report);
    /// All but what was carried and used up.
    void Describe(OfflineResultRequest& report, const MatchResultNews& result,
                  const ScoreRecord& score) const;
    void SendReport(std::int64_t match);
    void OnReportAnswered(std::int64_t match, int result, const std::string& text);
    void OnLogin(int key, const std::string& json);
    static void Raise(GameEvent event, int count = 1);
    static bool CountsHere(const QuestRecord& quest);
    void OnQuestProgress(const Any& payload);
    void TakeQuestProgress();
    std::vector<Shared<DailyQuestInfo>> QuestProgress() const;

    std::unordered_map<int, std::function<void(const Any&)>> requestHandlers;

    std::unordered_map<std::string, EquipmentStats> worn;  // by player
    std::string localPlayerName;
    Ref<IPlayerInGameplay> localPlayer;
    std::unordered_map<SkillType, const Stats*> skillLevels;  // of the skills that he has
    Shared<ItemRecord> spurtWeapon;                           // with which his last spurt began

    std::unordered_map<std::string, HealMachine> machineHealStates;  // by owner

    ScoreBook book;
    std::optional<Objectives> objectives;  // of a match that is not about kills
    bool isOver = false;
    OrderedMap<GameEvent, int> questCounts;                              // of this match
    OrderedMap<GameEvent, int> keptQuestCounts;                          // of it before the player came back
    float keptClock = 0;                                                 // then
    std::map<std::int64_t, Shared<OfflineResultRequest>> unpaidReports;  // by match, until they are answered
    std::int64_t keptMatch = 0;  // one that has ended without the program
};
