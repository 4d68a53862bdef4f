// A planet from its maps: lit by one sun, with clouds that drift above the ground and throw shadows, seas that mirror,
// and lights on the night side.
uniform sampler2D ground; // colours; the alpha tells how much it mirrors
uniform sampler2D relief; // clouds, slopes to the east and to the north, night glow
uniform vec3 air;         // colour of its sky
uniform vec3 north;       // the planet's axis in the world
uniform vec3 grain;       // how fine its smallest features are, along each of its own axes

vec2 place_of(vec3 d) { return vec2(atan(d.z, d.x) / 6.2831853 + 0.5, acos(clamp(d.y, -1.0, 1.0)) / 3.14159265); }

vec4 surface() {
    vec3 d = normalize(local), sun = sun_way[0];
    // Where the longitude starts anew its change across the screen means nothing: the ball's own counts.
    float level = log2(max(length(fwidth(d)) * float(textureSize(ground, 0).x) / 9.0, 1.0));
    vec2 place = place_of(d);
    vec4 soil = textureLod(ground, place, level), form = textureLod(relief, place, level);

    vec3 east = normalize(cross(normal, north) + vec3(1e-5, 0.0, 0.0)), up = cross(east, normal);
    vec3 slope = normalize(normal - (east * (form.g - 0.5) + up * (form.b - 0.5)) * 2.5);
    float height = dot(normal, sun), day = smoothstep(-0.08, 0.2, height);
    vec3 warm = mix(vec3(1.0, 0.45, 0.2), vec3(1.0), smoothstep(0.0, 0.35, height)); // low sun, long way through air
    vec3 light = sun_color[0] * warm;

    vec2 drift = vec2(time * 0.00015, 0.0);
    float fine = fbm(grain * d) - 0.48;
    float clouds = clamp(textureLod(relief, place + drift, level).r * (1.0 + 1.2 * fine), 0.0, 1.0);
    vec3 color = pow(soil.rgb, vec3(2.2)) * (1.0 + 0.9 * fine * (1.0 - soil.a)) * tint.rgb;
    vec3 lit = color * light * max(dot(slope, sun), 0.0) * day * (1.0 - 0.55 * clouds);

    vec3 half_way = normalize(sun + to_eye);
    float mirrored = pow(max(dot(normal, half_way), 0.0), 70.0) * 0.9 + pow(max(dot(normal, half_way), 0.0), 12.0) * 0.1;
    lit += light * mirrored * soil.a * day * (1.0 - clouds);
    lit = mix(lit, light * max(height + 0.08, 0.0) * 0.85, clouds * 0.92);
    lit += vec3(1.0, 0.62, 0.28) * form.a * (1.0 - day) * (1.0 - 0.8 * clouds) * 1.4;

    // The air over the disc: thicker towards the rim.
    float rim = 1.0 - facing;
    lit += air * sun_color[0] * warm * day * (0.03 + 0.55 * rim * rim * rim);
    return vec4(lit + color * 0.004, 1.0);
}
