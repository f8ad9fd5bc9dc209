#include <benchmark/benchmark.h>

#include "engine/object/world.h"
#include "game/weapons/smooth_weapon_trail.h"

namespace {

// All that a trail costs in a frame, with a blade that is so fast that each frame begins a new segment.
void FrameOfAWeaponTrail(benchmark::State& state) {
    const auto blade = Object::Create("Blade");
    blade->SetActive(false);
    const auto trail = blade->Add<SmoothWeaponTrail>();
    trail->material = Share<Material>();
    trail->disabledByDefault = false;
    for (const float height : {0.06f, 0.49f}) {
        trail->nodes.push_back(Object::Create("Node", blade));
        trail->nodes.back()->SetLocalPosition({0, height, 0});
    }
    blade->SetActive(true);
    DrawList list;
    float angle = 0;
    for (auto _ : state) {
        blade->SetRotation(FromAngles({0, 0, angle += 20}));
        World::Update();
        World::LateUpdate();
        DrawList::Clear();
        list.Begin({});
        trail->Draw(list);
    }
    World::Empty(World::Scene());
}
BENCHMARK(FrameOfAWeaponTrail)->Unit(benchmark::kMicrosecond);

}  // namespace
