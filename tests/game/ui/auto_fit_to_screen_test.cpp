/*
 * Builds the stages on which prizes are shown at screen shapes from 1.1 to 2.6 and checks through
 * their cameras that the picture behind them leaves no edge in view.
 */
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/object/scene_file.h"
#include "tests/world_test.h"

class AutoFitToScreenTest : public WorldTest {
protected:
    // The size of the screen is static, so the usual shape is put back for other tests.
    ~AutoFitToScreenTest() override { Screen::width = 1920, Screen::height = 1080; }
};

TEST_F(AutoFitToScreenTest, GroundsOfPrizesFillScreensOfAllShapes) {
    for (const auto& [stage, ground] : {std::pair{"Reward", "Ground"}, std::pair{"Crates", "Eye/Ground"}}) {
        for (const float shape : {1.1f, 4 / 3.f, 16 / 9.f, 2.44f, 2.6f}) {
            Screen::width = Screen::height * shape;
            BuildFromFile(Join("stages/", stage, ".prefab"), World::Scene());
            const auto built = World::Scene().Find(stage);
            RunFrames(1);
            const auto picture = built->Find(ground);
            const Vec2 half = picture->Get<SpriteRenderer>()->size * 0.5f;
            const auto camera = built->Find("Eye")->Get<Camera>();
            // Two opposite corners are enough for an upright rectangle. Each has to lie on or
            // beyond the border in both directions, since a corner outside in only one would leave
            // a strip bare.
            for (const Vec3 corner : {Vec3{half.x, half.y, 0}, Vec3{-half.x, -half.y, 0}}) {
                const Vec3 seen = camera->WorldToScreen(picture->ToWorld(corner));
                EXPECT_FALSE(seen.x > 0 && seen.x < Screen::width) << stage << " " << shape;
                EXPECT_FALSE(seen.y > 0 && seen.y < Screen::height) << stage << " " << shape;
            }
            // The next round finds its stage by the same name, so this one has to be gone by then.
            built->Destroy();
            RunFrames(1);
        }
    }
}
