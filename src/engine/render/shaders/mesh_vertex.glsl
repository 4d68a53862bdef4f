layout(location = 0) in vec3 corner;
layout(location = 1) in vec4 corner_normal;
layout(location = 2) in vec2 corner_uv;
layout(location = 3) in vec4 corner_color;
layout(location = 4) in vec4 corner_look; // metallic, roughness, emission, lit
// One of these for each copy of the mesh. The transform's rows; the eye is the origin.
layout(location = 5) in vec4 row_x;
layout(location = 6) in vec4 row_y;
layout(location = 7) in vec4 row_z;
layout(location = 8) in vec4 copy_tint;
layout(location = 9) in vec4 copy_look;   // lit below 0: the corners' own look holds; from 2 on: their colours don't
layout(location = 10) in vec4 copy_lamps[2]; // numbers of the nearest lamps, 255 for none

uniform mat4 to_clip;

out vec3 at;
out vec3 turned_normal;
out vec4 color;
flat out vec4 look;
#ifdef LAMPS
flat out vec4 near_lamps, more_lamps;
#endif
#ifdef HELD_LIGHT
out vec3 held;
#endif
#ifdef PICTURES
out vec2 uv;
out vec3 local;
out vec3 local_normal;
#endif
#ifdef LOG_DEPTH
out float depth_w;
#endif

void main() {
    vec4 point = vec4(corner, 1.0);
    at = vec3(dot(row_x, point), dot(row_y, point), dot(row_z, point));
    gl_Position = to_clip * vec4(at, 1.0);

    // The cofactors of the transform turn normals rightly under any scale.
    mat3 rows = mat3(row_x.xyz, row_y.xyz, row_z.xyz);
    vec3 x = cross(rows[1], rows[2]), y = cross(rows[2], rows[0]), z = cross(rows[0], rows[1]);
    turned_normal = normalize(vec3(dot(x, corner_normal.xyz), dot(y, corner_normal.xyz), dot(z, corner_normal.xyz)));
    if (dot(rows[0], x) < 0.0) turned_normal = -turned_normal; // mirrored

    bool covers = copy_look.w > 1.5;
    color = covers ? copy_tint : corner_color * copy_tint;
    look = copy_look.w < 0.0 ? corner_look * vec4(1.0, 1.0, 16.0, 1.0) : copy_look;
    if (covers) look.w -= 2.0;
#ifdef HELD_LIGHT
    color = copy_tint;
    held = corner_color.rgb + copy_look.rgb * corner_look.a;
#endif
#ifdef LAMPS
    near_lamps = copy_lamps[0];
    more_lamps = copy_lamps[1];
#endif
#ifdef PICTURES
    uv = corner_uv;
    local = corner;
    local_normal = corner_normal.xyz;
#endif
#ifdef LOG_DEPTH
    depth_w = gl_Position.w;
    gl_Position.z = 0.0;
#endif
}
