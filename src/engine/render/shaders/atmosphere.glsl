// Thin air around a planet: dark over its disc, bright at its rim.
vec4 surface() {
    // The outermost bit fades, or the air would end in a hard line.
    return vec4(tint.rgb * 1.6 * pow(1.0 - facing, 2.5) * smoothstep(0.0, 0.2, facing), 1.0);
}
