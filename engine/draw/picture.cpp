/*
 * Turns picture files into RGBA pixels and back, scales them and builds the chain of smaller
 * versions. Files that begin like WebP go to libwebp, others to stb_image, which is built in here
 * for PNG and JPEG alone. A file that can't be read ends in Reject, which throws. Pixels lie row
 * by row without gaps, and AddSmaller puts each smaller version right behind the larger one.
 */
#include "engine/draw/picture.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#define STB_IMAGE_RESIZE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_resize.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop
#include <webp/decode.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace {

[[noreturn]] void Reject(const char* reason) {
    throw std::runtime_error(std::string("it is no picture: ") + reason);
}

bool IsWebp(std::string_view file) { return file.starts_with("RIFF") && file.find("WEBP") == 8; }

const stbi_uc* BytesOf(std::string_view file) { return reinterpret_cast<const stbi_uc*>(file.data()); }

}  // namespace

Picture Picture::DecodeSize(std::string_view file) {
    Picture picture;
    int channels;
    if (IsWebp(file)) {
        if (!WebPGetInfo(BytesOf(file), file.size(), &picture.width, &picture.height)) Reject("no size");
        return picture;
    }
    if (!stbi_info_from_memory(BytesOf(file), static_cast<int>(file.size()), &picture.width, &picture.height,
                               &channels))
        Reject(stbi_failure_reason());
    return picture;
}

namespace {

Picture DecodeWebp(std::string_view file) {
    auto picture = Picture::DecodeSize(file);
    // The memory must be there beforehand, as libwebp writes straight into it. Beginning with
    // size_t keeps the product out of int.
    picture.pixels.resize(std::size_t(4) * picture.width * picture.height);
    if (!WebPDecodeRGBAInto(BytesOf(file), file.size(), picture.pixels.data(), picture.pixels.size(),
                            picture.width * 4))
        Reject("it is damaged");
    return picture;
}

}  // namespace

Picture Picture::Decode(std::string_view file) {
    if (IsWebp(file)) return DecodeWebp(file);
    Picture picture;
    int channels;
    // Four channels are asked for whatever the file has; channels only receives the file's own
    // count. The decoder's memory is freed even if the copy throws.
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(BytesOf(file), static_cast<int>(file.size()), &picture.width, &picture.height,
                              &channels, 4),
        stbi_image_free);
    if (!pixels) Reject(stbi_failure_reason());
    picture.pixels.assign(pixels.get(), pixels.get() + std::size_t(4) * picture.width * picture.height);
    return picture;
}

std::string Picture::ToPng() const {
    std::string file;
    const auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(data), size);
    };
    // Only width times height pixels are read, so smaller versions behind them are left out.
    stbi_write_png_to_func(append, &file, width, height, 4, pixels.data(), width * 4);
    return file;
}

Picture Picture::Scaled(int newWidth, int newHeight) const {
    Picture scaled{newWidth, newHeight, std::vector<std::uint8_t>(std::size_t(4) * newWidth * newHeight)};
    // Row lengths of 0 mean rows without gaps. Channel 3 is named as alpha and not flagged as
    // premultiplied, so colours are weighted by it and invisible pixels don't tint their
    // neighbours.
    stbir_resize_uint8_generic(pixels.data(), width, height, 0, scaled.pixels.data(), newWidth, newHeight, 0,
                               4, 3, 0, STBIR_EDGE_CLAMP, STBIR_FILTER_DEFAULT, STBIR_COLORSPACE_LINEAR,
                               nullptr);
    return scaled;
}

namespace {

/// Which two pixels of a longer row make one of a shorter one; the second one's share is out of 256.
struct Pair {
    int first, second, share;
};

std::vector<Pair> PairsFor(int size, int longer) {
    std::vector<Pair> pairs;
    for (int i = 0; i < size; ++i) {
        // The middle of the new pixel in 256ths of an old one. From 5 to 2 pixels, i = 0 gives 320
        // - 128 = 192: pixels 0 and 1, the second with 192 of 256. It can't be negative while size
        // is at most longer.
        const int at = ((2 * i + 1) * longer * 128 / size) - 128, first = at / 256;
        pairs.push_back({first, std::min(first + 1, longer - 1), at % 256});
    }
    return pairs;
}

}  // namespace

void Picture::AddSmaller() {
    std::size_t last = 0, size = 0;
    for (int w = width, h = height; w > 1 || h > 1; w = std::max(w / 2, 1), h = std::max(h / 2, 1))
        size += std::size_t(4) * w * h;
    // The loop stops before the last single pixel, hence 4 more: 4 by 2 needs 32 + 8 + 4 = 44
    // bytes. Growing can move the pixels, so it comes before any pointer is taken.
    pixels.resize(size + 4);
    for (int w = width, h = height; w > 1 || h > 1;) {
        const auto across = PairsFor(std::max(w / 2, 1), w), down = PairsFor(std::max(h / 2, 1), h);
        const auto* from = pixels.data() + last;
        last += std::size_t(4) * w * h;
        auto* to = pixels.data() + last;
        for (const auto& [upper, lower, low] : down) {
            const auto *above = from + std::size_t(4) * w * upper, *below = from + std::size_t(4) * w * lower;
            for (const auto& [left, right, share] : across) {
                for (int i = 0; i < 4; ++i) {
                    // Shares add up to 256 both ways, so the sum is 65536 times the value, and
                    // 32768 rounds it: 10, 20, 30 and 42 with shares of 128 give 26.
                    const int first = above[left * 4 + i] * (256 - share) + above[right * 4 + i] * share;
                    const int second = below[left * 4 + i] * (256 - share) + below[right * 4 + i] * share;
                    *to++ = static_cast<std::uint8_t>((first * (256 - low) + second * low + 32768) >> 16);
                }
            }
        }
        w = static_cast<int>(across.size());
        h = static_cast<int>(down.size());
    }
}
