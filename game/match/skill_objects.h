#pragma once

#include <array>

#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/data/match_records.h"
#include "game/data/skill_records.h"

class IPlayerInGameplay;
struct MatchStateReply;

/// Where a skill object was thrown, as other devices hear of it: its place, where it faces, and its numbers,
/// which are level and id of a heal machine or the id of a snare.
using SkillPlacement = std::array<Vec3, 3>;

/// The heal machines and snares of a match: throws them, repeats what other devices have thrown, and tells
/// them what the server says. Gameplay has the tables of them.
class SkillObjects : public Component {
public:
    static inline Ref<SkillObjects> Instance;  // none outside a match

    /// The local player throws where the camera looks. The result is what to tell others.
    Task<SkillPlacement> ThrowMachineHealAsync(Ref<IPlayerInGameplay> player, int level, int machineId);
    Task<SkillPlacement> ThrowSnareAsync(Ref<IPlayerInGameplay> player, int snareId);
    /// Repeats what another device has told.
    Task<> PlaceMachineHealForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement);
    Task<> PlaceSnareForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement);

    /// Their owner has left the match.
    static void RemoveThoseOf(const std::string& owner);

private:
    void OnCreated() override;

    Task<SkillPlacement> ThrowMachineHealAtAsync(Ref<IPlayerInGameplay> player, int level, int machineId,
                                                 Vec3 forward, Vec3 position);

    void OnMachineHealPosition(const MachineHealPlacedNews& landed);
    Routine TakeMachineHeal(MachineHealPlacedNews landed, float patience);
    void OnMachineHealHit(const MachineHealHitNews& hit);
    void OnMachineHealHealed(const MachineHealedNews& heal);
    static void NoteLeft(const std::string& owner, int left);
    void OnSnarePosition(const SnarePlacedNews& landed);
    Routine TakeSnare(SnarePlacedNews landed, float patience);
    void OnSnareRemoved(const SnareRemovedNews& removed);
    Routine RemoveSnare(SnareRemovedNews removed);
    void OnMatchState(const MatchStateReply& state);
    Routine AwaitPlaceOf(std::string owner);

    double lastThrow = -100;               // of the local player
    std::map<std::string, double> toldAt;  // when the server has last placed something of them
};
