/*
 * Plays a finger on small touch widgets and checks where they move and which events they raise.
 * The fixture lays out one widget of each kind in a scene, where event names in the text bind to
 * methods of Listener. Those methods append words to a log that Told() returns and empties, so the
 * order of events is checked along with their number. Time passes only by running frames, often of
 * a given length, which makes the animated positions predictable. The last test loads a scene of
 * its own instead.
 */
#include "engine/canvas/image.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/ui/auto_rotation.h"
#include "game/ui/drag_drop_ui_component.h"
#include "game/ui/hold_button.h"
#include "game/ui/lerp_anim_ui.h"
#include "game/ui/rotate_ui_component.h"
#include "game/ui/ui_manager.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/player.h"

namespace {
// At file scope because Listener is created from the scene text and has no way to the fixture.
std::string told;
std::string Told() { return std::exchange(told, {}); }
}  // namespace

/// Writes down which events reach a screen.
class Listener : public Component {
public:
    void Down() { told += "down "; }
    void Up() { told += "up "; }
    void Click() { told += "click "; }
    void Hold() { told += "hold "; }
    void Moved() { told += "moved "; }
    // Rounded to whole degrees so that the text can be compared exactly.
    void Swipe(float degrees) { told += "swipe " + std::to_string(std::lround(degrees)) + " "; }
};
COMPONENT(Listener, Down, Up, Click, Hold, Moved, Swipe)

class TouchWidgetsTest : public CanvasTest {
protected:
    TouchWidgetsTest() {
        Open(R"(
Interface:
    Canvas
    Listener
    Element:
        RectTransform  anchoredPosition = 100 100
        Image
        DragDropUiComponent  minMaxX = 0 300, pointerDownEvent = Down, pointerUpEvent = Up, positionChangedEvent = Moved
    Hold:
        RectTransform  anchoredPosition = -300 0
        Image
        HoldButton  OnMouseDown = Down, OnClick = Click, OnHolding = Hold
    Preview:
        RectTransform  anchoredPosition = 0 -300, size = 600 300
        Image
        RotateUiComponent  transformAssign = Model, pointerClickEvent = Click, swipeEvent = Swipe,
            isRotateBackToOriginAngles = true
        Model:
            angles = 10 20 30
    Cancel:
        RectTransform  anchoredPosition = 500 0
        LerpAnimUI  destinationPos = Marker
    Marker:
        RectTransform  anchoredPosition = 500 200
)");
        // The log outlives a single test, so leftovers of an earlier one are dropped here.
        told.clear();
        UiManager::uiScale = 1;  // no manager is there to follow the screen
    }
    Player player;
};

TEST_F(TouchWidgetsTest, AnElementFollowsTheFingerBetweenItsBounds) {
    const auto element = Find("Interface/Element");
    player.Tap("Element");
    EXPECT_EQ(Told(), "down up ");
    EXPECT_EQ(element->anchoredPosition, (Vec2{100, 100}));
    player.Press("Element");
    // From 100 100 the finger leads to 600 150, and x is held at the upper bound of 300.
    player.Move({500, 50});
    EXPECT_EQ(element->anchoredPosition, (Vec2{300, 150}));
    // The finger is now at 350, still beyond the bound, so the element must not start back yet.
    // The next 100 bring it to 250, which shows that the grip on the element is kept.
    player.Move({-250, 0});
    EXPECT_EQ(element->anchoredPosition, (Vec2{300, 150}));
    player.Move({-100, 0});
    EXPECT_EQ(element->anchoredPosition, (Vec2{250, 150}));
    // Three moves and this frame make four events, so a held element reports even when its place
    // stays the same.
    RunFrames(1);
    EXPECT_EQ(Told(), "down moved moved moved moved ");
    // Switching the element off in the middle of a drag ends the reports, and no "up" follows.
    element->object->SetActive(false);
    RunFrames(1);
    EXPECT_EQ(Told(), "");
}

TEST_F(TouchWidgetsTest, AHoldButtonTellsATapFromALongPress) {
    player.Tap("Hold");
    EXPECT_EQ(Told(), "down click ");
    player.Press("Hold");
    // Long enough to count as holding, after which lifting gives no click.
    RunFrames(9);
    player.Lift();
    EXPECT_EQ(Told(), "down hold ");
    player.Press("Hold");
    // The finger leaves the button before it is lifted, so this is neither a click nor a hold.
    player.Move({500, 0});
    player.Lift();
    EXPECT_EQ(Told(), "down ");
    // With the game clock stopped no holding time adds up, so even a long press ends as a click.
    Time::scale = 0;
    player.Press("Hold");
    RunFrames(9);
    player.Lift();
    Time::scale = 1;
    EXPECT_EQ(Told(), "down click ") << "the clock of the game stands still";
}

TEST_F(TouchWidgetsTest, APreviewTurnsAndSwingsBack) {
    const auto model = Player::Find("Model");
    const auto yaw = [&] { return ToAngles(model->LocalRotation()).y; };
    player.Press("Preview");
    // Only sideways movement turns the model, so its yaw stays at the 20 of the scene.
    player.Move({0, 90});
    RunFrames(5);
    EXPECT_NEAR(yaw(), 20, 0.01f);
    // A unit to the left is a degree of yaw: 20 + 100 = 120. The model eases towards it, hence the
    // twenty frames and the wider tolerance.
    player.Move({-100, 0});
    RunFrames(20);
    EXPECT_NEAR(yaw(), 120, 0.5f);
    // The vertical moves cancel out and leave -100 0 from press to lift, which is a direction of
    // 180 degrees. The last move alone would point straight down.
    player.Move({0, -90});
    player.Lift();
    EXPECT_EQ(Told(), "swipe 180 ");
    RunFrames(9);
    EXPECT_NEAR(yaw(), 20, 0.01f);
    player.Tap("Preview");
    EXPECT_EQ(Told(), "click ");
}

TEST_F(TouchWidgetsTest, APreviewStaysWhereAFingerStopsIt) {
    const auto model = Player::Find("Model");
    const auto yaw = [&] { return ToAngles(model->LocalRotation()).y; };
    player.Press("Preview");
    player.Move({-100, 0});
    RunFrames(3, 0.02f);
    player.Lift();
    // Pressed again while the model is still swinging back. Its angle at this moment is read
    // instead of being computed, as it depends on how far the swing has come.
    player.Press("Preview");
    const float held = yaw();
    player.Move({0, 90});
    RunFrames(5, 0.02f);
    EXPECT_NEAR(yaw(), held, 0.1f);
}

TEST_F(TouchWidgetsTest, AnElementSlidesToItsMarkerAndSnapsBack) {
    const auto cancel = Find<LerpAnimUI>("Interface/Cancel");
    const auto height = [&] { return cancel->object->Position().y; };
    cancel->MoveToDestination(0.2f);
    EXPECT_EQ(height(), 540);
    // Half of the 0.2 seconds covers half of the 200 units to the marker: 540 + 100 = 640.
    RunFrames(1, 0.1f);
    EXPECT_NEAR(height(), 640, 0.01f);
    // The marker moves during the slide, and the element must end at its new height, 540 + 300 =
    // 840.
    Find("Interface/Marker")->anchoredPosition.y = 300;
    RunFrames(2, 0.1f);
    EXPECT_NEAR(height(), 840, 0.01f);
    cancel->MoveToDestination(0.2f);
    CallAfter(0.05f, {cancel, &LerpAnimUI::ResetPosition});  // when it has moved in this frame
    // These frames would be enough to reach the marker again, so 540 at the end means that the
    // reset also stopped the slide.
    RunFrames(3, 0.1f);
    EXPECT_EQ(height(), 540);
}

TEST_F(TouchWidgetsTest, ThingsSwingBetweenTheirAngles) {
    content.Write("Swing.scene", "Swing:\n  AutoRotation  isPingPong = true, rotationSpeed = 120\n");
    Scene::Load("Swing.scene");
    RunFrames(2);
    float least = 180, most = -180;
    for (int i = 0; i < 40; ++i) {
        RunFrames(1, 0.05f);
        // Brings the angle into -180 to 180. Otherwise a swing to -60 could read as 300 and spoil
        // the maximum.
        const float angle = std::remainder(ToAngles(Player::Find("Swing")->LocalRotation()).y, 360.0f);
        least = std::min(least, angle);
        most = std::max(most, angle);
    }
    EXPECT_NEAR(least, -60, 6);
    EXPECT_NEAR(most, 60, 6);
}
