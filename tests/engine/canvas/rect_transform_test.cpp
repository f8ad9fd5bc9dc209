/*
 * Checks that rectangles follow their anchors on screens of several sizes, keep clear of notches,
 * stay in step with the position of their object, and are drawn and hit in the right order. The
 * first two tests compare screen rectangles with tables of expected pixels. The last one collects
 * what TestGraphic was given to draw with, then asks the canvas which object lies at a point. The
 * screen and its notch are shared state, so a test that sets the notch has to clear it again.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "tests/engine/canvas/canvas_test.h"

// Records its draws in a list that all instances share and that outlives a test, so it has to be
// cleared before use.
class TestGraphic : public Graphic {
public:
    static inline std::vector<std::pair<std::string, CanvasPainter>> drawn;
    // Keeps a copy of the painter, so that tint, clip and transform can be read as they were at
    // this draw, whatever is drawn later.
    void Draw(CanvasPainter& painter) const override { drawn.emplace_back(object->name, painter); }
};
COMPONENT(TestGraphic)

class RectTransformTest : public CanvasTest {};

TEST_F(RectTransformTest, FollowsItsAnchorsOnEveryScreen) {
    Open(R"(
Interface:
    Canvas
    CanvasScaler  referenceResolution = 1920 1080
    Corner:
        RectTransform  anchorMin = 1 0, anchorMax = 1 0, pivot = 1 0, anchoredPosition = -56 44, size = 300 100
    Bar:
        RectTransform  anchorMin = 0 1, anchorMax = 1 1, pivot = 0.5 1, size = -100 80
        Middle:
            RectTransform  size = 20 20
)");
    // The scale is the smaller of width / 1920 and height / 1080. On 1024 by 768 that is 0.5333,
    // so the left edge of Corner is 1024 - (56 + 300) * 0.5333 = 834.1333. On 2400 by 1080 it is
    // 1, and Bar, which is 100 narrower than the screen, takes up the extra width: 2300.
    struct {
        Vec2 screen;
        Rect corner, bar, middle;
    } const cases[] = {
        {{1920, 1080}, {1564, 44, 300, 100}, {50, 1000, 1820, 80}, {950, 1030, 20, 20}},
        {{960, 540}, {782, 22, 150, 50}, {25, 500, 910, 40}, {475, 515, 10, 10}},
        {{1024, 768},
         {834.1333f, 23.4667f, 160, 53.3333f},
         {26.6667f, 725.3333f, 970.6667f, 42.6667f},
         {506.6667f, 741.3333f, 10.6667f, 10.6667f}},
        {{2400, 1080}, {2044, 44, 300, 100}, {50, 1000, 2300, 80}, {1190, 1030, 20, 20}},
    };
    for (const auto& [screen, corner, bar, middle] : cases) {
        SetScreen(screen.x, screen.y);
        for (const auto& [path, expected] :
             {std::pair("Corner", corner), {"Bar", bar}, {"Bar/Middle", middle}}) {
            const Rect rect = Find(std::string("Interface/") + path)->ScreenRect();
            EXPECT_NEAR(rect.xMin, expected.xMin, 0.01f) << path << " at " << screen.x;
            EXPECT_NEAR(rect.yMin, expected.yMin, 0.01f) << path << " at " << screen.x;
            EXPECT_NEAR(rect.width, expected.width, 0.01f) << path << " at " << screen.x;
            EXPECT_NEAR(rect.height, expected.height, 0.01f) << path << " at " << screen.x;
        }
    }
}

TEST_F(RectTransformTest, KeepsClearOfNotchesWhatHangsOnTheSides) {
    Open(R"(
Interface:
    Canvas
    CanvasScaler  referenceResolution = 1920 1080
    Page:
        RectTransform  anchorMin = 0 0, anchorMax = 1 1, size = 0 0, hasClearSides = true
        Ground:
            RectTransform  anchorMin = 0 0, anchorMax = 1 1, size = 0 0
        Back:
            RectTransform  anchorMin = 0 1, anchorMax = 0 1, pivot = 0 1, anchoredPosition = 56 -32
        Buy:
            RectTransform  anchorMin = 1 0, anchorMax = 1 0, pivot = 1 0, anchoredPosition = -56 44
        List:
            RectTransform  anchorMin = 0 0, anchorMax = 1 1, pivot = 0 0, anchoredPosition = 300 0, size = -356 0
        Thumb:
            RectTransform  anchorMin = 0 0, anchorMax = 0.5 1, size = 0 0
        Middle:
            RectTransform
)");
    // Without a known notch, the side is half the width beyond 16:9, but at most 50 units: 30
    // pixels at 1980, 50 rather than 240 at 2400, and 25 at 1200 by 540, where a unit is half a
    // pixel. A known notch counts in pixels and replaces this guess. A notch of 0 is therefore not
    // the same as an empty one: it leaves no margin at all.
    struct {
        Vec2 screen;
        std::optional<float> notch;
        float side;  // in pixels
    } const cases[] = {{{1920, 1080}, {}, 0},   {{1024, 768}, {}, 0},      {{1980, 1080}, {}, 30},
                       {{2400, 1080}, {}, 50},  {{1200, 540}, {}, 25},     {{2400, 1080}, 90, 90},
                       {{2400, 1080}, 0, 0}};
    for (const auto& [screen, notch, side] : cases) {
        SetScreen(screen.x, screen.y);
        Screen::notch = notch;
        const float unit = std::min(screen.x / 1920, screen.y / 1080), width = screen.x;
        // Back, Buy and List keep a distance from the edges and move inwards by the side. Ground
        // and Thumb reach the very edge and stay there, and Middle hangs on the centre. Back, Buy
        // and Middle give no size and are 100 units wide.
        const struct {
            const char* name;
            float from, to;
        } places[] = {{"Ground", 0, width},
                      {"Back", side + 56 * unit, side + 156 * unit},
                      {"Buy", width - side - 156 * unit, width - side - 56 * unit},
                      {"List", side + 300 * unit, width - side - 56 * unit},
                      {"Thumb", 0, width / 2},
                      {"Middle", width / 2 - 50 * unit, width / 2 + 50 * unit}};
        for (const auto& [name, from, to] : places) {
            const Rect rect = Find(std::string("Interface/Page/") + name)->ScreenRect();
            EXPECT_NEAR(rect.xMin, from, 0.01f) << name << " at " << width << ", " << side;
            EXPECT_NEAR(rect.XMax(), to, 0.01f) << name << " at " << width << ", " << side;
        }
    }
    // Other tests would inherit the notch. A failed EXPECT does not leave the test, so this line
    // is still reached.
    Screen::notch = {};
}

TEST_F(RectTransformTest, FollowsWhoeverMovesItsObject) {
    Open(R"(
Interface:
    Canvas
    Panel:
        RectTransform  anchorMin = 0 0, anchorMax = 0 0, anchoredPosition = 500 300
)");
    const auto panel = Find("Interface/Panel");
    EXPECT_EQ(panel->object->Position(), (Vec3{500, 300, 0}));
    // Moving the object has to change the anchored position too, and at once: no frame runs before
    // the checks.
    panel->object->SetPosition({700, 100, 0});
    EXPECT_EQ(panel->ScreenRect().Center(), (Vec2{700, 100}));
    EXPECT_EQ(panel->anchoredPosition, (Vec2{700, 100}));

    // The copy starts from the moved place, 700, and not from the 500 in the scene.
    const auto copy = Clone(panel, panel->object->Parent());
    copy->anchoredPosition.x += 50;
    RunFrames(1);
    EXPECT_EQ(copy->object->Position(), (Vec3{750, 100, 0}));
}

TEST_F(RectTransformTest, DrawsInTheOrderOfTheTreeWithWhatLiesAround) {
    Open(R"(
Back:
    Canvas  layer = 1
    TestGraphic
Front:
    Canvas
    List:
        RectTransform  size = 200 200
        Mask
        CanvasGroup  alpha = 0.5
        Top:
            RectTransform  anchoredPosition = 0 100
            TestGraphic
            Mark:
                RectTransform
                CanvasGroup  alpha = 0.5
                TestGraphic
        Hidden:
            active = false
            RectTransform
            TestGraphic
        Faded:
            RectTransform
            CanvasGroup  alpha = 0
            TestGraphic
        Last:
            RectTransform
            TestGraphic
)");
    TestGraphic::drawn.clear();
    CanvasPainter painter;
    Canvas::DrawAll(painter);
    std::string names;
    for (const auto& [name, _] : TestGraphic::drawn) names += name + " ";
    // Back comes last because of its higher layer, though it is first in the tree. Hidden is
    // inactive and Faded has an alpha of 0, so neither is drawn. The ASSERT also guards the index
    // below.
    ASSERT_EQ(names, "Top Mark Last Back ");
    const auto& mark = TestGraphic::drawn[1].second;
    // The alphas of both groups multiply: 0.5 * 0.5.
    EXPECT_EQ(mark.tint.a, 0.25f);
    // The mask of List is 200 by 200 around the middle of the screen, at 960 and 540. Mark sits
    // 100 above that middle.
    EXPECT_EQ(mark.clip.area, (Rect{860, 440, 200, 200}));
    EXPECT_EQ(ToWorld(mark.toScreen, {}), (Vec3{960, 640, 0}));

    EXPECT_EQ(Canvas::ObjectAt({5, 5})->name, "Back");
    Find("Back")->object->SetActive(false);
    // Mark lies exactly over Top and is drawn after it, so it is hit first.
    EXPECT_EQ(Canvas::ObjectAt({960, 630})->name, "Mark");
    // Mark reaches up to 690, but the mask ends at 640, and what is cut off cannot be hit.
    EXPECT_FALSE(Canvas::ObjectAt({960, 650}));
}
