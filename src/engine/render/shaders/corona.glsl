// The rays around a star, on a square four star radii wide to each side.
vec4 surface() {
    vec2 p = (uv * 2.0 - 1.0) * 4.0;
    float d = length(p), a = atan(p.y, p.x);
    float rays = 0.75 + 0.25 * sin(7.0 * a + 0.05 * time) * sin(13.0 * a - 0.03 * time);
    float glow = 0.8 * rays * exp(-1.8 * (d - 1.0)) + 0.15 * exp(-0.6 * (d - 1.0));
    glow *= (1.0 - smoothstep(2.4, 4.0, d)) * smoothstep(0.85, 1.0, d);
    return vec4(mix(tint.rgb, vec3(1.0), 0.3) * glow * 1.1, 1.0);
}
