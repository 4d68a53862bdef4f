// Two layers of stars, one in some cells of a lattice around the eye; more of the faint ones along the galaxy's band.
uniform float seed;

// `pixel` is the angle that one covers: a star never gets smaller, or it would flicker when the view turns.
vec3 layer(vec3 d, float density, float threshold, float pixel) {
    vec3 p = d * density, cell = floor(p);
    uint key = mixed(uint(int(cell.x)) + mixed(uint(int(cell.y)) + mixed(uint(int(cell.z)) + uint(seed * 10.0))));
    float found = float(key >> 8u) / 16777216.0;
    if (found < threshold) return vec3(0.0);
    uint more = mixed(key);
    vec3 shift = vec3(more & 1023u, (more >> 10u) & 1023u, (more >> 20u) & 1023u) / 1023.0 * 0.4 - 0.2;
    float size = (found - threshold) / (1.0 - threshold); // most are small
    size *= size;
    float radius = min(max(0.1 + 0.15 * size, 1.1 * pixel * density), 0.3);
    float light = 1.0 - smoothstep(0.0, radius, length(p - cell - 0.5 - shift));
    float heat = float(mixed(more) >> 8u) / 16777216.0;
    vec3 color = heat < 0.5 ? mix(vec3(1.0, 0.6, 0.35), vec3(1.0, 0.95, 0.85), heat * 2.0)
                            : mix(vec3(1.0, 0.95, 0.85), vec3(0.55, 0.72, 1.0), heat * 2.0 - 1.0);
    return color * light * (0.15 + size * size * 8.0);
}

vec4 sky(vec3 d) {
    float pixel = length(fwidth(d)) * 0.7;
    return vec4(layer(d, 110.0, 0.985, pixel) + layer(d, 300.0, 0.94, pixel) * 0.35 * (0.3 + background.a), 1.0);
}
