// A hit on a shield: a ring that runs over the ball from where it was struck.
uniform vec3 hit_direction;
uniform float t; // from 0 to 1

vec4 surface() {
    float a = acos(clamp(dot(normal, hit_direction), -1.0, 1.0)), band = 5.0 * (a - 2.4 * t);
    vec3 wave = sin(37.0 * normal);
    float cells = 0.7 + 0.3 * wave.x * wave.y * wave.z;
    float light = 0.4 * pow(1.0 - facing, 2.5) + 1.3 * exp(-band * band) * cells + 1.8 * exp(-9.0 * a * a) * (1.0 - t);
    return vec4(tint.rgb * light * (1.0 - t), 1.0);
}
