/*
 * Makes textures and hands their pixels to the driver when they are needed. Load keeps one entry
 * for each path, with a weak reference to the texture and the reading that runs ahead of its
 * upload; Upload takes the pixels from that reading or starts one itself. Bind notes the time of
 * use, uploads what has no name yet and leaves the driver alone if the unit already holds the
 * texture. The table of bound names is shared by all textures, so code that changes bindings
 * without Bind has to call ForgetBindings.
 */
#include "engine/draw/texture.h"

#include <array>
#include <bit>
#include <map>

#include "engine/data/content_file.h"
#include "engine/draw/gl.h"
#include "engine/draw/picture_reading.h"
#include "engine/draw/preparation.h"
#include "engine/draw/render_quality.h"
#include "engine/log/log.h"
#include "engine/time/time.h"

namespace {

// The name that Bind last put into each unit; 0 after ForgetBindings, so that the next Bind
// reaches the driver.
std::array<unsigned, 16> bound;
constexpr int spareUnit = 15;    // for everything but drawing
constexpr double patience = 10;  // seconds until what is not drawn may go

struct File {
    // Weak, so that this table does not keep a texture alive after its last user.
    std::weak_ptr<Texture> texture;
    Shared<PictureReading> reading;  // none: nobody reads it now
    double readAt = 0;
};
std::map<std::string, File> files;  // by their paths

std::string PathOf(const std::string& address) { return contentFolder + "/" + address; }

Picture Chequered() {
    Picture picture{8, 8, {}};
    for (int i = 0; i < 64; ++i) {
        // Fields of four by four pixels: pixel 4 gives 1 + 0, which is odd and magenta; pixel 36,
        // four rows below, gives 9 + 1, which is even and black.
        const std::uint8_t level = (i / 4 + i / 32) % 2 ? 255 : 0;
        picture.pixels.insert(picture.pixels.end(), {level, 0, level, 255});
    }
    return picture;
}

Picture ReadPicture(const std::string& address) {
    // A reading is taken out of the table and used once. A later upload finds none and begins with
    // the file again.
    auto reading = std::exchange(files[PathOf(address)].reading, nullptr);
    try {
        if (!reading) reading = Share(PictureReading(ReadContent(address)));
        return reading->Take();
    } catch (...) {
        LogException("reading " + address);
        auto picture = Chequered();
        picture.AddSmaller();
        return picture;
    }
}

// Once another thread has read it.
void GiveToDriver(const std::string& path) {
    Preparation::Add([path] {
        const auto& [known, reading, readAt] = files[path];
        const auto texture = known.lock();
        // By the time this runs the texture may be gone, or a Bind may have uploaded it and taken
        // the reading.
        if (!texture || !reading) return;
        // Name uploads as a side effect. While the reading is not done the step queues itself
        // again, so that the driver's thread does not wait.
        reading->IsDone() ? void(texture->Name()) : GiveToDriver(path);
    });
}

}  // namespace

Shared<Texture> Texture::Load(const std::string& address) {
    constexpr int small = 256;  // such pictures are copied into an atlas, which the driver keeps
    constexpr int large = 512;  // these belong to a whole screen; the driver gets them when it is seen
    const auto path = PathOf(address);
    auto& [known, reading, readAt] = files[path];
    auto texture = known.lock();
    const auto side = [&texture] { return std::max(texture->width_, texture->height_); };
    // What remains after this line is a new texture, or a larger one that has lost its name: its
    // file is read again into the same object, ahead of its next drawing.
    if (texture && (texture->name_ || reading || side() <= small || !Gpu::IsThere())) return texture;
    try {
        auto file = ReadContent(address);
        // Only the size is needed at once, for layout and for the choices below; the pixels come
        // with Upload, by way of address_.
        if (!texture) texture = std::make_shared<Texture>(Picture::DecodeSize(file));
        texture->address_ = address;
        if (Gpu::IsThere()) {
            reading = Share(PictureReading(std::move(file)));
            readAt = Time::RealNow();
            if (side() <= large) GiveToDriver(path);
        }
    } catch (...) {
        LogException("reading " + address);
        // This one has no address_, so Upload uses its own pixels, and later calls get it back for
        // as long as somebody holds it.
        texture = std::make_shared<Texture>(Chequered());
    }
    known = texture;
    return texture;
}

Texture::Texture(Picture picture, Look look) : Texture(Kind::Colors, picture.width, picture.height) {
    look_ = look;
    pixels_ = std::move(picture.pixels);
    MultiplyByAlpha(pixels_);
}

Texture::Texture(PictureReading& reading) : Texture(Kind::Colors, 0, 0) {
    auto picture = reading.Take();
    width_ = picture.width;
    height_ = picture.height;
    pixels_ = std::move(picture.pixels);
}

Shared<Texture> Texture::OfBytes(int width, int height, const std::uint8_t* bytes) {
    // The constructor is private, which make_shared could not call.
    std::shared_ptr<Texture> texture(new Texture(Kind::Bytes, width, height));
    texture->bytes_ = bytes;
    return texture;
}

Shared<Texture> Texture::OfLevels(int width, int height, int levels) {
    auto texture = OfTarget(width, height);
    texture->levels_ = levels;
    return texture;
}

Shared<Texture> Texture::OfTarget(int width, int height) {
    return std::shared_ptr<Texture>(new Texture(Kind::Target, width, height));
}

Shared<Texture> Texture::OfDepths(int width, int height, bool compares) {
    std::shared_ptr<Texture> texture(new Texture(Kind::Depths, width, height));
    if (!compares) texture->look_ = Look::Pixels;
    return texture;
}

const Shared<Texture>& Texture::White() {
    static const Shared<Texture> white = std::make_shared<Texture>(Picture{1, 1, {255, 255, 255, 255}});
    return white;
}

void Texture::UpdateRows(int begin, int end) {
    if (!name_) return;  // it gets all rows with its name
    BindToChange();
    // Rows from begin up to, but not including, end. They follow each other without gaps: row 3 of
    // a texture 100 wide begins at byte 300.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, begin, width_, end - begin, GL_RED, GL_UNSIGNED_BYTE,
                    bytes_ + std::size_t(begin) * width_);
}

void Texture::Bind(int unit) {
    static double nextLook = 0;
    usedAt_ = Time::RealNow();
    // At most one look each second. The time of use is set before it, so the texture being bound
    // is not among the unused.
    if (usedAt_ > nextLook) {
        nextLook = usedAt_ + 1;
        constexpr std::size_t room = 150'000'000;  // for screens that are closed, to which players come back
        FreeUnused(usedAt_ - patience, room);
    }
    if (!name_) Upload();
    if (bound[unit] == *name_) return;
    bound[unit] = *name_;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, *name_);
}

void Texture::FreeUnused(double since, std::size_t room) {
    const auto sizeOf = [](const Texture& texture) {
        // Four bytes for a pixel and a third more for the smaller versions, since 1/4 + 1/16 and
        // so on approach 1/3: 256 by 256 counts as 349525 bytes.
        return std::size_t(4) * texture.width_ * texture.height_ * 4 / 3;
    };
    std::size_t held = 0;
    std::vector<Shared<Texture>> unused;
    // Textures that did not come from Load are not in this table: they are neither counted nor
    // freed here.
    for (auto& [path, file] : files) {
        const auto texture = file.texture.lock();
        // A reading that was not taken within the patience is dropped together with its pixels; an
        // upload after that reads the file anew.
        if (!texture || file.readAt < Time::RealNow() - patience) file.reading = nullptr;
        if (!texture || !texture->name_) continue;
        held += sizeOf(*texture);
        if (texture->usedAt_ < since) unused.push_back(texture);
    }
    // Those unused the longest go first, until the rest fits into the room.
    std::ranges::sort(unused, {}, [](const auto& texture) { return texture->usedAt_; });
    for (const auto& texture : unused) {
        if (held <= room) return;
        held -= sizeOf(*texture);
        texture->name_.Free();
    }
}

void Texture::BindToChange() {
    Bind(spareUnit);
    glActiveTexture(GL_TEXTURE0 + spareUnit);  // it may have been bound there all along
}

unsigned Texture::Name() {
    if (!name_) Upload();
    return *name_;
}

void Texture::ForgetBindings() { bound.fill(0); }

void Texture::Upload() {
    // The name has to exist before Bind, which would otherwise call Upload again without end.
    name_.Make();
    Bind(spareUnit);
    // This happens at every upload, also after Free. The size is taken over as well, because a
    // file that fails now yields the chequered picture of 8 by 8.
    if (!address_.empty()) {
        auto picture = ReadPicture(address_);
        width_ = picture.width;
        height_ = picture.height;
        pixels_ = std::move(picture.pixels);
    }
    struct Format {
        GLint inside;
        GLenum outside, type;
    };
    // In the order of Kind, whose value is the index: a new kind needs its row at the same place.
    constexpr Format formats[] = {{GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
                                  {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
                                  {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
                                  {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT}};
    const auto [inside, outside, type] = formats[static_cast<int>(kind_)];
    const auto set = [](GLenum what, GLint value) { glTexParameteri(GL_TEXTURE_2D, what, value); };
    const bool hasSmallerOnes = kind_ == Kind::Colors && look_ != Look::Pixels;
    const GLint filter = look_ == Look::Pixels ? GL_NEAREST : GL_LINEAR;
    // Pictures without a seam cover walls and hedges, where blending costs most.
    const bool hasNoSeam = address_.starts_with("pictures/surfaces/");
    const GLint wrap = look_ == Look::Repeated || hasNoSeam ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const bool isQuick = hasNoSeam && RenderQuality::current.smoothing == Smoothing::None;
    set(GL_TEXTURE_MAG_FILTER, isQuick ? GL_NEAREST : filter);
    set(GL_TEXTURE_MIN_FILTER, isQuick          ? GL_NEAREST_MIPMAP_NEAREST
                               : hasSmallerOnes ? GL_LINEAR_MIPMAP_NEAREST
                                                : filter);
    set(GL_TEXTURE_WRAP_S, wrap);
    set(GL_TEXTURE_WRAP_T, wrap);
    // The driver could make the smaller versions, too, but some wait for the whole last frame before.
    if (hasSmallerOnes && pixels_.size() == std::size_t(4) * width_ * height_) {
        Picture picture{width_, height_, std::move(pixels_)};
        picture.AddSmaller();
        pixels_ = std::move(picture.pixels);
    }
    // Null for targets and depths: the driver then reserves the memory without filling it.
    const auto* pixels = pixels_.empty() ? bytes_ : pixels_.data();
    int width = width_, height = height_;
    // Down to a single pixel: 256 by 64 has nine versions, as 256 needs nine bits. The shorter
    // side stops at 1 while the longer one goes on halving.
    const int levels =
        hasSmallerOnes ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : levels_;
    for (int level = 0; level < levels; ++level) {
        glTexImage2D(GL_TEXTURE_2D, level, inside, width, height, 0, outside, type, pixels);
        if (hasSmallerOnes) pixels += std::size_t(4) * width * height;
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    // Swapping with an empty vector gives the memory back, which clear would keep. The file can
    // supply the pixels again.
    if (!address_.empty()) std::vector<std::uint8_t>().swap(pixels_);
    // Without the upper limit the driver would expect versions down to 1 by 1 and treat the
    // texture as incomplete.
    if (levels_ > 1) {
        set(GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
        set(GL_TEXTURE_MAX_LEVEL, levels_ - 1);
    }
    if (kind_ == Kind::Depths &&
        look_ != Look::Pixels) {  // the driver compares; without that a phone cannot smooth depths
        set(GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        set(GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    }
}
