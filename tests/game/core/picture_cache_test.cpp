/*
 * Fetches pictures from a local web server through PictureCache and checks that a picture is
 * downloaded once and shared, while a failed one is asked for again.
 */
#include "game/core/picture_cache.h"

#include "tests/web_server.h"
#include "tests/world_test.h"

class PictureCacheTest : public WorldTest {
protected:
    // Result() is empty until the task has ended; a failed fetch ends with a null texture, so "not
    // yet" and "failed" stay apart.
    static Shared<Texture> Wait(const Task<Shared<Texture>>& task) {
        while (!task.Result()) RunFrames(1, 0);
        return *task.Result();
    }

    // Declared before host, which serves it whole and cut in half; address in turn needs host.
    const std::string png = Picture{2, 1, std::vector<std::uint8_t>(8, 255)}.ToPng();
    WebServer host{{{"/good.png", png}, {"/damaged.png", png.substr(0, png.size() / 2)}}};
    const std::string address = host.Address();
};

TEST_F(PictureCacheTest, FetchesAPictureOnce) {
    const auto first = PictureCache::Get(address + "/good.png");
    // Asked before any frame has run for the first task, so both have to share one request.
    const auto second = PictureCache::Get(address + "/good.png");
    const auto picture = Wait(first);
    EXPECT_EQ(picture->Width(), 2);
    EXPECT_EQ(Wait(second), picture);
    EXPECT_EQ(Wait(PictureCache::Get(address + "/good.png")), picture);
    EXPECT_EQ(host.TakeRequests(), "GET /good.png\n");
}

TEST_F(PictureCacheTest, AsksAgainForWhatItDidNotGet) {
    EXPECT_FALSE(Wait(PictureCache::Get(address + "/late.png")));
    EXPECT_FALSE(Wait(PictureCache::Get(address + "/damaged.png")));
    host.Put("/late.png", png);
    host.Put("/damaged.png", png);
    EXPECT_TRUE(Wait(PictureCache::Get(address + "/late.png")));
    EXPECT_TRUE(Wait(PictureCache::Get(address + "/damaged.png")));
}
