/*
 * Times laying out a canvas and looking up the object at a point. Both benchmarks build the same
 * crowded LargeScreen before the timed loop. Its destructor empties the scene afterwards, so the
 * next benchmark does not start among the old objects.
 */
#include <benchmark/benchmark.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/list_layout.h"
#include "engine/object/world.h"

class Spot : public Graphic {
    void Draw(CanvasPainter&) const override {}
};
COMPONENT(Spot)

namespace {

Ref<RectTransform> Add(const Ref<Object>& parent) {
    const auto rect = Object::Create("rect", parent)->Add<RectTransform>();
    rect->object->Add<Spot>();
    return rect;
}

// A large screen: 20 lists of 20 rows in their layouts, 400 rectangles.
struct LargeScreen {
    LargeScreen() {
        const auto canvas = Object::Create("canvas");
        canvas->Add<Canvas>();
        for (int i = 0; i < 20; ++i) {
            const auto list = Add(canvas);
            // Anchors at opposite corners tie each list to the whole canvas, so the 20 lists
            // overlap instead of standing side by side.
            list->anchorMin = {0, 0};
            list->anchorMax = {1, 1};
            list->object->Add<ListLayout>()->spacing = 8;
            for (int j = 0; j < 20; ++j) Add(list->object);
        }
    }
    ~LargeScreen() { World::Empty(World::Scene()); }
};

void Canvas_LayOut(benchmark::State& state) {
    const LargeScreen screen;
    for (auto _ : state) Canvas::LayOutAll();
}

void Canvas_FindTouched(benchmark::State& state) {
    const LargeScreen screen;
    for (auto _ : state) benchmark::DoNotOptimize(Canvas::ObjectAt({960, 540}));
}

}  // namespace

BENCHMARK(Canvas_LayOut)->Unit(benchmark::kMicrosecond);
BENCHMARK(Canvas_FindTouched)->Unit(benchmark::kMicrosecond);
