/*
 * Measures a frame with ten animated heroes and 150 boxes. One frame runs with the real driver
 * before Gpu::Stub, so that first-time work is not left to the timed loop. The loop then repeats
 * the same step of 0.02 seconds.
 */
#include <benchmark/benchmark.h>

#include "bench/daylight.h"
#include "engine/animation/model_animator.h"
#include "engine/application.h"
#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/draw/window.h"
#include "engine/object/world.h"

namespace {

// Only what the program does itself: the driver takes the calls and does nothing.
void FrameWith10HeroesAnd150Objects(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open("benchmark", 1280, 720);
    AddEyeAndSun({0, 3, -12});
    for (int i = 0; i < 10; ++i) {
        const auto hero = Object::Create("Hero");
        // The hero stays inactive until model, controller and mesh are set, so that it does not
        // start with half of them.
        hero->SetActive(false);
        hero->SetLocalPosition({static_cast<float>(i) - 5, 0, 0});
        const auto animator = hero->Add<ModelAnimator>();
        animator->model = "../tests/data/hero.glb";
        animator->controller = "../tests/data/hero.animator";
        hero->Add<SkinnedMeshRenderer>()->mesh = Mesh::Load("../tests/data/hero.glb");
        hero->SetActive(true);
    }
    // Thirty kinds of things, five of each.
    std::vector<Shared<Mesh>> kinds;
    for (int i = 0; i < 30; ++i)
        kinds.push_back(std::make_shared<Mesh>(MeshData::Box({0, 0.5f, 0}, {1, 1, 1})));
    for (int i = 0; i < 150; ++i) {
        const auto thing = Object::Create("Thing");
        // A grid of 15 columns and ten rows: thing 149 gets x = 14 - 7 = 7 and z = 9 * 2 = 18.
        thing->SetLocalPosition({static_cast<float>(i % 15) - 7, 0, static_cast<float>(i / 15) * 2});
        thing->Add<MeshRenderer>()->mesh = kinds[i % kinds.size()];
    }
    Application::RunFrame(0.02f);
    Gpu::Stub();
    for (auto _ : state) Application::RunFrame(0.02f);
    World::Empty(World::Scene());
    Window::Close();
}
BENCHMARK(FrameWith10HeroesAnd150Objects)->Unit(benchmark::kMicrosecond);

}  // namespace
