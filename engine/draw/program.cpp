/*
 * Builds shader programs from text and sets their values. The first Use calls Build, which
 * compiles and links what Source puts together and lists the uniforms; Find then looks in that
 * list for the setters. The setters write to whichever program the driver has in use, so Use has
 * to come first. Which program that is, and when the last one was built, is shared by all
 * programs.
 */
#include "engine/draw/program.h"

#include <algorithm>
#include <stdexcept>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/device/device.h"
#include "engine/draw/gl.h"
#include "engine/draw/texture.h"
#include "engine/log/log.h"
#include "engine/time/time.h"

namespace {

// Puts files in the place of the lines that name them.
std::string ReadShader(const std::string& address) {
    auto text = ReadContent("shaders/" + address);
    constexpr std::string_view include = "#include \"";
    // What is put in has had its own includes replaced by the recursion, so searching again from
    // the start comes to an end. Files must not include each other in a circle.
    for (std::size_t at; (at = text.find(include)) != text.npos;) {
        const auto name = at + include.size(), end = text.find('"', name);
        text.replace(at, end + 1 - at, ReadShader(text.substr(name, end - name)));
    }
    return text;
}

// The driver's word on a stage or program; throws when it refuses it.
template <class GetValue, class GetLog>
void Check(unsigned name, GLenum what, const GetValue& getValue, const GetLog& getLog) {
    GLint isGood = 0;
    getValue(name, what, &isGood);
    if (isGood) return;
    char message[2000] = "";
    getLog(name, sizeof(message), nullptr, message);
    throw std::runtime_error(message);
}

unsigned Compile(unsigned program, GLenum stage, const std::string& source) {
    const unsigned name = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(name, 1, &text, nullptr);
    glCompileShader(name);
    glAttachShader(program, name);
    glDeleteShader(name);  // goes once the program has let go of it
    // Checked last: a stage that fails is by now attached and marked for deletion, so it goes
    // together with the program.
    Check(name, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog);
    return name;
}

int CountFloats(GLenum type) {
    return type == GL_FLOAT ? 1 : type == GL_FLOAT_VEC2 ? 2 : type == GL_FLOAT_VEC3 ? 3 : 4;
}

unsigned inUse = 0;
int inUseIn = 0;     // context
double builtAt = 0;  // the last program, unless the compiler has gone since

}  // namespace

Program::Program(std::string address, std::string switches)
    : address_(std::move(address)), switches_(std::move(switches)) {}

std::string Program::Source(Stage stage, bool isPhone) const {
    // GLSL wants the version before anything else, so the switches and the file come after it.
    std::string source = isPhone ? "#version 300 es\nprecision highp float;\nprecision highp int;\n"
                                   "precision highp sampler2DShadow;\n"
                                 : "#version 330 core\n";
    source += stage == Stage::Vertex ? "#define VERTEX\n" : "#define FRAGMENT\n";
    for (const auto name : Split(switches_, ' ')) source += Join("#define ", name, "\n");
    return source + ReadShader(address_);
}

bool Program::Use() {
    if (!name_ && !Build()) return false;
    // The context counts too, since a new one may give the same number to another program.
    if (inUse != *name_ || inUseIn != Gpu::Context()) glUseProgram(*name_);
    inUse = *name_;
    inUseIn = Gpu::Context();
    return true;
}

bool Program::Build() {
    // A program that failed once is not tried again, so its error is not logged in every frame.
    if (isBroken_ || !Gpu::IsThere()) return false;
    name_.Make();
    // Noted before compiling, because a failed build wakes the compiler as well.
    builtAt = Time::RealNow();
    try {
        const auto vertex = Compile(*name_, GL_VERTEX_SHADER, Source(Stage::Vertex, Gpu::IsPhone()));
        const auto fragment = Compile(*name_, GL_FRAGMENT_SHADER, Source(Stage::Fragment, Gpu::IsPhone()));
        glLinkProgram(*name_);
        for (const auto stage : {vertex, fragment}) glDetachShader(*name_, stage);
        Check(*name_, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog);
    } catch (...) {
        LogException(Join("shaders/", address_, " ", switches_));
        isBroken_ = true;
        name_.Free();
        return false;
    }
    for (const auto& [block, name] : {std::pair(FrameBlock, "Frame"), {BonesBlock, "Bones"}}) {
        // A program that does not read a block has no index for it and is left alone.
        const auto index = glGetUniformBlockIndex(*name_, name);
        if (index != GL_INVALID_INDEX) glUniformBlockBinding(*name_, index, block);
    }
    glUseProgram(*name_);
    // Build has bound the program past the record that Use keeps. 0 is no program's name, so Use
    // binds again and writes down name and context.
    inUse = 0;
    uniforms_.clear();
    GLint count = 0;
    glGetProgramiv(*name_, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0, units = 0; i < count; ++i) {
        char name[100];
        GLint size;
        GLenum type;
        glGetActiveUniform(*name_, i, sizeof(name), nullptr, &size, &type, name);
        const int place = glGetUniformLocation(*name_, name);
        if (place < 0) continue;  // part of a block
        const bool isTexture = type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW;
        // Samplers get units 0, 1, 2 in the order the driver lists them. The unit stays with the
        // program, so setting a texture later only has to bind it there. glUniform1i writes to the
        // program in use, hence glUseProgram above.
        if (isTexture) glUniform1i(place, units);
        uniforms_.push_back({name, place, CountFloats(type), isTexture ? units++ : -1});
    }
    return true;
}

void Program::FreeCompiler() {
    // 0 means there is nothing to let go. Every build starts the second anew, so a row of builds
    // keeps the compiler.
    if (builtAt == 0 || Time::RealNow() < builtAt + 1) return;
    builtAt = 0;
    GLboolean isKnown = GL_FALSE;  // some computers do not have what all phones have
    glGetBooleanv(GL_SHADER_COMPILER, &isKnown);
    if (isKnown) glReleaseShaderCompiler();
    Device::GiveBackMemory();
}

const Program::Uniform* Program::Find(Property property) const {
    const auto found = std::ranges::find(uniforms_, property, &Uniform::property);
    return found == uniforms_.end() ? nullptr : &*found;
}

void Program::Set(Property property, Vec4 value) {
    if (const auto* uniform = Find(property)) Set(*uniform, value);
}

void Program::Set(const Uniform& uniform, Vec4 value) {
    switch (uniform.count) {
        case 1:
            return glUniform1f(uniform.place, value.x);
        case 2:
            return glUniform2f(uniform.place, value.x, value.y);
        case 3:
            return glUniform3f(uniform.place, value.x, value.y, value.z);
        default:
            return glUniform4f(uniform.place, value.x, value.y, value.z, value.w);
    }
}

void Program::Set(Property property, Texture& texture) {
    if (const auto* uniform = Find(property)) texture.Bind(uniform->unit);
}
