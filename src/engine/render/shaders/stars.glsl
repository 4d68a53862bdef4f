// Two layers of stars, one in some cells of a lattice around the eye; more of the faint ones along the galaxy's band.
uniform float seed;

vec3 layer(vec3 d, float density, float threshold) {
    vec3 p = d * density, cell = floor(p);
    uint key = mixed(uint(int(cell.x)) + mixed(uint(int(cell.y)) + mixed(uint(int(cell.z)) + uint(seed * 10.0))));
    float found = float(key >> 8u) / 16777216.0;
    if (found < threshold) return vec3(0.0);
    uint more = mixed(key);
    vec3 shift = vec3(more & 1023u, (more >> 10u) & 1023u, (more >> 20u) & 1023u) / 1023.0 * 0.6 - 0.3;
    float light = smoothstep(0.32, 0.0, length(p - cell - 0.5 - shift)) * (found - threshold) / (1.0 - threshold);
    return mix(vec3(1.0, 0.82, 0.65), vec3(0.7, 0.82, 1.0), float(mixed(more) >> 8u) / 16777216.0) * light;
}

vec4 sky(vec3 d) {
    return vec4(3.0 * layer(d, 260.0, 0.975) + layer(d, 520.0, 0.96) * (0.4 + background.a), 1.0);
}
