#include "engine/animation/skeleton.h"
#include "engine/model/mesh_data.h"
#include "tests/fuzz/fuzzer.h"
#include "tests/glb.h"

// The text is what a model says of its data.
void Fuzz(const std::string& text) {
    static const auto data = AnyGlbData();
    WriteFuzzed("fuzzed.glb", ToGlb(text, data));
    Try([] { ReadContentMesh("fuzzed.glb"); });
    Try([] { ReadPlaces(contentFolder + "/fuzzed.glb"); });
    Try([] { LoadSkeleton("fuzzed.glb"); });
}
