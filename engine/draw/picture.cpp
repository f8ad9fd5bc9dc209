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

#include <memory>
#include <stdexcept>

namespace {

[[noreturn]] void Reject() {
    throw std::runtime_error(std::string("it is no picture: ") + stbi_failure_reason());
}

const stbi_uc* BytesOf(std::string_view file) { return reinterpret_cast<const stbi_uc*>(file.data()); }

}  // namespace

Picture Picture::DecodeSize(std::string_view file) {
    Picture picture;
    int channels;
    if (!stbi_info_from_memory(BytesOf(file), static_cast<int>(file.size()), &picture.width, &picture.height,
                               &channels))
        Reject();
    return picture;
}

Picture Picture::Decode(std::string_view file) {
    Picture picture;
    int channels;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(BytesOf(file), static_cast<int>(file.size()), &picture.width, &picture.height,
                              &channels, 4),
        stbi_image_free);
    if (!pixels) Reject();
    picture.pixels.assign(pixels.get(), pixels.get() + std::size_t(4) * picture.width * picture.height);
    return picture;
}

std::string Picture::ToPng() const {
    std::string file;
    const auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(data), size);
    };
    stbi_write_png_to_func(append, &file, width, height, 4, pixels.data(), width * 4);
    return file;
}

Picture Picture::Scaled(int newWidth, int newHeight) const {
    Picture scaled{newWidth, newHeight, std::vector<std::uint8_t>(std::size_t(4) * newWidth * newHeight)};
    stbir_resize_uint8_generic(pixels.data(), width, height, 0, scaled.pixels.data(), newWidth, newHeight, 0,
                               4, 3, 0, STBIR_EDGE_CLAMP, STBIR_FILTER_DEFAULT, STBIR_COLORSPACE_LINEAR,
                               nullptr);
    return scaled;
}
