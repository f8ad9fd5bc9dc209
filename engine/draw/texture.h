#pragma once

#include "engine/data/math.h"
#include "engine/draw/content_type.h"
#include "engine/draw/gpu.h"
#include "engine/draw/picture.h"

class PictureReading;

/// A picture that the driver can draw. Its colours are multiplied by their alpha.
class Texture {
public:
    enum class Look { Smooth, Repeated, Pixels };  // Pixels: no blending between neighbours

    /// Shared by all who ask for the same file below content/, until the last one lets it go. A broken file
    /// is logged and shows as a chequered picture.
    static Shared<Texture> Load(const std::string& address);

    explicit Texture(Picture picture, Look look = Look::Smooth);
    /// What another thread has read.
    explicit Texture(PictureReading& reading);
    /// Shows bytes that stay with the caller, such as a store of glyphs. Shaders read them as red.
    static Shared<Texture> OfBytes(int width, int height, const std::uint8_t* bytes);
    /// One that others are copied into, with so many versions, each half as large as the one before.
    static Shared<Texture> OfLevels(int width, int height, int levels);
    /// A picture that a camera draws into.
    static Shared<Texture> OfTarget(int width, int height);
    static const Shared<Texture>& White();
    /// How far away things are. Shaders read the share of the neighbours that a point lies before, as for
    /// shadows, or the plain numbers.
    static Shared<Texture> OfDepths(int width, int height, bool compares);

    int Width() const { return width_; }
    int Height() const { return height_; }
    Vec2 Size() const { return {static_cast<float>(width_), static_cast<float>(height_)}; }

    /// Some rows of the caller's bytes have changed.
    void UpdateRows(int begin, int end);

    void Bind(int unit);
    void BindToChange();
    unsigned Name();
    /// Cameras may draw into it at any time.
    bool IsTarget() const { return kind_ == Kind::Target; }
    static void ForgetBindings();
    /// Gives its memory up until it is drawn next.
    void Free() { name_.Free(); }
    /// What was not drawn since then (Time::RealNow) is read again when it is needed. All of it stays as long
    /// as the driver holds no more bytes than these.
    static void FreeUnused(double since, std::size_t room = 0);

private:
    enum class Kind { Colors, Bytes, Target, Depths };

    Texture(Kind kind, int width, int height) : kind_(kind), width_(width), height_(height) {}
    void Upload();

    Kind kind_;
    int width_;
    int height_;
    int levels_ = 1;
    Look look_ = Look::Smooth;
    std::string address_;               // read again when the driver has lost it
    std::vector<std::uint8_t> pixels_;  // of pictures without a file
    const std::uint8_t* bytes_ = nullptr;
    GpuName name_{GpuName::Kind::Texture};
    double usedAt_ = 0;
};

template <>
struct TypeFor<Shared<Texture>> {
    static constexpr const Type& type = contentType<Texture>;
};
