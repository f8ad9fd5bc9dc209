/*
 * Plays clips through audio sources, a device and a mixer, and checks when a source counts as
 * playing, what can be heard and how loud the music is. Some tests need no device and go by frames
 * of 0.125 s; others open one in memory and look at the samples that Listen hands out. Device and
 * mixer belong to no single test, so changes to them are undone at the end.
 */
#include "engine/sound/audio_device.h"
#include "engine/sound/audio_mixer.h"
#include "engine/sound/audio_source.h"
#include "tests/world_test.h"

class SoundTest : public WorldTest {
protected:
    ~SoundTest() override { AudioMixer::TransitionTo("Unpaused", 0); }
    Ref<AudioSource> source = Object::Create("source")->Add<AudioSource>();
};

// Tests have no loudspeakers, and all goes on as if they had.
TEST_F(SoundTest, ASoundLastsAsLongAsItsClip) {
    source->PlayOneShot("sounds/gacha_idle_sound_loop.ogg");  // 2.04 s
    // 16 frames are 2 s, just short of the clip; two more make 2.25 s.
    RunFrames(16);
    EXPECT_TRUE(source->IsPlaying());
    RunFrames(2);
    EXPECT_FALSE(source->IsPlaying());

    source->clip = "sounds/click_button.ogg";
    source->loop = true;
    source->Play();
    RunFrames(100);
    EXPECT_TRUE(source->IsPlaying());
    // A source that is switched off loses its sound, even a looping one, and switching it on does
    // not bring it back.
    source->object->SetActive(false);
    source->object->SetActive(true);
    EXPECT_FALSE(source->IsPlaying());

    source->PlayOneShot("sounds/nothing.ogg");
    EXPECT_NE(TakeLoggedErrors(), "");
    source->PlayOneShot("sounds/nothing.ogg");
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, WhatSoundsInManyPlacesAtOnceIsHeardOnce) {
    const auto other = Object::Create("other")->Add<AudioSource>();
    for (const bool isSpatial : {false, true}) {
        for (const auto& each : {source, other}) {
            each->isSpatial = isSpatial;
            each->clip = "sounds/death.ogg";
            each->Play();
        }
        EXPECT_TRUE(source->IsPlaying());
        // Both asked in the same frame, and the first to ask gets the clip; a frame later the
        // other may play it too.
        EXPECT_FALSE(other->IsPlaying());
        RunFrames(1);
        other->Play();
        EXPECT_TRUE(other->IsPlaying());
        other->Stop();
        RunFrames(1);
    }
    source->isSpatial = false;
    source->Play();
    source->Stop();
    source->Play();
    EXPECT_TRUE(source->IsPlaying()) << "it begins anew";
    // The other source is still spatial from the last round above; the first is not, so the
    // distance between them does not matter.
    other->object->SetPosition({20, 0, 0});
    other->Play();
    EXPECT_FALSE(other->IsPlaying()) << "it is heard everywhere already";
}

TEST_F(SoundTest, APausedSoundGoesOnFromThere) {
    source->clip = "sounds/gacha_idle_sound_loop.ogg";  // 2.04 s
    source->Play();
    // 8 frames are 1 s; after the pause 8 more make 2 s, and the ninth passes the clip's 2.04 s.
    RunFrames(8);
    source->Pause();
    RunFrames(100);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    RunFrames(8);
    EXPECT_TRUE(source->IsPlaying());
    RunFrames(1);
    EXPECT_FALSE(source->IsPlaying());
}

// It is decoded while it plays, by another thread.
TEST_F(SoundTest, MusicGoesOnWithoutAGapWhereItBeginsAnew) {
    AudioDevice::OpenInMemory();
    source->clip = "sounds/music_result.ogg";  // 45 s
    source->loop = true;
    source->Play();
    const auto isSilent = [](const auto& samples) {
        return std::ranges::all_of(samples, [](float sample) { return sample == 0; });
    };
    int frames = 0;
    for (; isSilent(AudioDevice::Listen(0.125f)) && frames < 1000; ++frames) RunFrames(1);
    std::vector<double> gaps;
    for (double second = 0; second < 50; second += 0.125) {
        RunFrames(1);
        // 25 slices of 5 ms make up one frame, and 50 s reach past the 45 s at which the clip
        // begins again.
        for (int i = 0; i < 25; ++i) {
            if (isSilent(AudioDevice::Listen(0.005f))) gaps.push_back(second);
        }
    }
    EXPECT_EQ(gaps, std::vector<double>());

    AudioDevice::Close();  // the headphones go
    AudioDevice::OpenInMemory();
    for (frames = 0; isSilent(AudioDevice::Listen(0.125f)) && frames < 1000; ++frames) RunFrames(1);
    EXPECT_LT(frames, 1000);
    source->Stop();
    AudioDevice::Close();
}

TEST_F(SoundTest, BothEarsHearWhatSoundsAtTheSide) {
    AudioDevice::OpenInMemory();
    AudioDevice::SetListener({5, 0, 0}, {});
    source->isSpatial = true;
    source->object->SetPosition({15, 0, 0});
    source->PlayOneShot("sounds/gacha_idle_sound_loop.ogg");
    double left = 0, right = 0;
    const auto samples = AudioDevice::Listen(1);
    // Samples alternate between left and right; summed squares give energy, so 4 times the energy
    // is twice the amplitude.
    for (std::size_t i = 0; i < samples.size(); i += 2) {
        left += samples[i] * samples[i];
        right += samples[i + 1] * samples[i + 1];
    }
    EXPECT_GT(right, 4 * left);
    EXPECT_GT(left, right / 30);
    source->Stop();
    AudioDevice::SetListener({}, {});
    AudioDevice::Close();
}

TEST_F(SoundTest, AStepDoesNotCutOffWhatIsHeardFartherFromTheSamePlace) {
    AudioDevice::OpenInMemory();
    source->isSpatial = true;
    source->object->SetPosition({0, 0, 30});
    source->maxDistance = 60;
    source->PlayOneShot("sounds/use_skill_heal.ogg");
    source->maxDistance = 16;
    // At a distance of 30 the first sound is within its 60 and this one beyond its 16, so what is
    // heard must be the first.
    source->PlayOneShot("sounds/guardian_run1.ogg");
    RunFrames(1);
    AudioDevice::Listen(0.1f);  // the change glides
    EXPECT_TRUE(std::ranges::any_of(AudioDevice::Listen(0.1f), [](float sample) { return sample > 0.01f; }));
    source->Stop();
    AudioDevice::Close();
}

TEST_F(SoundTest, ASnapshotKeepsThePlayersVolume) {
    // -20 dB is a gain of 0.1; halfway through the 1 s of the transition, after 4 frames, 0.05 is
    // left.
    AudioMixer::SetVolume("Music Volume", -20);
    RunFrames(2);  // it glides there
    EXPECT_NEAR(AudioMixer::Gain("Music"), 0.1f, 0.001f);
    AudioMixer::TransitionTo("Paused", 1);
    RunFrames(4);
    EXPECT_NEAR(AudioMixer::Gain("Music"), 0.05f, 0.001f);
    RunFrames(4);
    EXPECT_EQ(AudioMixer::Gain("Music"), 0);
    AudioMixer::TransitionTo("Unpaused", 0);
    EXPECT_NEAR(AudioMixer::Gain("Music"), 0.1f, 0.001f);
    AudioMixer::SetVolume("Music Volume", 0);
    EXPECT_EQ(AudioMixer::Gain("None"), 1);
}

TEST_F(SoundTest, MusicThatThePlayerHasMutedIsSilentFromItsFirstMoment) {
    RunFrames(3);  // nothing is heard
    // -80 dB is a gain of 0.0001, and it holds without a frame in between.
    AudioMixer::SetVolume("Music Volume", -80);
    EXPECT_LT(AudioMixer::Gain("Music"), 0.001f);
    AudioMixer::SetVolume("Music Volume", 0);
    EXPECT_LT(AudioMixer::Gain("Music"), 0.001f) << "what is heard glides";
}
