// Light drawn out into lines that rush past, on the inside of a long tube.
uniform float fade;

vec4 surface() {
    vec2 way = normalize(local.xz);
    float turn = atan(way.y, way.x) / 6.2831853 + 0.5, light = 0.0;
    for (int i = 0; i < 2; ++i) {
        float lines = i == 0 ? 130.0 : 290.0, line = floor(turn * lines), across = fract(turn * lines) - 0.5;
        float kind = hash(vec3(line, i, 7.0)), pace = 0.8 + 1.4 * hash(vec3(line, i, 3.0));
        // It runs backwards, its tail in front.
        float at = fract(0.35 * local.y * (1.0 + kind) - pace * time + 17.0 * kind);
        float shape = pow(at, 6.0) * smoothstep(0.0, 0.06, 1.0 - at) * exp(-40.0 * across * across);
        light += shape * step(0.45, kind) * (i == 0 ? 1.0 : 0.5);
    }
    float haze = value_noise(vec3(way * 3.0, 2.0 * local.y - 5.0 * time)) *
                 value_noise(vec3(way * 7.0, 3.0 * local.y - 8.0 * time));
    light += 0.12 * haze;
    float ends = smoothstep(1.0, 0.55, abs(local.y));
    return vec4(mix(tint.rgb, vec3(1.0), 0.4 * light) * light * ends, fade);
}
