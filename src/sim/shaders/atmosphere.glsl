// Thin air around a planet, on a ball a little larger than it: brightest where the view grazes the ground, and only
// where the sun reaches.
const float depth = 0.035; // of the air, in radii of the planet

vec4 surface() {
    // How near the view comes to the middle, in radii.
    float near = (1.0 + depth) * sqrt(max(1.0 - facing * facing, 0.0)), above = clamp((near - 1.0) / depth, 0.0, 1.0);
    float light = near < 1.0 ? 0.55 * pow(smoothstep(0.8, 1.0, near), 2.0) : exp(-3.5 * above) * (1.0 - above);
    float height = dot(normal, sun_way[0]), day = smoothstep(-0.2, 0.3, height);
    vec3 color = mix(vec3(1.0, 0.42, 0.2), tint.rgb, smoothstep(-0.15, 0.2, height));
    return vec4((color * day + 0.01 * tint.rgb) * light * 1.4, 1.0);
}
