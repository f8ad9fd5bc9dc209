// Writes what a map looks like in the game: from straight above, so many pixels large, from one place towards
// another one, or as players see it, at all spawn places and 14 patrols or all around one place.
//     map_pictures belfry_square out/maps above 396 396
//     map_pictures belfry_square out/maps card "9 8.5 27" "-7 3.2 2"
//     map_pictures belfry_square out/maps eyes
//     map_pictures belfry_square out/maps eyes "16 0 19"
// A picture from above shows 0.1515 metres a pixel, as the map of a match expects.

#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/animation/model_animator.h"
#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/data/value_text.h"
#include "engine/draw/camera.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/draw/sky.h"
#include "engine/draw/window.h"
#include "engine/object/world.h"
#include "engine/physics/physics.h"
#include "game/data/remote_config_manager.h"

namespace {

constexpr float metresOfPixel = 0.1515f;

Vec3 ReadPoint(const std::string& text) {
    Vec3 point;
    FromText(text, TypeOf<Vec3>(), &point, nullptr);
    return point;
}

// Holds the window, the loaded map and one camera for as long as it lives; each picture only moves
// that camera. The size of the window, given once at the start, is the size of all its pictures.
class Photographer {
public:
    Photographer(std::string map, std::filesystem::path folder, int width, int height)
        : map_(std::move(map)), folder_(std::move(folder)) {
        // An output stream does not create missing folders.
        std::filesystem::create_directories(folder_);
        Window::Open("Map", width, height);
        RenderQuality::current = RenderQuality::levels[3];
        Scene::Load("maps/" + map_ + ".scene");
        Application::RunFrame(0);
        camera_ = Object::Create("Eye")->Add<Camera>();
    }
    ~Photographer() { Window::Close(); }

    void TakeFromAbove(int height) {
        // Half of what the picture covers from top to bottom: 396 pixels give 396 * 0.1515 / 2,
        // about 30 metres.
        camera_->halfHeight = static_cast<float>(height) * metresOfPixel / 2;
        camera_->object->SetPosition({0, 70, 0});
        camera_->object->SetRotation(FromAngles({90, 0, 0}));
        Sky::Current()->hasFog = false;
        Take("above");
    }

    // The two points must differ, or there is no direction to look in.
    void Take(const std::string& name, Vec3 from, Vec3 to, float fieldOfView) {
        camera_->fieldOfView = fieldOfView;
        camera_->object->SetPosition(from);
        camera_->object->SetRotation(Look(to - from));
        Take(name);
    }

    /// Over the shoulders of heroes who stand at the places of the map.
    void TakeEyes() {
        const auto places = World::Scene().Child(0)->Find("Places");
        for (int i = 0; i < 10; ++i) {
            // Five of each side, numbered from 1: i = 7 gives Spawn_Red_3, as 7 % 5 + 1 is 3.
            const auto place = places->Find(Join(i < 5 ? "Spawn_Blue_" : "Spawn_Red_", std::to_string(i % 5 + 1)));
            TakeOver(place->name, place->Position(), place->Forward());
        }
        // Only the odd ones, 1 to 27, which makes 14.
        for (int i = 1; i <= 28; i += 2) {
            const auto place = places->Find("Patrol_" + std::to_string(i));
            const Vec3 at = place->Position();
            // Looks towards the middle of the map. The small addition keeps a place exactly in the
            // middle from giving a direction without length.
            TakeOver(place->name, at, Unit(Vec3{-at.x, 0, -at.z} + Vec3{0.1f, 0, 0}));
        }
    }

    // The name holds x and z in whole metres: "16 0 19" leads to names such as 16_19_north. Two
    // points that round to the same x and z overwrite each other's pictures, even at different
    // heights.
    void TakeAround(Vec3 feet) {
        const std::string name =
            Join(std::to_string(std::lround(feet.x)), "_", std::to_string(std::lround(feet.z)), "_");
        TakeOver(name + "north", feet, {0, 0, 1});
        TakeOver(name + "east", feet, {1, 0, 0});
        TakeOver(name + "south", feet, {0, 0, -1});
        TakeOver(name + "west", feet, {-1, 0, 0});
    }

private:
    /// As the camera of a match hangs behind its hero, who looks a little down.
    void TakeOver(const std::string& name, Vec3 feet, Vec3 forward) {
        const auto hero = Object::Create("Hero");
        // Inactive until model, controller and mesh are set, so that its parts do not become
        // active half filled.
        hero->SetActive(false);
        const auto animator = hero->Add<ModelAnimator>();
        animator->model = "models/characters/gunner_male.glb";
        animator->controller = "models/characters/lobby.animator";
        hero->Add<SkinnedMeshRenderer>()->mesh = Mesh::Load(animator->model);
        hero->SetActive(true);
        hero->SetPosition(feet);
        hero->SetRotation(Look(forward));
        constexpr float toWall = 0.2f;
        // The forward direction has to be level and of length 1; turned by a quarter, {0, 0, 1}
        // gives {1, 0, 0} for the right. The view drops by 0.1 for each metre ahead, nearly 6
        // degrees.
        const Vec3 right{forward.z, 0, -forward.x}, view = Unit(forward - Vec3{0, 0.1f, 0});
        const Vec3 head = feet + Vec3{0, 1.75f, 0};
        // First sideways from the head, then back from the shoulder. Each way ends early at a
        // wall, so the eye stays on the hero's side of it.
        const Vec3 shoulder = head + right * Reach(head, right, 0.9f, toWall);
        const Vec3 eye = shoulder - view * Reach(shoulder, view * -1, 4.6f, toWall);
        Take(name, eye, eye + view, 52);
        // Gone at once, so that this hero does not stand in the next picture.
        hero->DestroyNow();
    }

    // How far one can go before something is in the way, at most the given length. A sphere
    // instead of a ray keeps the eye its radius away from walls it passes closely.
    static float Reach(Vec3 from, Vec3 way, float length, float toWall) {
        const Hit wall = Physics::CastSphere(from, toWall, way, length);
        return wall ? wall.distance : length;
    }

    void Take(const std::string& name) {
        // The camera has just been moved, and the window shows the new view only after frames have
        // run.
        for (int i = 0; i < 3; ++i) {
            Window::ReadEvents();
            Application::RunFrame(1 / 60.f);
        }
        std::ofstream(folder_ / Join(map_, "_", name, ".png"), std::ios::binary)
            << RenderTarget::ReadWindow().ToPng();
    }

    const std::string map_;
    const std::filesystem::path folder_;
    Ref<Camera> camera_;
};

}  // namespace

// The try covers the whole body, so a missing argument, a number that cannot be read and a failed
// load that throws all end in a message and the exit code 1.
int main(int count, char** arguments) try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.size() < 3) throw std::runtime_error("usage: see the head of map_pictures.cpp");
    RemoteConfigManager::Config =
        RemoteConfigManager::ReadConfig(ReadContent("tables/remote_config.json"), "");
    if (words[2] == "above") {
        const int height = std::stoi(words.at(4));
        Photographer(words[0], words[1], std::stoi(words.at(3)), height).TakeFromAbove(height);
    } else if (words[2] == "eyes") {
        Photographer photographer(words[0], words[1], 1280, 720);
        // Without points the loop below has nothing to do; with points, only those are taken.
        if (words.size() == 3) photographer.TakeEyes();
        for (size_t i = 3; i < words.size(); ++i) photographer.TakeAround(ReadPoint(words[i]));
    } else {
        // The photographer lives until the end of this statement, so the window closes after the
        // picture is written.
        Photographer(words[0], words[1], 1440, 1080)
            .Take(words[2], ReadPoint(words.at(3)), ReadPoint(words.at(4)), 45);
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
