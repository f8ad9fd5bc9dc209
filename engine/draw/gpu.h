#pragma once

#include <cstddef>

#include "engine/data/enumeration.h"

/// The graphics driver. Without a window there is none: all can be used and nothing is drawn.
class Gpu {
public:
    /// Called by the window with each new context. What the driver held before is gone; all makes itself anew
    /// when it is used next.
    static void Start();
    static void Stop() { isThere_ = false; }
    static bool IsThere() { return isThere_; }

    /// The phone's dialect of the shaders.
    static bool IsPhone() { return isPhone_; }

    /// The longest side that a texture may have.
    static int LongestSide() { return longestSide_; }

    /// What is bound when the window is drawn into. Not all phones call it 0.
    static unsigned WindowFrame() { return static_cast<unsigned>(windowFrame_); }
    static unsigned WindowBuffer() { return static_cast<unsigned>(windowBuffer_); }

    /// For benchmarks on computers: the driver takes all calls and does nothing.
    static void Stub();

    /// Counts the contexts.
    static int Context() { return context_; }

private:
    static bool isThere_, isPhone_;
    static int context_, longestSide_, windowFrame_, windowBuffer_;
};

/// The name of something that the driver holds. It reads as none once the driver has lost it.
class GpuName {
public:
    enum class Kind { Buffer, VertexArray, Texture, Frame, FrameBuffer, Program };

    explicit GpuName(Kind kind) : kind_(kind) {}
    GpuName(const GpuName&) = delete;
    GpuName& operator=(const GpuName&) = delete;
    ~GpuName() { Free(); }

    explicit operator bool() const { return name_ != 0 && context_ == Gpu::Context(); }
    unsigned operator*() const { return name_; }

    void Make();
    void Free();

private:
    const Kind kind_;
    unsigned name_ = 0;
    int context_ = 0;
};

/// A piece of the driver's memory that is filled anew when it changes.
class GpuBuffer {
public:
    enum class Use { Vertices, Indices, Uniforms };

    explicit GpuBuffer(Use use) : use_(use) {}

    explicit operator bool() const { return bool(name_); }
    void Bind();
    void Fill(const void* data, std::size_t size);
    /// Uniforms: what the blocks with this number read.
    void BindBlock(int number, std::size_t offset, std::size_t size);

private:
    const Use use_;
    GpuName name_{GpuName::Kind::Buffer};
    std::size_t size_ = 0;
};

ENUM(Blend, None, Over)  // colours are multiplied by their alpha, so that alpha 0 adds light
ENUM(Hide, Back, Front, Nothing)

/// How triangles reach the picture.
struct DrawState {
    Blend blend = Blend::None;
    Hide hide = Hide::Back;
    enum class Stencil { Off, Mark, Unmarked } stencil = Stencil::Off;  // outlines go where no mark is
    bool testsDepth = true;
    bool writesDepth = true;
    bool writesColor = true;
    bool isNearer = false;  // lies on a surface

    void Use() const;
    bool operator==(const DrawState&) const = default;
};
