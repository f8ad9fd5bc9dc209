#include "engine/draw/render_target.h"

#include <epoxy/gl.h>

#include "engine/draw/screen.h"
#include "engine/log/log.h"

RenderTarget::RenderTarget(int width, int height, Holds holds)
    : texture(holds == Holds::Colors ? Texture::OfTarget(width, height) : Texture::OfDepths(width, height)) {}

void RenderTarget::Use() {
    const int width = texture->Width(), height = texture->Height();
    glViewport(0, 0, width, height);
    if (frame_) return glBindFramebuffer(GL_FRAMEBUFFER, *frame_);
    frame_.Make();
    glBindFramebuffer(GL_FRAMEBUFFER, *frame_);
    if (texture->HoldsDepths()) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture->Name(), 0);
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    } else {
        depths_.Make();
        glBindRenderbuffer(GL_RENDERBUFFER, *depths_);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->Name(), 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, *depths_);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        LogError("the graphics driver refuses a picture to draw into");
}

void RenderTarget::UseWindow() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, static_cast<int>(Screen::width), static_cast<int>(Screen::height));
}

namespace {

Picture ReadPixels(int width, int height) {
    Picture picture{width, height, std::vector<std::uint8_t>(std::size_t(4) * width * height)};
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    const std::size_t row = std::size_t(4) * width;  // the lowest row comes first
    for (int y = 0; y < height / 2; ++y) {
        const auto upper = picture.pixels.begin() + static_cast<std::ptrdiff_t>(y * row);
        std::swap_ranges(upper, upper + static_cast<std::ptrdiff_t>(row),
                         picture.pixels.end() - static_cast<std::ptrdiff_t>((y + 1) * row));
    }
    return picture;
}

}  // namespace

Picture RenderTarget::Read() {
    if (!Gpu::IsThere())
        return {texture->Width(), texture->Height(),
                std::vector<std::uint8_t>(std::size_t(4) * texture->Width() * texture->Height())};
    Use();
    return ReadPixels(texture->Width(), texture->Height());
}

Picture RenderTarget::ReadWindow() {
    UseWindow();
    auto picture = ReadPixels(static_cast<int>(Screen::width), static_cast<int>(Screen::height));
    for (std::size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
    return picture;
}

RenderTarget& FitTarget(std::unique_ptr<RenderTarget>& target, float width, float height) {
    const int x = std::max(1, static_cast<int>(width)), y = std::max(1, static_cast<int>(height));
    if (!target || target->texture->Width() != x || target->texture->Height() != y)
        target = std::make_unique<RenderTarget>(x, y);
    return *target;
}

void ClearTarget(Color color) {
    DrawState().Use();
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void ClearDepths() {
    DrawState().Use();
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}
