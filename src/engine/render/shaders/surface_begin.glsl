// What a surface shader can read; its own text follows.
in vec3 at;
in vec3 turned_normal;
flat in vec4 color;
in vec2 uv;
in vec3 local;
#ifdef LOG_DEPTH
in float depth_w;
#endif
uniform float time;

vec3 normal, to_eye;
float facing;
vec4 tint;
out vec4 result;
