void main() {
    vec3 direction = normalize(middle + (uv.x * 2.0 - 1.0) * right + (uv.y * 2.0 - 1.0) * up);
    background = textureLod(painted, direction, 0.0);
    result = vec4(background.rgb + sky(direction).rgb, 1.0);
}
