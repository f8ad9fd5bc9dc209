// Everything on a canvas: a rectangle with round corners, a gradient and a rim, an arc, a letter, or a picture.
// All lengths are pixels of the screen; y points up. What is the same for a whole rectangle is worked out once for it,
// and there is no branch around anything dear, since some drivers take both ways.
//     LETTER     of the store of letters
//     PLAIN      has square corners and no rim
//     ROUND      has round corners, a rim and soft edges; with ARC only a part of the round
//     PICTURE    shows one

#ifdef VERTEX
layout(location = 0) in vec4 Place;      // center, half of the size
layout(location = 1) in vec4 Axes;       // what one pixel to the right and one up are on the screen
layout(location = 2) in vec4 Corners;    // radii: top left, top right, bottom right, bottom left
layout(location = 3) in vec4 Edge;       // width of the rim, how far its inside is moved down, softness, kind
layout(location = 4) in vec4 Arc;        // begin, share of the round; the mask's radius (Clip); is tiled
layout(location = 5) in vec4 Part;       // of the picture: left, bottom, right, top
layout(location = 6) in vec4 Clip;       // left, bottom, right, top
layout(location = 7) in vec4 Mask;       // center, half of the size
layout(location = 8) in vec4 TopLeft;
layout(location = 9) in vec4 TopRight;
layout(location = 10) in vec4 BottomLeft;
layout(location = 11) in vec4 BottomRight;
layout(location = 12) in vec4 RimColor;

uniform vec2 _ScreenSize;
#ifdef PICTURE
uniform sampler2D _Picture;
#endif

out vec2 point;   // from the center
out vec2 screen;
out vec4 color;
flat out vec4 clip;
#if defined(PICTURE) || defined(LETTER)
out vec2 place;  // in the picture
#endif
#ifdef PICTURE
flat out vec4 part;     // where it may be read
flat out vec2 reading;  // the size of its versions to read, whether it is tiled
#endif
#ifndef LETTER
flat out vec2 halfSize;
#endif
#ifdef ROUND
flat out vec4 corners, edge, rimColor;
#endif
#ifndef PLAIN
flat out vec4 mask;
flat out vec2 maskEdge;  // radius, sharpness
#endif
#ifdef ARC
flat out vec4 turn;  // cosine and sine of the middle of the arc, sine and cosine of half its length
flat out vec4 line;  // radius and half of the width of the arc, how far it goes on, whether its ends are round
const float ring = 2.0;
const float far = 1.0e5;
#endif

void main() {
    vec2 corner = vec2(gl_VertexID & 1, 1 - (gl_VertexID >> 1)) * 2.0 - 1.0;
#ifdef LETTER
    float more = 0.0;  // they have their own room for smooth edges
#else
    float more = 1.0 + Edge.z * 1.1;
#endif
    point = corner * (Place.zw + more);
    vec2 room = (Clip.zw - Clip.xy) * 0.5 + 0.5;
    if (more > 0.0 && room.x * room.y < (Place.z + more) * (Place.w + more)) {  // only what can be seen
        vec2 way = (Clip.xy + Clip.zw) * 0.5 + corner * room - Place.xy;
        point = vec2(way.x * Axes.w - way.y * Axes.z, way.y * Axes.x - way.x * Axes.y) /
                (Axes.x * Axes.w - Axes.y * Axes.z);
    }
    screen = Place.xy + Axes.xy * point.x + Axes.zw * point.y;
    vec2 share = point / max(Place.zw, vec2(0.001)) * 0.5 + 0.5;
    color = mix(mix(BottomLeft, BottomRight, share.x), mix(TopLeft, TopRight, share.x), share.y);
    clip = Clip;
#ifndef LETTER
    halfSize = Place.zw;
#endif
#ifdef ROUND
    corners = Corners;
    edge = Edge;
    rimColor = RimColor;
#endif
#ifndef PLAIN
    mask = Mask;
    maskEdge = vec2(max(Arc.z, 0.0), 1.0 / max(-Arc.z, 1.0));
#endif
#ifdef ARC
    float middle = radians(360.0) * (Arc.x + abs(Arc.y) * 0.5), reach = radians(180.0) * min(abs(Arc.y), 1.0);
    turn = vec4(cos(middle), sin(middle), sin(reach), cos(reach));
    line = Edge.w == ring ? vec4(Place.z - Edge.x * 0.5, Edge.x * 0.5, 0.0, 0.0) : vec4(0.0, far, 0.0, 0.0);
    if (abs(Arc.y) >= 1.0) line.z = far;
    if (Arc.y < 0.0) line.w = 1.0;
#endif
#if defined(PICTURE) || defined(LETTER)
    place = mix(Part.xy, Part.zw, share);
#endif
#ifdef PICTURE
    vec2 pixels = vec2(textureSize(_Picture, 0));
    vec2 shrinking = abs(Part.zw - Part.xy) * pixels / max(Place.zw * 2.0, vec2(0.001));
    float version = max(log2(max(shrinking.x, shrinking.y)) - 0.4, 0.0);  // a little sharper than smooth
    vec2 inset = 0.5 * exp2(ceil(version)) / pixels;  // of the smaller version, or its neighbours show
    part = vec4(min(Part.xy, Part.zw) + inset, max(Part.xy, Part.zw) - inset);
    reading = vec2(version, Arc.w);
#endif
    gl_Position = vec4(screen / _ScreenSize * 2.0 - 1.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 point;
in vec2 screen;
in vec4 color;
flat in vec4 clip;
#if defined(PICTURE) || defined(LETTER)
in vec2 place;
#endif
#ifdef PICTURE
flat in vec4 part;
flat in vec2 reading;
uniform sampler2D _Picture;
#endif
#ifdef LETTER
uniform sampler2D _Letters;
#else
flat in vec2 halfSize;
#endif
#ifdef ROUND
flat in vec4 corners, edge, rimColor;
#endif
#ifndef PLAIN
flat in vec4 mask;
flat in vec2 maskEdge;
#endif
#ifdef ARC
flat in vec4 turn, line;
#endif

out vec4 result;

float Cover(float distance) { return clamp(0.5 - distance, 0.0, 1.0); }

// Distances are negative inside.
float ToBox(vec2 from, vec2 size, float radius) {
    vec2 away = abs(from) - size + radius;
    return length(max(away, 0.0)) + min(max(away.x, away.y), 0.0) - radius;
}

#ifdef ARC
// Clockwise from the top.
float ToArc() {
    vec2 turned = vec2(point.x * turn.x - point.y * turn.y, point.x * turn.y + point.y * turn.x);
    turned.x = abs(turned.x);
    float away = abs(length(turned) - line.x) - line.y;
    float past = turned.x * turn.w - turned.y * turn.z - line.z;
    float toEnd = length(turned - turn.zw * line.x) - line.y;
    return mix(max(away, past), past > 0.0 ? toEnd : away, line.w);
}
#endif

#ifdef ROUND
void Shape() {
    vec2 side = point.y > 0.0 ? corners.xy : corners.wz;
    float radius = point.x > 0.0 ? side.y : side.x;
    float outside = ToBox(point, halfSize, radius);
    float rim = rimColor.a * (1.0 - Cover(ToBox(point + vec2(0.0, edge.y), halfSize, radius) + edge.x));
    result = result * (1.0 - rim) + vec4(rimColor.rgb * rim, rim);
    float cover = clamp(0.5 - outside / max(edge.z * 2.2, 1.0), 0.0, 1.0);
    result *= (edge.z > 0.0 ? cover * cover * (3.0 - 2.0 * cover) : cover);
}
#endif

// Hides the steps of long gradients.
float Grain() { return (fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5) / 255.0; }

void main() {
    result = vec4((color.rgb + Grain()) * color.a, color.a);
    vec2 within = min(screen - clip.xy, clip.zw - screen);
#ifdef LETTER
    result *= texture(_Letters, place / vec2(textureSize(_Letters, 0))).r;
#endif
#ifdef PICTURE
    vec2 inside = clamp(place, part.xy, part.zw);
#ifdef ROUND
    if (reading.y > 0.0) inside = fract(place);
#endif
    result *= textureLod(_Picture, inside, reading.x);
#endif
#ifdef PLAIN
    within = min(within, halfSize - abs(point));
#endif
#ifdef ROUND
    Shape();
#endif
#ifdef ARC
    result *= Cover(ToArc());
#endif
#ifndef PLAIN
    result *= Cover(ToBox(screen - mask.xy, mask.zw, maskEdge.x) * maskEdge.y);
#endif
    result *= clamp(min(within.x, within.y) + 0.5, 0.0, 1.0);
}
#endif
