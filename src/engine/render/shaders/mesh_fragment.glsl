flat in vec4 look; // metallic, roughness, emission, lit
uniform vec3 ambient;
uniform vec3 mirror_low, mirror_high;

vec3 diffuse, gloss;
float rough;

// What of the light from there goes on to the eye.
vec3 reflected(vec3 way) {
    float lit = dot(normal, way);
    if (lit <= 0.0) return vec3(0.0);
    vec3 middle = way + to_eye;
    middle *= inversesqrt(max(dot(middle, middle), 1e-6));
    float across = max(dot(normal, middle), 0.0), along = max(dot(way, middle), 0.1);
    float a2 = rough * rough * rough * rough, d = across * across * (a2 - 1.0) + 1.0;
    return lit * (diffuse + gloss * min(a2 / (4.0 * d * d * along * along * (rough + 0.5)), 16.0));
}

#ifdef LAMPS
vec3 lamplight(int i) {
    vec3 way, light = shine(i, way);
    return light * reflected(way);
}
#endif

#ifdef PICTURES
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
vec3 bent(vec3 change) {
    vec3 dx = dFdx(at), dy = dFdy(at);
    vec2 du = dFdx(uv), dv = dFdy(uv);
    vec3 a = cross(dy, normal), b = cross(normal, dx);
    vec3 along = a * du.x + b * dv.x, across = a * du.y + b * dv.y;
    float size = max(dot(along, along), dot(across, across));
    if (size <= 0.0) return normal;
    return normalize((along * change.x + across * change.y) * inversesqrt(size) + normal * max(change.z, 0.1));
}

// The colour that the picture leaves; bends the normal.
vec4 pictured(vec4 surface) {
    vec4 shade;
    if (tiling > 0.0) {
        vec3 weight = pow(abs(tiling_in_world ? normal : normalize(local_normal)), vec3(4.0));
        weight /= weight.x + weight.y + weight.z;
        vec3 point = (tiling_in_world ? at + eye : local) * tiling;
        shade = from_three_sides(picture, point, weight);
        if (normal_strength > 0.0) {
            vec2 change = (from_three_sides(normal_picture, point, weight).xy * 2.0 - 1.0) * normal_strength;
            vec3 side = normalize(cross(abs(normal.y) < 0.9 ? vec3(0, 1, 0) : vec3(1, 0, 0), normal));
            normal = normalize(normal + side * change.x + cross(normal, side) * change.y);
        }
    } else {
        shade = texture(picture, uv);
        if (normal_strength > 0.0) {
            vec3 change = texture(normal_picture, uv).xyz * 2.0 - 1.0;
            normal = bent(vec3(change.xy * vec2(normal_strength, -normal_strength), change.z));
        }
    }
    return surface * vec4(pow(shade.rgb, vec3(2.2)), shade.a);
}
#endif

void main() {
    normal = seen_normal();
    vec4 surface = color;
#ifdef PICTURES
    surface = pictured(surface);
#endif
    vec3 light = surface.rgb;
    if (look.w > 0.0) {
        to_eye = normalize(-at);
        rough = max(look.y, 0.06);
        diffuse = surface.rgb * (1.0 - look.x);
        gloss = mix(vec3(0.04), surface.rgb, look.x);

        // What it mirrors: a sky that brightens upwards, more of it at grazing angles.
        float facing = max(dot(normal, to_eye), 0.001), rim = 1.0 - facing;
        rim *= rim * rim * rim;
        float height = 2.0 * facing * normal.y - to_eye.y;
        vec3 mirrored = mix(mirror_low, mirror_high, smoothstep(-0.7 - rough * 0.3, 0.7 + rough * 0.3, height));
        light = diffuse * ambient + mirrored * (gloss + max(vec3(1.0 - rough) - gloss, 0.0) * rim);

        for (int i = 0; i < suns; ++i) light += sun_color[i] * reflected(sun_way[i]);
#ifdef LAMPS
        for (int k = 0; k < 8; ++k) {
            int i = near_lamp(k);
            if (i == NO_LAMP) break;
            light += lamplight(i);
        }
#endif
        light = mix(surface.rgb, light, look.w) + surface.rgb * look.z * (0.1 + 0.9 * facing * facing * facing);
    } else {
        light *= lamp_facing();
    }
    finish(vec4(light, surface.a));
}
