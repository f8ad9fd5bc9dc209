/*
 * Gathers still meshes, skinned models and quads for each view and turns them into few draw calls.
 * A round begins with Clear; each list then goes through Begin, the Add methods and Finish, one
 * Upload sends the data of all lists, and Draw follows. Poses and quads go straight into static
 * vectors that the lists share, while still instances wait in their list until Finish copies them
 * into packed in sorted order. An item's data number points into these shared vectors, so no Clear
 * may come between adding and drawing.
 */
#include "engine/draw/draw_list.h"

#include "engine/draw/gl.h"
#include "engine/draw/vertex_stream.h"
#include "engine/draw/world_picture.h"

long DrawList::round = 0;
std::vector<DrawList::Instance> DrawList::packed;
std::vector<DrawList::Rows> DrawList::poses;
std::vector<DrawList::Corner> DrawList::quads;

namespace {

constexpr int firstByDistance = 10;  // queue
constexpr int marking = 5;           // queue of what is drawn and marks its place for an outline
constexpr int instancePlace = 6;     // of its first value in the shader

GpuBuffer instanceBuffer{GpuBuffer::Use::Vertices};
GpuBuffer poseBuffer{GpuBuffer::Use::Uniforms};
VertexStream quadStream{
    {{VertexField::Kind::Float, 3}, {VertexField::Kind::Float, 2}, {VertexField::Kind::Share, 4}}};

}  // namespace

// The matrix holds its axes as columns; here each Vec4 holds one row with the origin's part last.
// World x is then the dot product of row x with the point and a 1.
DrawList::Rows DrawList::ToRows(const Matrix& matrix) {
    const auto& [x, y, z, origin] = matrix;
    return {{x.x, y.x, z.x, origin.x}, {x.y, y.y, z.y, origin.y}, {x.z, y.z, z.z, origin.z}};
}

void DrawList::Clear() {
    ++round;
    packed.clear();
    poses.clear();
    quads.clear();
}

// Every pose takes exactly mostJoints rows, filled up or cut off, so the second one begins at row
// 64 and gets number 1. DrawItem turns that number back into an offset.
int DrawList::AddPose(std::span<const Rows> joints) {
    const auto first = poses.size();
    poses.insert(poses.end(), joints.begin(), joints.end());
    poses.resize(first + mostJoints);
    return static_cast<int>(first / mostJoints);
}

void DrawList::Begin(const View& from) {
    view = from;
    earliest = 0;
    items_.clear();
    instances_.clear();
}

void DrawList::Add(const Item& item, Vec3 middle) {
    items_.push_back(item);
    items_.back().queue = std::max(item.queue, earliest);
    // This is depth along the view direction, not straight distance, and is negative behind the
    // eye.
    items_.back().distance = Dot(middle - view.position, view.forward);
}

void DrawList::Add(Material& material, Mesh& mesh, Range range, const Matrix& place, Color tint,
                   bool isShaded) {
    // The number is taken before the instance is pushed, so it is that instance's index. Finish
    // replaces it with the index in packed.
    Add({&material, &mesh, Material::Shape::Still, range, static_cast<std::uint32_t>(instances_.size()), 1,
         material.queue, 0, isShaded},
        place.origin);
    instances_.push_back({ToRows(place), {tint.r, tint.g, tint.b, tint.a}});
}

void DrawList::AddSkinned(Material& material, Mesh& mesh, Range range, int pose, Vec3 middle) {
    Add({&material, &mesh, Material::Shape::Skinned, range, static_cast<std::uint32_t>(pose), 1,
         material.queue, 0},
        middle);
}

DrawList::Corner* DrawList::AddQuads(Material& material, int count, Vec3 middle, int later) {
    const auto first = quads.size();
    quads.resize(first + count * 4);
    Add({&material,
         nullptr,
         Material::Shape::Quads,
         {},
         static_cast<std::uint32_t>(first / 4),
         static_cast<std::uint32_t>(count),
         material.queue + later,
         0},
        middle);
    // The pointer holds only until quads grows again, so the caller fills its corners before the
    // next AddQuads. At least one quad must be asked for.
    return &quads[first];
}

// Equal meshes with equal materials become one call; what can be looked through goes from far to near. Heroes
// come first and the ground last, since what others hide costs nothing then.
void DrawList::Finish() {
    // An outline wants to know where its models are. These mark that while they are drawn, after the other
    // solid things, instead of a second time for that alone.
    std::erase_if(items_, [&](const Item& mark) {
        // The pose number links a mark to the parts of the same model. Blended and DITHERED parts
        // cannot take over the marking; if no other part can, the mark stays and is drawn itself.
        if (mark.shape != Material::Shape::Skinned || mark.material->queue != marking) return false;
        bool isDone = false;
        for (auto& item : items_) {
            const auto& material = *item.material;
            if (item.shape != mark.shape || item.data != mark.data || material.queue >= marking ||
                material.state.blend != Blend::None ||
                material.switches.find("DITHERED") != std::string::npos)
                continue;
            item.queue = marking;
            isDone = true;
        }
        return isDone;
    });
    const auto howHidden = [](const Item& item) {
        if (item.shape == Material::Shape::Skinned) return 0;
        return item.material->switches == "GROUND" ? 2 : 1;
    };
    // Queues decide first. From queue 10 on, farther items go first; otherwise what hides others
    // leads, and then equal materials and meshes are brought together so that they can be merged.
    std::ranges::sort(items_, [&](const Item& a, const Item& b) {
        if (a.queue != b.queue) return a.queue < b.queue;
        if (a.queue >= firstByDistance && a.distance != b.distance) return a.distance > b.distance;
        if (const int first = howHidden(a), second = howHidden(b); first != second) return first < second;
        if (a.material != b.material || a.mesh != b.mesh)
            return std::tie(a.material->id, a.mesh) < std::tie(b.material->id, b.mesh);
        const bool isInPieces = a.mesh && a.mesh->data.pieces.size() > 1;  // they came in the right order
        if (!isInPieces && a.range.first != b.range.first) return a.range.first < b.range.first;
        // The sort is not stable, so the data number restores the order in which equal still
        // meshes were added.
        return a.data < b.data;
    });
    std::size_t kept = 0;
    // Equal items side by side have their instances side by side in packed too. Instances 2, 5 and
    // 7 of one mesh, packed at 10, 11 and 12, become one item with data 10 and copies 3. Each item
    // is copied because the kept ones are written back into the same vector.
    for (Item item : items_) {
        if (item.shape == Material::Shape::Still) {
            packed.push_back(instances_[item.data]);
            item.data = static_cast<std::uint32_t>(packed.size() - 1);
            auto* last = kept > 0 ? &items_[kept - 1] : nullptr;
            if (last && last->material == item.material && last->mesh == item.mesh &&
                last->range.first == item.range.first && last->range.count == item.range.count) {
                ++last->copies;
                continue;
            }
        }
        items_[kept++] = item;
    }
    items_.resize(kept);
}

// Must follow the Finish of the last list, since each Finish still appends to packed.
void DrawList::Upload() {
    if (!packed.empty()) instanceBuffer.Fill(packed.data(), packed.size() * sizeof(packed[0]));
    if (!poses.empty()) poseBuffer.Fill(poses.data(), poses.size() * sizeof(poses[0]));
    quadStream.Fill(quads);
}

void DrawList::Draw(void (*drawSky)(const View&)) {
    glFrontFace(view.isUpsideDown ? GL_CW : GL_CCW);
    for (const auto& item : items_) {
        // It would cover outlines, which leave no depth behind.
        if (drawSky && item.queue > 0) std::exchange(drawSky, nullptr)(view);
        // A copy, so that the stencil mark does not stay in the material.
        auto state = item.material->state;
        if (item.queue == marking && item.shape == Material::Shape::Skinned)
            state.stencil = DrawState::Stencil::Mark;
        state.Use();
        if (item.material->Use(item.shape, item.isShaded)) DrawItem(item);
    }
    if (drawSky) drawSky(view);
    // DrawState does not cover the winding, so it is put back by hand for whoever draws next.
    glFrontFace(GL_CCW);
}

void DrawList::Prepare(Material& material, Material::Shape shape) {
    static std::vector<std::tuple<int, std::string, Material::Shape, DrawState>> done;
    // The context is part of the key, since a new one has to build its programs again.
    const std::tuple one(Gpu::Context(), material.switches, shape, material.state);
    if (std::ranges::find(done, one) != done.end()) return;
    done.push_back(one);
    static Mesh something(MeshData::Box({}, {1, 1, 1}));
    static const std::vector<Rows> atRest(mostJoints);
    // Nothing may have been uploaded yet, but the draw call below needs memory to read from.
    if (!poseBuffer) poseBuffer.Fill(atRest.data(), atRest.size() * sizeof(atRest[0]));
    if (!instanceBuffer) instanceBuffer.Fill(atRest.data(), sizeof(Instance));
    WorldPicture::UseLast();
    // An empty scissor box lets the draw call run without changing a pixel.
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 0, 0);
    material.state.Use();
    if (material.Use(shape)) DrawList().DrawItem({&material, &something, shape, {0, 3}, 0, 1, 0, 0});
    glDisable(GL_SCISSOR_TEST);
    RenderTarget::UseWindow();
}

void DrawList::DrawItem(const Item& item) {
    if (!item.mesh) return quadStream.DrawQuads(item.data, item.copies);
    item.mesh->Bind();
    const auto count = static_cast<GLsizei>(item.range.count);
    const auto* first = reinterpret_cast<const void*>(item.range.first * sizeof(std::uint32_t));
    if (item.shape == Material::Shape::Skinned) {
        constexpr std::size_t size = mostJoints * sizeof(Rows);
        // 64 joints of 48 bytes make 3072 bytes for each pose, a multiple of 256, the largest
        // alignment that a driver may demand for uniform offsets. Another mostJoints has to keep
        // that.
        poseBuffer.BindBlock(BonesBlock, item.data * size, size);
        return glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, first);
    }
    instanceBuffer.Bind();  // phones cannot begin at a later instance, so the values are said to lie there
    // The four attributes are the rows x, y and z and the tint, 16 bytes each. For data 10 they
    // begin at byte 640, and the tint, attribute 9, at byte 688. The divisor moves them on once
    // for each copy.
    for (int i = 0; i < 4; ++i) {
        glEnableVertexAttribArray(instancePlace + i);
        glVertexAttribDivisor(instancePlace + i, 1);
        glVertexAttribPointer(instancePlace + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                              reinterpret_cast<const void*>(item.data * sizeof(Instance) + i * sizeof(Vec4)));
    }
    glDrawElementsInstanced(GL_TRIANGLES, count, GL_UNSIGNED_INT, first, static_cast<GLsizei>(item.copies));
}
