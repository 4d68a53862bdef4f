// Glass, or a field of force: clear from the front, and thicker at a slant.
vec4 surface() {
    float slant = 1.0 - facing;
    return vec4(tint.rgb, tint.a * (0.6 + 2.0 * slant * slant));
}
