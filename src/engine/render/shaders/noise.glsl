// Noise for every surface and sky shader. All values lie between 0 and 1.
uint mixed(uint x) {
    x ^= x >> 16u;
    x *= 0x7feb352du;
    x ^= x >> 15u;
    x *= 0x846ca68bu;
    return x ^ (x >> 16u);
}

float hash(vec3 cell) {
    uvec3 c = uvec3(ivec3(cell));
    return float(mixed(c.x + mixed(c.y + mixed(c.z))) >> 8u) / 16777216.0;
}

float value_noise(vec3 point) {
    vec3 cell = floor(point), t = point - cell;
    t = t * t * (3.0 - 2.0 * t);
    vec2 o = vec2(0.0, 1.0);
    vec4 low = vec4(hash(cell), hash(cell + o.yxx), hash(cell + o.xyx), hash(cell + o.yyx));
    vec4 high = vec4(hash(cell + o.xxy), hash(cell + o.yxy), hash(cell + o.xyy), hash(cell + o.yyy));
    vec4 four = mix(low, high, t.z);
    vec2 two = mix(four.xy, four.zw, t.y);
    return mix(two.x, two.y, t.x);
}

float fbm(vec3 point) {
    float sum = 0.0, strength = 0.5;
    for (int i = 0; i < 5; ++i) {
        sum += strength * value_noise(point);
        point *= 2.03;
        strength *= 0.5;
    }
    return sum;
}
