#pragma once

#include <vector>

#include "engine/data/math.h"
#include "engine/draw/gpu.h"
#include "engine/draw/property.h"

class Texture;

/// A shader of content/shaders/. One file holds both stages for desktop and phone, between #ifdef VERTEX and
/// #ifdef FRAGMENT; a line '#include "frame.glsl"' brings in another file.
class Program {
public:
    /// The switches are defined in the text: "SKINNED SHADOW".
    explicit Program(std::string address, std::string switches = "");

    /// From now on it draws. False when it is broken, which is logged once.
    bool Use();

    /// What the driver needs to build programs goes when it has built none for a while. A step of the frame.
    static void FreeCompiler();

    // Values of the program in use. What it does not have is ignored.
    void Set(Property property, float value) { Set(property, Vec4{value}); }
    void Set(Property property, Vec2 value) { Set(property, Vec4{value.x, value.y}); }
    void Set(Property property, Vec4 value);
    void Set(Property property, Texture& texture);

    enum class Stage { Vertex, Fragment };
    std::string Source(Stage stage, bool isPhone) const;

    struct Uniform {
        Property property;
        int place;
        int count;  // of floats
        int unit;   // of a texture, else -1
    };
    const std::vector<Uniform>& Uniforms() const { return uniforms_; }
    void Set(const Uniform& uniform, Vec4 value);  // as many of the numbers as it takes

private:
    bool Build();
    const Uniform* Find(Property property) const;

    const std::string address_;
    const std::string switches_;
    GpuName name_{GpuName::Kind::Program};
    bool isBroken_ = false;
    std::vector<Uniform> uniforms_;
};

/// Blocks of values that several programs read.
enum UniformBlock { FrameBlock, BonesBlock };
