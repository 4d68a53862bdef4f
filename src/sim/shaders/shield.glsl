// A hit on a shield: a wave that runs over the ball from where it was struck and lights up its cells.
uniform vec3 hit_direction;
uniform float t; // from 0 to 1

// How near a point is to the border of its six-sided cell, which is 1 wide: 0 on the border.
float to_border(vec2 p) {
    const vec2 size = vec2(1.0, 1.7320508);
    vec2 a = mod(p, size) - size * 0.5, b = mod(p - size * 0.5, size) - size * 0.5;
    vec2 cell = abs(dot(a, a) < dot(b, b) ? a : b);
    return 0.5 - max(cell.x, dot(cell, size * 0.5));
}

vec4 surface() {
    float a = acos(clamp(dot(normal, hit_direction), -1.0, 1.0)), away = 5.0 * (a - 2.4 * t);
    vec3 side = normalize(cross(hit_direction, abs(hit_direction.y) < 0.9 ? vec3(0, 1, 0) : vec3(1, 0, 0)));
    vec2 flat_way = vec2(dot(normal, side), dot(normal, cross(hit_direction, side)));
    float border = to_border(7.0 * a * flat_way / max(length(flat_way), 0.001));
    float wave = exp(-away * away), trail = away < 0.0 ? exp(0.45 * away) : 0.0; // cells glow on behind the wave
    float cells = 0.22 + 1.6 * exp(-16.0 * border);
    float light = 0.3 * pow(1.0 - facing, 2.5) * exp(-0.7 * a) + (1.1 * wave + 0.35 * trail) * cells +
                  2.2 * exp(-9.0 * a * a) * (1.0 - t);
    return vec4(tint.rgb * light * (1.0 - t), 1.0);
}
