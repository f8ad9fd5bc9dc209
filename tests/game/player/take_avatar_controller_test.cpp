/*
 * Asks the portrait controller for pictures through small frame components and checks the
 * textures, the PNG files in a temporary folder and the order of the answers. Each frame awaits
 * its picture in a coroutine, and the tests run engine frames until the answers are there. Loading
 * goes on in real time, hence the deadlines by the steady clock: a picture that does not come
 * makes a test fail instead of hanging it.
 */
#include "game/player/take_avatar_controller.h"

#include "engine/object/scene_file.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "game/core/addressable_manager.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "tests/engine/draw/draw_test.h"
#include "tests/temporary_folder.h"

/// A screen that wants a portrait.
class PortraitFrame : public Component {
public:
    Task<> Show(Shared<AvatarData> avatar, AvatarView view) {
        const auto taking = TakeAvatarController::Instance->GetAvatarTexture(avatar, view);
        portrait = co_await taking;
        // Set after the await also when the portrait is null, so that a failure can be told from
        // an answer that is still awaited.
        hasAnswer = true;
    }
    Shared<Texture> portrait;
    bool hasAnswer = false;
};
COMPONENT(PortraitFrame)

class TakeAvatarControllerTest : public DrawTest {
protected:
    TakeAvatarControllerTest() {
        // The folder is opened before any portrait is asked for, since the pictures are saved
        // there.
        Preferences::Open(folder.path);
        GameData::LoadAssets();
        BuildFromFile("lobby/Portraits.prefab", World::Scene());
    }
    ~TakeAvatarControllerTest() override {
        // The folder is a member and is deleted after this body has run, so the preferences let go
        // of it first.
        Preferences::Open("");
        AddressableManager::ReleaseAllAssets();
        GameEventHub::ClearAll();
    }

    void Ask(std::int64_t avatar, AvatarView view = AvatarView::Face) {
        const auto frame = Object::Create("frame")->Add<PortraitFrame>();
        // The task is not kept; the frame itself stores the result, and the list of frames is what
        // Taken looks at.
        frame->Show(GameData::AvatarDatas.at(avatar), view);
        frames.push_back(frame);
    }
    /// The last one that was asked for, once all are there; parts of the work are done by another thread.
    Shared<Texture> Taken() {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        const auto isAnswered = [](const auto& frame) { return frame->hasAnswer; };
        while (!std::ranges::all_of(frames, isAnswered) && std::chrono::steady_clock::now() < end)
            RunFrames(1);
        return frames.back()->portrait;
    }
    std::string File(std::int64_t avatar) const {
        return ReadFile(folder.path + "/avatar_" + std::to_string(avatar) + ".png");
    }

    const TemporaryFolder folder;
    std::vector<Ref<PortraitFrame>> frames;
};

TEST_F(TakeAvatarControllerTest, TakesEachPortraitOnceAndKeepsIt) {
    Ask(100003);
    Ask(100003);
    Ask(100004);
    ASSERT_TRUE(Taken());
    // The texture is the saved picture at 0.4 of its size: 910 x 1180 becomes 364 x 472.
    EXPECT_EQ(Taken()->Size(), Vec2(364, 472));
    EXPECT_TRUE(frames[0]->portrait);
    EXPECT_EQ(frames[0]->portrait, frames[1]->portrait);
    EXPECT_FALSE(TakeAvatarController::Instance->object->IsActive());

    const auto picture = Picture::Decode(File(100003));
    EXPECT_EQ(picture.width, 910);
    EXPECT_EQ(picture.pixels[3], 0) << "the ground is clear";
    // Four bytes make a pixel and the fourth is its opacity. Row 590 and column 455 are half of
    // 1180 and 910.
    EXPECT_EQ(picture.pixels[(590 * 910 + 455) * 4 + 3], 255) << "the face is in the middle";

    GameEventHub::Trigger(GameEvent::Change_Scene_Done);
    // One pixel takes the place of the saved portrait. A portrait taken anew would overwrite it
    // with a far larger file.
    ReplaceFile(folder.path + "/avatar_100003.png", Picture{1, 1, {0, 0, 0, 255}}.ToPng());
    Ask(100003);
    EXPECT_TRUE(Taken());
    EXPECT_LT(File(100003).size(), 100u) << "it comes from the file and is not taken again";
}

TEST_F(TakeAvatarControllerTest, AListIsFilledFromItsTopOn) {
    for (const int avatar : {100006, 100003, 100005, 100004, 100002}) Ask(avatar);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!frames.back()->hasAnswer && std::chrono::steady_clock::now() < end) {
        RunFrames(1);
        // True sorts before false here, so an answer below one that is still missing breaks the
        // order. It is checked after each frame, as the final state would not show it.
        ASSERT_TRUE(std::ranges::is_sorted(frames, std::greater(), &PortraitFrame::hasAnswer));
    }
    EXPECT_TRUE(frames.back()->portrait);
}

TEST_F(TakeAvatarControllerTest, NoneIsTakenInTheLightOfAMatch) {
    Ask(100003);
    while (!TakeAvatarController::Instance->object->IsActive()) RunFrames(1);
    // The controller is active, so this portrait is under way when the match begins. It is
    // answered with null and leaves no file.
    SceneState::CurrentSceneType = SceneType::Gameplay;
    EXPECT_FALSE(Taken());
    EXPECT_TRUE(File(100003).empty());

    Ask(100003);
    // A request made during the match is neither refused nor carried out: it waits, and is
    // answered after the scene type has changed.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
    while (std::chrono::steady_clock::now() < end) RunFrames(1);
    EXPECT_FALSE(frames[1]->hasAnswer);
    SceneState::CurrentSceneType = SceneType::Loading;
    EXPECT_TRUE(Taken());
}

TEST_F(TakeAvatarControllerTest, OutfitsAreSeenFromTheHipsUp) {
    Ask(100003);
    Ask(100003, AvatarView::Outfit);
    ASSERT_TRUE(Taken());
    const auto face = Picture::Decode(File(100003)),
               outfit = Picture::Decode(ReadFile(folder.path + "/outfit_100003.png"));
    // Both indices point at the opacity of a pixel. The face is seen from nearer and covers row
    // 350, column 180, which stays clear around the smaller head of the outfit view.
    const std::size_t besideTheHead = (350 * 910 + 180) * 4 + 3, chest = (760 * 910 + 455) * 4 + 3;
    EXPECT_EQ(face.pixels[besideTheHead], 255);
    EXPECT_EQ(outfit.pixels[besideTheHead], 0);
    EXPECT_EQ(outfit.pixels[chest], 255);
}

TEST_F(TakeAvatarControllerTest, ADamagedFileIsTakenAnew) {
    // The text cannot be decoded as a picture. The controller must then take the portrait and
    // replace the file, whose height is the full 1180 again.
    ReplaceFile(folder.path + "/avatar_100003.png", "half a picture");
    Ask(100003);
    EXPECT_TRUE(Taken());
    EXPECT_EQ(Picture::Decode(File(100003)).height, 1180);
}

TEST_F(TakeAvatarControllerTest, OneThatFailsHoldsUpNoOthers) {
    // Entered into the table because Ask looks avatars up by their number. The request ends with
    // null, and the next one must still be served.
    GameData::AvatarDatas[7] = Share(AvatarData{.Id = 7, .AvatarPartReferences = {"items/smg.prefab"}});
    Ask(7);
    EXPECT_FALSE(Taken());
    EXPECT_NE(TakeLoggedErrors().find("is no part of an avatar"), std::string::npos);
    EXPECT_EQ(File(7), "");
    Ask(100003);
    EXPECT_TRUE(Taken());
}
