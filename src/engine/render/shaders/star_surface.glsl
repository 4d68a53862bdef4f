// Slowly churning grains, darker towards the rim.
vec4 surface() {
    vec3 p = normalize(local);
    float t = 0.02 * time;
    float g = 0.6 * value_noise(9.0 * p + t) + 0.3 * value_noise(23.0 * p - 1.7 * t) + 0.1 * value_noise(55.0 * p + 2.3 * t);
    vec3 hot = mix(tint.rgb, vec3(1.0), 0.55);
    float limb = 0.55 + 0.45 * sqrt(facing);
    return vec4(mix(tint.rgb * 0.9, hot, smoothstep(0.35, 0.75, g)) * limb * 2.2, 1.0);
}
