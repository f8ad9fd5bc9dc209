/*
 * Reports how many megabytes a match needs. ProgramInMatch plays without a window and reads the
 * resident memory of the process; PicturesInMatch opens a window after the same minute of play and
 * adds up the textures, renderbuffers and buffers that OpenGL knows. These sums bind each object
 * to ask about it, so they change the bindings and need the context, which is why they run before
 * Window::Close.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <malloc.h>

#include <fstream>

#include "engine/application.h"
#include "engine/data/text.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "tests/whole_match.h"

namespace {

constexpr double megabyte = 1e6;

double ProgramMegabytes() {
    // Hands free heap memory back to the system first, or memory already freed could still count
    // as resident.
    malloc_trim(0);
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        // The kernel tells units of 1024 bytes: 200000 kB become 204.8 megabytes. stod skips the
        // blanks in front and stops at the unit.
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) * 1024 / megabyte;
    }
    return 0;
}

// OpenGL gives no list of its objects, so the names from 1 to 4095 are tried one by one; larger
// ones would not be counted.
constexpr unsigned mostNames = 4096;

int SizeOfLevel(int level) {
    const auto ask = [level](GLenum what) {
        GLint value = 0;
        glGetTexLevelParameteriv(GL_TEXTURE_2D, level, what, &value);
        return value;
    };
    // Bits per pixel, later rounded up to whole bytes: 5 + 6 + 5 = 16 bits make 2 bytes.
    int bits = 0;
    for (const auto part : {GL_TEXTURE_RED_SIZE, GL_TEXTURE_GREEN_SIZE, GL_TEXTURE_BLUE_SIZE,
                            GL_TEXTURE_ALPHA_SIZE, GL_TEXTURE_DEPTH_SIZE})
        bits += ask(part);
    return ask(GL_TEXTURE_WIDTH) * ask(GL_TEXTURE_HEIGHT) * ((bits + 7) / 8);
}

/// Pictures and what is drawn into.
double PictureMegabytes() {
    double bytes = 0;
    for (unsigned name = 1; name < mostNames; ++name) {
        if (!glIsTexture(name)) continue;
        glBindTexture(GL_TEXTURE_2D, name);
        // Twelve levels lead from 2048 down to 1. A level that does not exist has width 0 and adds
        // nothing.
        for (int level = 0; level < 12; ++level) bytes += SizeOfLevel(level);
    }
    for (unsigned name = 1; name < mostNames; ++name) {
        if (!glIsRenderbuffer(name)) continue;
        glBindRenderbuffer(GL_RENDERBUFFER, name);
        const auto ask = [](GLenum what) {
            GLint value = 0;
            glGetRenderbufferParameteriv(GL_RENDERBUFFER, what, &value);
            return value;
        };
        // Takes four bytes per sample. Without multisampling OpenGL tells 0 samples, which must
        // count as one; 1280 by 720 with 4 samples makes 14.7 megabytes.
        bytes += 4.0 * ask(GL_RENDERBUFFER_WIDTH) * ask(GL_RENDERBUFFER_HEIGHT) *
                 std::max(ask(GL_RENDERBUFFER_SAMPLES), 1);
    }
    return bytes / megabyte;
}

double BufferMegabytes() {
    double bytes = 0;
    for (unsigned name = 1; name < mostNames; ++name) {
        if (!glIsBuffer(name)) continue;
        GLint size = 0;
        glBindBuffer(GL_ARRAY_BUFFER, name);
        glGetBufferParameteriv(GL_ARRAY_BUFFER, GL_BUFFER_SIZE, &size);
        bytes += size;
    }
    return bytes / megabyte;
}

void PlayForAMinute(WholeMatch& match) {
    while (match.seconds < 60 && match.RunFrame(1 / 20.f)) {
    }
}

// What the game needs in a match consists of the program, which the first measures without a graphics driver,
// and of what it hands to the driver. The code and the compiled shaders of the driver do not count. It must
// be the same in each match.
void ProgramInMatch(benchmark::State& state) {
    for (auto _ : state) {
        WholeMatch match(ClassType::Gunner, 21);
        PlayForAMinute(match);
        state.counters["megabytes"] = ProgramMegabytes();
    }
    TakeLoggedErrors();
}

void PicturesInMatch(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    RenderQuality::current = RenderQuality::levels[1];
    for (auto _ : state) {
        WholeMatch match(ClassType::Gunner, 21);
        PlayForAMinute(match);
        Window::Open("benchmark", 1280, 720);
        for (int i = 0; i < 80; ++i) match.RunFrame(0.2f);  // then what was only loaded has been given up
        state.counters["pictures"] = PictureMegabytes();
        state.counters["buffers"] = BufferMegabytes();
        Window::Close();
    }
    TakeLoggedErrors();
}

}  // namespace

BENCHMARK(ProgramInMatch)->Unit(benchmark::kSecond)->Iterations(1)->Repetitions(20);
BENCHMARK(PicturesInMatch)->Unit(benchmark::kSecond)->Iterations(1)->Repetitions(3);
