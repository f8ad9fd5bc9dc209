/*
 * Copies small pictures into squares of one big texture and tells where they lie. Find returns the
 * place of a picture it knows; for a new one FindRoom supplies a square and Copy fills it, version
 * by version. A square is used again once the last owner of its picture has let go.
 */
#include "engine/draw/texture_atlas.h"

#include <algorithm>

#include "engine/draw/gl.h"

namespace {
constexpr int largeSide = 256, smallSide = 128;
}

std::optional<Vec4> TextureAtlas::Find(const Shared<Texture>& picture) {
    const int side = std::max(picture->Width(), picture->Height());
    if (side > largeSide || picture->IsTarget() || !Gpu::IsThere()) return {};
    // The copies belong to the context in which they were made; in another one all pictures have
    // to be copied again.
    if (std::exchange(context_, Gpu::Context()) != Gpu::Context()) places_.clear();

    const auto known = std::ranges::find_if(places_, [&](const Place& place) {
        // Equal owners mean the same picture. This also works for expired places, and a new
        // picture at an old address is not mistaken for the former one.
        return !place.picture.owner_before(picture) && !picture.owner_before(place.picture);
    });
    const bool isNew = known == places_.end();
    auto* place = isNew ? FindRoom(side > smallSide ? largeSide : smallSide) : &*known;
    if (!place) return {};
    if (isNew) {
        place->picture = picture;
        Copy(*picture, *place);
    }
    const auto right = [](int pixels) { return static_cast<float>(pixels) / width; };
    const auto down = [](int pixels) { return static_cast<float>(pixels) / height; };
    return Vec4{right(place->x), down(place->y), right(place->x + picture->Width()),
                down(place->y + picture->Height())};
}

TextureAtlas::Place* TextureAtlas::FindRoom(int side) {
    const auto isFree = [&](const Place& place) { return place.side == side && place.picture.expired(); };
    if (const auto free = std::ranges::find_if(places_, isFree); free != places_.end()) return &*free;

    // The large squares follow each other; four small ones take the place of a large one.
    int area = 0;
    // Every large square, whole or in four, adds 65536 to the area, so the division counts those
    // in use. There are 8 in a row and 4 rows; number 10 lies at x 512 and y 256.
    for (const auto& place : places_) area += place.side * place.side;
    const int next = area / (largeSide * largeSide), inRow = width / largeSide;
    if (next == inRow * (height / largeSide)) return nullptr;
    const int x = next % inRow * largeSide, y = next / inRow * largeSide;
    const auto first = places_.size();
    for (int down = 0; down < largeSide; down += side) {
        for (int right = 0; right < largeSide; right += side)
            places_.push_back({x + right, y + down, side, {}});
    }
    return &places_[first];
}

void TextureAtlas::Copy(Texture& picture, const Place& place) {
    if (!frame_) frame_.Make();
    // Name may upload the picture, which binds it to the spare unit, so the atlas has to be bound
    // after this.
    const auto name = picture.Name();
    texture_->BindToChange();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, *frame_);
    for (int level = 0; level < levels; ++level) {
        const auto shrink = [&](int pixels) { return std::max(pixels >> level, 1); };
        glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, level);
        glCopyTexSubImage2D(GL_TEXTURE_2D, level, place.x >> level, place.y >> level, 0, 0,
                            shrink(picture.Width()), shrink(picture.Height()));
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    // The atlas has its own copy now. If the picture is drawn by itself later, it is uploaded
    // again.
    picture.Free();
}
