// What all shaders know of the view that is being drawn.
layout(std140) uniform Frame {
    vec4 u_view[4];       // rows, from the world to the picture
    vec4 u_shadow[3];     // rows, from the world to the map of the sun's shadow
    vec4 u_eye;           // place; time in seconds
    vec4 u_sun;           // direction towards it; how dark its shadow is
    vec4 u_sunColor;
    vec4 u_skyLight;      // from above
    vec4 u_groundLight;   // from below
    vec4 u_fog;           // colour and density
    vec4 u_screen;        // size in pixels and its inverse
};

vec4 Project(vec3 point) {
    vec4 p = vec4(point, 1.0);
    return vec4(dot(u_view[0], p), dot(u_view[1], p), dot(u_view[2], p), dot(u_view[3], p));
}

// Pictures hold colours as screens show them; light is added up in its own measure.
vec3 ToLight(vec3 color) { return color * (color * (color * 0.3053 + 0.6822) + 0.0125); }
vec3 ToScreen(vec3 light) {
    vec3 root = sqrt(light);
    return max(root * (1.1715 - 0.1615 * root) - 0.0105, 0.0);
}
