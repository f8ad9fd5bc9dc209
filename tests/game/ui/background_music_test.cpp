/*
 * Opens and closes the places that bring their own music and checks which pieces are heard after a
 * few frames, both during the fade and once it is over.
 */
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
        return place;
    };
    const auto heard = [] {
        std::string pieces;
        for (const std::string piece : {"lobby", "shop"})
            if (BackgroundMusic::IsHeard("sounds/music_" + piece + ".ogg")) pieces += piece + " ";
        return pieces;
    };
    open("LobbyMusic");
    RunFrames(8);
    EXPECT_EQ(heard(), "lobby ");

    auto shop = open("ShopMusic");
    RunFrames(2);
    EXPECT_EQ(heard(), "lobby shop ") << "one fades into the other";
    RunFrames(6);
    EXPECT_EQ(heard(), "shop ");

    shop->Destroy();
    RunFrames(2);
    EXPECT_EQ(heard(), "lobby shop ") << "it does not break off with its screen";
    RunFrames(6);
    EXPECT_EQ(heard(), "lobby ");

    shop = open("ShopMusic");
    RunFrames(8);
    EXPECT_EQ(heard(), "shop ");
    // Both pieces came back after a pause, yet each has begun just once, so they were resumed and
    // not started again.
    EXPECT_EQ(begun, (std::vector<std::string>{"sounds/music_lobby.ogg", "sounds/music_shop.ogg"}));
    // The handler refers to the local list, so it must be gone before the test returns.
    AudioDevice::onBegin = {};
    AudioDevice::Close();
}
