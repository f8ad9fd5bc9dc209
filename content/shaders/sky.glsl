// What lies behind everything.
#include "frame.glsl"

#ifdef VERTEX

layout(location = 0) in vec2 a_corner;
out vec3 v_way;
uniform vec4 _Right;
uniform vec4 _Up;
uniform vec4 _Forward;

void main() {
    gl_Position = vec4(a_corner, 1.0, 1.0);
    v_way = _Forward.xyz + _Right.xyz * a_corner.x + _Up.xyz * a_corner.y;
}

#else

in vec3 v_way;
out vec4 color;
uniform vec4 _Top;
uniform vec4 _Horizon;

void main() {
    float height = normalize(v_way).y;
    color = vec4(mix(_Horizon.rgb, _Top.rgb, smoothstep(-0.05, 0.55, height)), 1.0);
}

#endif
