/*
 * Plays one scene twice, with the window and after closing it, and compares the two descriptions
 * of where its objects end up.
 */
#include "engine/canvas/rect_transform.h"
#include "engine/content/scene.h"
#include "engine/data/text.h"
#include "tests/engine/draw/draw_test.h"

namespace {

// Appends a line for the object and then goes down into its children, so the text covers the whole
// tree, with numbers to six decimals.
void Describe(const Object& object, std::string& text) {
    const auto place = object.Position(), turn = ToAngles(object.Rotation());
    text += Join(object.Path(), " at ");
    for (const float number : {place.x, place.y, place.z, turn.x, turn.y, turn.z})
        text += std::to_string(number) + " ";
    if (const auto rectangle = object.Get<RectTransform>()) {
        const auto size = rectangle->LocalRect();
        text += Join("sized ", std::to_string(size.width), " ", std::to_string(size.height));
    }
    text += '\n';
    object.ForEachChild([&](const Object& child) { Describe(child, text); });
}

}  // namespace

class WindowTest : public DrawTest {
protected:
    /// Where everything is once the ball has come to rest.
    static std::string Play() {
        Scene::Load("../tests/data/motion.scene");
        RunFrames(200, 0.05f);
        std::string text;
        Describe(World::Scene(), text);
        return text;
    }
};

TEST_F(WindowTest, ShowsWhatHappensWithoutItToo) {
    const auto seen = Play();
    // Two runs in which nothing moved would be equal too, so the ball must first be seen where it
    // comes to rest.
    EXPECT_NE(seen.find("Ball at -3.000000 0."), std::string::npos);
    Window::Close();
    EXPECT_EQ(Play(), seen);
}
