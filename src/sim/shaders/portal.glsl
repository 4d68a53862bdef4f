// Light that whirls into the middle of a round opening; its rim glows.
vec4 surface() {
    vec2 p = uv * 2.0 - 1.0;
    float d = length(p), turn = 3.5 * (1.0 - d) * (1.0 - d) + 0.12 * time;
    p = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * p;
    float clouds = 0.65 * value_noise(vec3(p * 4.0, 0.25 * time)) + 0.35 * value_noise(vec3(p * 9.0, 0.4 * time + 5.0));
    float veins = pow(1.0 - abs(clouds * 2.0 - 1.0), 6.0);
    float light = 0.12 + 0.5 * clouds * clouds + 0.7 * veins * d + 1.3 * smoothstep(0.8, 1.0, d) + 0.5 * exp(-14.0 * d * d);
    return vec4(mix(tint.rgb, vec3(1.0), 0.25 * veins) * light * 0.6, 1.0);
}
