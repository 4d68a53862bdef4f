// The round window of a cathedral, all of light, on a square. It opens from its middle.
uniform float open; // from 0 to 1

const float TURN = 6.2831853;

float stroke(float away, float thick) {
    float pixel = fwidth(away);
    return 1.0 - smoothstep(thick, thick + 1.5 * pixel, abs(away)) + 0.1 * exp(-30.0 * abs(away));
}

// A point folded into the first of so many equal leaves, whose middle lies along x.
vec2 leaf(vec2 p, float leaves, float turned) {
    float angle = atan(p.y, p.x) + turned, share = TURN / leaves;
    angle = mod(angle + 0.5 * share, share) - 0.5 * share;
    return length(p) * vec2(cos(angle), sin(angle));
}

float glass(float away) { return smoothstep(0.0, 0.03, -away); }

vec4 surface() {
    vec2 p = uv * 2.0 - 1.0;
    float r = length(p), turned = 0.06 * time;
    if (r > 1.0) return vec4(0.0);
    vec2 outer = leaf(p, 16.0, turned), middle = leaf(p, 16.0, turned + TURN / 32.0), inner = leaf(p, 8.0, -turned);
    float circle = length(outer - vec2(0.82, 0.0)) - 0.115; // small round panes along the rim
    float lancet = max(length(middle - vec2(0.56, 0.06)), length(middle - vec2(0.56, -0.06))) - 0.15; // pointed ones
    float petal = length(inner - vec2(0.24, 0.0)) - 0.085;
    float lead = stroke(r - 0.96, 0.008) + stroke(r - 0.7, 0.005) + stroke(r - 0.36, 0.005) + stroke(r - 0.1, 0.004) +
                 stroke(circle, 0.004) + stroke(lancet, 0.004) + stroke(petal, 0.004);
    vec3 rose = vec3(0.9, 0.04, 0.08), blue = vec3(0.03, 0.12, 0.9), gold = tint.rgb;
    vec3 panes = rose * glass(circle) + blue * glass(lancet) + gold * (glass(petal) + glass(r - 0.1));
    float shimmer = 0.6 + 0.8 * value_noise(vec3(4.0 * p, 0.8 * time));
    float seen = smoothstep(0.0, 0.12, 1.12 * open - r), edge = exp(-300.0 * pow(1.12 * open - r - 0.06, 2.0)) * (1.0 - open);
    return vec4((tint.rgb * lead * 1.2 + panes * shimmer * 0.7) * seen + tint.rgb * edge * 2.0, 1.0);
}
