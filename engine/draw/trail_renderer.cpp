#include "engine/draw/trail_renderer.h"

#include "engine/time/time.h"

COMPONENT(TrailRenderer, seconds, leastStep, isDrawing, Clear)

void TrailRenderer::Clear() {
    points.clear();
    times_.clear();
}

void TrailRenderer::OnEnabled() {
    LineRenderer::OnEnabled();
    Clear();
}

// The newest point moves with the object until it is far enough from the one before.
void TrailRenderer::LateUpdate() {
    while (!times_.empty() && times_.back() < Time::Now() - seconds) {
        times_.pop_back();
        points.pop_back();
    }
    if (!isDrawing) return;
    const Vec3 here = object->Position();
    const bool isNew = points.size() < 2 || Length(here - points[1]) >= leastStep;
    if (isNew) {
        points.insert(points.begin(), here);
        times_.insert(times_.begin(), Time::Now());
    } else {
        points[0] = here;
        times_[0] = Time::Now();
    }
}
