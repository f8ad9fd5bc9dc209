#pragma once

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/canvas/canvas.h"
#include "engine/data/text.h"
#include "engine/input/raw_event.h"
#include "engine/input/touches.h"
#include "engine/object/world.h"

/// Plays as a person does: looks for what is on the screen and puts fingers on it.
///     player.Tap("ConfirmPopup/Confirm");
/// A control is known by its name, after the names of some objects that it lies in; of several the last one
/// in the tree counts. A test fails when a control is not there or something covers it.
class Player {
public:
    ~Player() {
        for (const auto& touch : std::vector(Touches::All())) {
            if (!touch.isLifted) Lift(static_cast<int>(touch.finger));
        }
    }

    void Tap(std::string_view control) {
        Press(control);
        Lift();
    }

    // One finger: down on a control, on by some pixels, up. Several may be down at the same time.
    void Press(std::string_view control, int finger = 0) {
        const auto object = Find(control);
        if (!object) {
            ADD_FAILURE() << control << " is not on the screen";
            return;
        }
        places_[finger] = object->Get<RectTransform>()->ScreenRect().Center();
        const auto touched = Canvas::ObjectAt(places_[finger]);
        EXPECT_TRUE(touched && touched->IsIn(*object))
            << control << " lies below " << (touched ? touched->Path() : "nothing that takes touches");
        Do({.kind = RawEvent::Kind::FingerDown, .position = places_[finger], .finger = finger});
    }
    void Move(Vec2 way, int finger = 0) {
        places_[finger] = {places_[finger].x + way.x, places_[finger].y + way.y};
        Do({.kind = RawEvent::Kind::FingerMoved, .position = places_[finger], .finger = finger});
    }
    void Lift(int finger = 0) {
        Do({.kind = RawEvent::Kind::FingerUp, .position = places_[finger], .finger = finger});
    }

    void Type(std::string text) { Do({.kind = RawEvent::Kind::Text, .text = std::move(text)}); }
    void PressKey(int key) { Do({.kind = RawEvent::Kind::KeyDown, .key = key}); }

    /// None when it is not there or not active.
    static Ref<Object> Find(std::string_view control) {
        const auto found = FindAll(control);
        return found.empty() ? nullptr : found.back();
    }
    static std::vector<Ref<Object>> FindAll(std::string_view control) {
        std::vector<Ref<Object>> found;
        for (const auto* top : {&World::Scene(), &World::Kept()}) FindBelow(*top, Split(control, '/'), found);
        return found;
    }

private:
    static void Do(RawEvent event) {
        rawEvents.push_back(std::move(event));
        Application::RunFrame(1 / 60.0f);
    }

    static void FindBelow(const Object& top, const std::vector<std::string_view>& names,
                          std::vector<Ref<Object>>& found) {
        top.ForEachChild([&](Object& object) {
            if (!object.IsActive()) return;
            if (Fits(object, names)) found.push_back(&object);
            FindBelow(object, names, found);
        });
    }

    static bool Fits(Object& object, std::vector<std::string_view> names) {
        if (!IsCalled(object, names.back())) return false;
        for (Ref<Object> above = &object; above && !names.empty(); above = above->Parent()) {
            if (IsCalled(*above, names.back())) names.pop_back();
        }
        return names.empty();
    }

    static bool IsCalled(const Object& object, std::string_view name) {
        return object.name == name || object.name == std::string(name) + " copy";
    }

    Vec2 places_[10];
};
