// A planet from its maps: lit by one sun, with clouds that drift above the ground and throw shadows, seas that mirror,
// and lights on the night side.
uniform sampler2D ground; // colours; the alpha tells how much it mirrors
uniform sampler2D relief; // clouds, slopes to the east and to the north, night lights
uniform vec3 air;         // colour of its sky
uniform vec3 lights;      // of the night
uniform float cities;     // 1 where they are points, not streams
uniform vec3 north;       // the planet's axis in the world
uniform vec3 grain;       // how fine its smallest features are, along each of its own axes

vec2 place_of(vec3 d) { return vec2(atan(d.z, d.x) / 6.2831853 + 0.5, acos(clamp(d.y, -1.0, 1.0)) / 3.14159265); }

vec4 surface() {
    vec3 d = normalize(local), sun = sun_way[0];
    // Where the longitude starts anew its change across the screen means nothing: the ball's own counts.
    float level = log2(length(fwidth(d)) * float(textureSize(ground, 0).x) / 9.0);
    float near = clamp(1.0 - level, 0.0, 1.0), fine = 0.0;
    vec3 bend = vec3(0.0);
    if (near > 0.0) { // closer than the maps can show: noise stands in for what is missing
        fine = near * (fbm(grain * d) - 0.48);
        bend = near * (vec3(value_noise(170.0 * d), value_noise(170.0 * d + 7.0), value_noise(170.0 * d + 13.0)) - 0.5);
    }
    level = max(level, 0.0);
    vec2 place = place_of(normalize(d + 0.008 * bend));
    vec4 soil = textureLod(ground, place, level), form = textureLod(relief, place, level);
    float cover = textureLod(relief, place + vec2(0.00015 * time, 0.0), level).r;
    float clouds = smoothstep(0.05, 1.0, cover * (1.0 + 0.2 * fine));

    vec3 east = normalize(cross(normal, north) + vec3(1e-5, 0.0, 0.0)), up = cross(east, normal);
    vec3 slope = normalize(normal - (east * (form.g - 0.5) + up * (form.b - 0.5)) * 2.5);
    float height = dot(normal, sun), day = smoothstep(-0.05, 0.18, height);
    vec3 light = sun_color[0] * mix(vec3(1.0, 0.5, 0.28), vec3(1.0), smoothstep(0.0, 0.28, height));

    vec3 color = pow(soil.rgb, vec3(2.2)) * (1.0 + 0.9 * fine * (1.0 - soil.a)) * tint.rgb;
    vec3 lit = color * light * max(dot(slope, sun), 0.0) * day * (1.0 - 0.55 * clouds);
    float mirrored = max(dot(normal, normalize(sun + to_eye)), 0.0);
    float glint = (0.3 * pow(mirrored, 300.0) + 0.05 * pow(mirrored, 40.0)) * (1.0 + 0.7 * fine); // waves break it up
    lit += light * glint * soil.a * day * (1.0 - clouds);
    lit = mix(lit, light * (max(height, 0.0) + 0.04) * (0.86 + 0.15 * fine), 0.94 * clouds * day);

    float night = form.a * (1.0 - day) * (1.0 - 0.85 * clouds);
    if (cities > 0.0 && night > 0.0) night *= mix(1.0, 5.0 * pow(value_noise(360.0 * d), 6.0), near);
    lit += lights * night;
    // What the stars and the dust send back.
    lit += mix(color, vec3(0.5), 0.6 * clouds) * vec3(0.022, 0.026, 0.036) * (1.0 - day);

    // The air over the disc: thicker towards the rim.
    float rim = 1.0 - facing;
    lit += air * light * day * (0.02 + 0.4 * rim * rim * rim) + air * 0.004 * rim;
    return vec4(lit, 1.0);
}
