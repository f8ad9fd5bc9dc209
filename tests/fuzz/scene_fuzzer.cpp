#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "tests/fuzz/fuzzer.h"

// The text is the scene; it may build on the templates of the game.
void Fuzz(const std::string& text) {
    WriteFuzzed("fuzzed.scene", text);
    try {
        BuildFromFile("fuzzed.scene", World::Scene());
    } catch (const std::exception&) {
    }
    World::Empty(World::Scene());
    World::DestroyDoomed();
}
