// A skin with veins through which light is pumped, seen best where it is grazed.
uniform float strength; // from 0 to 1
uniform float beats; // of the heart so far

float vein(vec3 p, float thin) { return pow(1.0 - abs(2.0 * value_noise(p) - 1.0), thin); }

vec4 surface() {
    vec3 p = normal * 3.0 + 0.6 * value_noise(normal * 5.0 + 9.0);
    float large = vein(p, 14.0), fine = vein(2.7 * p + 4.0, 9.0) * (0.3 + 0.7 * value_noise(p + 3.0));
    float pump = pow(0.5 + 0.5 * cos(6.2831853 * (0.4 * value_noise(1.5 * normal) + abs(normal.y) - beats)), 4.0);
    float rim = pow(1.0 - facing, 2.0), skin = 0.015 + 0.35 * rim * rim;
    return vec4(tint.rgb * (skin + (0.5 * large + 0.25 * fine) * (0.15 + 0.9 * pump) * (0.25 + rim)) * strength, 1.0);
}
