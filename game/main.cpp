// The game.
//     boltyard                            in a window
//     boltyard --no-window                the same without drawing
//     boltyard --scene scenes/Trial.scene --size 1024x768
//     boltyard --quality 1                the cheapest drawing is 0, the best 3
//     boltyard --storage /tmp/player2     remembers things there; a second run is another player by itself
//     boltyard --phone                    with the graphics of phones
//     boltyard --package out/content      with content as phones have it, made by tools/package
//     boltyard --picture lobby.png --frames 90     writes what the window shows after so many frames, and
//     ends

#include <SDL_main.h>
#include <SDL_messagebox.h>
#include <sys/stat.h>

#include <csignal>
#include <fstream>
#include <iostream>

#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/device/content_package.h"
#include "engine/device/device.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_target.h"
#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "engine/sound/audio_device.h"
#include "engine/storage/preferences.h"
#include "game/core/localize_system.h"
#include "game/texts/loading_ui_text.h"

namespace {

struct Options {
    std::string scene = "scenes/Start.scene";
    std::string picture;
    std::string storage;
    std::string package = Device::Platform() == DevicePlatform::Desktop ? "" : "content";
    int width = 1280, height = 720;
    int frames = 60;
    bool hasWindow = true;
};

Options Read(const std::vector<std::string>& arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const auto next = [&]() -> const std::string& {
            if (++i == arguments.size()) throw std::runtime_error(arguments.back() + " wants a value");
            return arguments[i];
        };
        if (arguments[i] == "--no-window") {
            options.hasWindow = false;
        } else if (arguments[i] == "--phone") {
            Window::prefersPhoneDialect = true;
        } else if (arguments[i] == "--scene") {
            options.scene = next();
        } else if (arguments[i] == "--size") {
            if (std::sscanf(next().c_str(), "%dx%d", &options.width, &options.height) != 2)
                throw std::runtime_error("a size looks like 1280x720");
        } else if (arguments[i] == "--picture") {
            options.picture = next();
        } else if (arguments[i] == "--quality") {
            RenderQuality::current = RenderQuality::levels[std::clamp(std::stoi(next()), 0, 3)];
        } else if (arguments[i] == "--storage") {
            options.storage = next();
        } else if (arguments[i] == "--package") {
            options.package = next();
        } else if (arguments[i] == "--frames") {
            options.frames = std::stoi(next());
        } else {
            throw std::runtime_error("unknown argument " + arguments[i]);
        }
    }
    return options;
}

/// Saves before it ends, as when the window is closed. Who asks a second time does not want to wait.
void QuitOnSignals() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        std::signal(signal, [](int number) {
            std::signal(number, SIG_DFL);
            Application::Quit();
        });
    }
}

void WritePicture(const Options& options) {
    for (int i = 0; i < options.frames; ++i) {
        Window::ReadEvents();
        Application::RunFrame(1 / 60.f);
    }
    std::ofstream(options.picture, std::ios::binary) << RenderTarget::ReadWindow().ToPng();
}

}  // namespace

int main(int count, char** arguments) try {
    Device::KeepLittleMemory();
    umask(077);  // what the game keeps is nobody else's business
    const auto options = Read({arguments + 1, arguments + count});
    Preferences::Open(options.storage.empty() ? Device::DataFolder("Boltyard") : options.storage);
    LogToFile(Preferences::Folder() + "/log.txt");
    if (!options.package.empty()) ContentPackage::Open(options.package, Preferences::Folder());
    if (!ContentPackage::HasRoom()) {  // not even for the first screen
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Boltyard",
                                 LocalizeSystem::GetText(StringKey::Device_lacks_room).c_str(), nullptr);
        return 1;
    }
    if (options.hasWindow) {
        Window::Open("Boltyard", options.width, options.height);
        AudioDevice::Open();
    }
    if (options.scene != Options().scene)
        LocalizeSystem::ReadContentSheets();  // no start scene will load them
    Scene::Load(options.scene);
    if (options.picture.empty()) {
        QuitOnSignals();
        Application::Run();
    } else {
        WritePicture(options);
    }
    Application::Close();
    AudioDevice::Close();
    Window::Close();
    // Else the next start would find all variables as they are now.
    if (Device::Platform() == DevicePlatform::Android) std::_Exit(0);
    return 0;  // a phone calls it by another name, which needs this
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
