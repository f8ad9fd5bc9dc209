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

/// What lies in memory now, without the code of the graphics driver.
double ProgramMegabytes() {
    malloc_trim(0);
    std::ifstream maps("/proc/self/smaps");
    double kilobytes = 0;
    bool isOfDriver = false;
    for (std::string line; std::getline(maps, line);) {
        const bool isHead = line.find('-') < line.find(' ');
        if (isHead) {
            const auto has = [&](const char* part) { return line.find(part) != line.npos; };
            isOfDriver = has("_dri.so") || has("libLLVM") || has("libgallium") || has("mesa");
        } else if (line.starts_with("Rss:") && !isOfDriver) {
            kilobytes += std::stod(line.substr(4));
        }
    }
    return kilobytes * 1024 / megabyte;
}

constexpr unsigned mostNames = 4096;

int SizeOfLevel(int level) {
    const auto ask = [level](GLenum what) {
        GLint value = 0;
        glGetTexLevelParameteriv(GL_TEXTURE_2D, level, what, &value);
        return value;
    };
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

}  // namespace

// What the game itself needs in a match: the program without a window, and what it has handed to the driver.
// The driver's own code and its compiled shaders do not count. It must be the same in each match.
void MemoryOfMatch(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    RenderQuality::current = RenderQuality::levels[1];
    for (auto _ : state) {
        WholeMatch match(ClassType::Gunner, 21);
        while (match.seconds < 60 && match.RunFrame(1 / 20.f)) {
        }
        Window::Open("benchmark", 1280, 720);
        for (int i = 0; i < 30; ++i) match.RunFrame();
        const double pictures = PictureMegabytes(), buffers = BufferMegabytes();
        Window::Close();
        const double program = ProgramMegabytes();
        state.counters["program_MB"] = program;
        state.counters["pictures_MB"] = pictures;
        state.counters["buffers_MB"] = buffers;
        state.counters["all_MB"] = program + pictures + buffers;
    }
    TakeLoggedErrors();
}
BENCHMARK(MemoryOfMatch)->Unit(benchmark::kSecond)->Iterations(1)->Repetitions(20);
