// Slowly churning grains with bright veins and a few dark spots, deeper in colour towards the rim.
vec4 surface() {
    vec3 p = normalize(local);
    float t = 0.02 * time;
    vec3 flow = vec3(value_noise(4.0 * p + t), value_noise(4.0 * p + 9.0 - t), value_noise(4.0 * p + 23.0)) - 0.5;
    vec3 q = p + 0.22 * flow;
    float grains = 0.6 * value_noise(9.0 * q + t) + 0.3 * value_noise(23.0 * q - 1.7 * t) +
                   0.1 * value_noise(55.0 * q + 2.3 * t);
    float vein = 1.0 - abs(2.0 * value_noise(14.0 * q + 5.0 - t) - 1.0);
    float spot = smoothstep(0.7, 0.9, value_noise(5.0 * p + 40.0 + 0.1 * t));
    float heat = 0.5 * smoothstep(0.3, 0.75, grains) + 0.6 * vein * vein * vein - 0.5 * spot;

    float limb = sqrt(facing);
    vec3 deep = pow(tint.rgb, vec3(6.0)), hot = mix(tint.rgb, vec3(1.0), 0.3);
    vec3 color = mix(deep, hot, clamp(0.1 + 0.55 * limb * limb + 0.6 * heat * limb, 0.0, 1.0));
    return vec4(color * tint.rgb * (0.4 + 0.5 * limb + 1.2 * heat), 1.0);
}
