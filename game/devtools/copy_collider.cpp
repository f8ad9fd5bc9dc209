/*
 * Adds the colliders of one tree to the objects at the same paths in another. CopyColliders runs
 * Copy once for each shape; Copy goes through the source tree, and FindCounterpart turns each
 * object's place into a path to look up below the target.
 */
#include "game/devtools/copy_collider.h"

COMPONENT(CopyCollider, sourceRoot, targetRoot, CopyColliders, ClearTargetColliders)

void CopyCollider::CopyColliders() {
    if (!sourceRoot || !targetRoot) return;
    Copy<BoxCollider>([](auto& to, const auto& from) { to.center = from.center, to.size = from.size; });
    Copy<SphereCollider>(
        [](auto& to, const auto& from) { to.center = from.center, to.radius = from.radius; });
    Copy<CapsuleCollider>([](auto& to, const auto& from) {
        to.center = from.center, to.radius = from.radius, to.height = from.height;
    });
}

template <class Shape>
void CopyCollider::Copy(void (*copyShape)(Shape& to, const Shape& from)) {
    for (const auto& source : sourceRoot->GetAllBelow<Shape>()) {
        // Sources that are switched off are passed over, as are those without an object at the
        // same path.
        const auto counterpart = source->object->IsActive() ? FindCounterpart(*source->object) : nullptr;
        if (!counterpart) continue;
        const auto copy = counterpart->template Add<Shape>();
        copyShape(*copy, *source);
        copy->layer = source->layer;
        // Comes last, when measures and layer are in place.
        copy->Reshape();
    }
}

Ref<Object> CopyCollider::FindCounterpart(const Object& source) const {
    // The root needs its own answer: the loop below starts at the parent and would never meet
    // sourceRoot.
    if (sourceRoot == &source) return targetRoot;
    std::string path = source.name;
    // Built from the bottom up, without the root's name: Hand in Arm below the root gives
    // "Arm/Hand".
    for (auto above = source.Parent(); above != sourceRoot; above = above->Parent())
        path = above->name + "/" + path;
    return targetRoot->Find(path);
}

// An object keeps its components, so they are switched off for good.
void CopyCollider::ClearTargetColliders() {
    if (!targetRoot) return;
    for (const auto& collider : targetRoot->GetAllBelow<Collider>()) {
        if (collider->object->IsActive()) collider->SetEnabled(false);
    }
}
