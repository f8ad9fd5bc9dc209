/*
 * Draws the scene and the canvases once more when the key is pressed, reads the window back and
 * stores it as a numbered PNG.
 */
#include "game/devtools/save_screenshot.h"

#include "engine/canvas/canvas_drawing.h"
#include "engine/draw/camera.h"
#include "engine/input/raw_event.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"

COMPONENT(SaveScreenshot, fileNamePrefix)

namespace {

// Anew, as the window holds nothing certain once it has shown a frame.
Picture DrawScreen() {
    RenderTarget::UseWindow();
    ClearTarget({0, 0, 0, 1});
    Camera::DrawAll();
    // Chosen again, so that canvases and reading use the window whatever target the cameras drew
    // to.
    RenderTarget::UseWindow();
    DrawCanvases();
    return RenderTarget::ReadWindow();
}

}  // namespace

void SaveScreenshot::Update() {
    const bool isPressed = std::ranges::any_of(rawEvents, [](const RawEvent& event) {
        // Repeats are left out, so holding the key gives one picture.
        return event.kind == RawEvent::Kind::KeyDown && event.key == 'c' && !event.isRepeated;
    });
    if (!isPressed || !Gpu::IsThere()) return;
    // The counter starts at 0 with each new component, so names come again in a later run.
    const auto name = fileNamePrefix + std::to_string(counter++) + ".png";
    ReplaceFile(Preferences::Folder() + "/" + name, DrawScreen().ToPng());
}
