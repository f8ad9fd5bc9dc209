#include "game/player/take_avatar_controller.h"

#include "engine/object/scene_file.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/startup/addressable_manager.h"
#include "tests/engine/draw/draw_test.h"
#include "tests/temporary_folder.h"

/// A screen that wants a portrait.
class PortraitFrame : public Component {
public:
    Task<> Show(Shared<AvatarData> avatar) {
        const auto taking = TakeAvatarController::Instance->GetAvatarTexture(avatar);
        portrait = co_await taking;
    }
    Shared<Texture> portrait;
};
COMPONENT(PortraitFrame)

class TakeAvatarControllerTest : public DrawTest {
protected:
    TakeAvatarControllerTest() {
        Preferences::Open(folder.path);
        GameData::LoadAssets();
        BuildFromFile("lobby/Portraits.prefab", World::Scene());
    }
    ~TakeAvatarControllerTest() override {
        Preferences::Open("");
        AddressableManager::ReleaseAllAssets();
        GameEventHub::ClearAll();
    }

    /// None while the portrait is still being taken.
    Shared<Texture> Ask(std::int64_t avatar) {
        const auto frame = Object::Create("frame")->Add<PortraitFrame>();
        frame->Show(GameData::AvatarDatas.at(avatar));
        frames.push_back(frame);
        return frame->portrait;
    }
    std::string File(std::int64_t avatar) const {
        return ReadFile(folder.path + "/avatar_" + std::to_string(avatar) + ".png");
    }

    const TemporaryFolder folder;
    std::vector<Ref<PortraitFrame>> frames;
};

TEST_F(TakeAvatarControllerTest, TakesEachPortraitOnceAndKeepsIt) {
    EXPECT_FALSE(Ask(100003));
    EXPECT_FALSE(Ask(100004));
    EXPECT_FALSE(Ask(100003));
    RunFrames(12);
    ASSERT_TRUE(frames[0]->portrait);
    EXPECT_EQ(frames[0]->portrait->Size(), Vec2(364, 472));
    EXPECT_EQ(frames[2]->portrait, frames[0]->portrait);
    RunFrames(12);
    EXPECT_TRUE(frames[1]->portrait);
    EXPECT_FALSE(TakeAvatarController::Instance->object->IsActive());

    const auto file = File(100003);
    const auto picture = Picture::Decode(file);
    EXPECT_EQ(picture.width, 910);
    EXPECT_EQ(picture.pixels[3], 0) << "the ground is clear";
    EXPECT_EQ(picture.pixels[(590 * 910 + 455) * 4 + 3], 255) << "the face is in the middle";

    GameEventHub::Trigger(GameEvent::Change_Scene_Done);
    const auto again = Ask(100003);
    EXPECT_TRUE(again) << "it comes from the file at once";
    EXPECT_NE(again, frames[0]->portrait);
    EXPECT_EQ(File(100003), file);
}

TEST_F(TakeAvatarControllerTest, ADamagedFileIsTakenAnew) {
    ReplaceFile(folder.path + "/avatar_100003.png", "half a picture");
    EXPECT_FALSE(Ask(100003));
    RunFrames(12);
    EXPECT_TRUE(frames[0]->portrait);
    EXPECT_EQ(Picture::Decode(File(100003)).height, 1180);
}

TEST_F(TakeAvatarControllerTest, OneThatFailsHoldsUpNoOthers) {
    GameData::AvatarDatas[7] = Share(AvatarData{.Id = 7, .AvatarPartReferences = {"items/smg.prefab"}});
    Ask(7);
    Ask(100003);
    RunFrames(24);
    EXPECT_NE(TakeLoggedErrors().find("is no part of an avatar"), std::string::npos);
    EXPECT_FALSE(frames[0]->portrait);
    EXPECT_EQ(File(7), "");
    EXPECT_TRUE(frames[1]->portrait);
}
