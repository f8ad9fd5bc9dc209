// The small components that watch the device and the match.

#include <thread>

#include "engine/net/ping.h"
#include "engine/object/scene_file.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/startup/device_volume_manager.h"
#include "game/startup/game_manager.h"
#include "tests/world_test.h"

class MonitorsTest : public WorldTest {
protected:
    MonitorsTest() {
        // GameManager::Instance is used on the next line, so the prefab has to be built first.
        BuildFromFile("startup/GameManager.prefab", World::Scene());
        GameManager::Instance->object->Find("Build/Meters")->SetActive(true);  // as in a match
        RunFrames(1);
    }
    // Both are static and are set by the test of the frame rate, so they are put back for the
    // tests that follow.
    ~MonitorsTest() override {
        FirebaseManager::IsReady = false;
        GameData::GameModeDatas.clear();
    }
    static std::string TextOf(const char* label) {
        return GameManager::Instance->object->Find("Build/Meters")->Find(label)->Get<Text>()->text;
    }
};

TEST_F(MonitorsTest, TheAverageFrameRateOfAMatchIsReportedWithItsMap) {
    FirebaseManager::IsReady = true;
    GameManager::CurrentGameMode = GameMode::OCCUPY;
    GameData::GameModeDatas[GameMode::OCCUPY] = Share(GameModeData{.mapNames = {"Harbour", "Courtyard"}});
    // The frame times are powers of two, which a float holds exactly, so their sums carry no
    // rounding error. Four seconds take 256 frames of 1/64 and 64 frames of 1/16.
    const struct {
        float frame;
        const char *shown, *band;
    } cases[] = {{1 / 64.f, "64 FPS", "> 50"}, {1 / 32.f, "32 FPS", "30 - 40"}, {1 / 16.f, "16 FPS", "< 30"}};
    for (const auto& [frame, shown, band] : cases) {
        // Index 1 picks the second name, hence Map_Courtyard in the log.
        GameManager::MapIndex = 1;
        Gameplay::Current->State = GameplayState::Playing;
        RunFrames(static_cast<int>(4 / frame), frame);
        EXPECT_EQ(TextOf("Fps"), shown);
        Gameplay::Current->State = GameplayState::GameOver;
        // The capture starts only once the match is over, so the report has to come from the
        // frames after its end and not from those during play.
        testing::internal::CaptureStdout();
        RunFrames(static_cast<int>(1 / frame), frame);
        const auto log = testing::internal::GetCapturedStdout();
        EXPECT_NE(log.find(std::string("event fps, fps: Map_Courtyard: ") + band), log.npos) << log;
    }
    // There are two names, so index 2 is past the last one. That has to end in a logged error that
    // names the mode and the index.
    GameManager::MapIndex = 2;
    Gameplay::Current->State = GameplayState::Playing;
    RunFrames(8, 1 / 16.f);
    EXPECT_TRUE(TakeLoggedErrors().starts_with("Update Average Fps: GameModePlay: OCCUPY - MapIndex: 2"));
}

TEST_F(MonitorsTest, ShowsHowLongTheServerTakes) {
    RunFrames(2, 1);
    EXPECT_EQ(TextOf("Ping"), "Ping: 0") << "there is no server yet";
    // Without this the old "Ping: 0" would end the loop below before any server has answered.
    GameManager::Instance->object->Find("Build/Meters/Ping")->Get<Text>()->text.clear();
    NetworkManager::ServerDomainUrl = "127.0.0.1";
    RunFrames(2, 1);
    // Frames here take no real time, but an answer does. Each round therefore waits for a ping of
    // its own and only then lets the counter go on by a second.
    while (!TextOf("Ping").starts_with("Ping: ")) {
        const Ping later("127.0.0.1");  // once it has an answer, the one of the counter should have one too
        while (later.Milliseconds() < 0) std::this_thread::yield();
        RunFrames(1, 1);
    }
}

// Whoever turns the volume up from nothing is heard at the fourth step.
TEST_F(MonitorsTest, SoundPausesWhileTheDeviceIsSilent) {
    Object::Create("sound")->Add<AudioSource>()->object->Add<SoundManager>();
    const auto device = Object::Create("volume")->Add<DeviceVolumeManager>();
    std::string muted;
    // The steps are fifteenths of the full volume. Sound that is on survives step 2 and stops at
    // step 1. Once it is off, step 3 is not enough, and only step 4 brings it back. So step 2 is
    // silent on the way up and heard on the way down, which keeps the sound from flickering around
    // a single limit.
    for (const int step : {3, 1, 0, 2, 0, 1, 2, 3, 4, 2, 1}) {
        device->ApplyVolume(static_cast<float>(step) / 15);
        muted += device->IsVolumeMuted() ? "-" : "+";
    }
    EXPECT_EQ(muted, "+-------++-");
}

TEST_F(MonitorsTest, EffectsAreRichWhereTheDeviceCanDrawThem) {
    const auto scene = Object::Create("scene");
    BuildFromFile("effects/Explosion.prefab", *scene);
    RunFrames(1);
    const auto rich = scene->Find("Explosion/Rich");
    for (const int quality : {UserSettingData::GraphicQuality_High, UserSettingData::GraphicQuality_Medium}) {
        UserSettingManager::Current->GraphicQuality = quality;
        // Setting the quality alone tells nobody. The effect switches inside this call, as no
        // frame runs before the check.
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
        EXPECT_EQ(rich->IsActive(), quality == UserSettingData::GraphicQuality_High);
    }
}
