#pragma once

#include "engine/physics/collider.h"

/// Gives one tree of objects the boxes, balls and capsules that another one of the same shape has.
class CopyCollider : public Component {
public:
    void CopyColliders();
    void ClearTargetColliders();

    Ref<Object> sourceRoot;
    Ref<Object> targetRoot;

private:
    template <class Shape>
    void Copy(void (*copyShape)(Shape& to, const Shape& from));
    Ref<Object> FindCounterpart(const Object& source) const;
};
