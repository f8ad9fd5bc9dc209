// Writes pictures of all pages of the gallery, in three languages and on three screens: gallery_pictures
// out/gallery

#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/text.h"
#include "engine/draw/render_target.h"
#include "engine/draw/window.h"
#include "engine/object/world.h"
#include "game/devtools/gallery.h"

namespace {

void RunFrames(int count) {
    while (count--) {
        Window::ReadEvents();
        Application::RunFrame(0.1f);
    }
}

void WritePages(Gallery& gallery, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    // The index goes to SetLanguage and also picks the name of the file, so the order has to match
    // the gallery's. The first page in the first language becomes 1-english.png.
    constexpr const char* languages[] = {"english", "vietnamese", "thai"};
    for (int page = 0; page < gallery.PageCount(); ++page) {
        gallery.SetPage(page);
        for (int language = 0; language < 3; ++language) {
            gallery.SetLanguage(language);
            RunFrames(12);  // until all have come to rest
            const auto name = Join(std::to_string(page + 1), "-", languages[language], ".png");
            std::ofstream(folder / name, std::ios::binary) << RenderTarget::ReadWindow().ToPng();
        }
    }
}

}  // namespace

int main(int count, char** arguments) try {
    const std::filesystem::path folder = count > 1 ? arguments[1] : "out/gallery";
    // Each screen gets a window and a scene of its own, and a folder such as 1920x1080. One frame
    // runs before the gallery is looked up, and the window closes before the next one opens.
    for (const auto& [width, height] : {std::pair(1920, 1080), {1024, 768}, {2400, 1080}}) {
        Window::Open("Gallery", width, height);
        Scene::Load("scenes/Gallery.scene");
        RunFrames(1);
        WritePages(*World::Scene().GetBelow<Gallery>(),
                   folder / Join(std::to_string(width), "x", std::to_string(height)));
        Window::Close();
    }
} catch (const std::exception& error) {
    // Whatever is thrown on the way ends the program with 1; pictures written until then stay.
    std::cerr << error.what() << '\n';
    return 1;
}
