/*
 * Holds the spawn points and zones of the current map and answers where a player comes to life.
 * FindSpawnPoint turns a position back into its object; if none is near enough, it logs an error
 * and falls back on GetRandomSpawnPoint. That one gathers the players to reckon with, lets
 * ChooseSpawnPlace pick a number and has GetSpawnPoint turn it into an object. OnCreated must run
 * before anyone uses Instance.
 */
#include "game/match/map_info.h"

#include "engine/data/lookup.h"
#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/data/match_records.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/network_manager.h"
#include "rules/game_modes.h"
#include "rules/respawn.h"

COMPONENT(MapInfo, miniMapSprite, minHeight, teamASpawnPoints, teamBSpawnPoints, contentionPoint,
          occupyPoints, occupySpawnPoints1, occupySpawnPoints2, occupySpawnPoints3, occupySpawnPoints4)

void MapInfo::OnCreated() {
    Instance = this;
    if (contentionPoint) contentionPosition = contentionPoint->object->Position();
    for (const auto* places : {&teamASpawnPoints, &teamBSpawnPoints, &occupySpawnPoints1, &occupySpawnPoints2,
                               &occupySpawnPoints3, &occupySpawnPoints4}) {
        for (const auto& place : *places) place->SetRotation(Look(Level(place->Forward())));  // upright
    }
}

void MapInfo::OnDestroyed() {
    // If another map has taken over Instance before this one is destroyed, it must stay.
    if (Instance == this) Instance = nullptr;
}

Ref<Object> MapInfo::FindSpawnPoint(const std::string& playerName, int teamId, Vec3 position) const {
    constexpr float nearEnough = 0.1f + 1e-5f;  // positions travel with two decimals
    std::vector<const Places*> lists{&teamASpawnPoints, &teamBSpawnPoints};
    const auto mode = AppState::CurrentGameMode;
    // The four further lists count only in modes with flags. The lists are searched in order, and
    // the first place near enough is taken.
    if (GoalOf(mode) == Goal::Flags) {
        lists.insert(lists.end(),
                     {&occupySpawnPoints1, &occupySpawnPoints2, &occupySpawnPoints3, &occupySpawnPoints4});
    }
    for (const auto* places : lists) {
        for (const auto& place : *places) {
            // A place at 1.234 arrives as 1.23, so an exact comparison would miss it.
            if (Length(place->Position() - position) <= nearEnough) return place;
        }
    }
    FirebaseManager::LogErrorWithKey("Cannot find spawn point valid", std::string(NameOf(mode)),
                                     Join(std::to_string(AppState::MapIndex), " - ", playerName, " - ",
                                          CommonUtils::ParseVector3ToString(position)),
                                     "", 1);
    return GetRandomSpawnPoint(teamId);
}

Ref<Object> MapInfo::GetRandomSpawnPoint(int teamId) const {
    std::vector<Vec3> places;
    // Keeps the order of SpawnPointsOf, because the chosen number is used as an index into that
    // same list.
    for (const auto& place : SpawnPointsOf(teamId)) places.push_back(place->Position());
    std::vector<LivingPlayer> players;
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player) continue;
        const bool lives = player->LifeState == PlayerLifeState::Alive;
        const auto promised = Lookup(NetworkManager::Instance->SpawnPositions, name);
        // A living player counts where he stands, a dead one where he is due to appear. A dead one
        // without a promised place is left out.
        if (lives || promised)  // others may come back in the same second
            players.push_back(
                {player->TeamId, lives ? player->RootTransform()->Position() : promised->Position});
    }
    const auto sees = [](Vec3 eye, Vec3 place) {
        // Only ground blocks the view; other layers are not asked.
        return !Physics::CastLine(eye, place, {.layers = MaskOf(MatchLayer::Ground)});
    };
    return GetSpawnPoint(teamId, ChooseSpawnPlace(places, teamId, players, sees));
}

Ref<Object> MapInfo::GetSpawnPoint(int teamId, int number) const {
    const auto& places = SpawnPointsOf(teamId);
    // A number past the end wraps around: 7 with 5 places gives 2. For an empty list the divisor
    // becomes 1 instead of 0, and at throws.
    return places.at(static_cast<std::size_t>(number) % std::max<std::size_t>(places.size(), 1));
}

void MapInfo::SetContentionPointState(int ownerFlag, Color color, int vfxIndex) {
    contentionPoint->SetZoneState(ownerFlag, color, vfxIndex);
}

void MapInfo::SetOccupyPointState(int index, int ownerFlag, Color color, int vfxIndex) {
    GetOccupyPoint(index)->SetZoneState(ownerFlag, color, vfxIndex);
}
