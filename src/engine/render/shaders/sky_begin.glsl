// The sky behind everything else: the painted background and the fine points in front of it.
in vec2 uv;
uniform vec3 middle, right, up;
uniform samplerCube painted;
vec4 background;
out vec4 result;
