// The soft light around a beam, with bands that travel along it.
uniform float fade;

vec4 surface() {
    float shimmer = 0.8 + 0.2 * sin(40.0 * uv.y - 30.0 * time);
    return vec4(tint.rgb * pow(facing, 1.6) * shimmer * fade * 1.8, 1.0);
}
