in vec3 at;
in vec3 turned_normal;
flat in vec4 color;
flat in vec4 look;
#ifdef POINT_LIGHTS
flat in vec4 near_lights, more_lights;
uniform vec4 light_at[64];    // and 1 / range
uniform vec4 light_color[64]; // and, of a spot, 1 / (1 - cosine of its edge)
uniform vec4 light_cone[64];  // its axis and the cosine of its edge; -2 shines all around
#endif

uniform int suns;
uniform vec3 sun_way[4]; // towards the light
uniform vec3 sun_color[4];
uniform vec3 ambient;
uniform vec3 mirror_low, mirror_high;
uniform vec4 fog; // colour and density

#ifdef DETAIL
in vec2 uv;
in vec3 local;
in vec3 local_normal;
uniform sampler2D picture;
uniform sampler2D normal_picture;
uniform float normal_strength; // 0 without a normal map
uniform float tiling;          // above 0: laid on from three sides
uniform bool tiling_in_world;
uniform vec3 eye;

vec4 from_three_sides(sampler2D map, vec3 point, vec3 weight) {
    return texture(map, point.zy) * weight.x + texture(map, point.xz) * weight.y + texture(map, point.xy) * weight.z;
}

// A normal map without tangents: the picture's axes come from how the coordinates change across the screen.
vec3 bent(vec3 normal, vec3 change) {
    vec3 dx = dFdx(at), dy = dFdy(at);
    vec2 du = dFdx(uv), dv = dFdy(uv);
    vec3 a = cross(dy, normal), b = cross(normal, dx);
    vec3 along = a * du.x + b * dv.x, across = a * du.y + b * dv.y;
    float size = max(dot(along, along), dot(across, across));
    if (size <= 0.0) return normal;
    return normalize((along * change.x + across * change.y) * inversesqrt(size) + normal * max(change.z, 0.1));
}
#endif
#ifdef LOG_DEPTH
in float depth_w;
#endif

out vec4 result;

void main() {
    vec3 normal = normalize(gl_FrontFacing ? turned_normal : -turned_normal);
    vec4 surface = color;
#ifdef DETAIL
    if (tiling > 0.0) {
        vec3 axis = tiling_in_world ? normal : normalize(local_normal);
        vec3 weight = pow(abs(axis), vec3(4.0));
        weight /= weight.x + weight.y + weight.z;
        vec3 point = (tiling_in_world ? at + eye : local) * tiling;
        vec4 shade = from_three_sides(picture, point, weight);
        surface *= vec4(pow(shade.rgb, vec3(2.2)), shade.a);
        if (normal_strength > 0.0) {
            vec2 change = (from_three_sides(normal_picture, point, weight).xy * 2.0 - 1.0) * normal_strength;
            vec3 side = normalize(cross(abs(normal.y) < 0.9 ? vec3(0, 1, 0) : vec3(1, 0, 0), normal));
            normal = normalize(normal + side * change.x + cross(normal, side) * change.y);
        }
    } else {
        vec4 shade = texture(picture, uv);
        surface *= vec4(pow(shade.rgb, vec3(2.2)), shade.a);
        if (normal_strength > 0.0) {
            vec3 change = texture(normal_picture, uv).xyz * 2.0 - 1.0;
            normal = bent(normal, vec3(change.xy * vec2(normal_strength, -normal_strength), change.z));
        }
    }
#endif

    vec3 shine = surface.rgb;
    if (look.w > 0.0) {
        vec3 to_eye = normalize(-at);
        float metallic = look.x, rough = max(look.y, 0.06), facing = max(dot(normal, to_eye), 0.001);
        vec3 diffuse = surface.rgb * (1.0 - metallic);
        vec3 gloss = mix(vec3(0.04), surface.rgb, metallic);
        float a2 = rough * rough * rough * rough;

        // What it mirrors: a sky that brightens upwards, more of it at grazing angles.
        float rim = 1.0 - facing;
        rim *= rim * rim * rim;
        float height = 2.0 * facing * normal.y - to_eye.y;
        vec3 mirrored = mix(mirror_low, mirror_high, smoothstep(-0.7 - rough * 0.3, 0.7 + rough * 0.3, height));
        shine = diffuse * ambient + mirrored * (gloss + max(vec3(1.0 - rough) - gloss, 0.0) * rim);

        for (int i = 0; i < suns; ++i) {
            float lit = dot(normal, sun_way[i]);
            if (lit <= 0.0) continue;
            vec3 half_way = normalize(sun_way[i] + to_eye);
            float nh = max(dot(normal, half_way), 0.0), lh = max(dot(sun_way[i], half_way), 0.1);
            float d = nh * nh * (a2 - 1.0) + 1.0;
            shine += sun_color[i] * lit * (diffuse + gloss * (a2 / (4.0 * d * d * lh * lh * (rough + 0.5))));
        }
#ifdef POINT_LIGHTS
        for (int k = 0; k < 8; ++k) {
            int i = int((k < 4 ? near_lights[k] : more_lights[k - 4]) + 0.5);
            if (i > 63) break;
            vec3 way = light_at[i].xyz - at;
            float distance2 = dot(way, way), share = distance2 * light_at[i].w * light_at[i].w;
            if (share >= 1.0) continue;
            way *= inversesqrt(max(distance2, 1e-12));
            float lit = dot(normal, way), strength = (1.0 - share) * (1.0 - share);
            if (light_cone[i].w > -1.5)
                strength *= clamp((dot(-way, light_cone[i].xyz) - light_cone[i].w) * light_color[i].w * 3.0, 0.0, 1.0);
            if (lit <= 0.0 || strength <= 0.0) continue;
            vec3 half_way = normalize(way + to_eye);
            float nh = max(dot(normal, half_way), 0.0), lh = max(dot(way, half_way), 0.1);
            float d = nh * nh * (a2 - 1.0) + 1.0;
            shine += light_color[i].rgb * strength * lit *
                     (diffuse + gloss * min(a2 / (4.0 * d * d * lh * lh * (rough + 0.5)), 8.0));
        }
#endif
        shine = mix(surface.rgb, shine, look.w) + surface.rgb * look.z;
    }
    if (fog.a > 0.0) shine = mix(fog.rgb, shine, exp(-length(at) * fog.a));
    result = vec4(shine, surface.a);
#ifdef LOG_DEPTH
    gl_FragDepth = 1.0 - log2(1.0 + depth_w) / 23.0;
#endif
}
