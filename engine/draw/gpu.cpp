/*
 * Wraps the driver's objects and states so that they can outlive a lost context. Start raises the
 * context number, which makes each older GpuName read as none; GpuBuffer::Bind then makes a new
 * name, and Fill has to bring the contents again. DrawState::Use remembers the last state and
 * leaves out equal ones, so Start clears that memory too.
 */
#include "engine/draw/gpu.h"

#include <optional>
#include <string_view>

#include "engine/draw/gl.h"
#include "engine/draw/texture.h"

bool Gpu::isThere_ = false;
bool Gpu::isPhone_ = false;
int Gpu::context_ = 0;
int Gpu::longestSide_ = 2048;
int Gpu::windowFrame_ = 0;
int Gpu::windowBuffer_ = 0;

namespace {
std::optional<DrawState> current;
}

void Gpu::Start() {
    ++context_;
    isThere_ = true;
    isPhone_ = std::string_view(reinterpret_cast<const char*>(glGetString(GL_VERSION))).starts_with("OpenGL ES");
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longestSide_);
    // Asked before this code binds anything else, while the window's own frame and buffer are
    // still bound.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &windowFrame_);
    glGetIntegerv(GL_RENDERBUFFER_BINDING, &windowBuffer_);
    current.reset();
    Texture::ForgetBindings();
    // Equal depth passes, so a surface can be drawn over itself a second time.
    glDepthFunc(GL_LEQUAL);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Rows of pixels follow each other without padding: 5 pixels of 3 bytes take 15 bytes, where
    // the default alignment of 4 would expect 16.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

#ifdef EPOXY_GL_H
namespace {

template <class... Arguments>
void DoNothing(Arguments...) {}

}  // namespace

// epoxy reaches the driver through function pointers, which are replaced here for the whole
// process. Calls not named here, such as glGenBuffers, still reach the driver.
void Gpu::Stub() {
    epoxy_glBindBuffer = DoNothing;
    epoxy_glBindBufferRange = DoNothing;
    epoxy_glBindFramebuffer = DoNothing;
    epoxy_glBindTexture = DoNothing;
    epoxy_glBindVertexArray = DoNothing;
    epoxy_glBufferData = DoNothing;
    epoxy_glBufferSubData = DoNothing;
    epoxy_glBlitFramebuffer = DoNothing;
    epoxy_glClear = DoNothing;
    epoxy_glCopyTexSubImage2D = DoNothing;
    epoxy_glDrawArraysInstanced = DoNothing;
    epoxy_glDrawElements = DoNothing;
    epoxy_glDrawElementsInstanced = DoNothing;
    epoxy_glEnableVertexAttribArray = DoNothing;
    epoxy_glGenerateMipmap = DoNothing;
    epoxy_glRenderbufferStorageMultisample = DoNothing;
    epoxy_glTexImage2D = DoNothing;
    epoxy_glTexSubImage2D = DoNothing;
    epoxy_glUniform1f = DoNothing;
    epoxy_glUniform2f = DoNothing;
    epoxy_glUniform4f = DoNothing;
    epoxy_glUseProgram = DoNothing;
    epoxy_glVertexAttribDivisor = DoNothing;
    epoxy_glVertexAttribPointer = DoNothing;
}
#endif

void GpuName::Make() {
    Free();
    context_ = Gpu::Context();
    switch (kind_) {
        case Kind::Buffer:
            return glGenBuffers(1, &name_);
        case Kind::VertexArray:
            return glGenVertexArrays(1, &name_);
        case Kind::Texture:
            return glGenTextures(1, &name_);
        case Kind::Frame:
            return glGenFramebuffers(1, &name_);
        case Kind::FrameBuffer:
            return glGenRenderbuffers(1, &name_);
        case Kind::Program:
            name_ = glCreateProgram();
    }
}

void GpuName::Free() {
    // A name from a lost context must not be deleted, as the same number may belong to something
    // else in the new one. Then it is just dropped.
    const unsigned name = *this && Gpu::IsThere() ? name_ : 0;
    name_ = 0;
    if (name == 0) return;
    switch (kind_) {
        case Kind::Buffer:
            return glDeleteBuffers(1, &name);
        case Kind::VertexArray:
            return glDeleteVertexArrays(1, &name);
        case Kind::Texture:
            // The driver may give this number to the next texture, so a remembered binding must
            // not outlive it.
            Texture::ForgetBindings();
            return glDeleteTextures(1, &name);
        case Kind::Frame:
            return glDeleteFramebuffers(1, &name);
        case Kind::FrameBuffer:
            return glDeleteRenderbuffers(1, &name);
        case Kind::Program:
            return glDeleteProgram(name);
    }
}

namespace {
// In the order of GpuBuffer::Use, whose value is the index.
constexpr GLenum targets[] = {GL_ARRAY_BUFFER, GL_ELEMENT_ARRAY_BUFFER, GL_UNIFORM_BUFFER};
}

void GpuBuffer::Bind() {
    if (!name_) {
        name_.Make();
        // A new name has no memory yet, whatever the lost one had.
        size_ = 0;
    }
    glBindBuffer(targets[static_cast<int>(use_)], *name_);
}

// The driver gets new memory each time, so that it need not wait for what is still being drawn.
void GpuBuffer::Fill(const void* data, std::size_t size) {
    Bind();
    const auto target = targets[static_cast<int>(use_)];
    // Filled with 1000 bytes and then 1200, the buffer grows to 1800, and a later 1500 fits
    // without growing. It does not shrink when less is filled in.
    if (size > size_) size_ = size_ == 0 ? size : size + size / 2;  // what is filled once has no spare room
    glBufferData(target, static_cast<GLsizeiptr>(size_), nullptr, GL_STREAM_DRAW);
    glBufferSubData(target, 0, static_cast<GLsizeiptr>(size), data);
}

// Unlike Bind, this makes no name, so Fill must have run in this context before.
void GpuBuffer::BindBlock(int number, std::size_t offset, std::size_t size) {
    glBindBufferRange(GL_UNIFORM_BUFFER, number, *name_, static_cast<GLintptr>(offset),
                      static_cast<GLsizeiptr>(size));
}

void DrawState::Use() const {
    // Whoever changes one of these states by a direct call leaves current outdated, and the next
    // Use may then do nothing.
    if (current == *this) return;
    current = *this;
    const auto turn = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    turn(GL_BLEND, blend == Blend::Over);
    turn(GL_CULL_FACE, hide != Hide::Nothing);
    glCullFace(hide == Hide::Front ? GL_FRONT : GL_BACK);
    turn(GL_DEPTH_TEST, testsDepth);
    glDepthMask(writesDepth);
    glColorMask(writesColor, writesColor, writesColor, writesColor);
    turn(GL_POLYGON_OFFSET_FILL, isNearer);
    glPolygonOffset(-2, -4);
    turn(GL_STENCIL_TEST, stencil != Stencil::Off);
    // Mark writes 1 where a pixel passes the depth test. Unmarked draws where the stencil is not 1
    // and leaves it unchanged.
    glStencilFunc(stencil == Stencil::Mark ? GL_ALWAYS : GL_NOTEQUAL, 1, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, stencil == Stencil::Mark ? GL_REPLACE : GL_KEEP);
}
