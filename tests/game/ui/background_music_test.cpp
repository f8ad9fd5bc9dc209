#include "engine/object/scene_file.h"
#include "engine/sound/audio_source.h"
#include "tests/world_test.h"

using BackgroundMusicTest = WorldTest;

TEST_F(BackgroundMusicTest, OnlyTheLastOneIsHeard) {
    const auto open = [](const std::string& piece) {
        const auto place = Object::Create(piece);
        BuildFromFile("sounds/" + piece + ".prefab", *place);
        return place->GetBelow<AudioSource>();
    };
    const auto lobby = open("LobbyMusic");
    RunFrames(8);
    EXPECT_TRUE(lobby->IsPlaying());
    EXPECT_FLOAT_EQ(lobby->volume, 0.6f);

    const auto shop = open("ShopMusic");
    RunFrames(2);
    EXPECT_TRUE(lobby->IsPlaying() && shop->IsPlaying()) << "one fades into the other";
    RunFrames(6);
    EXPECT_FALSE(lobby->IsPlaying());
    EXPECT_FLOAT_EQ(shop->volume, 0.6f);

    shop->object->SetActive(false);
    RunFrames(8);
    EXPECT_TRUE(lobby->IsPlaying());
    EXPECT_FALSE(shop->IsPlaying());
}
