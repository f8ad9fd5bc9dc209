#include "game/ui/background_music.h"

#include "engine/object/scene_file.h"
#include "engine/sound/audio_device.h"
#include "tests/world_test.h"

using BackgroundMusicTest = WorldTest;

TEST_F(BackgroundMusicTest, OnlyTheLastOneIsHeardAndEachGoesOnWhereItWas) {
    AudioDevice::OpenInMemory();
    std::vector<std::string> begun;
    AudioDevice::onBegin = [&](const std::string& clip, const auto&) { begun.push_back(clip); };
    const auto open = [](const std::string& piece) {
        const auto place = Object::Create(piece);
        BuildFromFile("sounds/" + piece + ".prefab", *place);
        return place->GetBelow<BackgroundMusic>();
    };
    const auto lobby = open("LobbyMusic");
    RunFrames(8);
    EXPECT_TRUE(lobby->IsHeard());

    auto shop = open("ShopMusic");
    RunFrames(2);
    EXPECT_TRUE(lobby->IsHeard() && shop->IsHeard()) << "one fades into the other";
    RunFrames(6);
    EXPECT_FALSE(lobby->IsHeard());
    EXPECT_TRUE(shop->IsHeard());

    shop->object->Parent()->Destroy();
    RunFrames(8);
    EXPECT_TRUE(lobby->IsHeard());

    shop = open("ShopMusic");
    RunFrames(8);
    EXPECT_TRUE(shop->IsHeard());
    EXPECT_EQ(begun, (std::vector<std::string>{"sounds/music_lobby.ogg", "sounds/music_shop.ogg"}));
    AudioDevice::onBegin = {};
    AudioDevice::Close();
}
