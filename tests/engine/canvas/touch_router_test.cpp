/*
 * Checks which objects hear of a touch, and in which order, when fingers tap, drag, cross other
 * controls or come down just beside one. Small components with press, drag and hover handlers
 * append their object's name and the call to one string, which Events hands out and empties. Most
 * tests act through Player, which finds a control by name, while some push raw events to choose
 * the exact place or to use the mouse. Timing counts as well: several tests run frames so that an
 * earlier tap no longer affects the next one.
 */
#include "engine/canvas/button.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/touch_handlers.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/player.h"

namespace {
std::string events;
}

// Write down what happens to them.
class Pressable : public Component, public PressHandler {
    void OnPointerDown(const Touch&) override { events += object->name + " press, "; }
    void OnPointerUp(const Touch&) override { events += object->name + " release, "; }
    void OnPointerClick(const Touch&) override { events += object->name + " click, "; }
};
COMPONENT(Pressable)

class Draggable : public Component, public DragHandler {
public:
    bool onlyUp = false;

private:
    // Refuses a drag that goes more sideways than up or down if onlyUp is set. A way with equal
    // parts is refused too.
    bool TakesDrag(Vec2 way) const override { return !onlyUp || std::abs(way.y) > std::abs(way.x); }
    void OnDragBegin(const Touch&) override { events += object->name + " begin, "; }
    void OnDrag(const Touch& touch) override {
        // The cast drops the fraction, so the expected texts hold whole numbers.
        events += object->name + " drag " + std::to_string(int(touch.movement.x)) + ", ";
    }
    void OnDragEnd(const Touch&) override { events += object->name + " end, "; }
};
COMPONENT(Draggable, onlyUp)

class Hovered : public Component, public HoverHandler {
    void OnTouchEnter(const Touch&) override { events += object->name + " enter, "; }
    void OnTouchExit(const Touch&) override { events += object->name + " exit, "; }
};
COMPONENT(Hovered)

class Area : public Graphic {
    void Draw(CanvasPainter&) const override {}
};
COMPONENT(Area)

class TouchRouterTest : public CanvasTest {
protected:
    TouchRouterTest() {
        Open(R"(
Interface:
    Canvas
    List:
        RectTransform  size = 800 800
        Area
        Draggable  onlyUp = true
        Row:
            RectTransform  size = 800 100
            Pressable
            Area
            Icon:
                RectTransform
                Area  isTouchTarget = false
        Wheel:
            RectTransform  anchoredPosition = 0 300
            Pressable
            Draggable
            Area
    Cancel:
        RectTransform  anchoredPosition = 700 0
        Area
        Hovered
)");
        // The string is shared by all tests here, so whatever was written before must not count.
        events.clear();
    }

    // Reads and empties in one step, so a second call without new touches returns an empty string.
    static std::string Events() { return std::exchange(events, {}); }

    Player player;
};

TEST_F(TouchRouterTest, TellsOfTouchesInOneOrder) {
    player.Tap("Row");
    EXPECT_EQ(Events(), "Row press, Row release, Row click, ");

    player.Press("Row");
    player.Move({0, 20});
    player.Lift();
    // 20 pixels are not yet a drag, although List would take this direction.
    EXPECT_EQ(Events(), "Row press, Row release, Row click, ") << "fingers tremble";

    player.Press("Row");
    player.Move({0, 300});
    player.Move({4, 0});
    player.Lift();
    // Row is released without a click before List begins. The direction matters for the beginning
    // only: the later 4 sideways still reach List.
    EXPECT_EQ(Events(), "Row press, Row release, List begin, List drag 0, List drag 4, List end, ");

    player.Press("Row");
    player.Move({700, 0});
    player.Lift();
    // List refuses the sideways drag, so Row stays pressed until the finger lifts. It lifts over
    // Cancel, hence no click.
    EXPECT_EQ(Events(), "Row press, Cancel enter, Row release, Cancel exit, ");

    const auto list = Player::Find("List")->Get<Draggable>();
    list->SetEnabled(false);
    player.Press("Row");
    player.Move({0, 30});
    player.Lift();
    // With nothing to take the drag, Row keeps the finger. 30 up is still inside its 100 units of
    // height, so it is a click.
    EXPECT_EQ(Events(), "Row press, Row release, Row click, ") << "the list is switched off";
    list->SetEnabled(true);

    player.Press("Wheel");
    player.Move({30, 0});
    player.Lift();
    // Wheel takes both presses and drags, so it is not released when its own drag begins. The
    // release comes before the end, and the drag leaves no click.
    EXPECT_EQ(Events(), "Wheel press, Wheel begin, Wheel drag 30, Wheel release, Wheel end, ");
}

TEST_F(TouchRouterTest, AFingerHitsASmallControlAlsoBesideIt) {
    Open(R"(
Interface:
    Canvas
    Row:
        RectTransform  size = 800 200
        Area
        Left:
            RectTransform  anchoredPosition = -30 0, size = 50 50
            Pressable
            Area
        Right:
            RectTransform  anchoredPosition = 30 0, size = 50 50
            Pressable
            Area
        Tab:
            RectTransform  anchoredPosition = -250 40, size = 200 50
            Pressable
            Area
    Large:
        RectTransform  anchoredPosition = 0 -130, size = 800 200
        Pressable
        Area
    Cover:
        RectTransform  anchoredPosition = 30 50, size = 50 30
        Area
)");
    // Returns the first word that was written, the name of the pressed object, or an empty string
    // if nothing heard the finger. The place counts from the middle of the screen.
    const auto tap = [](float x, float y) {
        const Vec2 place{Screen::width / 2 + x, Screen::height / 2 + y};
        rawEvents.push_back({.kind = RawEvent::Kind::FingerDown, .position = place, .finger = 1});
        RunFrames(1);
        rawEvents.push_back({.kind = RawEvent::Kind::FingerUp, .position = place, .finger = 1});
        RunFrames(1);
        const auto heard = Events();
        return heard.substr(0, heard.find(' '));
    };
    EXPECT_EQ(tap(-30, 0), "Left");
    // Left ends at -5 and Right begins at 5, so -3 is 2 away from one and 8 from the other.
    EXPECT_EQ(tap(-3, 0), "Left") << "the nearer one";
    // Right ends at 55, so this is 35 beside it and still counts, while 37 in the next check does
    // not.
    EXPECT_EQ(tap(90, 20), "Right");
    EXPECT_EQ(tap(92, 0), "") << "too far away";
    // Tab spans 15 to 65 in height, so 90 is 25 above it. Sideways even 10 is too far, because 200
    // units of width need no help.
    EXPECT_EQ(tap(-250, 90), "Tab") << "it is wide enough, but low";
    EXPECT_EQ(tap(-360, 40), "") << "it is wide enough";
    // 15 below Right, but inside Large, and a direct hit goes before a near one.
    EXPECT_EQ(tap(30, -40), "Large") << "something else is pressed there";
    // Cover takes no presses itself, yet it keeps the finger from reaching Right, whose edge is 25
    // below.
    EXPECT_EQ(tap(30, 50), "") << "something lies above its edge";
}

TEST_F(TouchRouterTest, EveryFingerKeepsItsOwn) {
    player.Press("Wheel", 1);
    player.Press("Row", 2);
    player.Move({30, 0}, 1);
    player.Lift(2);
    player.Lift(1);
    // Each finger has its own press and drag, so lifting the second gives Row its click in the
    // middle of the drag by the first.
    EXPECT_EQ(Events(),
              "Wheel press, Row press, Wheel begin, Wheel drag 30, Row release, Row click, "
              "Wheel release, Wheel end, ");
}

TEST_F(TouchRouterTest, ADoubleTapDoesNotHitWhatItsFirstHalfHasBrought) {
    player.Tap("Row");
    player.Tap("Row");
    EXPECT_EQ(Events(), "Row press, Row release, Row click, Row press, Row release, Row click, ");
    const auto wheel = Player::Find("Wheel")->Get<RectTransform>();
    // Wheel now lies over the place where Row was just tapped, and it comes later in the tree, so
    // it is on top. A quick tap there was meant for Row, and Wheel gets its press and release but
    // no click.
    wheel->anchoredPosition = {0, 0};
    for (int taps = 0; taps < 3; ++taps) {
        player.Tap("Wheel");
        EXPECT_EQ(Events(), "Wheel press, Wheel release, ") << "nor do those that follow it as quickly";
        // Even 0.2 seconds between the taps are too short a pause. The three frames after the loop
        // are enough.
        RunFrames(1, 0.2f);
    }
    RunFrames(3);
    player.Tap("Wheel");
    EXPECT_EQ(Events(), "Wheel press, Wheel release, Wheel click, ");
    wheel->anchoredPosition = {0, 300};
    RunFrames(4);
    player.Tap("Row");
    player.Tap("Wheel");
    EXPECT_EQ(Events(), "Row press, Row release, Row click, Wheel press, Wheel release, Wheel click, ")
        << "one after the other";
    // Wheel is 100 wide and now covers 10 to 110 from the middle, so it does not lie over the
    // first tap at 0.
    wheel->anchoredPosition = {60, 0};
    RunFrames(4);
    player.Tap("Row");
    player.Tap("Wheel");
    EXPECT_EQ(Events(), "Row press, Row release, Row click, Wheel press, Wheel release, Wheel click, ")
        << "two that lie side by side, as the weapons in a fight do";

    Open(R"(
Interface:
    Canvas
    Lobby:
        RectTransform
        Back:
            RectTransform
            Pressable
            Area
    Shop:
        RectTransform
        Back:
            RectTransform
            Pressable
            Area
)");
    // Both Back buttons lie at the same place. The one in Lobby was there before the first tap and
    // is merely uncovered, so it may be clicked at once.
    player.Tap("Shop/Back");
    Player::Find("Shop")->SetActive(false);
    player.Tap("Lobby/Back");
    EXPECT_EQ(Events(), "Back press, Back release, Back click, Back press, Back release, Back click, ");
}

TEST_F(TouchRouterTest, WhoTapsTwiceOnAPriceDoesNotConfirmItUnseen) {
    Open(R"(
Interface:
    Canvas
    Offer:
        RectTransform
        Buy:
            RectTransform
            Pressable
            Area
    Question:
        RectTransform
        Buy:
            RectTransform
            Pressable
            Area
)");
    const auto question = Player::Find("Question");
    // With 0 frames the question appears right after the tap, with 5 after a delay. Both must
    // withhold the first click, so the wait has to count from the moment the question appears and
    // not just from the tap.
    for (const int framesToLoad : {0, 5}) {
        question->SetActive(false);
        RunFrames(4);
        player.Tap("Offer/Buy");
        RunFrames(framesToLoad);
        question->SetActive(true);
        RunFrames(1);
        // Drops what the offer wrote: both buttons are called Buy and could not be told apart.
        Events();
        player.Tap("Question/Buy");
        EXPECT_EQ(Events(), "Buy press, Buy release, ");
        RunFrames(4);
        player.Tap("Question/Buy");
        EXPECT_EQ(Events(), "Buy press, Buy release, Buy click, ") << "he has seen it";
    }
    question->SetActive(false);
    RunFrames(4);
    player.Tap("Offer/Buy");
    RunFrames(5);
    question->SetActive(true);
    RunFrames(1);
    // Without this the click on the offer would already satisfy the search below.
    Events();
    for (int i = 0; i < 8; ++i) {
        player.Tap("Question/Buy");
        RunFrames(1);
    }
    // Quick taps may be ignored for a while, but not for good: one of the eight has to click.
    EXPECT_NE(Events().find("click"), std::string::npos) << "he taps without a pause";
}

TEST_F(TouchRouterTest, ReleasesWhatIsHiddenUnderAFinger) {
    player.Press("Wheel");
    player.Move({30, 0});
    Events();
    // Hiding the object ends its touch in the next frame, with release and end but no click. The
    // real lift afterwards must not tell it a second time.
    Player::Find("Wheel")->SetActive(false);
    RunFrames(1);
    EXPECT_EQ(Events(), "Wheel release, Wheel end, ");
    player.Lift();
    EXPECT_EQ(Events(), "");
}

TEST_F(TouchRouterTest, TheMouseCanHoldSeveralFingers) {
    constexpr int ctrl = 0x400000e0;
    // Sends one mouse event at the middle of the control and runs a frame, so two calls are never
    // handled in the same frame.
    const auto mouse = [](RawEvent::Kind kind, std::string_view control) {
        const auto place = Player::Find(control)->Get<RectTransform>()->ScreenRect().Center();
        rawEvents.push_back({.kind = kind, .position = place, .button = 1});
        RunFrames(1);
    };
    rawEvents.push_back({.kind = RawEvent::Kind::KeyDown, .key = ctrl});
    mouse(RawEvent::Kind::MouseDown, "Row");
    mouse(RawEvent::Kind::MouseUp, "Row");
    mouse(RawEvent::Kind::MouseDown, "Wheel");
    // While the key is held, letting go of the button leaves the finger on Row, and the next press
    // adds a second one.
    EXPECT_EQ(Touches::Count(), 2);
    // No frame runs here, so the key and the next mouse event are handled together, in this order:
    // Row is released before Wheel.
    rawEvents.push_back({.kind = RawEvent::Kind::KeyUp, .key = ctrl});
    mouse(RawEvent::Kind::MouseUp, "Wheel");
    EXPECT_EQ(Events(), "Row press, Wheel press, Row release, Row click, Wheel release, Wheel click, ");
    RunFrames(1);
    EXPECT_TRUE(Touches::All().empty());
}
