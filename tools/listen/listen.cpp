// Plays a match into a device that nobody hears, and says how it sounds: how loud it is, whether it clips,
// whether the news of the player's own hits stands out of the fight, and each sound with its loudness and
// place:
//     listen [seconds = 200] [level = 11] [map = 0]

#include <vorbis/vorbisfile.h>

#include <cstdio>
#include <numbers>

#include "engine/application.h"
#include "engine/data/content_file.h"
#include "engine/draw/camera.h"
#include "engine/log/log.h"
#include "engine/sound/audio_device.h"
#include "engine/sound/voice.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "tests/whole_match.h"

namespace {

using Sound = std::vector<float>;  // two samples a frame

// Frames a second. A Sound holds two samples for each frame, so lengths computed from this are
// multiplied by 2.
constexpr int rate = AudioDevice::rate;

// The floor of 1e-6 keeps silence from becoming minus infinity: 1 gives 0 dB, 0.5 about -6 dB, and
// 0 gives -120 dB.
float Decibels(double level) { return static_cast<float>(20 * std::log10(std::max(level, 1e-6))); }

// Root mean square over both sides at once. The sum is divided by the whole length asked for, so
// what lies beyond the end of the sound counts as silence; an empty range gives 0. It needs from
// <= to, as the difference is unsigned.
double Level(const Sound& sound, std::size_t from, std::size_t to) {
    double sum = 0;
    for (auto i = from; i < std::min(to, sound.size()); ++i) sum += sound[i] * sound[i];
    return std::sqrt(sum / static_cast<double>(std::max<std::size_t>(to - from, 1)));
}

/// Lets one octave through.
Sound Filtered(const Sound& sound, double frequency) {
    // A band-pass filter of second order. Its quality is the square root of 2, which makes the
    // band about one octave wide around the frequency.
    const double turn = 2 * std::numbers::pi * frequency / rate,
                 alpha = std::sin(turn) / (2 * std::numbers::sqrt2);
    // All coefficients are divided by a0 beforehand. The one for x1 is zero and the one for x2 is
    // -b0, hence the x - x2 below.
    const double a0 = 1 + alpha, b0 = alpha / a0, a1 = -2 * std::cos(turn) / a0, a2 = (1 - alpha) / a0;
    Sound out(sound.size());
    // Left and right samples alternate, so each side is filtered on its own, with its own memory
    // and in steps of 2.
    for (int side = 0; side < 2; ++side) {
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        for (std::size_t i = side; i < sound.size(); i += 2) {
            const double x = sound[i], y = b0 * (x - x2) - a1 * y1 - a2 * y2;
            // The older values have to move on before the newer ones take their place.
            x2 = x1, x1 = x, y2 = y1, y1 = y;
            out[i] = static_cast<float>(y);
        }
    }
    return out;
}

// Decodes a clip at the first request and keeps it. The reference stays valid when more clips are
// added, since a std::map does not move its elements. A file that cannot be opened gives an empty
// clip, and is tried again the next time.
const Sound& ClipOf(const std::string& address) {
    static std::map<std::string, Sound> clips;
    auto& clip = clips[address];
    if (!clip.empty()) return clip;
    OggVorbis_File file;
    if (ov_fopen((contentFolder + "/" + address).c_str(), &file) != 0) return clip;
    const int channels = ov_info(&file, -1)->channels;
    float** samples = nullptr;
    for (int part = 0; const long count = ov_read_float(&file, &samples, 4096, &part);) {
        for (long i = 0; i < count; ++i) {
            clip.push_back(samples[0][i]);
            // With one channel this is the same sample as above, so a mono clip becomes two equal
            // sides.
            clip.push_back(samples[channels - 1][i]);
        }
    }
    ov_clear(&file);
    return clip;
}

/// What has begun to sound.
struct Event {
    // Counted in samples, not frames, and therefore even.
    std::size_t at = 0;  // in the recording
    std::string clip;
    float gain = 1;  // where the player is
    float distance = 0;
    bool isOwn = false;
};

struct Recording {
    Sound all;
    std::vector<Event> events;

    // Runs while the match does, as it asks for the camera and the player. The gain falls in a
    // straight line between the two distances: with a gain of 0.8, limits of 2 and 10 metres and a
    // distance of 6, it is 0.8 * (1 - 4 / 8) = 0.4. Sounds without a place keep their gain, and a
    // distance of 0.
    void Note(const std::string& clip, const Hearing& hearing) {
        Event event{.at = all.size(), .clip = clip, .gain = hearing.gain};
        if (hearing.isSpatial) {
            event.distance = Length(hearing.position - Camera::Main()->object->Position());
            const float way = std::clamp(event.distance, hearing.minDistance, hearing.maxDistance);
            event.gain *= 1 - (way - hearing.minDistance) / (hearing.maxDistance - hearing.minDistance);
            const auto& player = Gameplay::Current->LocalPlayer;
            event.isOwn = player && Length(hearing.position - player->RootTransform()->Position()) < 1.5f;
        }
        events.push_back(event);
    }

    /// In how many of a hundred cases the clip is 3 dB louder than all else, in some octave.
    void PrintWhatStandsOut(const std::string& name, double seconds) const {
        // Builds what the matching clips alone would sound like, each from its beginning and with
        // its gain; those that overlap add up. The name may be any part of an address, so one name
        // can cover several clips.
        Sound alone(all.size());
        std::vector<std::size_t> begins;
        for (const auto& event : events) {
            if (event.clip.find(name) == event.clip.npos) continue;
            begins.push_back(event.at);
            const auto& clip = ClipOf(event.clip);
            for (std::size_t i = 0; i < clip.size() && event.at + i < alone.size(); ++i)
                alone[event.at + i] += clip[i] * event.gain;
        }
        Sound rest(all.size());
        // Whatever the device played differently from this reconstruction remains here and counts
        // as other sound.
        for (std::size_t i = 0; i < all.size(); ++i) rest[i] = all[i] - alone[i];
        std::vector<bool> isHeard(begins.size());
        for (const double octave : {250, 500, 1000, 2000, 4000, 8000}) {
            const auto own = Filtered(alone, octave), others = Filtered(rest, octave);
            for (std::size_t i = 0; i < begins.size(); ++i) {
                // Doubled after the rounding, so that the end falls between two frames.
                const auto end = begins[i] + static_cast<std::size_t>(seconds * rate) * 2;
                // Both levels are taken over the same stretch, right after the beginning. One
                // octave is enough to count as heard.
                if (Decibels(Level(own, begins[i], end)) > Decibels(Level(others, begins[i], end)) + 3)
                    isHeard[i] = true;
            }
        }
        std::printf("%-16s stands out in %3.0f %% of %zu\n", name.c_str(),
                    100. * static_cast<double>(std::ranges::count(isHeard, true)) /
                        static_cast<double>(std::max<std::size_t>(begins.size(), 1)),
                    begins.size());
    }

    void PrintLoudness() const {
        // Ten milliseconds of both sides: at 48000 frames a second, 480 * 2 = 960 samples. An
        // incomplete block at the end is left out of the clipping and the peak, but not of the
        // loudness.
        constexpr std::size_t block = rate / 100 * 2;
        int clipped = 0, blocks = 0;
        float peak = 0;
        for (std::size_t i = 0; i + block <= all.size(); i += block, ++blocks) {
            float most = 0;
            for (std::size_t j = i; j < i + block; ++j) most = std::max(most, std::abs(all[j]));
            // One sample beyond full scale, on either side, marks the whole block.
            clipped += most > 1;
            peak = std::max(peak, most);
        }
        std::printf("blocks of 10 ms that clip %.2f %%, highest peak %+.1f dB, loudness %.1f dB\n",
                    100. * clipped / blocks, Decibels(peak), Decibels(Level(all, 0, all.size())));
    }

    void PrintEvents() const {
        struct Kind {
            std::vector<float> levels, distances;
        };
        // The player's own sounds are kept apart from the same clips heard from others.
        std::map<std::pair<std::string, bool>, Kind> kinds;
        for (const auto& event : events) {
            const auto& clip = ClipOf(event.clip);
            // At most the first fifth of a second, so that a long fading end does not make a clip
            // look quiet.
            const auto loudest = std::min<std::size_t>(clip.size(), rate / 5 * 2);
            auto& kind = kinds[{event.clip, event.isOwn}];
            kind.levels.push_back(Decibels(Level(clip, 0, loudest) * event.gain));
            kind.distances.push_back(event.distance);
        }
        // The median, or the upper of the two middle values when their number is even: of 4
        // values, the one at index 2. It reorders the list, which is never empty, because a kind
        // is made only together with its first values.
        const auto middle = [](std::vector<float>& values) {
            std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
            return values[values.size() / 2];
        };
        std::printf("\n%-36s times  dB    metres away\n", "sound");
        for (auto& [key, kind] : kinds)
            std::printf("%-30s %-5s %5zu %5.0f %5.0f\n", key.first.c_str(), key.second ? "own" : "",
                        kind.levels.size(), middle(kind.levels), middle(kind.distances));
    }
};

}  // namespace

int main(int count, char** arguments) {
    const float seconds = count > 1 ? std::stof(arguments[1]) : 200;
    AudioDevice::OpenInMemory();
    if (!AudioDevice::IsThere()) return 1;
    // Outlives the match, since the callback below holds a reference to it.
    Recording recording;
    {
        WholeMatch match(ClassType::Guardian, count > 2 ? std::stoi(arguments[2]) : 11,
                         count > 3 ? std::stoi(arguments[3]) : 0);
        AudioDevice::onBegin = [&](const auto& clip, const auto& hearing) { recording.Note(clip, hearing); };
        // Each frame of the match is followed by a sixtieth of a second of sound. An event is
        // dated by the samples gathered before that piece, so it is exact to one such step.
        while (match.seconds < seconds && match.RunFrame())
            std::ranges::copy(AudioDevice::Listen(1 / 60.f), std::back_inserter(recording.all));
        // Taken away before the match ends, as Note needs its camera and player.
        AudioDevice::onBegin = {};
    }
    TakeLoggedErrors();
    recording.PrintLoudness();
    recording.PrintWhatStandsOut("sounds/hit.ogg", 0.05);
    recording.PrintWhatStandsOut("sounds/headshot.ogg", 0.1);
    recording.PrintWhatStandsOut("kill_player", 0.2);
    recording.PrintEvents();
    AudioDevice::Close();
}
