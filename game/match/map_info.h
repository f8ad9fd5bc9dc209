#pragma once

#include "engine/draw/texture.h"
#include "game/match/auto_check_player_trigger_zone.h"

/// What a match must know of the map that is loaded.
class MapInfo : public Component {
public:
    static inline Ref<MapInfo> Instance;  // none outside a match

    Shared<Texture> miniMapSprite;
    float minHeight = -15;  // whatever is there or lower has left the map

    /// Where the server lets this player begin, as a place of the map, which also tells where to look.
    Ref<Object> FindSpawnPoint(const std::string& playerName, int teamId, Vec3 position) const;
    /// By chance, but not beside somebody or before an enemy if there are better ones.
    Ref<Object> GetRandomSpawnPoint(int teamId) const;
    /// Those with numbers that follow each other do not stand inside each other.
    Ref<Object> GetSpawnPoint(int teamId, int number) const;

    // The zone of a contention, and the flags to occupy
    Ref<AutoCheckPlayerTriggerZone> contentionPoint;
    Vec3 contentionPosition;
    Ref<AutoCheckPlayerTriggerZone> GetOccupyPoint(int index) const { return occupyPoints.at(index); }
    Vec3 GetOccupyPosition(int index) const { return GetOccupyPoint(index)->object->Position(); }
    /// The owner is 0, or the number of a team.
    void SetContentionPointState(int ownerFlag, Color color, int vfxIndex);
    void SetOccupyPointState(int index, int ownerFlag, Color color, int vfxIndex);

    static constexpr int order = 1;  // when all places of the map are known

private:
    void OnCreated() override;
    void OnDestroyed() override;

    using Places = std::vector<Ref<Object>>;
    const Places& SpawnPointsOf(int teamId) const {
        return teamId == 1 ? teamASpawnPoints : teamBSpawnPoints;
    }

    Places teamASpawnPoints, teamBSpawnPoints;
    // Only for those who capture flags
    Places occupySpawnPoints1, occupySpawnPoints2, occupySpawnPoints3, occupySpawnPoints4;
    std::vector<Ref<AutoCheckPlayerTriggerZone>> occupyPoints;
};
