// Dust and ice that circle a planet above its equator, on a square 2.1 radii wide to each side; the planet's shadow
// falls on them.
uniform float seed;
uniform vec3 across, along; // the square's axes in the world

vec4 surface() {
    vec2 p = (uv * 2.0 - 1.0) * vec2(2.1, -2.1);
    float r = length(p), inner = 1.3 + 0.15 * fract(seed * 7.3);
    // What is finer than a pixel is left out.
    float pixel = fwidth(r), fine = 1.0 - smoothstep(0.005, 0.015, pixel);
    float finest = 1.0 - smoothstep(0.001, 0.004, pixel);
    float bands = 0.5 * value_noise(vec3(9.0 * r, seed, 0.0)) +
                  0.3 * mix(0.5, value_noise(vec3(37.0 * r, seed, 5.0)), fine) +
                  0.2 * mix(0.5, value_noise(vec3(130.0 * r, seed, 9.0)), finest);
    float gap = smoothstep(0.02, 0.035, abs(r - 1.72)), thick = smoothstep(0.25, 0.7, bands) * gap;
    thick *= smoothstep(inner, inner + 0.04, r) * (1.0 - smoothstep(2.0, 2.06, r));

    vec3 point = across * p.x + along * p.y, sun = sun_way[0];
    float before = dot(point, sun), beside = length(point - sun * before);
    float lit = before > 0.0 ? 1.0 : smoothstep(0.98, 1.01, beside);
    vec3 light = sun_color[0] * (0.35 + 0.5 * abs(dot(normal, sun))) * lit;
    return vec4(tint.rgb * light * (0.5 + 0.8 * bands), 0.85 * thick * smoothstep(0.0, 0.08, facing));
}
