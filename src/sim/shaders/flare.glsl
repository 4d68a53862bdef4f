// A flash of light with rays, on a sprite.
uniform float seed;

vec4 surface() {
    vec2 p = uv * 2.0 - 1.0;
    float r = length(p), rays = value_noise(vec3(p / max(r, 0.001) * 5.0, seed));
    float light = exp(-9.0 * r) * 1.6 + exp(-3.2 * r) * 0.3 * (0.3 + 1.4 * rays * rays);
    vec2 a = abs(p);
    light += 0.5 * exp(-60.0 * a.y - 4.0 * a.x) + 0.25 * exp(-60.0 * a.x - 7.0 * a.y);
    return vec4(mix(tint.rgb, vec3(max(tint.r, max(tint.g, tint.b))), exp(-14.0 * r)) * light,
                tint.a * (1.0 - smoothstep(0.6, 1.0, r)));
}
