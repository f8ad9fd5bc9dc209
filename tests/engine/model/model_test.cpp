/*
 * Packs a model text into a GLB and reads mesh and skeleton from it, first unharmed and then with
 * one part broken at a time.
 */
#include "engine/animation/skeleton.h"
#include "engine/model/mesh_data.h"
#include "tests/glb.h"
#include "tests/temporary_content.h"
#include "tests/world_test.h"

TEST(Model, RejectsWhatItsFileDoesNotHold) {
    const auto sound = ReadContent("../tests/fuzz/model/all");
    const TemporaryContent content;
    // Either of the two readers may be the one that throws.
    const auto read = [&](const std::string& text) {
        content.Write("model.glb", ToGlb(text, AnyGlbData()));
        EXPECT_EQ(ReadContentMesh("model.glb").corners.size(), 3u);
        EXPECT_EQ(LoadSkeleton("model.glb")->clips.at(0).name, "Idle");
    };
    read(sound);
    // On the left is a part of the unharmed text, on the right what takes its place, such as a
    // child named twice or a rotation with one number instead of four.
    for (const auto& [part, broken] : {
             std::pair{R"("children": [1, 2])", R"("children": [0, 2])"},
             {R"("children": [1, 2])", R"("children": [1, 9])"},
             {R"("children": [1, 2])", R"("children": [1, 1, 2])"},
             {R"("rotation": [0, 0, 0, 1])", R"("rotation": [0])"},
             {R"("count": 3, "type": "SCALAR")", R"("count": 300, "type": "SCALAR")"},
             {R"("count": 1, "type": "MAT4")", R"("count": 0, "type": "MAT4")"},
             {R"("byteOffset": 256)", R"("byteOffset": 2000000)"},
             {R"("POSITION": 1)", R"("POSITION": 7)"},
             {R"("indices": 0)", R"("indices": 1)"},
             {R"("input": 3)", R"("input": -1)"},
             {R"("node": 1)", R"("node": 12)"},
         }) {
        auto text = sound;
        // A part that is not in the text makes replace throw outside of EXPECT_THROW, so an
        // outdated entry fails the test instead of passing unnoticed.
        text.replace(text.find(part), std::string_view(part).size(), broken);
        EXPECT_THROW(read(text), std::exception) << broken;
    }
    for (const auto* folder : {"", "."}) {
        EXPECT_THROW(ReadContent(folder), std::runtime_error);
        EXPECT_THROW(LoadSkeleton(folder), std::runtime_error);
    }
}
