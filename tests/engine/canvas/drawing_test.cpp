/*
 * Draws canvases into a real window and judges them by the pixels read back. Whole scenes are
 * compared with a stored picture; smaller tests build a canvas in code and look at single pixels
 * whose colour tells right from wrong. Pixels are four bytes each, row by row, so the red of
 * column x in row y is at (y * width + x) * 4. Frames have to run between a change and the
 * reading, since a canvas is drawn as part of a frame.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/mask.h"
#include "engine/canvas/round_gauge.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/content/scene.h"
#include "engine/draw/render_target.h"
#include "tests/engine/draw/draw_test.h"
#include "tests/picture_check.h"
#include "tests/temporary_content.h"

namespace {

class DrawingTest : public DrawTest {
protected:
    DrawingTest() {
        Scene::Load("../tests/data/shapes.scene");
        RunFrames(2);
    }
};

TEST_F(DrawingTest, DrawsShapesPicturesAndLetters) {
    ExpectPicture(RenderTarget::ReadWindow(), "shapes");
    // Whatever was kept on the graphics card is gone after this, so the same picture has to be
    // built again from what the program holds.
    Window::LoseContext();
    RunFrames(1);
    ExpectPicture(RenderTarget::ReadWindow(), "shapes");
}

// A canvas in which nothing changes is not drawn anew: each kind of change must end that.
TEST_F(DrawingTest, ShowsWhateverChangesOnAStillScreen) {
    const auto canvas = World::Scene().GetBelow<Canvas>()->object;
    const auto find = [&](const char* path) { return canvas->Find(path); };
    // Several of these write a plain field, or even one letter within it, without any call that
    // could tell the canvas; it has to notice by itself. Order counts, as the changes add up: "the
    // order back" would change nothing without the one before it, and later entries must not need
    // what an earlier one removed.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a letter", [&] { find("Cut")->Get<Text>()->text[5] = 'X'; }},
        {"the colour of a text",
         [&] {
             find("Cut")->Get<Text>()->color = {1, 0, 0};
         }},
        {"a field", [&] { find("Segments")->Get<RoundGauge>()->amount = 0.1f; }},
        {"a picture",
         [&] {
             const auto image = find("Tiles")->Get<Image>();
             image->sprite = nullptr;  // the next one may take its place in memory
             image->sprite = std::make_shared<Texture>(Picture{1, 1, {255, 0, 0, 255}});
         }},
        {"a place", [&] { find("Bar")->Get<RectTransform>()->anchoredPosition.y += 5; }},
        {"a group", [&] { find("Turned")->Get<CanvasGroup>()->alpha = 0.3f; }},
        {"the order", [&] { find("Ground")->MoveLast(); }},
        {"the order back", [&] { find("Ground")->MoveTo(0); }},
        {"what is there", [&] { find("Piece")->SetActive(false); }},
        {"what is gone", [&] { find("Texts")->Destroy(); }},
    };
    for (const auto& [name, change] : changes) {
        RunFrames(2);
        const auto before = RenderTarget::ReadWindow().pixels;
        RunFrames(1);
        // Shows that the scene is still by itself; otherwise the difference after the change would
        // prove nothing.
        EXPECT_EQ(RenderTarget::ReadWindow().pixels, before);
        change();
        RunFrames(2);
        EXPECT_NE(RenderTarget::ReadWindow().pixels, before) << name;
    }
}

TEST_F(DrawingTest, ShowsWhatCamerasDrawNow) {
    RenderTarget target(16, 16);
    const auto image =
        Object::Create("Live", World::Scene().GetBelow<Canvas>()->object)->Add<RectTransform>();
    // The image keeps the same texture throughout. Just its content changes, which no field of the
    // canvas shows.
    image->object->Add<Image>()->sprite = target.texture;
    for (const Color color : {Color{1, 0, 0}, {0, 1, 0}}) {
        target.Use();
        ClearTarget(color);
        target.Finish();
        RunFrames(1);
        const auto seen = RenderTarget::ReadWindow();
        // Column 160 of row 90, in the middle of the image: red gives 255, then green gives 0.
        EXPECT_EQ(seen.pixels[(90 * 320 + 160) * 4], 255 * color.r);
    }
}

// The letters of a frame may not fit beside those of the frames before.
TEST_F(DrawingTest, ForgetsLettersThatAreNoLongerSeen) {
    const auto text = World::Scene().GetBelow<Canvas>()->object->Find("Cut")->Get<Text>();
    // Thirty sizes, from 100 to 390, of 26 letters each make 780 pictures of letters, so those of
    // earlier frames have to give way.
    for (float size = 100; size < 400; size += 10) {
        text->fontSize = size;
        text->text = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
        RunFrames(1);
    }
    // Puts back what the scene says, so that the stored picture fits again.
    text->fontSize = 16;
    text->text = "<u>Much</u> too long for one line";
    RunFrames(2);
    ExpectPicture(RenderTarget::ReadWindow(), "shapes");
}

// Small pictures share a texture: what lies beside one there must not show around it.
TEST_F(DrawTest, ShrunkPicturesShowNothingOfTheirNeighbours) {
    const auto canvas = Object::Create("canvas");
    canvas->Add<Canvas>();
    constexpr int side = 256;
    // An empty picture between two white ones, placed in the order in which they may come to lie
    // side by side in the shared texture.
    for (const auto& [x, light] : {std::pair(-100, 255), {0, 0}, {100, 255}}) {
        const auto place = Object::Create("picture", canvas)->Add<RectTransform>();
        place->anchoredPosition.x = static_cast<float>(x);
        // From 256 to 45 pixels is nearly six to one, so each pixel shown gathers many of the
        // texture, and at the rim might reach into a neighbour.
        place->size = {45, 45};
        // Fills all four channels, opacity too: the picture in the middle is wholly transparent.
        const std::vector<std::uint8_t> pixels(std::size_t(4) * side * side,
                                               static_cast<std::uint8_t>(light));
        place->object->Add<Image>()->sprite = std::make_shared<Texture>(Picture{side, side, pixels});
    }
    RunFrames(2);
    const auto seen = RenderTarget::ReadWindow();
    const auto lightAt = [&](int x) { return seen.pixels[(90 * seen.width + x) * 4]; };
    // Makes sure that the white pictures are drawn at all.
    EXPECT_EQ(lightAt(60), 255);
    // The middle picture covers about columns 138 to 182. There and just beside it, the ground
    // must look as it does in the far corner.
    for (int x = 130; x < 190; ++x) EXPECT_EQ(lightAt(x), lightAt(0)) << x;
}

// As an old price, whose line would be lost in its own thick letters.
TEST_F(DrawTest, AStruckTextShowsItsLineAcrossOutlinedLetters) {
    const auto canvas = Object::Create("canvas");
    canvas->Add<Canvas>();
    const auto text = Object::Create("price", canvas)->Add<RectTransform>()->object->Add<Text>();
    text->font = "../../tests/data/plain";
    text->text = "<s>I</s>";
    text->fontSize = 150;
    text->material = {.outline = 3, .outlineColor = {1, 0, 0}};
    RunFrames(2);
    const auto seen = RenderTarget::ReadWindow();
    int edges = 0;  // of white, down the middle of the letter
    for (int y = 1; y < seen.height; ++y) {
        // Reads green, which is full in white and 0 in the red outline. An unbroken white letter
        // has at most two edges, where it begins and where it ends; four mean that the outline of
        // the line parts the white.
        const auto isWhite = [&](int row) { return seen.pixels[(row * seen.width + 160) * 4 + 1] > 200; };
        edges += isWhite(y) != isWhite(y - 1);
    }
    EXPECT_EQ(edges, 4);
}

TEST_F(DrawTest, ARoundMaskCutsRimsToo) {
    const auto canvas = Object::Create("canvas");
    canvas->Add<Canvas>();
    const auto hole = Object::Create("hole", canvas);
    hole->Add<RectTransform>();
    hole->Add<Mask>()->radius = 50;
    const auto framed = Object::Create("framed", hole);
    framed->Add<RectTransform>();
    const auto shape = framed->Add<Shape>();
    // Rim and filling both have full red, so either of them would show in that channel if it
    // leaked out of the hole.
    shape->paint = {.rim = {1, 1, 1}, .top = {1, 0, 0}, .bottom = {1, 0, 0}};
    shape->rim = 10;
    RunFrames(2);
    const auto seen = RenderTarget::ReadWindow();
    const auto redAt = [&](int x, int y) { return seen.pixels[(y * 320 + x) * 4]; };
    EXPECT_EQ(redAt(160, 90), 255);
    // 45 pixels across and 45 down from the middle is about 64 away, beyond the radius of 50.
    EXPECT_EQ(redAt(205, 135), redAt(5, 5)) << "a corner of the frame, beside the hole";
}

TEST_F(DrawTest, AListFadesOnlyWhereItGoesOn) {
    const auto canvas = Object::Create("canvas");
    canvas->Add<Canvas>();
    const auto view = Object::Create("view", canvas);
    view->Add<RectTransform>();
    view->Add<Mask>();
    const auto content = Object::Create("content", view)->Add<RectTransform>();
    // Hung by its top edge, so the list begins at its top.
    content->anchorMin = content->anchorMax = content->pivot = {0.5f, 1};
    content->size = {100, 300};
    content->object->Add<Image>()->color = {1, 0, 0};
    const auto list = view->Add<ScrollView>();
    list->content = content;
    // Takes the red expected just inside the upper and the lower edge of the view: 255 where the
    // list ends, near 0 where it goes on and fades. The middle must never fade.
    const auto expect = [&](int above, int below) {
        RunFrames(2);
        const auto seen = RenderTarget::ReadWindow();
        const auto redAt = [&](int y) { return seen.pixels[(y * 320 + 160) * 4]; };
        EXPECT_NEAR(redAt(41), above, 20);
        EXPECT_EQ(redAt(90), 255);
        EXPECT_NEAR(redAt(138), below, 20);
    };
    expect(255, 0);
    // Position 1 is the top and 0 the bottom, so here the list goes on both ways and fades at both
    // edges.
    list->SetPosition({0, 0.5f});
    expect(0, 0);
    list->SetPosition({0, 0});
    expect(0, 255);
}

TEST_F(DrawTest, NamesBrokenFontsAndGoesOn) {
    const TemporaryContent content;
    std::filesystem::create_directory(contentFolder + "/fonts");
    content.Write("fonts/broken.ttf", "no font");
    content.Write("fonts/Broken.font", "files = [\"fonts/broken.ttf\"]");
    const auto text = Object::Create("Canvas")->Add<Canvas>()->object->Add<Text>();
    text->font = "Broken";
    text->text = "Anything";
    // No frame has run, so measuring alone has to cope with the font: the text has no width, and
    // nothing is thrown.
    EXPECT_EQ(text->PreferredSize(0).x, 0);
    const auto errors = TakeLoggedErrors();
    EXPECT_NE(errors.find("fonts/broken.ttf: this is no font"), errors.npos) << errors;
}

}  // namespace
