#include "engine/draw/program.h"
#include "engine/draw/render_target.h"
#include "engine/draw/texture_atlas.h"
#include "engine/draw/vertex_stream.h"
#include "engine/time/time.h"
#include "tests/engine/draw/draw_test.h"
#include "tests/temporary_content.h"

namespace {

// One source serves both stages, and VERTEX tells them apart. The attribute locations follow the
// order of the fields in the vertex stream.
constexpr auto shader = R"(
uniform sampler2D _MainTex;
uniform vec4 _Color;
#ifdef VERTEX
layout(location = 0) in vec2 a_position;
layout(location = 1) in vec4 a_color;
out vec4 v_color;
void main() {
    gl_Position = vec4(a_position, 0.0, 1.0);
    v_color = a_color;
}
#else
in vec4 v_color;
out vec4 color;
void main() { color = v_color * _Color * texture(_MainTex, vec2(0.9, 0.1)); }
#endif
)";

// Must match the fields given to the stream in order and size: two floats, then four bytes that
// reach the shader as shares from 0 to 1.
struct Vertex {
    Vec2 position;
    std::uint8_t color[4];
};

class DeviceTest : public DrawTest {
protected:
    // The members are made before this body runs, so the Program exists before its file does and
    // has to read it later.
    DeviceTest() { content.Write("shaders/shader.glsl", shader); }

    // The colour of the left half, then of the right one.
    std::string Draw(Texture& texture) {
        target.Use();
        // Blue stays wherever nothing is drawn, so a program that fails to load gives "--B --B ".
        ClearTarget({0, 0, 1, 1});
        if (program.Use()) {
            // Yellow takes the blue out of the texture but lets red and green through, so a white
            // texture would read "RG-" and a red one "R--".
            program.Set("_Color", Vec4{1, 1, 0, 1});
            program.Set("_MainTex", texture);
            std::vector<Vertex> left;
            // The corners go left to right, first the upper pair and then the lower one. They end
            // at x = 0, the middle of the target.
            for (const Vec2 corner : {Vec2{-1, 1}, {0, 1}, {-1, -1}, {0, -1}})
                left.push_back({corner, {255, 255, 255, 255}});
            stream.Fill(left);
            DrawState{.hide = Hide::Nothing}.Use();
            stream.DrawQuads(0, 1);
        }
        const auto picture = target.Read();
        std::string colors;
        // Columns 2 and 13 of 16 lie on either side of the middle, in row 8. A channel counts as
        // present above 127.
        for (const int x : {2, 13}) {
            for (int i = 0; i < 3; ++i) colors += picture.pixels[(8 * 16 + x) * 4 + i] > 127 ? "RGB"[i] : '-';
            colors += ' ';
        }
        return colors;
    }

    TemporaryContent content;
    Program program{"shader.glsl"};
    VertexStream stream{{{VertexField::Kind::Float, 2}, {VertexField::Kind::Share, 4}}};
    RenderTarget target{16, 16};
};

// A phone's package holds them under the names of PNG and JPEG files.
TEST(PictureTest, ReadsWebp) {
    using namespace std::literals;
    // The suffix keeps the zero bytes; as a plain C string the file would end at the first of
    // them.
    const auto file =
        "RIFF \x00\x00\x00WEBPVP8L\x13\x00\x00\x00/\x01\x00\x00\x10\x0f\x10\xfb?\xff\xd7\xfc\x8f\x0a\x15\x88"
        "\xe8\x7f\x00\x00"s;
    const auto picture = Picture::Decode(file);
    EXPECT_EQ(picture.width, 2);
    EXPECT_EQ(picture.pixels, (std::vector<std::uint8_t>{255, 0, 0, 255, 0, 0, 255, 153}));
    EXPECT_THROW(Picture::Decode(file.substr(0, 30)), std::runtime_error);
}

TEST_F(DeviceTest, GoesOnAfterTheContextIsLost) {
    const Picture red{1, 1, {255, 0, 0, 255}};
    content.Write("red.png", red.ToPng());
    const auto fromFile = Texture::Load("red.png");
    const std::uint8_t full = 255;
    const auto glyphs = Texture::OfBytes(1, 1, &full);
    // The second round draws after a loss, so the texture from a file and the one from bytes both
    // have to be restored.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Draw(*fromFile), "R-- --B ");
        EXPECT_EQ(Draw(*glyphs), "R-- --B ");
        Window::LoseContext();
    }
}

TEST_F(DeviceTest, IsReadyBeforeItIsSeen) {
    content.Write("red.png", Picture{1, 1, {255, 0, 0, 255}}.ToPng());
    const auto texture = Texture::Load("red.png");
    RunFrames(1);
    // One frame was enough to read the picture. If the first drawing still had to read it, it
    // would find this text.
    content.Write("red.png", "whoever reads it only now sees something else");
    EXPECT_EQ(Draw(*texture), "R-- --B ");
}

TEST_F(DeviceTest, WhatWasDrawnLastStaysAsLongAsThereIsRoom) {
    const std::string names[]{"old.png", "new.png"};
    std::vector<Shared<Texture>> pictures;
    for (const auto& name : names) {
        content.Write(name, Picture{1, 1, {255, 0, 0, 255}}.ToPng());
        EXPECT_EQ(Draw(*pictures.emplace_back(Texture::Load(name))), "R-- --B ");
        RunFrames(1);
    }
    // The files turn green while the textures are red, so the colour tells which texture was freed
    // and read again.
    for (const auto& name : names) content.Write(name, Picture{1, 1, {0, 255, 0, 255}}.ToPng());
    // A picture of one pixel takes four bytes, so five hold one of them but not both, and the one
    // drawn longer ago has to go.
    constexpr std::size_t roomForOne = 5;
    Texture::FreeUnused(Time::RealNow() + 1, roomForOne);
    EXPECT_EQ(Draw(*pictures[0]), "-G- --B ");
    EXPECT_EQ(Draw(*pictures[1]), "R-- --B ");
}

TEST_F(DeviceTest, BrokenFilesAreLoggedByNameAndSeen) {
    content.Write("broken.png", "no picture");
    const auto standIn = Texture::Load("broken.png");
    EXPECT_NE(TakeLoggedErrors().find("broken.png"), std::string::npos);
    EXPECT_EQ(Draw(*standIn), "R-- --B ");
    content.Write("shaders/shader.glsl", "nonsense");
    Program broken("shader.glsl");
    EXPECT_FALSE(broken.Use());
    // Asking again must fail in the same way, not use a half-made program.
    EXPECT_FALSE(broken.Use());
    EXPECT_NE(TakeLoggedErrors().find("shader.glsl"), std::string::npos);
}

}  // namespace

TEST_F(DeviceTest, EachPictureOfAnAtlasHasAPlaceOfItsOwn) {
    TextureAtlas atlas;
    // Both pictures have the same pixels, so the atlas must tell them apart by texture and not by
    // content.
    const auto first = std::make_shared<Texture>(Picture{200, 1, std::vector<std::uint8_t>(800, 255)});
    const auto second = std::make_shared<Texture>(Picture{200, 1, std::vector<std::uint8_t>(800, 255)});
    const auto place = atlas.Find(first);
    EXPECT_NE(atlas.Find(second), place);
    EXPECT_EQ(atlas.Find(first), place);
}
