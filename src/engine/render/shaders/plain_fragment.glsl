// A surface that no light falls on: sprites, signs, lamps.
in vec2 uv;
uniform sampler2D picture;

void main() {
    vec4 shade = texture(picture, uv);
    finish(color * vec4(pow(shade.rgb, vec3(2.2)), shade.a));
}
