// What glows, at a quarter of the size.
in vec2 uv;
uniform sampler2D picture;
uniform vec2 pixel; // of the picture
uniform float threshold, bloom;
out vec4 result;

vec3 bright(vec2 at) {
    vec3 color = texture(picture, at).rgb;
    float most = max(color.r, max(color.g, color.b));
    color *= min(1.0, 12.0 / max(most, 0.001)); // keeps its hue
    return color * max(max(most - threshold, 0.0) / max(most, 0.001), bloom);
}

void main() {
    result = vec4((bright(uv + pixel * vec2(-1, -1)) + bright(uv + pixel * vec2(1, -1)) +
                   bright(uv + pixel * vec2(-1, 1)) + bright(uv + pixel * vec2(1, 1))) * 0.25, 1.0);
}
