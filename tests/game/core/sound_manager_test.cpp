/*
 * Checks how SoundManager turns the player's settings into mixer volumes and counts pauses.
 * Settings reach it through User_Setting_Data_Changed, and Change_Scene_Done makes it listen again
 * and undo lowered volumes. Settings, sound table, hub and mixer are static, so the fixture puts
 * them back.
 */
#include "game/core/sound_manager.h"

#include "engine/sound/audio_mixer.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "tests/world_test.h"

class SoundManagerTest : public WorldTest {
protected:
    SoundManagerTest() {
        RunFrames(1);
        GameData::SoundDatas.clear();
        GameData::SoundDatas[SoundId::click_button] = Share(
            SoundData{.soundType = SoundId::click_button, .audioClipDefault = "sounds/click_button.ogg"});
    }
    ~SoundManagerTest() override {
        UserSettingManager::Current = Share<UserSettingData>();
        // Has to come before ClearAll, while the manager still listens, or the mixer would keep
        // the volumes of this test.
        Change();
        GameEventHub::ClearAll();
        // ClearAll leaves listeners of this event in place, so they are removed by name.
        GameEventHub::ClearEvent(GameEvent::Change_Scene_Done);
        GameData::SoundDatas.clear();
    }

    static void Change() { GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed); }

    Ref<AudioSource> source = Object::Create("sounds")->Add<AudioSource>();
    Ref<SoundManager> manager = source->object->Add<SoundManager>();
};

TEST_F(SoundManagerTest, HoldsTheVolumesOfThePlayer) {
    auto& settings = *UserSettingManager::Current;
    // Zero has no logarithm, so it is raised to 0.0001, which is 20 × log10(0.0001) = -80 dB.
    settings.MusicVolume = 0;
    settings.SoundEffectVolume = 0.051f;
    Change();
    EXPECT_EQ(settings.MusicVolume, 0.0001f);
    EXPECT_FLOAT_EQ(AudioMixer::Volume("Music Volume"), -80);
    EXPECT_TRUE(SoundManager::IsSoundEffectOn);
    // Effects are on only above 0.05: 0.051 was on, 0.05 is off.
    settings.SoundEffectVolume = 0.05f;
    GameEventHub::ClearAll();  // as every scene change does
    GameEventHub::Trigger(GameEvent::Change_Scene_Done);
    Change();
    EXPECT_FALSE(SoundManager::IsSoundEffectOn);
    SoundManager::PlaySfx(SoundId::click_button);
    EXPECT_FALSE(source->IsPlaying());

    settings.SoundEffectVolume = 1;
    manager->DuckVolumes();
    // A fifth of full volume: 20 × log10(0.2) = -13.98 dB.
    EXPECT_NEAR(AudioMixer::Volume("Sound Effect Volume"), -13.98f, 0.01f);
    SoundManager::PlaySfx(SoundId::popup_open);  // not in the table
    EXPECT_FALSE(source->IsPlaying());
    SoundManager::PlaySfx(SoundId::click_button);
    EXPECT_TRUE(source->IsPlaying());
    GameEventHub::Trigger(GameEvent::Change_Scene_Done);  // whoever lowered them is gone
    EXPECT_FLOAT_EQ(AudioMixer::Volume("Sound Effect Volume"), 0);
}

TEST_F(SoundManagerTest, IsPausedAsLongAsAnybodyWantsIt) {
    manager->PushPause();
    manager->PushPause();
    manager->PopPause();
    EXPECT_EQ(AudioMixer::Snapshot(), "Paused");
    manager->PopPause();
    // One more than was pushed. The count must stop at zero, or the next PushPause would only
    // bring it back there and pause nothing.
    manager->PopPause();
    EXPECT_EQ(AudioMixer::Snapshot(), "Unpaused");
    manager->PushPause();
    // While paused, the choice of a snapshot must not end the pause.
    manager->UseLobbySnapshot();
    EXPECT_EQ(AudioMixer::Snapshot(), "Paused");
    manager->PopPause();
    manager->UseGachaSnapshot();
    EXPECT_EQ(AudioMixer::Snapshot(), "Gacha Box");
    manager->UseLobbySnapshot();
}
