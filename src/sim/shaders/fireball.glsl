// A ball of boiling fire that burns out and leaves smoke, on a sprite.
uniform float seed;
uniform float burnt; // 0 when it bursts, 1 when only smoke is left

float ridges(vec3 p) {
    float sum = 0.0, strength = 0.5;
    for (int i = 0; i < 4; ++i) {
        sum += strength * (1.0 - abs(2.0 * value_noise(p) - 1.0));
        p = 2.1 * p + 3.7;
        strength *= 0.5;
    }
    return sum;
}

vec4 surface() {
    vec2 p = uv * 2.0 - 1.0;
    float r = length(p);
    if (r >= 1.0) return vec4(0.0);
    vec3 ball = vec3(p, sqrt(1.0 - r * r)), rise = vec3(0.0, 0.0, 1.3 * burnt); // the side that is seen boils outwards
    vec3 q = 1.8 * ball + seed - rise;
    vec3 flow = vec3(value_noise(1.4 * q), value_noise(1.4 * q + 9.0), value_noise(1.4 * q + 17.0)) - 0.5;
    float lumps = fbm(1.2 * q + 1.4 * flow), flames = ridges(1.9 * q + 1.8 * flow - rise);

    float thick = (1.1 - r) * 1.3 + 1.5 * (lumps - 0.55) - 0.3 * burnt;
    float body = smoothstep(0.05, 0.5, thick) * (1.0 - smoothstep(0.75, 1.0, r));
    float heat = clamp(1.5 - 1.45 * burnt + 1.6 * (flames - 0.75) + 0.8 * (lumps - 0.5) - 0.45 * r, 0.0, 1.5);
    vec3 fire = vec3(2.6, 1.05, 0.38) * pow(vec3(heat), vec3(1.5, 2.9, 4.8));
    vec3 smoke = tint.rgb * (0.2 + 1.6 * lumps * lumps) * (0.7 + 0.5 * ball.y);
    return vec4(smoke + fire, body * tint.a);
}
