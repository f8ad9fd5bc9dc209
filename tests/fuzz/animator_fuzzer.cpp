/*
 * Plays a model with the text as its controller for three steps of 0.3, so 0.9 in all. No
 * exception is caught here, so one that gets out ends the run.
 */
#include "engine/animation/model_animator.h"
#include "engine/object/world.h"
#include "engine/time/time.h"
#include "tests/fuzz/fuzzer.h"

// The text is the controller of a model that then moves a little.
void Fuzz(const std::string& text) {
    static const auto skeleton = [] {
        WriteFuzzed("gunner.glb", ReadContent("../tests/data/gunner.glb"));
        return LoadSkeleton("gunner.glb");
    }();
    WriteFuzzed("fuzzed.animator", text);
    const auto object = Object::Create("model");
    // Inactive while its fields are set, so that it starts with both file names in place.
    object->SetActive(false);
    const auto animator = object->Add<ModelAnimator>();
    animator->model = "gunner.glb";
    animator->controller = "fuzzed.animator";
    object->SetActive(true);
    for (int i = 0; i < 3; ++i) {
        Time::Advance(0.3f);
        World::Update();
        World::LateUpdate();
    }
    object->DestroyNow();
}
