// Plays a first start, opens all that the lobby offers twice, and plays matches. Tells of each frame that
// takes the main thread long, without the driver: where it happens, what it allocates, gives to the driver
// and reads from files, and the functions that most of it goes to:
//     hitches [matches = 2] [milliseconds = 8] [number: the same one does nearly the same again] [speed = 4]

#include <cxxabi.h>
#include <execinfo.h>

#include <csignal>
#include <cstdio>

#include "bench/processor_time.h"
#include "engine/canvas/scroll_view.h"
#include "engine/data/content_file.h"
#include "engine/device/device.h"
#include "engine/draw/gl.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "tests/hud_player.h"
#include "tests/load/process.h"
#include "tools/wanderer/wanderer.h"

namespace {

int matches = 2;
double longest = 8, speed = 4;
unsigned number = 1;
std::string place = "the first start";

/// In one frame.
struct Deeds {
    // Emptied at the start of each frame. Only the main thread adds allocations and files, so they
    // need no lock.
    long allocations = 0, bytesForDriver = 0;
    double driver = 0;  // milliseconds that it has built them
    std::string files;
};
Deeds deeds;
thread_local bool isMain = false;

// Processor time of the calling thread, so sleeping and waiting do not count. It measures the
// frame only when called on the main thread, which is also where the signal handler runs.
double Spent() { return ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID); }

// ---- Where the time goes

struct Sample {
    double weight;  // milliseconds since the one before
    int depth;
    void* calls[80];
};
// Of fixed size, so that the handler needs no memory from the heap. Once it is full, further
// samples of the frame are dropped.
std::array<Sample, 2000> samples;
std::atomic<std::size_t> sampleCount = 0;
std::atomic<bool> isInFrame = false;
double lastSample = 0;

void TakeSample(int) {
    if (!isInFrame || sampleCount == samples.size()) return;
    auto& sample = samples[sampleCount++];
    // Weighs by time used and not by count, as signals come unevenly: samples at 0.7 and 2.1 ms
    // weigh 0.7 and 1.4. The clock is read again after the backtrace, so its cost is not charged
    // to the next sample.
    sample.weight = Spent() - lastSample;
    sample.depth = backtrace(sample.calls, static_cast<int>(std::size(sample.calls)));
    lastSample = Spent();
}

// Has to be called on the main thread, because pthread_self() here decides whom the signals go to.
// A process-wide signal could land on another thread, whose stack would say nothing about the
// frame.
void StartSampling() {
    void* call;
    backtrace(&call, 1);  // loads what it needs
    std::signal(SIGPROF, TakeSample);
    std::thread([main = pthread_self()] {
        for (;;) {
            std::this_thread::sleep_for(std::chrono::microseconds(700));
            if (isInFrame) pthread_kill(main, SIGPROF);
        }
    }).detach();
}

/// Without parameters; empty for what has no name.
std::string NameOf(void* call) {
    char** symbols = backtrace_symbols(&call, 1);
    const std::string_view symbol = symbols[0];  // program(name+0x1f) [0x55...]
    const auto begin = symbol.find('(') + 1;
    const std::string mangled(symbol.substr(begin, symbol.find('+', begin) - begin));
    std::free(symbols);
    // Gives null for what is not a mangled C++ name, so plain C functions mostly come out empty
    // and MostlyIn leaves them out.
    char* readable = abi::__cxa_demangle(mangled.c_str(), nullptr, nullptr, nullptr);
    const std::string name = readable ? readable : "";
    std::free(readable);
    return name.substr(0, name.find('('));
}

/// From the frame inwards, as long as one function has most of its time.
std::string MostlyIn() {
    // Turns each sample into a list of names from the outermost call inwards. What lies outside
    // RunFrame is cut off, so that all lists start alike, and direct recursion shrinks to one
    // name. Then it goes down level by level, following the heaviest name.
    std::vector<std::pair<double, std::vector<std::string>>> ways;
    double all = 0;
    for (std::size_t i = 0; i < sampleCount; ++i) {
        std::vector<std::string> names;
        for (int call = samples[i].depth - 1; call >= 0; --call) {
            const auto name = NameOf(samples[i].calls[call]);
            if (name == "Application::RunFrame") names.clear();
            if (!name.empty() && (names.empty() || names.back() != name)) names.push_back(name);
        }
        ways.emplace_back(samples[i].weight, names);
        all += samples[i].weight;
    }
    std::string text;
    for (std::size_t depth = 0;; ++depth) {
        std::map<std::string, double> shares;
        for (const auto& [weight, names] : ways)
            if (depth < names.size()) shares[names[depth]] += weight;
        const auto most =
            std::ranges::max_element(shares, {}, [](const auto& share) { return share.second; });
        // Compared with the whole frame, not with the level above. With 6 ms in A > B, 3 in A > C
        // and 1 in D, A has 9 of 10 and B has 6, so both are told; a function with 4 below B ends
        // the text. Without samples it is empty.
        if (most == shares.end() || most->second < all / 2) return text;
        text += (depth ? " > " : "") + most->first;
        // Drops the samples that end here or went another way, so that the next level counts only
        // calls below the chosen one.
        std::erase_if(ways, [&](const auto& way) {
            return depth >= way.second.size() || way.second[depth] != most->first;
        });
    }
}

// ---- What the driver gets; it draws nothing

void CountPixels(GLenum, GLint, GLint, GLsizei width, GLsizei height, GLint, GLenum, GLenum,
                 const void* pixels) {
    // Null only reserves the texture and hands over no data. Otherwise four bytes per pixel are
    // assumed, whatever the format: 1024 x 1024 counts as about 4.2 MB.
    if (pixels) deeds.bytesForDriver += 4L * width * height;
}
void CountBuffer(GLenum, GLintptr, GLsizeiptr size, const void*) { deeds.bytesForDriver += size; }

// A template over the pointer itself, so that each function gets its own static original, which a
// lambda without captures can reach. An epoxy pointer starts as a resolver that overwrites it at
// the first call; saved before that, the resolver would throw the timing out again.
template <auto& function>
void TimeDriver() {
    function(0);  // only now is it the driver's own
    static const auto original = function;
    function = [](GLuint name) {
        const double start = Spent();
        original(name);
        deeds.driver += Spent() - start;
    };
}

// Needs the window's GL context, as TimeDriver calls both functions at once. Compiling and linking
// are timed rather than replaced, and the frame's own time leaves them out.
void ReplaceDriver() {
    Gpu::Stub();
    epoxy_glTexImage2D = CountPixels;
    epoxy_glBufferSubData = CountBuffer;
    epoxy_glReadPixels = [](GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, void*) {};
    TimeDriver<epoxy_glCompileShader>();
    TimeDriver<epoxy_glLinkProgram>();
}

}  // namespace

void* operator new(std::size_t size) {
    if (isMain) ++deeds.allocations;
    // malloc may return null for 0 bytes, which would look like a lack of memory, so at least 1 is
    // asked for.
    if (void* memory = std::malloc(std::max<std::size_t>(size, 1))) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

// The linker lets all who run a frame come here.
extern "C" void __real__ZN11Application8RunFrameEf(float seconds);
// With the linker's wrap option, calls to Application::RunFrame arrive here and the __real_ name
// leads to the original. All counters are reset before isInFrame lets samples in, and it is false
// again before they are read. A frame of 20 ms with 14 spent on shaders has 6 of its own and is
// not told at the usual limit of 8.
extern "C" void __wrap__ZN11Application8RunFrameEf(float seconds) {
    isMain = true;
    deeds = {};
    sampleCount = 0;
    const double start = lastSample = Spent();
    isInFrame = true;
    __real__ZN11Application8RunFrameEf(seconds);
    isInFrame = false;
    const double own = Spent() - start - deeds.driver;
    if (own < longest) return;
    const auto top = GamePopup::GetTop();
    std::printf("%5.1f ms in %s, %s: %ld allocations, %.1f MB for the driver\n      %s\n      %s\n", own,
                place.c_str(), top ? top->object->name.c_str() : "no popup", deeds.allocations,
                static_cast<double>(deeds.bytesForDriver) / 1e6, MostlyIn().c_str(),
                deeds.files.substr(0, 200).c_str());
    std::fflush(stdout);
}

class Hitches : public Wanderer {
protected:
    Hitches() : Wanderer(number) { speed_ = speed; }

    void Play() {
        EnterLobby();
        ChangeAccount([this](Account& account) {
            FillBag(account);
            account.Characters.at(0).Experience = 3'000'000;
        });
        place = "a start";
        // Starts once more with the filled account, so that this start can be told apart from the
        // very first.
        StartAgain();
        for (int match = 1; match <= matches; ++match) {
            // The second round shows what still takes long when everything has been opened before.
            for (const char* time : {"first", "second"}) OpenAll(time);
            PlayMatch(match);
        }
    }

private:
    void OpenAll(const std::string& time) {
        for (const std::string door :
             {"Places/Hero", "Places/Bag", "Places/Shop", "Places/Friends", "Places/Ranking", "Money/Mail",
              "Money/Chat", "Money/Settings", "Events/Daily", "Events/Quests", "Events/Race", "Events/Road",
              "Play/Mode", "Player/Frame"}) {
            GoHome();
            place = Join("the ", time, " visit to ", door);
            if (!TapIfThere("LobbyPanel/" + door)) continue;
            Wait(2);
            // Takes at most 12 steps behind each door, and stops early when one of them leads home
            // or into a match.
            for (int step = 0; step < 12 && !IsInMatch() && !IsHome(); ++step) {
                if (step % 4 == 0) Scroll();
                TakeStep("*");
                Wait(0.7);
            }
        }
        GoHome();
    }

    void Scroll() {
        const auto list = World::Scene().GetBelow<ScrollView>();
        if (!list || !list->object->IsActive()) return;
        const auto middle = list->object->Get<RectTransform>()->ScreenRect().Center();
        const auto move = [&](RawEvent::Kind kind, float way) {
            // Moves diagonally, so that lists that scroll sideways and those that scroll up or
            // down both follow. Each event gets a frame of its own, or the list would not see a
            // drag.
            rawEvents.push_back({.kind = kind, .position = middle + Vec2{-way, way}});
            WaitOneFrame();
        };
        move(RawEvent::Kind::FingerDown, 0);
        for (float way = 0; way < 400; way += 80) move(RawEvent::Kind::FingerMoved, way);
        move(RawEvent::Kind::FingerUp, 400);
        Wait(0.5);
    }

    void PlayMatch(int match) {
        place = "the way into a match";
        UiManager::Instance->GetPopup<LobbyPanel>()->Click_AutoMatching();
        const auto isPlaying = [] { return Gameplay::Current->State == GameplayState::Playing; };
        ASSERT_TRUE(Wait(60, isPlaying));
        place = "a match";
        HudPlayer thumbs;
        // Plays for at most 180 seconds of game time; what is left of the match is skipped below.
        for (const double end = seconds_ + 180; isPlaying() && seconds_ < end; WaitOneFrame()) {
            thumbs.Play(0.05f);
            if (Below(30) == 0) UseSomething();
        }
        thumbs.Rest();
        auto& length = NetworkManager::Instance->MatchDurationSeconds;
        // Moves the server past the end before the length is set to 0 for the game; the other way
        // round no time would pass.
        server.Pass(TimeSpan::FromSeconds(length));
        length = 0;
        place = "the way back";
        Wait(20, [] { return bool(Player::Find("ScoreboardPanel/Next")); });
        GoHome();
        std::printf("%.0f MB after match %d\n", MegabytesOf(getpid(), "VmRSS"), match);
    }
};

TEST_F(Hitches, AreTold) { Play(); }

int main(int count, char** arguments) {
    Device::KeepLittleMemory();  // as the game does
    if (count > 1) matches = std::atoi(arguments[1]);
    if (count > 2) longest = std::atof(arguments[2]);
    if (count > 3) number = std::atoi(arguments[3]);
    if (count > 4) speed = std::atof(arguments[4]);
    // SDL reads this when the window opens, so it has to be set before.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open("Boltyard", 1920, 1080);
    ReplaceDriver();
    beforeContentIsRead = [](const std::string& address) {
        // What other threads read does not hold up the frame, and they must not touch the string.
        if (isMain) deeds.files += address + " ";
    };
    StartSampling();
    testing::InitGoogleTest();
    return RUN_ALL_TESTS();
}
