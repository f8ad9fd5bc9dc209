/*
 * Turns the mark of a blast towards its surroundings. PlaceBlast sums the normals met by a ring of
 * rays turned about the vertical and, unless slopes prevail, looks down and then up. PlaceDecal
 * reads nonVerticalHitCount and decalPlaced, so both must be set before it runs.
 */
#include "game/weapons/explosion_ults.h"

#include "game/match/match_layers.h"

COMPONENT(Explosion_Ults, explosionDecalTransform, wallCheckSensorCount, explosionYRad, tiltAngle,
          cornerOffset_Pos)

void Explosion_Ults::PlaceBlast(const Ref<Object>& at, float size) {
    const Vec3 center = at->Position();
    const auto look = [&](Vec3 way, float length) {
        return Physics::CastRay(center, way, length, {.layers = MaskOf(MatchLayer::Ground)});
    };
    Vec3 normals;
    nonVerticalHitCount = 0;
    for (int i = 0; i < wallCheckSensorCount; ++i) {
        const float angle = 360.f * static_cast<float>(i) / static_cast<float>(wallCheckSensorCount);
        const Hit hit = look(Turn({0, 1, 0}, angle) * at->Forward(), size);
        if (!hit) continue;
        normals = normals + hit.normal;
        if (hit.normal.y != 0) ++nonVerticalHitCount;
    }

    // Of 16 rays at least 9 must meet a slope for the sum to stand. Otherwise a floor within
    // reach, or failing that a ceiling, replaces what the walls gave.
    decalPlaced = nonVerticalHitCount > wallCheckSensorCount / 2;
    if (!decalPlaced) {
        const float reach = explosionYRad * size;
        normals.y = 0;
        if (const Hit floor = look({0, -1, 0}, reach)) {
            normals = Turn({1, 0, 0}, tiltAngle) * floor.normal;
            decalPlaced = true;
        } else if (const Hit ceiling = look({0, 1, 0}, reach)) {
            normals = Turn({1, 0, 0}, -tiltAngle) * ceiling.normal;
            decalPlaced = true;
        }
    }
    // Opposite walls can cancel each other out, which leaves no direction to turn to; the mark
    // then stays as it was.
    if (Length(normals) > 0.001f) PlaceDecal(center, Unit(normals));
}

void Explosion_Ults::PlaceDecal(Vec3 position, Vec3 direction) {
    const bool isDrawnBack = decalPlaced && nonVerticalHitCount != wallCheckSensorCount;
    explosionDecalTransform->SetPosition(isDrawnBack ? position + direction * cornerOffset_Pos : position);
    explosionDecalTransform->SetRotation(Look(-direction));
}
