/*
 * Drives a scroll view, a carousel and a slider with simulated fingers and raw events, and checks
 * where they come to rest and what they report. Player or rawEvents give the input, RunFrames lets
 * time pass for gliding and coming back, and listeners write what they hear into local variables.
 * The steps of a test build on each other, as place, speed and value carry over, so their order
 * matters.
 */
#include "engine/canvas/scroll_view.h"

#include "engine/canvas/button.h"
#include "engine/canvas/carousel.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/slider.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/player.h"

// Draws nothing, but gives touches something to hit.
class Surface : public Graphic {
    void Draw(CanvasPainter&) const override {}
};
COMPONENT(Surface)

class ScrollViewTest : public CanvasTest {
protected:
    Player player;
};

TEST_F(ScrollViewTest, FollowsTheFingerAndComesBack) {
    Open(R"(
Interface:
    Canvas
    View:
        RectTransform  size = 400 500
        Surface
        Mask
        ScrollView  content = Content
        Content:
            RectTransform  anchorMin = 0 1, anchorMax = 1 1, pivot = 0.5 1, size = 0 2000
            Surface
            Button
)");
    const auto view = Find<ScrollView>("Interface/View");
    int taps = 0;
    Find<Button>("Interface/View/Content")->click.Add({view, [&] { ++taps; }});
    // A reference, so it shows the current place in every check below.
    const float& y = view->content->anchoredPosition.y;
    EXPECT_EQ(view->Position().y, 1);

    player.Press("View");
    player.Move({0, 300});
    EXPECT_EQ(y, 300);
    // The content is 2000 high in a view of 500, so 1500 can be scrolled: 1 - 300 / 1500 = 0.8.
    // The top is 1 and the end 0.
    EXPECT_EQ(view->Position().y, 0.8f);
    player.Lift();
    RunFrames(10, 0.02f);
    EXPECT_GT(y, 350) << "it glides on";
    const float place = y;
    player.Tap("View");
    RunFrames(10, 0.02f);
    EXPECT_NEAR(y, place, 10) << "a finger stops it";
    // The tap that stopped the list must not press the button under it. The next tap, on a resting
    // list, does.
    EXPECT_EQ(taps, 0);
    player.Tap("View");
    EXPECT_EQ(taps, 1);

    player.Press("View");
    player.Move({0, 200});
    player.Lift();
    RunFrames(2, 0.02f);
    EXPECT_GT(view->velocity.y, 0);
    // Whoever sets the place during a glide also ends it, or the old speed would carry a new list
    // away.
    view->content->anchoredPosition = {};
    RunFrames(10, 0.02f);
    EXPECT_EQ(y, 0) << "another list stands still";

    // Beyond its upper end the content returns over several frames instead of jumping.
    view->content->anchoredPosition.y = -194;
    RunFrames(1, 0.02f);
    EXPECT_LT(y, -100);
    RunFrames(50, 0.02f);
    EXPECT_NEAR(y, 0, 0.001f);

    player.Press("View");
    player.Move({0, -400});
    EXPECT_LT(y, 0);
    EXPECT_GT(y, -250) << "it resists";
    player.Lift();

    rawEvents.push_back({.kind = RawEvent::Kind::MouseMoved, .position = {960, 540}});
    // For the wheel the position holds how far it turned, so the move before it puts the mouse
    // over the view. The long turn stops at the end of the content.
    rawEvents.push_back({.kind = RawEvent::Kind::MouseWheel, .position = {0, -100}});
    RunFrames(1, 0.02f);
    EXPECT_EQ(view->Position().y, 0);
}

TEST_F(ScrollViewTest, CarouselsRestOnAChild) {
    Open(R"(
Interface:
    Canvas
    Carousel:
        RectTransform  size = 900 300
        Surface
        Carousel
        A:
            RectTransform
        B:
            RectTransform
        C:
            RectTransform
)");
    const auto carousel = Find<Carousel>("Interface/Carousel");
    std::string events;
    carousel->focusChanged.Add(
        {carousel, [&](int child) { events += "focus " + std::to_string(child) + ", "; }});
    carousel->stopped.Add({carousel, [&](int child) { events += "stop " + std::to_string(child) + ", "; }});

    // Turning back from A goes round to C, which has index 2.
    carousel->Turn(-1);
    EXPECT_TRUE(carousel->IsMoving());
    RunFrames(100, 0.02f);
    EXPECT_EQ(std::exchange(events, {}), "focus 2, stop 2, ");
    EXPECT_EQ(Find("Interface/Carousel/C")->anchoredPosition.x, 0);
    EXPECT_EQ(Find("Interface/Carousel/A")->anchoredPosition.x, 300);

    player.Press("Carousel");
    // The neighbours are 300 apart, so 200 is past the middle between C and A.
    player.Move({-200, 0});
    EXPECT_TRUE(carousel->IsMoving());
    player.Lift();
    RunFrames(100, 0.02f);
    EXPECT_EQ(std::exchange(events, {}), "focus 0, stop 0, ");

    player.Press("Carousel");
    player.Move({-90, 0});
    RunFrames(30, 0.02f);
    player.Lift();
    RunFrames(100, 0.02f);
    // 90 is less than half of 300, and the 30 frames of rest take away the speed, so A comes back.
    // The focus never changed, hence no focus event.
    EXPECT_EQ(events, "stop 0, ") << "a finger that rests is no flick";
}

TEST_F(ScrollViewTest, SlidersClampAndTellOnlyOfChanges) {
    Open(R"(
Interface:
    Canvas
    Slider:
        RectTransform  size = 400 100
        Surface
        Slider  value = 0.5, fill = Fill, handle = Handle
        Fill:
            RectTransform  anchorMin = 0 0, anchorMax = 1 1, size = 0 0
        Handle:
            RectTransform
)");
    const auto slider = Find<Slider>("Interface/Slider");
    std::vector<float> told;
    slider->changed.Add({slider, [&](float value) { told.push_back(value); }});
    EXPECT_EQ(Find("Interface/Slider/Fill")->LocalRect().width, 200);

    slider->SetValue(3);
    slider->SetValue(1);
    slider->SetValueSilently(0);
    // 3 is clamped to 1 and told, the second call changes nothing, and the silent one tells
    // nobody.
    EXPECT_EQ(told, std::vector{1.0f});

    player.Press("Slider");
    player.Move({100, 0});
    player.Lift();
    // The value was 0, with the handle far left, so the press in the middle leaps to 0.5 and the
    // move adds 100 / 400.
    EXPECT_EQ(slider->Value(), 0.75f);
    const auto touch = [&](float begin, float end) {  // pixels from the middle
        for (const auto& [kind, x] : {std::pair(RawEvent::Kind::FingerDown, begin),
                                      {RawEvent::Kind::FingerMoved, end},
                                      {RawEvent::Kind::FingerUp, end}}) {
            rawEvents.push_back({.kind = kind, .position = {960 + x, 540}});
            RunFrames(1);
        }
        return slider->Value();
    };
    EXPECT_EQ(touch(130, 130), 0.75f) << "a tap on the handle is no other value";
    // The finger moved by 20, which adds 20 / 400 to 0.75. A leap to the finger would give 350 /
    // 400 = 0.875.
    EXPECT_EQ(touch(130, 150), 0.8f) << "it does not leap to the finger that holds it";
    EXPECT_EQ(touch(-100, -100), 0.25f);
    // The handle is at -100 by now, so this touch first leaps to 0.75 and then follows the finger
    // by 0.05.
    EXPECT_EQ(touch(100, 120), 0.8f);
    slider->SetValue(0.75f);
    slider->interactable = false;
    player.Tap("Slider");
    // The tap in the middle would have set 0.5.
    EXPECT_EQ(slider->Value(), 0.75f);
}
