// A finished picture: as it is, or SMOOTH at its edges, BENT by a lens, BLURRED in one direction.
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

float Brightness(vec2 way) {
    return dot(texture(_MainTex, v_uv + way * _Pixel).rgb, vec3(0.3, 0.59, 0.11));
}

// Blends along the edge that goes through this pixel.
vec3 Smooth(vec3 middle) {
    float upLeft = Brightness(vec2(-1.0, 1.0)), upRight = Brightness(vec2(1.0, 1.0));
    float downLeft = Brightness(vec2(-1.0, -1.0)), downRight = Brightness(vec2(1.0, -1.0));
    float here = dot(middle, vec3(0.3, 0.59, 0.11));
    float least = min(here, min(min(upLeft, upRight), min(downLeft, downRight)));
    float most = max(here, max(max(upLeft, upRight), max(downLeft, downRight)));
    if (most - least < max(0.04, most * 0.1)) return middle;
    vec2 along = vec2(downLeft + downRight - upLeft - upRight, upLeft + downLeft - upRight - downRight);
    float soft = max((upLeft + upRight + downLeft + downRight) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + soft), -8.0, 8.0) * _Pixel;
    vec3 near = 0.5 * (texture(_MainTex, v_uv - along / 6.0).rgb + texture(_MainTex, v_uv + along / 6.0).rgb);
    vec3 far = 0.5 * near + 0.25 * (texture(_MainTex, v_uv - along * 0.5).rgb + texture(_MainTex, v_uv + along * 0.5).rgb);
    float found = dot(far, vec3(0.3, 0.59, 0.11));
    return found < least || found > most ? near : far;
}

void main() {
#if defined(BENT)
    vec2 way = v_uv - 0.5;
    color = texture(_MainTex, 0.5 + way * (1.0 + _Bend * (dot(way, way) - 0.5)));
#elif defined(BLURRED)
    color = texture(_MainTex, v_uv) * 0.227;
    color += (texture(_MainTex, v_uv + _Step * 1.385) + texture(_MainTex, v_uv - _Step * 1.385)) * 0.3162;
    color += (texture(_MainTex, v_uv + _Step * 3.231) + texture(_MainTex, v_uv - _Step * 3.231)) * 0.0703;
#elif defined(SMOOTH)
    color = vec4(Smooth(texture(_MainTex, v_uv).rgb), 1.0);
#else
    color = texture(_MainTex, v_uv);
#endif
}

#endif
