// Everything on a canvas: a rectangle with round corners, a gradient and a rim, an arc, a letter, or a picture.
// All lengths are pixels of the screen; y points up. What is the same for a whole rectangle is worked out once for it,
// and there is no branch around anything dear, since some drivers take both ways.
// PLAIN rectangles have square corners and no rim; with PICTURE they show one.

#ifdef VERTEX
layout(location = 0) in vec4 Place;      // center, half of the size
layout(location = 1) in vec4 Axes;       // what one pixel to the right and one up are on the screen
layout(location = 2) in vec4 Corners;    // radii: top left, top right, bottom right, bottom left
layout(location = 3) in vec4 Edge;       // width of the rim, how far its inside is moved down, softness, kind
layout(location = 4) in vec4 Arc;        // where it begins, its share of the round; radius of the mask; is tiled
layout(location = 5) in vec4 Part;       // of the picture: left, bottom, right, top
layout(location = 6) in vec4 Clip;       // left, bottom, right, top
layout(location = 7) in vec4 Mask;       // center, half of the size
layout(location = 8) in vec4 TopLeft;
layout(location = 9) in vec4 TopRight;
layout(location = 10) in vec4 BottomLeft;
layout(location = 11) in vec4 BottomRight;
layout(location = 12) in vec4 RimColor;

uniform vec2 _ScreenSize;
uniform sampler2D _Picture;

out vec2 point;   // from the center
out vec2 screen;
out vec2 place;   // in the picture
out vec4 color;
flat out vec2 halfSize;
flat out vec4 corners, edge, clip, mask, rimColor;
flat out vec4 turn;     // cosine and sine of the middle of the arc, sine and cosine of half its length
flat out vec4 line;     // radius and half of the width of the arc, how far it goes on, whether its ends are round
flat out vec4 part;     // where the picture may be read
flat out vec3 reading;  // the size of its versions to read, whether it is tiled, radius of the mask

const float letter = 1.0, ring = 2.0, picture = 3.0;
const float far = 1.0e5;

void main() {
    float kind = Edge.w;
    vec2 corner = vec2(gl_VertexID & 1, 1 - (gl_VertexID >> 1)) * 2.0 - 1.0;
    float more = kind == letter ? 0.0 : 1.0 + Edge.z * 1.1;  // room for smooth edges; letters have their own
    point = corner * (Place.zw + more);
    screen = Place.xy + Axes.xy * point.x + Axes.zw * point.y;
    vec2 share = point / max(Place.zw, vec2(0.001)) * 0.5 + 0.5;
    color = mix(mix(BottomLeft, BottomRight, share.x), mix(TopLeft, TopRight, share.x), share.y);
    halfSize = Place.zw;
    corners = Corners;
    edge = Edge;
    clip = Clip;
    mask = Mask;
    rimColor = RimColor;

    float middle = radians(360.0) * (Arc.x + abs(Arc.y) * 0.5), reach = radians(180.0) * min(abs(Arc.y), 1.0);
    turn = vec4(cos(middle), sin(middle), sin(reach), cos(reach));
    line = kind == ring ? vec4(Place.z - Edge.x * 0.5, Edge.x * 0.5, 0.0, 0.0) : vec4(0.0, far, 0.0, 0.0);
    if (abs(Arc.y) >= 1.0) line.z = far;
    if (Arc.y < 0.0) line.w = 1.0;

    place = mix(Part.xy, Part.zw, share);
    vec2 pixels = vec2(textureSize(_Picture, 0));
    vec2 shrinking = abs(Part.zw - Part.xy) * pixels / max(Place.zw * 2.0, vec2(0.001));
    float version = max(log2(max(shrinking.x, shrinking.y)) - 0.4, 0.0);  // a little sharper than smooth
    vec2 inset = 0.5 * exp2(floor(version)) / pixels;
    part = vec4(min(Part.xy, Part.zw) + inset, max(Part.xy, Part.zw) - inset);
    reading = vec3(version, Arc.w, Arc.z);
    gl_Position = vec4(screen / _ScreenSize * 2.0 - 1.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 point;
in vec2 screen;
in vec2 place;
in vec4 color;
flat in vec2 halfSize;
flat in vec4 corners, edge, clip, mask, rimColor, turn, line, part;
flat in vec3 reading;

uniform sampler2D _Letters;
uniform sampler2D _Picture;

out vec4 result;

// Distances are negative inside.
float ToBox(vec2 from, vec2 size, float radius) {
    vec2 away = abs(from) - size + radius;
    return length(max(away, 0.0)) + min(max(away.x, away.y), 0.0) - radius;
}

// Clockwise from the top.
float ToArc() {
    vec2 turned = vec2(point.x * turn.x - point.y * turn.y, point.x * turn.y + point.y * turn.x);
    turned.x = abs(turned.x);
    float away = abs(length(turned) - line.x) - line.y;
    float past = turned.x * turn.w - turned.y * turn.z - line.z;
    float toEnd = length(turned - turn.zw * line.x) - line.y;
    return mix(max(away, past), past > 0.0 ? toEnd : away, line.w);
}

float Cover(float distance) { return clamp(0.5 - distance, 0.0, 1.0); }

// Hides the steps of long gradients.
float Grain() { return (fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5) / 255.0; }

#ifdef PLAIN
void main() {
    result = vec4((color.rgb + Grain()) * color.a, color.a);
#ifdef PICTURE
    result *= textureLod(_Picture, clamp(place, part.xy, part.zw), reading.x);
#endif
    vec2 within = min(min(screen - clip.xy, clip.zw - screen), halfSize - abs(point));
    result *= clamp(min(within.x, within.y) + 0.5, 0.0, 1.0);
}
#else
void main() {
    float kind = edge.w;
    result = vec4((color.rgb + Grain()) * color.a, color.a);
    if (kind == 1.0) {
        result *= textureLod(_Letters, place / vec2(textureSize(_Letters, 0)), 0.0).r;
    } else {
        vec2 inside = reading.y > 0.0 ? fract(place) : clamp(place, part.xy, part.zw);
        if (kind == 3.0) result *= textureLod(_Picture, inside, reading.x);
        vec2 side = point.y > 0.0 ? corners.xy : corners.wz;
        float radius = point.x > 0.0 ? side.y : side.x;
        float outside = ToBox(point, halfSize, radius);
        float rim = rimColor.a * (1.0 - Cover(ToBox(point + vec2(0.0, edge.y), halfSize, radius) + edge.x));
        result = result * (1.0 - rim) + vec4(rimColor.rgb * rim, rim);
        float cover = clamp(0.5 - outside / max(edge.z * 2.2, 1.0), 0.0, 1.0);
        result *= (edge.z > 0.0 ? cover * cover * (3.0 - 2.0 * cover) : cover) * Cover(ToArc());
    }
    vec2 within = min(screen - clip.xy, clip.zw - screen);
    result *= clamp(min(within.x, within.y) + 0.5, 0.0, 1.0) * Cover(ToBox(screen - mask.xy, mask.zw, reading.z));
}
#endif
#endif
