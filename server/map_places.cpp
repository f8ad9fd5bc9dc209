/*
 * Answers questions about the geometry of a map from the model beside its scene: where named
 * places are, and whether a wall cuts a line between two points. Places and collision triangles
 * are read on first use and then kept by scene for the life of the program. Everything about
 * places goes through one sorted list, so a number means the same place in each function that uses
 * it.
 */
#include "server/map_places.h"

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/model/mesh_data.h"
#include "engine/model/triangles.h"
#include "game/common/common_utils.h"

static std::string ModelOf(const std::string& scene) {
    return std::filesystem::path(scene).replace_extension(".glb");
}

/// Those whose name begins like this, in the order of their names.
static std::vector<NamedPlace> PlacesOf(const std::string& scene, const std::string& prefix) {
    static OrderedMap<std::string, std::vector<NamedPlace>> maps;
    auto& places = maps[scene];
    if (places.empty()) {
        // An empty list stands for "not read yet", so a model without places is read again at each
        // call. Sorting once here fixes the order for all callers; it compares text, so "10" comes
        // before "2".
        places = ReadPlaces(contentFolder + "/" + ModelOf(scene));
        std::ranges::sort(places, {}, &NamedPlace::name);
    }
    std::vector<NamedPlace> found;
    std::ranges::copy_if(places, std::back_inserter(found),
                         [&](const auto& place) { return place.name.starts_with(prefix); });
    return found;
}

static const char* SpawnPrefix(int team) { return team == 1 ? "Spawn_Blue_" : "Spawn_Red_"; }

std::string SpawnPlace(const std::string& scene, int team, int number) {
    const auto ofTeam = PlacesOf(scene, SpawnPrefix(team));
    // Numbers beyond the last place start over: with 5 places, number 7 takes the one at index 2.
    const auto& place = ofTeam.at(number % ofTeam.size());
    return Join(CommonUtils::ParseVector3ToString(place.position), "&",
                CommonUtils::FormatFloat(ToAngles(place.rotation).y));
}

std::vector<Vec3> SpawnPlacesOf(const std::string& scene, int team) {
    return PointsOf(scene, SpawnPrefix(team));
}

bool IsInSight(const std::string& scene, Vec3 from, Vec3 to) {
    static OrderedMap<std::string, Triangles> maps;
    auto& [points, corners] = maps[scene];
    // The assignment fills the same entry that points and corners refer to, so both are valid
    // below.
    if (points.empty()) maps[scene] = Triangles(ReadContentMesh(ModelOf(scene) + "/Collision"));
    const Vec3 way = to - from;
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        const Vec3 start = from - points[corners[i]];
        const Vec3 side = points[corners[i + 1]] - points[corners[i]];
        const Vec3 other = points[corners[i + 2]] - points[corners[i]];
        const Vec3 across = Cross(way, other), up = Cross(start, side);
        // Where the line meets the plane, in parts of both sides and of the way
        const float volume = Dot(side, across), a = Dot(start, across) / volume, b = Dot(way, up) / volume,
                    part = Dot(other, up) / volume;
        // A part of 0.5 is a wall halfway, 1.2 one behind the target, which hides nothing. A
        // triangle parallel to the line has volume 0; the divisions then give infinity or NaN, and
        // the test fails as it should.
        if (a >= 0 && b >= 0 && a + b <= 1 && part >= 0 && part <= 1) return false;
    }
    return true;
}

std::vector<Vec3> PointsOf(const std::string& scene, const std::string& prefix) {
    std::vector<Vec3> points;
    for (const auto& place : PlacesOf(scene, prefix)) points.push_back(place.position);
    return points;
}
