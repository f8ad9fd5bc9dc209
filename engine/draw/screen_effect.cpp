/*
 * Draws a picture over the whole target in use, with one of five programs picked by the fields of
 * the effect. FillTarget adds the single quad and the draw state, so the program and its values
 * have to be set before it is called.
 */
#include "engine/draw/screen_effect.h"

#include "engine/draw/texture.h"
#include "engine/draw/vertex_stream.h"

void FillTarget(const DrawState& state) {
    static VertexStream stream({{VertexField::Kind::Float, 2}});
    static const std::vector<Vec2> corners{{-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    state.Use();
    stream.Fill(corners);
    stream.DrawQuads(0, 1);
}

void ScreenEffect::Draw(Texture& picture, Texture* depths) const {
    static Program copy("screen.glsl"), smooth("screen.glsl", "SMOOTH"), grey("screen.glsl", "SMOOTH GREY"),
        bent("screen.glsl", "BENT GREY"), blurred("screen.glsl", "BLURRED");
    // The first condition that holds wins: with a lensDistortion of 0.1 and a blur both set, bent
    // is chosen.
    auto& program = lensDistortion != 0 ? bent
                    : blur != Vec2()    ? blurred
                    : greyness > 0      ? grey
                    : smoothsEdges      ? smooth
                                        : copy;
    if (!program.Use()) return;
    program.Set("_MainTex", picture);
    program.Set("_Pixel",
                Vec2{1.f / static_cast<float>(picture.Width()), 1.f / static_cast<float>(picture.Height())});
    program.Set("_Step", blur);
    program.Set("_Bend", lensDistortion);
    program.Set("_Grey", greyness);
    program.Set("_Range", Vec4{nearest, farthest, sharpUntil});
    if (depths) program.Set("_Depths", *depths);
    FillTarget({.hide = Hide::Nothing, .testsDepth = false, .writesDepth = false});
}
