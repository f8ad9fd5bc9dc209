#pragma once

#include <optional>

#include "engine/draw/texture.h"

/// One texture that holds copies of many small ones, so that they can be drawn together. Each lies in a
/// square whose side is a power of two: smaller versions of it do not run into their neighbours.
class TextureAtlas {
public:
    /// Where a picture lies in it, as left, top, right and bottom. None when it is large, when
    /// it changes, or when there is no room.
    std::optional<Vec4> Find(const Shared<Texture>& picture);

    const Shared<Texture>& Get() const { return texture_; }

private:
    static constexpr int width = 2048, height = 1024;
    static constexpr int levels = 4;

    struct Place {
        int x, y, side;
        std::weak_ptr<Texture> picture;  // the place is free once it is gone
    };
    Place* FindRoom(int side);
    void Copy(Texture& picture, const Place& place);

    Shared<Texture> texture_ = Texture::OfLevels(width, height, levels);
    std::vector<Place> places_;
    int context_ = 0;
    GpuName frame_{GpuName::Kind::Frame};
};
