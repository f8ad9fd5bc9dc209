#pragma once

#include "engine/draw/renderer.h"

/// The ribbon behind a weapon: rows of points along it, the newest first, with splines between them. Switch
/// it on for a blow and off after it. The first five settings and the nodes shape it when it is created.
class SmoothWeaponTrail : public Renderer {
public:
    static constexpr int order = 1;  // after what is held has its place

    int segments = 10;     // at least 2
    int subdivisions = 1;  // rows inside each segment
    bool useHermiteInterpolation = false;
    float subdivisionHermiteTension = 0;
    float subdivisionHermiteBias = 0;
    float maxSegmentLength = 0.05f;  // a longer one is followed by the next
    Shared<Material> material;       // its picture runs from the tail, above, to the weapon
    bool disabledByDefault = true;
    std::vector<Ref<Object>> nodes;  // along the weapon, at least 2

    void Draw(DrawList& list) override;

    // Row by row, with a place for each node
    const std::vector<Vec3>& Vertices() const { return vertices; }
    const std::vector<Vec2>& Uvs() const { return uvs; }

private:
    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;
    void LateUpdate() override;

    bool MeasureHead();
    void ShiftSegments();
    void SpreadPicture();
    void Smooth(int segment);
    Vec3 InterpolateHermite(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) const;
    static Vec3 InterpolateCatmullRom(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t);

    std::vector<Vec3> vertices;
    std::vector<Vec2> uvs;
    std::vector<float> segmentLengths;  // by segment and node
    int nodeCount = 0;
    int rowCount = 0;
    int segmentStride = 0;  // places that belong to one segment
};
