/*
 * Goes through the gallery scene by taps, as a player does: "Language" changes the words of a
 * button, and "Next" leads from one page to the following one.
 */
#include "game/devtools/gallery.h"

#include "engine/canvas/text.h"
#include "engine/content/scene.h"
#include "tests/player.h"
#include "tests/world_test.h"

class GalleryTest : public WorldTest {};

TEST_F(GalleryTest, TurnsItsPagesAndSpeaksThreeLanguages) {
    Scene::Load("scenes/Gallery.scene");
    RunFrames(2);
    const auto gallery = World::Scene().GetBelow<Gallery>()->object;
    Player player;
    // Held by reference, so the later checks read the label as it is then.
    const auto& play = gallery->Find("Parts/Left/Play0/Label")->Get<Text>()->text;
    EXPECT_EQ(play, "Play");
    player.Tap("Language");
    EXPECT_EQ(play, "Chơi");
    player.Tap("Language");
    EXPECT_EQ(play, "เล่น");
    for (const auto* page : {"Lobby", "Forms", "Windows", "Choices", "Messages", "Rewards", "Parts"}) {
        player.Tap("Next");
        RunFrames(8);
        EXPECT_TRUE(gallery->Find(page)->IsActive()) << page;
    }
    EXPECT_FALSE(gallery->Find("Rewards")->IsActive());
}
