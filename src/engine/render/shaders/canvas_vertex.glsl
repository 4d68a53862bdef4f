layout(location = 0) in vec2 corner;
layout(location = 1) in vec2 corner_uv;
layout(location = 2) in vec4 corner_color;
uniform vec2 to_clip; // canvas units to the picture's width and height of 2
uniform float up;     // -1 draws the top row first
out vec2 uv;
out vec4 color;

void main() {
    uv = corner_uv;
    color = vec4(corner_color.rgb * corner_color.a, corner_color.a);
    gl_Position = vec4(corner.x * to_clip.x - 1.0, (1.0 - corner.y * to_clip.y) * up, 0.0, 1.0);
}
