/*
 * Opens a scene written as text in a temporary content folder and runs one frame, so that a test
 * finds its canvas ready.
 */
#pragma once

#include "engine/canvas/canvas.h"
#include "engine/content/scene.h"
#include "engine/draw/screen.h"
#include "tests/temporary_content.h"
#include "tests/world_test.h"

/// Shows a scene on a screen of any size.
class CanvasTest : public WorldTest {
protected:
    // The size of the screen is static and would otherwise carry over to the next test.
    ~CanvasTest() override { SetScreen(1920, 1080); }

    static void SetScreen(float width, float height) {
        Screen::width = width;
        Screen::height = height;
    }

    void Open(const std::string& sceneText) {
        content.Write("Test.scene", sceneText);
        Scene::Load("Test.scene");
        RunFrames(1);
    }

    template <class T = RectTransform>
    static Ref<T> Find(std::string_view path) {
        return World::Scene().Find(path)->Get<T>();
    }

    TemporaryContent content;
};
