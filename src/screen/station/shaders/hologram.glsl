// A thing made of light: brightest at its edges, with lines that run up through it.
vec4 surface() {
    float rim = 1.0 - facing;
    float lines = 0.75 + 0.25 * sin(at.y * 140.0 - time * 3.0);
    return vec4(tint.rgb * (0.12 + 1.2 * rim * rim) * lines, 1.0);
}
