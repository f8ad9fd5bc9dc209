/*
 * Builds the shaders in content/shaders in their variants, writes the vertex and fragment source
 * of each to a temporary folder and lets glslangValidator judge them together. The variants pair
 * the words found at the head of a shader with a fixed list of shapes.
 */
#include <filesystem>
#include <fstream>

#include "engine/data/text.h"
#include "engine/draw/program.h"
#include "tests/temporary_folder.h"
#include "tests/world_test.h"

namespace {

// The words in capitals at the head of a shader are its switches.
std::vector<std::string> SwitchesOf(const std::filesystem::path& file) {
    // The empty word stands for the shader with no switch on, so a file without switches still
    // gives four programs.
    std::vector<std::string> found{""};
    std::ifstream text(file);
    for (std::string line; std::getline(text, line) && line.starts_with("//");) {
        // Digits and underscores become blanks as well, so SOFT_EDGE2 would be found as SOFT and
        // EDGE.
        std::ranges::replace_if(
            line, [](char letter) { return !std::isupper(static_cast<unsigned char>(letter)); }, ' ');
        for (const auto word : Split(line, ' ')) {
            if (word.size() > 2) found.emplace_back(word);
        }
    }
    return found;
}

// Drivers forgive much that a phone does not.
TEST(Shaders, KeepToThePhonesDialect) {
    const TemporaryFolder temporary;
    const std::filesystem::path folder = temporary.path;
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/shaders")) {
        if (file.path().filename() == "frame.glsl") continue;
        for (const auto& word : SwitchesOf(file.path())) {
            for (const std::string shape : {"", " SKINNED", " QUADS", " SHADED"}) {
                if (word == "SKINNED" || word == "QUADS") continue;
                const Program program(file.path().filename(), word + shape);
                const auto name = (folder / std::to_string(++count)).string();
                std::ofstream(name + ".vert") << program.Source(Program::Stage::Vertex, true);
                std::ofstream(name + ".frag") << program.Source(Program::Stage::Fragment, true);
            }
        }
    }
    EXPECT_GT(count, 10);
    // The shell hands back the validator's exit status, so one bad source fails the test and the
    // mistakes are shown.
    const auto command = "cd " + folder.string() + " && glslangValidator *.vert *.frag > mistakes";
    EXPECT_EQ(std::system(command.c_str()), 0) << std::ifstream(folder / "mistakes").rdbuf();
}

}  // namespace
