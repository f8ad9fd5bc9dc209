/*
 * Times laying out and drawing a crowded interface, once with moving parts and changing texts and
 * once with nothing changed, so the two can be compared. FullScreen builds the scene, draws it
 * once with the real driver and then calls Gpu::Stub, so the loops start from a screen already
 * drawn. Its destructor empties the scene before it closes the window.
 */
#include <benchmark/benchmark.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_drawing.h"
#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/draw/window.h"
#include "engine/object/world.h"

namespace {

// A very full screen: 300 shapes with rim, lip and shadow, 60 texts, 40 pictures.
class FullScreen {
public:
    FullScreen() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Window::Open("benchmark", 1920, 1080);
        canvas_->Add<Canvas>();
        for (int i = 0; i < 300; ++i) {
            const auto shape = Add<Shape>(i);
            shape->paint.rim = shape->paint.lip = {1, 1, 0};
            shape->radius = 12;
            shape->rim = shape->lip = 4;
            shape->shadow = {8, 10, {0, 0, 0, 0.3f}};
        }
        for (int i = 0; i < 60; ++i) {
            const auto text = Add<Text>(i);
            text->text = "A button " + std::to_string(i);
            texts.push_back(text);
        }
        const char* pictures[] = {"gold", "gems", "bag",  "mail", "shop",
                                  "chat", "gear", "heal", "rank", "ring"};
        for (int i = 0; i < 40; ++i)
            Add<Image>(i)->sprite = Texture::Load(std::string("pictures/icons/") + pictures[i % 10] + ".png");
        Canvas::LayOutAll();
        DrawCanvases();
        Gpu::Stub();
    }
    ~FullScreen() {
        World::Empty(World::Scene());
        Window::Close();
    }

    void MoveAll(float by) {
        for (auto& rect : rects_) rect->anchoredPosition.x += by;
    }

    std::vector<Ref<Text>> texts;

private:
    // Places parts in rows of 20. Number 299 lands at x = 19 * 90 - 850 = 860 and y = 14 * 60 -
    // 450 = 390. Each kind counts from 0, so texts and pictures share the places of the first
    // shapes.
    template <class T>
    Ref<T> Add(int number) {
        const auto rect = Object::Create("part", canvas_)->Add<RectTransform>();
        rect->anchoredPosition = {static_cast<float>(number % 20) * 90 - 850,
                                  static_cast<float>(number / 20) * 60 - 450};
        rects_.push_back(rect);
        return rect->object->Add<T>();
    }

    Ref<Object> canvas_ = Object::Create("canvas");
    std::vector<Ref<RectTransform>> rects_;
};

void Interface_AllChanges(benchmark::State& state) {
    FullScreen screen;
    for (int frame = 0; auto _ : state) {
        // Odd frames move by 10 and even ones back, so the parts do not drift away however long
        // the loop runs.
        screen.MoveAll(++frame % 2 ? 10 : -10);
        // The first letter goes on by one each frame, from Z back to A, so it differs from the one
        // drawn before.
        for (const auto& text : screen.texts) text->text[0] = static_cast<char>('A' + frame % 26);
        Canvas::LayOutAll();
        DrawCanvases();
    }
}

void Interface_NothingChanges(benchmark::State& state) {
    FullScreen screen;
    for (auto _ : state) {
        Canvas::LayOutAll();
        DrawCanvases();
    }
}

}  // namespace

BENCHMARK(Interface_AllChanges)->Unit(benchmark::kMicrosecond);
BENCHMARK(Interface_NothingChanges)->Unit(benchmark::kMicrosecond);
