/*
 * Builds a scene from the text and then empties the world. Both templates are written beforehand,
 * so that the text can name either one.
 */
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "tests/fuzz/everything.h"
#include "tests/fuzz/fuzzer.h"

class Fuzzed : public Component {
public:
    Everything value;
    Ref<Object> object;
    std::vector<Ref<Fuzzed>> others;
    Event<int> happened;
    void Take(int) {}
    void Choose(Mood) {}
};
COMPONENT(Fuzzed, value, object, others, happened, Take, Choose)

// The text is a scene. It may build on a template, and on itself.
void Fuzz(const std::string& text) {
    WriteFuzzed("Button.prefab",
                "Button:\n  Fuzzed\n  Label:\n    Fuzzed  others = [Button], happened = Take(2)\n");
    WriteFuzzed("Self.prefab", text);
    Try([] { BuildFromFile("Self.prefab", World::Scene()); });
    // This stands outside Try, so what a text had built before it failed is removed, too, and does
    // not pile up for the next one.
    World::Empty(World::Scene());
    World::DestroyDoomed();
}
