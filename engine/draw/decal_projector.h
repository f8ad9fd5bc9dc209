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
    void Cover(MeshRenderer& surface);
    void ForgetWhatMoved();

    struct Point {
        Vec3 place;
        Vec2 uv;
    };
    struct Mark {
        Ref<MeshRenderer> surface;
        Matrix surfaceToWorld;
        std::vector<Point> corners;  // three make a triangle
    };
    std::vector<Mark> marks_;
    Matrix projectedFrom_;
    bool isProjected_ = false;
};
