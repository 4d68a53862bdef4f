// The lamps near a surface, and what of their light comes to `at`.
#ifdef LAMPS
flat in vec4 near_lamps, more_lamps; // their numbers, 255 for none
uniform vec4 lamp_at[64];    // and 1 / range
uniform vec4 lamp_color[64]; // and, of a spot, 1 / (1 - cosine of its edge)
uniform vec4 lamp_cone[64];  // its axis and the cosine of its edge; -2 shines all around
const int NO_LAMP = 255;

int near_lamp(int place) { return int((place < 4 ? near_lamps[place] : more_lamps[place - 4]) + 0.5); }

#ifdef SHADOWS
uniform int shadows; // so many of the first lamps throw some
uniform mat4 to_shadow[2];
uniform sampler2DArrayShadow shadow_maps;

// Nearer to the lamp is a larger depth. The point is lifted by what the map can't tell apart.
float unshaded(int lamp, vec3 way) {
    float away = (to_shadow[lamp] * vec4(at, 1.0)).w;
    vec4 place = to_shadow[lamp] * vec4(at + (normal * 3.0 + way) * 0.001 * away, 1.0);
    vec3 on_map = place.xyz / place.w;
    float blur = 1.463 / float(textureSize(shadow_maps, 0).x); // texels, however large the map is
    float sum = 0.0;
    for (int i = 0; i < 4; ++i)
        sum += texture(shadow_maps, vec4(on_map.xy + (vec2(i & 1, i >> 1) - 0.5) * blur, lamp, on_map.z));
    return sum * 0.25;
}
#endif

// `way` becomes the direction to the lamp.
vec3 shine(int i, out vec3 way) {
    way = lamp_at[i].xyz - at;
    float distance2 = dot(way, way), share = distance2 * lamp_at[i].w * lamp_at[i].w;
    if (share >= 1.0) return vec3(0.0);
    way *= inversesqrt(max(distance2, 1e-12));
    float strength = (1.0 - share) * (1.0 - share);
    if (lamp_cone[i].w > -1.5)
        strength *= clamp((dot(-way, lamp_cone[i].xyz) - lamp_cone[i].w) * lamp_color[i].w * 3.0, 0.0, 1.0);
    if (strength <= 0.0) return vec3(0.0);
#ifdef SHADOWS
    if (i < shadows) strength *= unshaded(i, way);
#endif
    return lamp_color[i].rgb * strength;
}
#endif
