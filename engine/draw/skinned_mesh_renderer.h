#pragma once

#include "engine/draw/mesh_renderer.h"

class ModelAnimator;
class Pose;
struct Skeleton;

/// Draws a mesh whose vertices follow the joints of an animated model. They are found by name, so that hats
/// and coats made for one skeleton fit on all; a joint that the model lacks stays at rest.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    Ref<ModelAnimator> animator;  // none: the nearest one here or above
    /// The same mesh with fewer triangles, for when it is small on the screen; the fewest come last. Their
    /// joints are those of the mesh.
    std::vector<Shared<Mesh>> simpler;

    Vec3 Middle() const override;
    float Radius() const override;

private:
    Material::Shape Shape() const override { return Material::Shape::Skinned; }
    void OnEnabled() override;
    void DrawPart(DrawList& list, Material& material, DrawList::Range range) override;
    Mesh& MeshFor(const View& view) const;
    int AddPose();
    void FindJoints(const Pose& pose);

    std::vector<int> joints_;  // of the model, in the order of the mesh's
    std::pair<const Mesh*, const Skeleton*> jointsOf_;
    long round_ = -1;  // of drawing, for which the pose was added
    int pose_ = 0;
};
