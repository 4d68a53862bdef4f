// A thin wave of burning dust that runs outwards, on a square.
uniform float seed;

vec4 surface() {
    vec2 p = uv * 2.0 - 1.0;
    float r = length(p);
    if (r >= 1.0) return vec4(0.0);
    vec2 way = p / max(r, 0.001);
    float uneven = value_noise(vec3(way * 2.5, seed)), dust = value_noise(vec3(way * 11.0, 7.0 * r + seed));
    float front = 0.93 - 0.03 * uneven, inside = max(front - r, 0.0), outside = max(r - front, 0.0);
    float light = exp(-60.0 * outside) * (0.8 * exp(-40.0 * inside) + (0.1 + 0.6 * dust * dust) * exp(-9.0 * inside));
    light *= (0.25 + 1.1 * uneven * uneven) * smoothstep(0.0, 0.3, facing); // seen from its edge it would be a line
    return vec4(tint.rgb * light, tint.a * (1.0 - smoothstep(0.95, 1.0, r)));
}
