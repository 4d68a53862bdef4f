// What every surface starts from, and how it ends up in the picture.
in vec3 at; // relative to the eye
in vec3 turned_normal;
in vec4 color;
uniform int suns;
uniform vec3 sun_way[4]; // towards the light
uniform vec3 sun_color[4];
uniform vec4 fog; // colour and density
uniform float fog_share; // 0 for what only adds its light: it fades away instead
#ifdef LOG_DEPTH
in float depth_w;
#endif
out vec4 result;

vec3 normal, to_eye;

vec3 seen_normal() { return normalize(gl_FrontFacing ? turned_normal : -turned_normal); }

// A lamp sends less light to the side than ahead: a ball of light looks round, not like a disc.
float lamp_facing() {
    float across = dot(seen_normal(), normalize(at));
    return mix(0.15, 1.2, across * across);
}

void finish(vec4 surface) {
    result = surface;
    if (fog.a > 0.0) result.rgb = mix(fog.rgb * fog_share, surface.rgb, exp(-length(at) * fog.a));
#ifdef LOG_DEPTH
    gl_FragDepth = 1.0 - log2(1.0 + depth_w) / 23.0;
#endif
}
