// The soft light around a beam, with bands that travel along it.
uniform float fade;

vec4 surface() {
    float shimmer = 0.8 + 0.2 * sin(40.0 * uv.y - 30.0 * time);
    float inside = 1.0 - smoothstep(0.48, 0.499, abs(local.y)); // no lid closes the end of a shot that missed
    return vec4(tint.rgb * pow(facing, 1.6) * inside * shimmer * fade * 1.8, 1.0);
}
