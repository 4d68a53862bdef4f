// Soft light around a ball: strongest in its middle, nothing at its rim. From afar it outshines what it surrounds.
vec4 surface() {
    float far = smoothstep(0.006, 0.06, length(fwidth(local)));
    return vec4(tint.rgb * pow(facing, mix(4.0, 9.0, far)) * (1.0 + 12.0 * far), tint.a);
}
