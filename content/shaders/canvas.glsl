// Everything on a canvas: a rectangle with round corners, a gradient and a rim, an arc, a letter, or a picture.
// All lengths are pixels of the screen; y points up.

#ifdef VERTEX
layout(location = 0) in vec4 Place;      // center, half of the size
layout(location = 1) in vec4 Axes;       // what one pixel to the right and one up are on the screen
layout(location = 2) in vec4 Corners;    // radii: top left, top right, bottom right, bottom left
layout(location = 3) in vec4 Edge;       // width of the rim, how far the inside is moved down, softness, kind
layout(location = 4) in vec4 Arc;        // where it begins, its share of the round; radius of the mask, unused
layout(location = 5) in vec4 Part;       // of the picture: left, bottom, right, top
layout(location = 6) in vec4 Clip;       // left, bottom, right, top
layout(location = 7) in vec4 Mask;       // center, half of the size
layout(location = 8) in vec4 TopLeft;
layout(location = 9) in vec4 TopRight;
layout(location = 10) in vec4 BottomLeft;
layout(location = 11) in vec4 BottomRight;
layout(location = 12) in vec4 RimColor;

uniform vec2 _ScreenSize;

out vec2 point;   // from the center
out vec2 screen;
out vec2 share;   // 0 0 in the lower left corner, 1 1 in the upper right one
out vec4 color;
flat out vec2 halfSize;
flat out vec4 corners, edge, arc, part, clip, mask, rimColor;

void main() {
    vec2 corner = vec2(gl_VertexID & 1, 1 - (gl_VertexID >> 1)) * 2.0 - 1.0;
    float more = Edge.w == 1.0 ? 0.0 : 1.0 + Edge.z * 1.5;  // room for smooth edges; letters have their own
    point = corner * (Place.zw + more);
    screen = Place.xy + Axes.xy * point.x + Axes.zw * point.y;
    share = point / max(Place.zw, vec2(0.001)) * 0.5 + 0.5;
    color = mix(mix(BottomLeft, BottomRight, share.x), mix(TopLeft, TopRight, share.x), share.y);
    halfSize = Place.zw;
    corners = Corners;
    edge = Edge;
    arc = Arc;
    part = Part;
    clip = Clip;
    mask = Mask;
    rimColor = RimColor;
    gl_Position = vec4(screen / _ScreenSize * 2.0 - 1.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 point;
in vec2 screen;
in vec2 share;
in vec4 color;
flat in vec2 halfSize;
flat in vec4 corners, edge, arc, part, clip, mask, rimColor;

uniform sampler2D _Letters;
uniform sampler2D _Picture;  // one alone: software draws as if all were read for each pixel

out vec4 result;

const float letter = 1.0, ring = 2.0, picture = 3.0;

// Distances are negative inside.
float ToBox(vec2 from, vec2 size, vec4 radii) {
    vec2 side = from.y > 0.0 ? radii.xy : radii.wz;
    float radius = from.x > 0.0 ? side.y : side.x;
    vec2 away = abs(from) - size + radius;
    return length(max(away, 0.0)) + min(max(away.x, away.y), 0.0) - radius;
}

// A line along a part of a circle, clockwise from the top, with round ends if the share is negative.
float ToRing(float radius, float width) {
    float middle = radians(360.0) * (arc.x + abs(arc.y) * 0.5), reach = radians(180.0) * abs(arc.y);
    vec2 turned = vec2(point.x * cos(middle) - point.y * sin(middle), point.x * sin(middle) + point.y * cos(middle));
    turned.x = abs(turned.x);
    float line = abs(length(point) - radius) - width;
    if (abs(arc.y) >= 1.0) return line;
    vec2 end = vec2(sin(reach), cos(reach));
    float past = turned.x * end.y - turned.y * end.x;
    if (arc.y > 0.0) return max(line, past);
    return past > 0.0 ? length(turned - end * radius) - width : line;
}

// Pictures are multiplied by their alpha.
vec4 PictureColor(vec2 place, vec2 right, vec2 up) {
    place = arc.w > 0.0 ? fract(place) : clamp(place, min(part.xy, part.zw), max(part.xy, part.zw));
    return textureGrad(_Picture, place, right, up);
}

float Cover(float distance) { return clamp(0.5 - distance, 0.0, 1.0); }

// Hides the steps of long gradients.
float Grain() { return fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) / 255.0 - 0.5 / 255.0; }

void main() {
    float kind = edge.w;
    vec2 place = mix(part.xy, part.zw, share);
    vec2 right = dFdx(place) * 0.7, up = dFdy(place) * 0.7;  // a little sharper than smooth
    result = vec4(color.rgb * color.a, color.a);
    if (kind == letter) {
        result *= textureLod(_Letters, place / vec2(textureSize(_Letters, 0)), 0.0).r;
    } else if (kind == ring) {
        result *= Cover(ToRing(halfSize.x - edge.x * 0.5, edge.x * 0.5));
    } else {
        if (kind == picture) result *= PictureColor(place, right, up);
        float outside = ToBox(point, halfSize, corners);
        if (rimColor.a > 0.0) {
            float inside = ToBox(point + vec2(0.0, edge.y), halfSize, corners) + edge.x;
            float rim = rimColor.a * (1.0 - Cover(inside));
            result = result * (1.0 - rim) + vec4(rimColor.rgb * rim, rim);
        }
        if (abs(arc.y) < 1.0) result *= Cover(ToRing(0.0, 1.0e5));
        result *= edge.z > 0.0 ? 1.0 / (1.0 + exp(outside * 3.4 / edge.z)) : Cover(outside);
    }
    result.rgb += Grain() * result.a;
    result *= Cover(ToBox(screen - mask.xy, mask.zw, vec4(arc.z)));
    vec2 within = min(screen - clip.xy, clip.zw - screen);
    result *= clamp(min(within.x, within.y) + 0.5, 0.0, 1.0);
}
#endif
