#include "engine/canvas/canvas.h"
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
    Window::LoseContext();
    RunFrames(1);
    ExpectPicture(RenderTarget::ReadWindow(), "shapes");
}

// The letters of a frame may not fit beside those of the frames before.
TEST_F(DrawingTest, ForgetsLettersThatAreNoLongerSeen) {
    const auto text = World::Scene().GetBelow<Canvas>()->object->Find("Cut")->Get<Text>();
    for (float size = 100; size < 400; size += 10) {
        text->fontSize = size;
        text->text = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
        RunFrames(1);
    }
    text->fontSize = 16;
    text->text = "<u>Much</u> too long for one line";
    RunFrames(2);
    ExpectPicture(RenderTarget::ReadWindow(), "shapes");
}

TEST_F(DrawTest, NamesBrokenFontsAndGoesOn) {
    const TemporaryContent content;
    std::filesystem::create_directory(contentFolder + "/fonts");
    content.Write("fonts/broken.ttf", "no font");
    content.Write("fonts/Broken.font", "files = [\"fonts/broken.ttf\"]");
    const auto text = Object::Create("Canvas")->Add<Canvas>()->object->Add<Text>();
    text->font = "Broken";
    text->text = "Anything";
    EXPECT_EQ(text->PreferredSize(0).x, 0);
    const auto errors = TakeLoggedErrors();
    EXPECT_NE(errors.find("fonts/broken.ttf: this is no font"), errors.npos) << errors;
}

}  // namespace
