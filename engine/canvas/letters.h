#pragma once

#include "engine/draw/texture.h"
#include "engine/text/glyph_atlas.h"

/// A store of letters that can be drawn.
class Letters {
public:
    GlyphAtlas atlas;

    /// With all that were found until now.
    const Shared<Texture>& Picture() {
        const auto [begin, end] = atlas.TakeChanges();
        if (!picture_ || picture_->Height() != atlas.Height()) {
            picture_ = Texture::OfBytes(GlyphAtlas::width, atlas.Height(), atlas.Row(0));
        } else if (begin < end) {
            picture_->UpdateRows(begin, end);
        }
        return picture_;
    }

private:
    Shared<Texture> picture_;
};
