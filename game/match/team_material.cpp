/*
 * Picks the colours of a side: team 2 is red and any other number is blue, in the outline as in
 * the palette of the shared material.
 */
#include "game/match/team_material.h"

#include "engine/data/content_file.h"

Color OutlineOf(int team) { return team == 2 ? Color{1, 0.18f, 0.18f, 1} : Color{0.18f, 0.53f, 1, 1}; }

Shared<Material> TeamMaterial(int team) {
    // Weak, so the material goes with its last user and a later call builds it again.
    static std::weak_ptr<Material> known[2];
    auto& own = known[team == 2];
    if (auto found = own.lock()) return found;
    const auto file = ReadContent(team == 2 ? "models/palettes/red.png" : "models/palettes/blue.png");
    const auto material = Share<Material>();
    material->Set("_MainTex", std::make_shared<Texture>(Picture::Decode(file), Texture::Look::Pixels));
    material->queue = 3;  // no outline of a zone lies over a hero
    own = material;
    return material;
}
