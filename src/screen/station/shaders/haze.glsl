// A lamp's light in the air: a cone, its tip at +y, that is thickest in its middle and fades on its way.
uniform float size; // from tip to foot

vec4 surface() {
    float way = 0.5 - local.y / size, start = smoothstep(0.0, 0.03, way);
    return vec4(tint.rgb * pow(facing, 2.5) * start * pow(max(1.0 - way, 0.0), 1.6), 1.0);
}
