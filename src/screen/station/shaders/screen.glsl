// A terminal's screen: lines of text that scroll up below a bright heading.
uniform float strength;
uniform float seed; // no two screens show the same

float length_of(float row) { return 0.25 + 0.65 * fract(sin(row * 12.9898 + seed * 78.233) * 43758.5453); }

vec4 surface() {
    float rows = uv.y * 9.0 + mod(time * 0.6, 4096.0), inside = fract(rows);
    float text = step(uv.x, length_of(floor(rows))) * step(0.18, inside);
    float heading = step(uv.y, 0.12) * step(inside, 0.45);
    float lines = 0.82 + 0.18 * sin(180.0 * uv.y - 8.0 * time);
    float edge = smoothstep(0.0, 0.04, min(uv.x, 1.0 - uv.x)) * smoothstep(0.0, 0.05, min(uv.y, 1.0 - uv.y));
    return vec4(tint.rgb * (0.18 + 0.55 * text + 0.6 * heading) * lines * edge * strength, 1.0);
}
