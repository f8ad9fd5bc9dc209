/*
 * Shapes text into glyphs with HarfBuzz and draws single glyphs as coverage pictures with
 * FreeType, both from one font held in memory. The constructor opens the face and builds the
 * shaper upon its tables; Shape then yields the glyph indices that Draw takes. Both are const, yet
 * they share a buffer and the size set on the face, so calls on one file must not overlap.
 */
#include "engine/text/font_file.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

struct FontFile::Handles {
    // The shaper reads its tables through the face, so it must go before the face does. Handles
    // still null after a failed constructor are accepted here too.
    ~Handles() {
        hb_buffer_destroy(buffer);
        hb_font_destroy(shaper);
        FT_Done_Face(face);
    }

    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    hb_buffer_t* buffer = hb_buffer_create();
    float pixels = 0;  // the size that the face is set to
};

namespace {

// Made at the first call and kept until the program ends. If that fails, the exception leaves the
// static unset and the next call tries again.
FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("letters cannot be drawn at all");
        return made;
    }();
    return library;
}

// Reads compressed files too, which the shaper alone cannot.
hb_blob_t* ReadTable(hb_face_t*, hb_tag_t tag, void* face) {
    // A length of 0 makes FreeType report only the size of the table; the second call fetches the
    // bytes. The blob then owns the memory and releases it with free.
    FT_ULong length = 0;
    if (FT_Load_Sfnt_Table(static_cast<FT_Face>(face), tag, 0, nullptr, &length)) return nullptr;
    auto* table = static_cast<FT_Byte*>(std::malloc(length));
    FT_Load_Sfnt_Table(static_cast<FT_Face>(face), tag, 0, table, &length);
    return hb_blob_create(reinterpret_cast<char*>(table), length, HB_MEMORY_MODE_WRITABLE, table, std::free);
}

// FreeType counts in 64ths of a pixel, so 1.5 becomes 96.
FT_F26Dot6 ToFixed(float pixels) { return std::lround(pixels * 64); }

// Lays a bitmap over the picture.
void Add(FT_BitmapGlyph glyph, GlyphPicture& picture) {
    const auto& bitmap = glyph->bitmap;
    // Rows run downwards while top points up, hence the swapped order: with a picture top of 20
    // and a glyph top of 18, the glyph starts in row 2. The loops skip what lies outside the
    // picture.
    const int left = glyph->left - picture.left, top = picture.top - glyph->top;
    for (int y = std::max(0, -top); y < std::min<int>(bitmap.rows, picture.height - top); ++y) {
        for (int x = std::max(0, -left); x < std::min<int>(bitmap.width, picture.width - left); ++x) {
            auto& pixel = picture.pixels[(top + y) * picture.width + left + x];
            // The larger value wins, since a sum could pass 255 where outline and letter overlap.
            pixel = std::max(pixel, bitmap.buffer[y * bitmap.pitch + x]);
        }
    }
}

}  // namespace

FontFile::FontFile(std::string bytes)
    : number([] {
          static int last = 0;
          return ++last;
      }()),
      bytes_(std::move(bytes)),
      handles_(std::make_unique<Handles>()) {
    auto& face = handles_->face;
    // FreeType does not copy the bytes. They must outlive the face, which holds because bytes_ is
    // declared before handles_ and so is destroyed after it.
    if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(bytes_.data()), bytes_.size(), 0,
                           &face)) {
        throw std::runtime_error("this is no font");
    }
    auto* tables = hb_face_create_for_tables(ReadTable, face, nullptr);
    hb_face_set_upem(tables, face->units_per_EM);
    handles_->shaper = hb_font_create(tables);
    hb_face_destroy(tables);
    ascent = static_cast<float>(face->ascender) / face->units_per_EM;
    // The face counts the descender as negative below the baseline; here it becomes positive, so
    // -250 of 1000 units gives 0.25.
    descent = -static_cast<float>(face->descender) / face->units_per_EM;
}

FontFile::~FontFile() = default;

bool FontFile::Has(char32_t letter) const {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(handles_->shaper, letter, &glyph);
}

void FontFile::Shape(std::string_view text, std::size_t begin, std::size_t end,
                     std::vector<ShapedGlyph>& glyphs) const {
    auto* buffer = handles_->buffer;
    hb_buffer_clear_contents(buffer);
    // The shaper gets the whole text and not just the part, so letters at its edges join with
    // their neighbours, and clusters count bytes from the start of the text.
    hb_buffer_add_utf8(buffer, text.data(), text.size(), begin, end - begin);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(handles_->shaper, buffer, nullptr, 0);

    unsigned count;
    const auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = 1.0f / handles_->face->units_per_EM;
    for (unsigned i = 0; i < count; ++i) {
        glyphs.push_back({.file = this,
                          .index = infos[i].codepoint,
                          .letter = infos[i].cluster,
                          .x = places[i].x_offset * unit,
                          .y = places[i].y_offset * unit,
                          .advance = places[i].x_advance * unit});
    }
}

GlyphPicture FontFile::Draw(std::uint32_t glyph, float pixels, float penX, float outline) const {
    const auto face = handles_->face;
    // The size stays set on the face between calls, so it is only set again when it differs.
    if (handles_->pixels != pixels) {
        FT_Set_Char_Size(face, 0, ToFixed(pixels), 0, 0);
        handles_->pixels = pixels;
    }
    GlyphPicture picture;
    FT_Glyph letter;
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(face->glyph, &letter)) {
        return picture;
    }
    FT_Glyph stroke = letter;
    if (outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, ToFixed(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // The stroke is a new glyph and the letter stays alive, because it is still needed to fill
        // the inside.
        FT_Glyph_Stroke(&stroke, stroker, false);
        FT_Stroker_Done(stroker);
    }
    FT_Vector pen{ToFixed(penX), 0};
    for (auto* part : {&stroke, &letter}) {
        FT_Glyph_To_Bitmap(part, FT_RENDER_MODE_NORMAL, &pen, true);
        const auto bitmap = reinterpret_cast<FT_BitmapGlyph>(*part);
        // The outline comes first and sets the size of the picture; the letter is then laid into
        // it.
        if (picture.pixels.empty()) {
            picture.width = static_cast<int>(bitmap->bitmap.width);
            picture.height = static_cast<int>(bitmap->bitmap.rows);
            picture.left = bitmap->left;
            picture.top = bitmap->top;
            picture.pixels.resize(picture.width * picture.height);
        }
        Add(bitmap, picture);
        if (outline == 0) break;  // both are the same
    }
    // Without an outline both names meant one glyph, which the line below releases.
    if (outline > 0) FT_Done_Glyph(letter);
    FT_Done_Glyph(stroke);
    return picture;
}
