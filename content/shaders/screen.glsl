// A finished picture: as it is, or SMOOTH at its edges, BENT by a lens, BLURRED in one direction where it
// is far away; GREY takes its colours away.
#ifdef VERTEX

layout(location = 0) in vec2 a_corner;
out vec2 v_uv;

void main() {
    gl_Position = vec4(a_corner, 0.0, 1.0);
    v_uv = a_corner * 0.5 + 0.5;
}

#else

in vec2 v_uv;
out vec4 color;
uniform sampler2D _MainTex;
uniform vec2 _Pixel;
uniform vec2 _Step;
uniform float _Bend;
uniform float _Grey;
uniform highp sampler2D _Depths;
uniform vec4 _Range;  // of the depths; from where on things are softened

float Brightness(vec3 light) { return dot(light, vec3(0.3, 0.59, 0.11)); }

// Green tells nearly as much as all three colours, for less.
#define NEIGHBOUR(x, y) texelFetchOffset(_MainTex, here, 0, ivec2(x, y)).g

// Blends along the edge that goes through this pixel.
vec3 Smooth() {
    ivec2 here = ivec2(v_uv / _Pixel);  // of the picture, which may be smaller than the window
    float upLeft = NEIGHBOUR(-1, 1), upRight = NEIGHBOUR(1, 1);
    float downLeft = NEIGHBOUR(-1, -1), downRight = NEIGHBOUR(1, -1);
    float least = min(min(upLeft, upRight), min(downLeft, downRight));
    float most = max(max(upLeft, upRight), max(downLeft, downRight));
    vec2 along = vec2(downLeft + downRight - upLeft - upRight, upLeft + downLeft - upRight - downRight);
    float soft = max((upLeft + upRight + downLeft + downRight) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + soft), -8.0, 8.0) * 0.25 * _Pixel;
    float looks = most - least < max(0.04, most * 0.1) ? 1.0 : 2.0;
    // A loop, since some drivers take both ways of a branch, and most pixels need one look.
    vec3 sum = vec3(0.0);
    float look = 0.0;
    do {
        sum += texture(_MainTex, v_uv + along * (look * 2.0 + 1.0 - looks)).rgb;
    } while (++look < looks);
    return sum / looks;
}

#ifdef BLURRED
float Softness(vec2 at) {
    float depth = texture(_Depths, at).r * 2.0 - 1.0;
    float way = 2.0 * _Range.x * _Range.y / (_Range.y + _Range.x - depth * (_Range.y - _Range.x));
    return smoothstep(_Range.z, _Range.z * 1.4 + 0.001, way);
}
#endif

void main() {
#if defined(BENT)
    vec2 way = v_uv - 0.5;
    float middle = _Bend > 0.0 ? 0.5 : 0.0;  // so that it never reaches beyond the edges
    color = texture(_MainTex, 0.5 + way * (1.0 + _Bend * (dot(way, way) - middle)));
#elif defined(BLURRED)
    // What is near keeps its edge: it does not run into what lies behind.
    vec4 here = texture(_MainTex, v_uv), sum = vec4(0.0);
    for (int i = -4; i <= 4; ++i) {
        vec2 at = v_uv + _Step * float(i) * 0.75;
        float weight = exp2(-float(i * i) * 0.15) * (Softness(at) + 0.001);
        sum += vec4(texture(_MainTex, at).rgb, 1.0) * weight;
    }
    color = vec4(mix(here.rgb, sum.rgb / sum.a, Softness(v_uv)), here.a);
#elif defined(SMOOTH)
    color = vec4(Smooth(), 1.0);
#else
    color = texture(_MainTex, v_uv);
#endif
#ifdef GREY
    color.rgb = mix(color.rgb, vec3(Brightness(color.rgb)), _Grey);
#endif
}

#endif
