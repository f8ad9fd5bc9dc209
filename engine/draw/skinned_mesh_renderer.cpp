/*
 * Draws a mesh in the pose of an animator. AddPose turns the animated joints into one set of rows
 * for each joint of the mesh, and DrawPart adds the mesh under the number of that pose, or a
 * coarser mesh when it covers few pixels. FindJoints supplies the mapping between the two sets of
 * joints, and TellSeen marks the animators that take part in the current frame.
 */
#include "engine/draw/skinned_mesh_renderer.h"

#include "engine/animation/model_animator.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/screen.h"
#include "engine/time/time.h"

COMPONENT(SkinnedMeshRenderer, animator, simpler)

namespace {

// Of the picture, in which the view sees the point.
float PixelsOfUnit(const View& view, Vec3 point) {
    const auto& quality = RenderQuality::current;
    const auto& [across, up, away, depth] = view.rows;
    const bool isParallel = depth.x == 0 && depth.y == 0 && depth.z == 0;  // as that of the sun
    const float height =
        isParallel ? static_cast<float>(quality.shadowSize) : Screen::height * quality.renderScale;
    // The view spans two units over the height, hence the half: an up row of length 2, a depth of
    // 10 and 1000 pixels give 2 / 10 * 500 = 100 pixels. The lower bound keeps points beside or
    // behind the camera from dividing by zero or giving a negative size.
    return Length({up.x, up.y, up.z}) / std::max(Dot(depth, point), 0.01f) * height / 2;
}

// Who was seen in the last frame and is not in this one can let his joints rest.
void TellSeen(const Ref<ModelAnimator>& animator) {
    static std::vector<Ref<ModelAnimator>> seen;
    static long frame = -1;
    if (frame != Time::Frame()) {
        frame = Time::Frame();
        for (const auto& before : std::exchange(seen, {})) {
            if (before) before->isSeen = false;
        }
    }
    animator->isSeen = true;
    seen.push_back(animator);
}

}  // namespace

void SkinnedMeshRenderer::OnEnabled() {
    if (!animator) animator = object->GetAbove<ModelAnimator>();
    MeshRenderer::OnEnabled();
}

void SkinnedMeshRenderer::DrawPart(DrawList& list, Material& material, DrawList::Range range) {
    // A simpler mesh replaces the full one only when the range spans all corners, since the range
    // of a single part would not fit the corners of another mesh.
    auto& shown = range.count == mesh->CornerCount() ? MeshFor(list.view) : *mesh;
    if (&shown != &*mesh) range = {0, shown.CornerCount()};
    list.AddSkinned(material, shown, range, AddPose(), Middle());
}

// Pictures for the interface, and who is as large as in the lobby, are looked at from near.
Mesh& SkinnedMeshRenderer::MeshFor(const View& view) const {
    if (simpler.empty() || view.isUpsideDown) return *mesh;
    const float pixels = 2 * MeshRenderer::Radius() * PixelsOfUnit(view, Middle());
    const auto& quality = RenderQuality::current;
    if (pixels > Screen::height * quality.renderScale * 0.35f) return *mesh;
    // Three corners for each triangle: 200 pixels with trianglesForPixel at 5 ask for 3000
    // corners. The search starts at the back, with the fewest triangles, and takes the first mesh
    // that has enough; otherwise the full one is drawn.
    const float wanted = pixels * quality.trianglesForPixel * 3;
    const auto has = [&](const auto& other) { return static_cast<float>(other->CornerCount()) >= wanted; };
    const auto found = std::find_if(simpler.rbegin(), simpler.rend(), has);
    return found == simpler.rend() ? *mesh : **found;
}

Vec3 SkinnedMeshRenderer::Middle() const {
    const auto& place = animator ? *animator->object : *object;
    return place.Position() + place.Rotation() * (mesh->middle * place.Scale().x);
}

// Arms and legs may leave the mesh's own ball.
float SkinnedMeshRenderer::Radius() const { return MeshRenderer::Radius() * 1.3f; }

// All views of a round use the same one.
int SkinnedMeshRenderer::AddPose() {
    if (std::exchange(round_, DrawList::Round()) == round_) return pose_;
    if (animator) TellSeen(animator);
    const auto* pose = animator ? animator->CurrentPose() : nullptr;
    const auto& world = pose ? animator->object->ToWorld() : object->ToWorld();
    const auto toWorld = [&](Vec3 way) { return world.x * way.x + world.y * way.y + world.z * way.z; };
    if (pose) FindJoints(*pose);

    std::array<DrawList::Rows, DrawList::mostJoints> rows;
    // Joints beyond mostJoints are not handed over.
    const auto count = std::min(mesh->data.joints.size(), rows.size());
    for (std::size_t i = 0; i < count; ++i) {
        if (!pose || joints_[i] < 0) {
            rows[i] = DrawList::ToRows(world);
            continue;
        }
        const auto& [position, rotation] = (*pose)[joints_[i]];
        const Vec3 scale = pose->local[joints_[i]].scale;
        const auto& from = mesh->data.joints[i].toJoint;
        const auto follow = [&](Vec3 way) { return rotation * (scale * way); };
        // A vertex goes through toJoint into the space of its joint, is scaled, turned and moved
        // there, and then carried into the world. The three axes are directions, so the position
        // and the world's origin are added to the last column alone.
        rows[i] = DrawList::ToRows({toWorld(follow(from.x)), toWorld(follow(from.y)), toWorld(follow(from.z)),
                                    toWorld(follow(from.origin) + position) + world.origin});
    }
    return pose_ = DrawList::AddPose({rows.data(), count});
}

void SkinnedMeshRenderer::FindJoints(const Pose& pose) {
    // Names are looked up again only when the address of the mesh or of the skeleton differs from
    // last time. A missing joint is stored as -1, for which AddPose uses the world matrix alone.
    if (std::exchange(jointsOf_, {mesh.get(), &pose.skeleton}) == jointsOf_) return;
    joints_.clear();
    for (const auto& joint : mesh->data.joints) {
        const auto& all = pose.skeleton.joints;
        const auto found = std::ranges::find(all, joint.name, &Skeleton::Joint::name);
        joints_.push_back(found == all.end() ? -1 : static_cast<int>(found - all.begin()));
    }
}
