// A surface that no light falls on: sprites, signs, lamps.
in vec2 uv;
uniform sampler2D picture;

void main() {
    vec4 shade = texture(picture, uv);
    vec4 light = color * vec4(pow(shade.rgb, vec3(2.2)), shade.a);
    if (max(color.r, max(color.g, color.b)) > 1.0) light.rgb *= lamp_facing();
    finish(light);
}
