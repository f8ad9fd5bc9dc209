/*
 * Throws heal machines and snares and keeps those of other devices in step with the server. A
 * local throw returns a SkillPlacement for others; the Place methods repeat such a throw here and
 * start a watch for the server's word on where it landed. That word goes through TakeMachineHeal
 * or TakeSnare, which correct what stands here or put up what is missing. A full match state uses
 * the same two routines without their delay. The tables in Gameplay are shared by all of this, and
 * a changed or erased position entry tells a waiting routine to give up.
 */
#include "game/match/skill_objects.h"

#include "engine/data/lookup.h"
#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/pool_manager.h"
#include "game/data/game_data.h"
#include "game/data/match_state_records.h"
#include "game/match/gameplay_controller.h"
#include "game/match/player_entry.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/bullet.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

COMPONENT(SkillObjects)

namespace {

// Sets place and direction before switching the pooled object on, so that it does not show up
// where it was last used.
template <class T>
Ref<T> Throw(const Ref<Object>& original, Vec3 position, Vec3 forward) {
    const auto thrown = PoolManager::GetPooledComponent(original->Get<T>());
    thrown->object->SetPosition(position);
    thrown->object->SetRotation(Look(forward));
    thrown->object->SetActive(true);
    return thrown;
}

// The table may still hold a machine that is switched off; that one counts as none.
Ref<MachineHeal> StandingMachineOf(const std::string& owner) {
    const auto machine = Lookup(Gameplay::Current->MachineHeals, owner);
    return machine && machine->IsActive ? machine : nullptr;
}

}  // namespace

void SkillObjects::OnCreated() {
    Instance = this;
    using Things = SkillObjects;
    // GameplayController::Instance has to exist before this component is created.
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::MachineHealPlaced, {this, &Things::OnMachineHealPosition}},
         {NetworkKey::MachineHealHit, {this, &Things::OnMachineHealHit}},
         {NetworkKey::MachineHealed, {this, &Things::OnMachineHealHealed}},
         {NetworkKey::SnarePlaced, {this, &Things::OnSnarePosition}},
         {NetworkKey::SnareRemoved, {this, &Things::OnSnareRemoved}},
         {NetworkKey::MatchState, {this, &Things::OnMatchState}}});
}

// Erasing the positions matters as much as removing the objects: a TakeMachineHeal or TakeSnare
// that is still waiting finds its entry gone and does not put the thing up again.
void SkillObjects::RemoveThoseOf(const std::string& owner) {
    if (const auto machine = Lookup(Gameplay::Current->MachineHeals, owner)) machine->ResetModel();
    Gameplay::Current->MachineHeals.erase(owner);
    Gameplay::Current->MachineHealPositions.erase(owner);
    if (const auto snare = Lookup(Gameplay::Current->Snares, owner))
        PoolManager::ReturnPooledComponent(snare);
    Gameplay::Current->Snares.erase(owner);
    Gameplay::Current->SnarePositions.erase(owner);
}

// ---- Throwing. A player has only one of each. A program that was started anew may number the next one as
// the last, whose place is forgotten therefore.

Task<SkillPlacement> SkillObjects::ThrowMachineHealAsync(Ref<IPlayerInGameplay> player, int level,
                                                         int machineId) {
    Gameplay::Current->MachineHealPositions.erase(player->Nickname);
    // For a while after this, OnMatchState leaves the player's own things alone.
    lastThrow = Time::Now();
    // Direction and place are read now, before the wait for the prefab, so the machine flies the
    // way the player aimed when he threw.
    return ThrowMachineHealAtAsync(player, level, machineId, CameraFollowPlayer::Instance->object->Forward(),
                                   player->FirePoint->Position());
}

Task<SkillPlacement> SkillObjects::ThrowMachineHealAtAsync(Ref<IPlayerInGameplay> player, int level,
                                                           int machineId, Vec3 forward, Vec3 position) {
    // The owner's last machine is reset before the wait, so it is gone even if the prefab takes
    // time to load.
    if (const auto last = Lookup(Gameplay::Current->MachineHeals, player->Nickname)) last->ResetModel();
    co_await Until([] { return bool(GameData::MachineHealPrefabLoaded); });
    Throw<MachineHeal>(GameData::MachineHealPrefabLoaded, position, forward)
        ->Initialize(player, level, machineId);
    // Level and id travel as floats and are cast back in PlaceMachineHealForPlayer: level 3 and id
    // 12 become {3, 12, 0}. A float holds whole numbers exactly up to 16,777,216.
    co_return SkillPlacement{position, forward,
                             Vec3{static_cast<float>(level), static_cast<float>(machineId), 0}};
}

Task<SkillPlacement> SkillObjects::ThrowSnareAsync(Ref<IPlayerInGameplay> player, int snareId) {
    Gameplay::Current->SnarePositions.erase(player->Nickname);
    lastThrow = Time::Now();
    co_await Until([] { return bool(GameData::SnarePrefabLoaded); });
    // Unlike with the machine, place and direction are read after the wait, so the snare leaves
    // from where the player stands by then.
    const auto position = player->FirePoint->Position();
    const auto forward = CameraFollowPlayer::Instance->object->Forward();
    Throw<Snare>(GameData::SnarePrefabLoaded, position, forward)->Initialize(player, snareId);
    co_return SkillPlacement{position, forward, Vec3{static_cast<float>(snareId), 0, 0}};
}

Task<> SkillObjects::PlaceMachineHealForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement) {
    const auto [position, forward, numbers] = placement;
    // Not awaited: the watch runs beside the throw and looks only later whether the server has
    // spoken.
    AwaitPlaceOf(player->Nickname);
    const auto throwing = ThrowMachineHealAtAsync(player, static_cast<int>(numbers.x),
                                                  static_cast<int>(numbers.y), forward, position);
    co_await throwing;
}

Task<> SkillObjects::PlaceSnareForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement) {
    AwaitPlaceOf(player->Nickname);
    if (const auto last = Lookup(Gameplay::Current->Snares, player->Nickname)) {
        // The entry is emptied first, so the table no longer names the old snare while it is
        // deactivated.
        Gameplay::Current->Snares[player->Nickname] = nullptr;
        last->Deactivate();
    }
    co_await Until([] { return bool(GameData::SnarePrefabLoaded); });
    const auto [position, forward, numbers] = placement;
    Throw<Snare>(GameData::SnarePrefabLoaded, position, forward)
        ->Initialize(player, static_cast<int>(numbers.x));
}

// ---- What the server tells of them. Those whose flight this device has missed are put where they lie.

constexpr float longestFlight = 3;  // seconds

/// What flies here counts nowhere when the device that has thrown it was lost before it could tell the place.
Routine SkillObjects::AwaitPlaceOf(std::string owner) {
    // The longest flight and a second more for the message, so 4 seconds.
    constexpr float patience = longestFlight + 1;
    co_await Seconds(patience);
    // The extra second accepts news that came shortly before the throw: for a watch begun at 100
    // and checked at 104, word from 99 still counts, but word from 98 leads to a request for the
    // whole state.
    if (Time::Now() - toldAt[owner] > patience + 1) PlayerEntry::AskForState();
}

void SkillObjects::OnMachineHealPosition(const MachineHealPlacedNews& landed) {
    TakeMachineHeal(landed, longestFlight);
}

// Takes the news by value because the routine outlives its caller; owner refers into that copy.
Routine SkillObjects::TakeMachineHeal(MachineHealPlacedNews landed, float patience) {
    const auto& owner = landed.N;
    toldAt[owner] = Time::Now();
    // The pointer serves as a token. Newer news puts another one into the table and a removal
    // erases it, and in both cases isWaiting turns false.
    const auto told = Gameplay::Current->MachineHealPositions[owner] = Share(landed);
    if (const auto machine = StandingMachineOf(owner)) machine->ApplyServerPosition(landed);
    const auto isWaiting = [&] { return Lookup(Gameplay::Current->MachineHealPositions, owner) == told; };
    if (patience > 0) co_await Seconds(patience);
    // The news may come before its owner is known here, so it waits for him as long as it is still
    // valid.
    co_await Until([&] { return !isWaiting() || Gameplay::Current->FindPlayer(owner); });
    // NoteLeft may have raised U during the wait. A machine with 100 of 100 used up is not put up
    // at all.
    if (!isWaiting() || told->U >= told->H) co_return;
    const Vec3 place =
        CommonUtils::ParseStringToVector3(landed.P, PositionParseSite::MachineHealSyncPosition);
    // It is let fall from one unit above its place, almost straight down.
    constexpr Vec3 above{0, 1, 0}, down{0, -1, 0.1f};
    constexpr int anyLevel = 0;  // the server has told how much it has
    // Goes to the variant that leaves MachineHealPositions alone; ThrowMachineHealAsync would
    // erase the entry that was just told and take the camera's direction.
    ThrowMachineHealAtAsync(Gameplay::Current->FindPlayer(owner), anyLevel, landed.I, down, place + above);
}

void SkillObjects::OnMachineHealHit(const MachineHealHitNews& hit) {
    // Noted even if no machine stands here, so that one put up later takes this hit into account.
    // H comes as text, and one that is no number is not noted.
    if (int left = 0; ReadNumber(hit.H, left)) NoteLeft(hit.E, left);
    const auto machine = StandingMachineOf(hit.E);
    if (!machine) return;
    constexpr auto site = PositionParseSite::GameplayControllerOnOtherBulletHitMachineHeal;
    // The bullet may be unknown here. Then only its picture is missing; the damage is applied all
    // the same.
    if (const auto bullet = Gameplay::Current->Flying.FindBullet(hit.N, hit.I))
        bullet->ReplayHitObject(machine->object, CommonUtils::ParseStringToVector3(hit.SP, site));
    machine->ApplyDamage(hit.H, Gameplay::Current->FindPlayer(hit.N));
}

void SkillObjects::OnMachineHealHealed(const MachineHealedNews& heal) {
    NoteLeft(heal.E, heal.HE);
    const auto machine = StandingMachineOf(heal.E);
    const auto player = Gameplay::Current->FindPlayer(heal.N);
    // The player gets his health even if this device does not have the machine yet.
    if (player) machine ? machine->ApplyHealResult(player, heal) : player->HealByMachine(heal.HP);
}

/// Of a machine that does not stand here yet, though his last one may.
void SkillObjects::NoteLeft(const std::string& owner, int left) {
    // U is what has been used of H: with an H of 200 and 150 left it becomes 50.
    if (const auto told = Lookup(Gameplay::Current->MachineHealPositions, owner))
        told->U = static_cast<std::int16_t>(told->H - left);
}

void SkillObjects::OnSnarePosition(const SnarePlacedNews& landed) { TakeSnare(landed, longestFlight); }

// Follows the same course as TakeMachineHeal, with the pointer in SnarePositions as the token, but
// has no amount to check.
Routine SkillObjects::TakeSnare(SnarePlacedNews landed, float patience) {
    const auto& owner = landed.N;
    toldAt[owner] = Time::Now();
    const auto told = Gameplay::Current->SnarePositions[owner] = Share(landed);
    if (const auto snare = Lookup(Gameplay::Current->Snares, owner)) snare->ApplyServerPosition(landed);
    const auto isWaiting = [&] { return Lookup(Gameplay::Current->SnarePositions, owner) == told; };
    if (patience > 0) co_await Seconds(patience);
    co_await Until([&] { return !isWaiting() || Gameplay::Current->FindPlayer(owner); });
    if (!isWaiting()) co_return;
    if (const auto last = Lookup(Gameplay::Current->Snares, owner)) PoolManager::ReturnPooledComponent(last);
    const Vec3 place = CommonUtils::ParseStringToVector3(landed.P, PositionParseSite::SnareSyncPosition1);
    const Vec3 up = Unit(CommonUtils::ParseStringToVector3(landed.R, PositionParseSite::SnareSyncPosition2));
    // The snare starts one unit off the surface and is thrown back at it: a place of (4, 0, 2)
    // with an up of (0, 1, 0) gives a start at (4, 1, 2) and a direction of (0, -1, 0).
    PlaceSnareForPlayer(Gameplay::Current->FindPlayer(owner),
                        {place + up, -up, Vec3{static_cast<float>(landed.I), 0, 0}});
}

void SkillObjects::OnSnareRemoved(const SnareRemovedNews& removed) {
    // Stops a TakeSnare that is still waiting, which would otherwise put up a snare that has been
    // removed.
    Gameplay::Current->SnarePositions.erase(removed.N);
    RemoveSnare(removed);
}

/// A device that was held up sees the throw only afterwards.
Routine SkillObjects::RemoveSnare(SnareRemovedNews removed) {
    // Looks once a frame for 3 seconds; continue leads to the wait in the loop's head.
    for (const double end = Time::Now() + longestFlight; Time::Now() < end; co_await NextFrame()) {
        const auto snare = Lookup(Gameplay::Current->Snares, removed.N);
        // The id is compared so that a newer snare of the same owner stays.
        if (!snare || !snare->HasId(removed.Id)) continue;
        Gameplay::Current->Snares[removed.N] = nullptr;
        co_return;
    }
}

/// There are no others than these, but for what the player has just thrown: the server may not have heard of
/// that.
void SkillObjects::OnMatchState(const MatchStateReply& state) {
    // Covers 4 seconds: after a throw at second 50, a state that comes at 53 does not touch the
    // player's own machine and snare, while one at 54 does.
    const bool hasJustThrown = Time::Now() - lastThrow < longestFlight + 1;
    const auto isKnown = [&](const std::string& owner) {
        return !hasJustThrown || owner != NetworkManager::PlayerData->N;
    };
    const auto isGone = [&](const auto& things, const std::string& owner) {
        return isKnown(owner) &&
               std::ranges::none_of(things, [&](const auto& each) { return each.N == owner; });
    };
    for (const auto& [owner, machine] : OrderedMap(Gameplay::Current->MachineHeals)) {
        if (machine && isGone(state.Machines, owner)) machine->ResetModel();
    }
    for (const auto& [owner, snare] : OrderedMap(Gameplay::Current->Snares)) {
        if (snare && isGone(state.Snares, owner)) PoolManager::ReturnPooledComponent(snare);
    }
    for (const auto& machine : state.Machines) {
        // No patience is needed, as no flight is awaited: what the state lists is put in place at
        // once.
        if (isKnown(machine.N)) TakeMachineHeal(machine, 0);
    }
    for (const auto& snare : state.Snares) {
        if (isKnown(snare.N)) TakeSnare(snare, 0);
    }
}
