#include "server/map_places.h"

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/model/mesh_data.h"
#include "game/common/common_utils.h"

std::string SpawnPlace(const std::string& scene, int team, int number) {
    static OrderedMap<std::string, std::vector<NamedPlace>> maps;
    auto& places = maps[scene];
    if (places.empty())
        places = ReadPlaces(std::filesystem::path(contentFolder + "/" + scene).replace_extension(".glb"));
    const auto prefix = team == 1 ? "Spawn_Blue_" : "Spawn_Red_";
    std::vector<NamedPlace> ofTeam;
    std::ranges::copy_if(places, std::back_inserter(ofTeam),
                         [&](const auto& place) { return place.name.starts_with(prefix); });
    const auto& place = ofTeam.at(number % ofTeam.size());
    return Join(CommonUtils::ParseVector3ToString(place.position), "&",
                CommonUtils::FormatFloat(ToAngles(place.rotation).y));
}
