// Everything that has a place in the world. Switches:
//     SKINNED, QUADS      what is drawn, else meshes at rest
//     LIT                 by sun and sky, else as it is
//     DITHERED            fades by leaving out pixels: _Opacity, _AlbedoTexture
//     OVERLAY             a glow over what was drawn before: _Alpha, _Speed
//     PATTERN             a skin of three colours on what may be painted: _Skin_Map, _R_Color_Skin ...
//     LETTERS             the texture tells how much of each pixel is covered
//     MIRROR              shows the picture of a PlanarReflection
//     SCROLLED            the picture goes on and on, and _Offset moves it
//     WATER               waves wander over it; the flatter one looks, the more it shows the sky
//     GROUND              its texture tells the light, and what moves throws shadows on it: _Shade
//     SHADOW              writes depths only
//     SHADE               shows nothing but the shadow that falls on it
//     SHADED              looks for shadows, added by the engine where the quality wants them; heroes are then lit
//                         in each pixel, all else always at its corners
//     OUTLINE             a wider hull: _Width in pixels of a screen that is 1080 high
#include "frame.glsl"

#ifdef DITHERED
uniform sampler2D _AlbedoTexture;
#define _MainTex _AlbedoTexture
#else
uniform sampler2D _MainTex;
#endif
uniform vec4 _Color;
uniform vec4 _MainTex_ST;  // size and offset
#ifdef SCROLLED
uniform vec4 _Offset;
#endif

#if defined(LIT) && (!defined(SHADED) || !defined(SKINNED))
#define COARSE
#endif

#ifdef LIT
vec3 Light(vec3 albedo, float gloss, vec3 normal, vec3 eye, float shadow) {
    float towards = dot(normal, u_sun.xyz);
    float up = normal.y * 0.5 + 0.5;
    float sun = clamp(towards * 0.62 + 0.38, 0.0, 1.0) * shadow;
    vec3 light = albedo * (u_sunColor.rgb * sun + mix(u_groundLight.rgb, u_skyLight.rgb, up));
    float rim = 1.0 - clamp(dot(normal, eye), 0.0, 1.0);
    light += (albedo * 0.9 + vec3(0.05, 0.07, 0.11)) * (rim * rim * rim * up);
    float shine = max(dot(normal, normalize(eye + u_sun.xyz)), 0.0);
    shine *= shine;
    shine *= shine;
    shine *= shine;
    float shine32 = shine * shine;
    shine32 *= shine32;
    return light + vec3(1.0, 0.95, 0.85) * (shine32 * shine * gloss * 0.55 * sun);
}
#endif

// How much of a colour the air between leaves.
float Clear(vec3 position) {
    vec3 way = (u_eye.xyz - position) * u_fog.w;
    return exp2(-dot(way, way));
}

#ifdef VERTEX

layout(location = 0) in vec3 a_position;
#ifdef QUADS
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_color;
const vec3 a_normal = vec3(0.0, 1.0, 0.0);
#else
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec2 a_uv;
layout(location = 3) in vec4 a_color;
#ifdef SKINNED
layout(location = 4) in uvec2 a_joints;
layout(location = 5) in vec2 a_weights;
layout(std140) uniform Bones { vec4 u_bones[192]; };
#else
layout(location = 6) in vec4 a_x;
layout(location = 7) in vec4 a_y;
layout(location = 8) in vec4 a_z;
layout(location = 9) in vec4 a_tint;
#endif
#endif

invariant gl_Position;  // what is drawn again over the same mesh meets the same depths

#ifndef SHADOW
out vec3 v_position;
out vec3 v_normal;
out vec2 v_uv;
out vec4 v_color;
#ifdef SHADED
out vec3 v_shadow;
#endif
#ifdef COARSE
out vec3 v_fog;  // what shine and air add
#ifdef SHADED
out vec3 v_shade;  // the share of its light that the shade leaves
#endif
#elif !defined(LIT)
flat out vec3 v_fog;
out float v_clear;
#endif
#ifdef PATTERN
out vec3 v_place;
out vec3 v_side;
#endif
#endif
#ifdef OUTLINE
uniform float _Width;
#endif

#ifdef SKINNED
vec4 Row(int i) {
    ivec2 j = ivec2(a_joints) * 3 + i;
    return u_bones[j.x] * a_weights.x + u_bones[j.y] * a_weights.y;
}
#endif

void main() {
#ifdef QUADS
    vec3 position = a_position, normal = a_normal;
    vec4 tint = vec4(1.0);
#else
#ifdef SKINNED
    vec4 x = Row(0), y = Row(1), z = Row(2), tint = vec4(1.0);
#else
    vec4 x = a_x, y = a_y, z = a_z, tint = a_tint;
#endif
    vec4 p = vec4(a_position, 1.0);
    vec3 position = vec3(dot(x, p), dot(y, p), dot(z, p));
    vec3 normal = normalize(vec3(dot(x.xyz, a_normal), dot(y.xyz, a_normal), dot(z.xyz, a_normal)));
#endif
    gl_Position = Project(position);
#ifndef SHADOW
    v_position = position;
    v_normal = normal;
    v_uv = a_uv * _MainTex_ST.xy + _MainTex_ST.zw;
#ifdef SCROLLED
    v_uv += _Offset.xy;
#endif
#if defined(QUADS) || defined(LIT)
    v_color = a_color * tint;
#else
    v_color = vec4(sqrt(a_color.rgb), 1.0) * tint;
#endif
#ifdef LIT
    v_color.rgb *= ToLight(_Color.rgb);
#else
    v_color.rgb *= _Color.rgb;
#endif
#ifdef COARSE
    // Shine and fog do not take the colour of the surface, which is that of its corners nearly everywhere.
    vec3 eye = normalize(u_eye.xyz - position), shine = Light(vec3(0.0), v_color.a, normal, eye, 1.0);
    vec3 light = Light(v_color.rgb, v_color.a, normal, eye, 1.0) - shine;
#ifdef SCROLLED
    vec3 base = textureLod(_MainTex, v_uv, 9.0).rgb;  // one colour for all of it
#else
    vec3 base = textureLod(_MainTex, v_uv, 0.0).rgb;
#endif
    float clear = Clear(position);
#ifdef SHADED
    v_shade = ToScreen(Light(v_color.rgb, 0.0, normal, eye, 1.0 - u_sun.w) - Light(vec3(0.0), 0.0, normal, eye, 1.0)) /
              max(ToScreen(light), 0.001);  // a pure colour lacks the others
#endif
    v_color.rgb = ToScreen(light) * clear;
    v_fog = ToScreen(mix(u_fog.rgb, light * ToLight(base) + shine, clear)) - v_color.rgb * base;
#elif !defined(LIT)
    v_fog = ToScreen(u_fog.rgb);
    v_clear = Clear(position);
#endif
#ifdef SHADED
    vec4 s = vec4(position + normal * 0.03, 1.0);  // off the surface, which would else shade itself
    v_shadow = vec3(dot(u_shadow[0], s), dot(u_shadow[1], s), dot(u_shadow[2], s));
#endif
#ifdef PATTERN
    v_place = a_position;
    v_side = a_normal;
#endif
#endif
#ifdef OUTLINE
    vec4 ahead = Project(position + normal * 0.01);
    vec2 way = (ahead.xy / ahead.w - gl_Position.xy / gl_Position.w) * u_screen.xy;
    gl_Position.xy += way / max(length(way), 0.0001) * max(_Width * u_screen.y / 1080.0, 1.0) * 2.0 * u_screen.zw *
                      gl_Position.w;
#endif
}

#else
#ifdef SHADOW

void main() {}

#else

in vec3 v_position;
in vec3 v_normal;
in vec2 v_uv;
in vec4 v_color;
#ifdef COARSE
in vec3 v_fog;
#ifdef SHADED
in vec3 v_shade;
#endif
#elif !defined(LIT)
flat in vec3 v_fog;
in float v_clear;
#endif
out vec4 color;

#ifdef DITHERED
uniform float _Opacity;
uniform float _Global_Dither_Tiling;
#endif

#ifdef SHADED
in vec3 v_shadow;
uniform sampler2DShadow _ShadowMap;

// How much of the sun reaches the point; the driver softens the edges. The border of the map is free of shadows, and so
// is all that lies beyond.
float Reach() { return texture(_ShadowMap, v_shadow); }
float Sun() { return 1.0 - u_sun.w * (1.0 - Reach()); }
#else
float Sun() { return 1.0; }
#endif

#ifdef PATTERN
in vec3 v_place;
in vec3 v_side;
uniform sampler2D _Skin_Map;
uniform vec4 _R_Color_Skin;
uniform vec4 _G_Color_Skin;
uniform vec4 _B_Color_Skin;
uniform vec2 _Tiling_Skin;
uniform vec2 _Offset_Skin;
uniform float _Rotation;

// To the right and down on the side of the model that one looks at. Most weapons show their flanks.
vec2 Along(vec3 v) {
    vec3 side = abs(v_side) * vec3(1.3, 1.0, 1.0);
    if (side.x >= max(side.y, side.z)) return vec2(v.z, -v.y);
    return side.y > side.z ? v.zx : -v.xy;
}

// What may be painted lies right of the middle of its swatch.
vec3 Paint(vec3 plain) {
    const float tilesInUnit = 6.0;
    float angle = radians(_Rotation), c = cos(angle), s = sin(angle);
    mat2 turn = mat2(c, s, -s, c) * tilesInUnit;
    vec2 right = turn * Along(dFdx(v_place)) * _Tiling_Skin, up = turn * Along(dFdy(v_place)) * _Tiling_Skin;
    if (fract(v_uv.x * 16.0) < 0.6) return plain;
    vec2 at = turn * Along(v_place) * _Tiling_Skin + _Offset_Skin;
    vec3 share = textureGrad(_Skin_Map, fract(at), right, up).rgb;  // it goes on and on
    return (_R_Color_Skin.rgb * share.r + _G_Color_Skin.rgb * share.g + _B_Color_Skin.rgb * share.b) /
           max(share.r + share.g + share.b, 0.01);
}
#endif

#ifdef GROUND
uniform vec4 _Shade;
#endif

#ifdef OVERLAY
uniform float _Alpha;
uniform float _Speed;
#endif

#ifdef WATER
// Light on the crests, from 0 to 1.
float Crests() {
    vec2 p = v_position.xz;
    float t = u_eye.w;
    float wave = sin(p.x * 1.3 + t * 0.8 + 1.6 * sin(p.y * 0.7 - t * 0.4)) +
                 sin(p.y * 1.7 - t * 0.6 + 1.4 * sin(p.x * 0.9 + t * 0.5)) + 0.35 * sin((p.x + p.y) * 3.1 + t);
    float part = sin(p.x * 0.53 - t * 0.3 + 2.0) * sin(p.y * 0.61 + t * 0.25);
    return (1.0 - smoothstep(0.05, 0.22, abs(wave - 0.7))) * smoothstep(0.0, 0.5, part);
}
#endif

void main() {
#ifdef MIRROR
    vec4 base = texture(_MainTex, gl_FragCoord.xy * u_screen.zw);
#else
    vec4 base = texture(_MainTex, v_uv);
#ifdef LETTERS
    base = base.rrrr;
#endif
#endif
#ifdef PATTERN
    base.rgb = Paint(base.rgb);
#endif
#ifdef DITHERED  // now that no pixel needs its neighbours any more
    ivec2 q = ivec2(gl_FragCoord.xy * max(_Global_Dither_Tiling, 1.0)) & 3;
    int b = q.x ^ q.y;
    float least = (float(((b & 1) << 3) | ((q.y & 1) << 2) | (b & 2) | ((q.y & 2) >> 1)) + 0.5) / 16.0;
    if (_Opacity < least) discard;
#endif
#ifdef GROUND
    base.rgb = min(base.rgb, mix(_Shade.rgb, vec3(1.0), Sun()));  // what lies in the shade gets no darker
#endif
#if defined(SHADE)
    float away = length(v_uv * 2.0 - 1.0);
    // Where the quality leaves shadows out, a soft spot keeps feet on the ground.
    float dark = u_sun.w == 0.0 ? 0.8 - 0.8 * smoothstep(0.05, 0.55, away) : 1.0 - Sun();
    color = vec4(_Color.rgb, 1.0) * (dark * _Color.a * (1.0 - smoothstep(0.8, 1.0, away)));
#elif defined(WATER)
    vec3 eye = u_eye.xyz - v_position;
    float far = length(eye), level = 1.0 - clamp(eye.y / far, 0.0, 1.0);
    float sky = level * level * level, crest = Crests() * 0.4 * exp2(-far * 0.04);
    vec3 surface = mix(v_color.rgb, v_fog, 0.45 * sky) + crest;
    color = vec4(surface, 1.0) * mix(_Color.a, 1.0, max(sky, crest));
#elif defined(OVERLAY)
    float edge = 1.0 - abs(dot(normalize(v_normal), normalize(u_eye.xyz - v_position)));
    float wave = 0.75 + 0.25 * sin(v_position.y * 12.0 - u_eye.w * _Speed);
    color = vec4(_Color.rgb * ((0.25 + edge) * wave * _Alpha), 0.0);
#elif defined(COARSE)
#ifdef SHADED
    base.rgb *= mix(v_shade, vec3(1.0), Reach());
#endif
    color = vec4(base.rgb * v_color.rgb + v_fog, 1.0) * _Color.a;
#elif defined(LIT)
    vec3 light = Light(ToLight(base.rgb) * v_color.rgb, v_color.a, normalize(v_normal),
                       normalize(u_eye.xyz - v_position), Sun());
    color = vec4(ToScreen(mix(u_fog.rgb, light, Clear(v_position))), 1.0) * _Color.a;
#else
    color = base * v_color * _Color.a;
    color.rgb = mix(v_fog * color.a, color.rgb, v_clear);
#endif
}

#endif
#endif
