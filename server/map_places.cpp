#include "server/map_places.h"

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/model/mesh_data.h"
#include "game/common/common_utils.h"

/// Those whose name begins like this, in the order of their names.
static std::vector<NamedPlace> PlacesOf(const std::string& scene, const std::string& prefix) {
    static OrderedMap<std::string, std::vector<NamedPlace>> maps;
    auto& places = maps[scene];
    if (places.empty()) {
        places = ReadPlaces(std::filesystem::path(contentFolder + "/" + scene).replace_extension(".glb"));
        std::ranges::sort(places, {}, &NamedPlace::name);
    }
    std::vector<NamedPlace> found;
    std::ranges::copy_if(places, std::back_inserter(found),
                         [&](const auto& place) { return place.name.starts_with(prefix); });
    return found;
}

std::string SpawnPlace(const std::string& scene, int team, int number) {
    const auto ofTeam = PlacesOf(scene, team == 1 ? "Spawn_Blue_" : "Spawn_Red_");
    const auto& place = ofTeam.at(number % ofTeam.size());
    return Join(CommonUtils::ParseVector3ToString(place.position), "&",
                CommonUtils::FormatFloat(ToAngles(place.rotation).y));
}

std::vector<Vec3> ZonesOf(const std::string& scene, const std::string& name) {
    std::vector<Vec3> zones;
    for (const auto& place : PlacesOf(scene, name)) zones.push_back(place.position);
    return zones;
}
