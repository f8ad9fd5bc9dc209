#pragma once

#include "engine/draw/renderer.h"

class MeshRenderer;

/// Throws a picture along its object's forward axis onto the still meshes within its reach, around their
/// edges too.
class DecalProjector : public Renderer {
public:
    Shared<Texture> texture;
    Color color;
    Vec3 size{1, 1, 1};    // width, height and depth of the box that it fills
    float fadeFactor = 1;  // 0: invisible

    void Draw(DrawList& list) override;

private:
    void OnEnabled() override;
    void Project();
    void Cover(const MeshRenderer& surface);

    struct Point {
        Vec3 place;
        Vec2 uv;
    };
    std::vector<Point> corners_;  // three make a triangle
    Matrix projectedFrom_;
    bool isProjected_ = false;
};
