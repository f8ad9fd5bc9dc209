#pragma once

#include <span>

#include "engine/draw/mesh.h"
#include "engine/draw/view.h"

/// What a view shows, gathered first and drawn later. All lists of a frame hand their data to the driver at
/// once.
class DrawList {
public:
    struct Corner {
        Vec3 position;
        Vec2 uv;
        std::array<std::uint8_t, 4> color;
    };
    /// The place of a mesh in the world, as the shader wants it.
    struct Rows {
        Vec4 x, y, z;
    };
    static constexpr int mostJoints = 64;

    static Rows ToRows(const Matrix& matrix);

    /// Draws nothing with the material: most drivers build a program only when it is used first, which may
    /// hold up a fight.
    static void Prepare(Material& material, Material::Shape shape);

    /// Begins a round: all that is drawn together.
    static void Clear();
    static long Round() { return round; }
    static const std::vector<Corner>& Quads() { return quads; }
    /// The joints of a model in the world, once a frame; the result goes to AddSkinned.
    static int AddPose(std::span<const Rows> joints);

    void Begin(const View& from);

    View view;
    int earliest = 0;           // queue of what is added next, at least
    const View* sun = nullptr;  // where it throws shadows; none: nowhere
    bool IsShaded(Vec3 middle, float radius) const { return !sun || sun->Sees(middle, radius); }

    /// So many corners of a mesh.
    struct Range {
        std::uint32_t first = 0, count = 0;
    };
    void Add(Material& material, Mesh& mesh, Range range, const Matrix& place, Color tint = {},
             bool isShaded = true);
    void AddSkinned(Material& material, Mesh& mesh, Range range, int pose, Vec3 middle);
    /// Rectangles in the world, each of four corners: 0 1 above, 2 3 below. They are drawn so much later than
    /// the queue of the material says.
    Corner* AddQuads(Material& material, int count, Vec3 middle, int later = 0);

    /// Orders everything; then Upload hands over what all lists want, then each is drawn.
    void Finish();
    static void Upload();
    /// The sky is drawn where nothing solid is.
    void Draw(void (*drawSky)(const View&) = nullptr);

private:
    struct Instance {
        Rows place;
        Vec4 tint;
    };
    struct Item {
        Material* material;
        Mesh* mesh;  // null: quads
        Material::Shape shape;
        Range range;
        std::uint32_t data;  // the instance, pose or first quad
        std::uint32_t copies;
        int queue;
        float distance;
        bool isShaded = true;  // else light is worked out at its corners only
    };
    void Add(const Item& item, Vec3 middle);
    void DrawItem(const Item& item);

    static long round;
    static std::vector<Instance> packed;
    static std::vector<Rows> poses;
    static std::vector<Corner> quads;

    std::vector<Item> items_;
    std::vector<Instance> instances_;
};
