// What a surface shader can read; its own text follows.
in vec3 turned_normal;
flat in vec4 color;
in vec2 uv;
in vec3 local;
#ifdef LOG_DEPTH
in float depth_w;
#endif
uniform float time;
uniform int suns;
uniform vec3 sun_way[4]; // towards the light
uniform vec3 sun_color[4];

vec3 normal, to_eye;
float facing;
vec4 tint;
out vec4 result;
