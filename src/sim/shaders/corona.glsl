// What blows off a star: streamers of uneven length and arcs of fire along its rim, on a square four of its radii wide
// to each side.
vec4 surface() {
    vec2 p = (uv * 2.0 - 1.0) * 4.0;
    float d = length(p), out_of_disc = smoothstep(0.94, 1.0, d);
    if (d > 4.0 || out_of_disc <= 0.0) return vec4(0.0);
    vec2 way = p / d;
    float t = 0.03 * time;
    float streams = value_noise(vec3(way * 4.0, t)) * 0.6 + value_noise(vec3(way * 11.0, 5.0 - t)) * 0.4;
    float rays = 0.35 + 1.3 * streams * streams;
    float glow = 0.9 * exp(-5.0 * (d - 1.0)) + 0.3 * rays * exp(-1.9 * (d - 1.0) / (0.5 + streams)) +
                 0.05 * exp(-0.7 * (d - 1.0));

    float height = (d - 1.0) * 6.0, fire = 1.0 - abs(2.0 * value_noise(vec3(way * 9.0, height - 3.0 * t)) - 1.0);
    float arcs = pow(fire, 7.0) * exp(-2.2 * height) * smoothstep(0.45, 0.75, value_noise(vec3(way * 3.0, 11.0 + t)));

    // Thin lines of light as in an eye or a lens.
    vec2 a = abs(p);
    float spikes = 0.12 * (exp(-26.0 * a.y) * exp(-0.9 * a.x) + exp(-26.0 * a.x) * exp(-0.9 * a.y));

    glow = (glow + spikes) * (1.0 - smoothstep(2.2, 4.0, d));
    vec3 deep = pow(tint.rgb, vec3(4.0));
    vec3 color = mix(tint.rgb, deep, smoothstep(1.0, 2.6, d)) * glow + deep * arcs * 4.0;
    return vec4(color * out_of_disc * 1.1, 1.0);
}
