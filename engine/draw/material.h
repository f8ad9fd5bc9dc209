#pragma once

#include <array>

#include "engine/data/math.h"
#include "engine/data/record.h"
#include "engine/draw/program.h"
#include "engine/draw/texture.h"

/// How a surface looks: a shader with its values, read from a file below content/.
///
///     switches = "LIT DITHERED"        // see surface.glsl
///     _Opacity = 0.5
///     _AlbedoTexture = pictures/white.png
///
/// All who load the same file share it. Copy it, as in Share(*material), to change one alone.
class Material {
public:
    static Shared<Material> Load(const std::string& address);

    Material() = default;
    Material(const Material& other);
    Material& operator=(const Material& other);

    std::string shader = "surface.glsl";
    std::string switches = "LIT";
    DrawState state;
    int queue = 0;  // a higher one is drawn later; from 10 on the farthest surfaces come first

    /// Whether it has the value, from its file or since somebody set it.
    bool Has(Property property) const { return Find(property); }
    void Set(Property property, float value) { Set(property, Vec4{value, value, value, value}); }
    void Set(Property property, Vec4 value);
    void Set(Property property, Color value) { Set(property, Vec4{value.r, value.g, value.b, value.a}); }
    void Set(Property property, Shared<Texture> texture);
    float GetFloat(Property property) const { return GetVec4(property).x; }
    Vec4 GetVec4(Property property) const;  // zeros when it has no such value
    Color GetColor(Property property) const;
    Shared<Texture> GetTexture(Property property) const;

    /// For all materials that have no such value of their own.
    static void SetGlobal(Property property, float value);
    static void SetGlobal(Property property, Shared<Texture> texture);

    /// What a program draws.
    enum class Shape { Still, Skinned, Quads };
    /// From now on it draws shapes of this kind. False when the shader is broken.
    bool Use(Shape shape, bool isShaded = true);
    const int id = NewId();

private:
    struct Value {
        Property property;
        Vec4 numbers;
        Shared<Texture> texture;
    };
    static std::vector<Value> globals;
    static int NewId();
    const Value* Find(Property property) const;
    static Value& Own(std::vector<Value>& values, Property property);

    std::vector<Value> values_;
    std::array<Program*, 6> programs_{};  // for each shape, then those that look for shadows
};

template <>
struct TypeFor<Shared<Material>> {
    static constexpr const Type& type = contentType<Material>;
};
