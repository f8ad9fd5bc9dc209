/*
 * Makes framebuffers to draw into, and copies or reads what they hold. The driver's objects come
 * into being at the first Use, which therefore has to precede Finish and Copy. With SmoothColors
 * the drawing goes into buffers of several samples, and the texture has it only after Finish;
 * otherwise it is drawn into directly.
 */
#include "engine/draw/render_target.h"

#include "engine/draw/gl.h"
#include "engine/draw/screen.h"
#include "engine/log/log.h"

RenderTarget::RenderTarget(int width, int height, Holds holds)
    : texture(holds == Holds::Shadows ? Texture::OfDepths(width, height, true)
                                      : Texture::OfTarget(width, height)),
      depths(holds == Holds::ColorsAndDepths ? Texture::OfDepths(width, height, false) : nullptr),
      holds(holds) {}

namespace {

void CheckFrame() {
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        LogError("the graphics driver refuses a picture to draw into");
}

void Attach(GLenum place, Texture& picture) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, picture.Name(), 0);
}

}  // namespace

void RenderTarget::Use() {
    // The viewport does not belong to the framebuffer, so it is set each time. What is attached
    // does, so the rest runs once.
    glViewport(0, 0, texture->Width(), texture->Height());
    if (frame_) return glBindFramebuffer(GL_FRAMEBUFFER, *frame_);
    frame_.Make();
    glBindFramebuffer(GL_FRAMEBUFFER, *frame_);
    if (holds == Holds::Shadows) {
        Attach(GL_DEPTH_ATTACHMENT, *texture);
        const GLenum none = GL_NONE;
        // There is no colour here, and the driver has to be told that none is written or read.
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    } else {
        holds == Holds::SmoothColors ? AttachBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, colorBuffer_)
                                     : Attach(GL_COLOR_ATTACHMENT0, *texture);
        depths ? Attach(GL_DEPTH_ATTACHMENT, *depths)
               : AttachBuffer(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, depthBuffer_);
    }
    CheckFrame();
}

void RenderTarget::AttachBuffer(unsigned place, unsigned format, GpuName& buffer) {
    buffer.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, *buffer);
    // Colour and depth both come through here for SmoothColors, since all parts of a frame need
    // the same number of samples. 0 gives an ordinary buffer.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, holds == Holds::SmoothColors ? 4 : 0, format,
                                     texture->Width(), texture->Height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, *buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, Gpu::WindowBuffer());  // which is shown at the end of the frame
}

void RenderTarget::Finish() {
    if (holds != Holds::SmoothColors) return;
    if (!finished_) {
        finished_.Make();
        glBindFramebuffer(GL_FRAMEBUFFER, *finished_);
        Attach(GL_COLOR_ATTACHMENT0, *texture);
        CheckFrame();
    }
    // The blit blends the samples of each pixel into one. Afterwards finished_ is the frame drawn
    // into, so call Use before drawing more.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, *frame_);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, *finished_);
    const int width = texture->Width(), height = texture->Height();
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// Goes into whatever frame is bound for drawing, at the same size from the lower left corner; only
// the read binding changes.
void RenderTarget::Copy() const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, *frame_);
    const int width = texture->Width(), height = texture->Height();
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void RenderTarget::UseWindow() {
    // The system may give the window a frame of its own, so 0 is not taken for granted.
    glBindFramebuffer(GL_FRAMEBUFFER, Gpu::WindowFrame());
    glViewport(0, 0, static_cast<int>(Screen::width), static_cast<int>(Screen::height));
}

namespace {

Picture ReadPixels(int width, int height) {
    // The size_t comes first so that the whole product is reckoned in it and not in int.
    Picture picture{width, height, std::vector<std::uint8_t>(std::size_t(4) * width * height)};
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

}  // namespace

Picture RenderTarget::Read() {
    const int width = texture->Width(), height = texture->Height();
    // Without a driver the picture still has the right size, all zeros.
    if (!Gpu::IsThere()) return {width, height, std::vector<std::uint8_t>(std::size_t(4) * width * height)};
    Use();
    Finish();
    // glReadPixels cannot read a frame with several samples, so the finished one is read in its
    // place.
    if (finished_) glBindFramebuffer(GL_FRAMEBUFFER, *finished_);
    return ReadPixels(width, height);
}

// The lowest row comes first there.
Picture RenderTarget::ReadWindow() {
    UseWindow();
    const auto read = ReadPixels(static_cast<int>(Screen::width), static_cast<int>(Screen::height));
    Picture picture{read.width, read.height, {}};
    const std::ptrdiff_t row = std::ptrdiff_t(4) * read.width;
    // Takes rows from the back: of three rows 0, 1, 2 the result holds 2, 1, 0.
    for (auto end = read.pixels.end(); end != read.pixels.begin(); end -= row)
        picture.pixels.insert(picture.pixels.end(), end - row, end);
    // What drawing left in the window's alpha would make the picture see-through.
    for (std::size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
    return picture;
}

RenderTarget& FitTarget(std::unique_ptr<RenderTarget>& target, float width, float height,
                        RenderTarget::Holds holds) {
    // Fractions are cut off and nothing goes below 1: 640.9 gives 640, 0.4 gives 1. A target that
    // still fits is kept with what it shows; otherwise it is replaced, and references to the old
    // one are void.
    const int x = std::max(1, static_cast<int>(width)), y = std::max(1, static_cast<int>(height));
    if (!target || target->texture->Width() != x || target->texture->Height() != y || target->holds != holds)
        target = std::make_unique<RenderTarget>(x, y, holds);
    return *target;
}

void ClearTarget(Color color) {
    // glClear heeds the write masks, so a state left by earlier drawing could keep it from the
    // depths.
    DrawState().Use();
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void ClearDepths() {
    // The colours stay, so what is drawn next lies over everything before it.
    DrawState().Use();
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}
