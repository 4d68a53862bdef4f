// What else a surface shader can read; its own text follows.
in vec2 uv;
in vec3 local;
uniform float time;

float facing;
vec4 tint;
