// Clouds of gas in a system's colours, in front of the galaxy's band, or a painted panorama. The alpha says how near
// the band is.
uniform vec3 tint, accent;
uniform float seed;
uniform float density, wisps, scale; // what the clouds are like
uniform vec3 core;                   // where they are brightest
uniform sampler2D pano;
uniform float has_pano, pano_gain, pano_yaw;

vec4 painted_sky(vec3 d) {
    vec2 place = vec2(atan(d.x, d.z) / 6.2831853 + 0.5 + pano_yaw, acos(clamp(d.y, -1.0, 1.0)) / 3.14159265);
    vec3 c = pow(pow(textureLod(pano, place, 0.0).rgb, vec3(2.2)), vec3(1.35));
    float light = dot(c, vec3(0.3, 0.5, 0.2));
    vec3 pure = tint / max(max(tint.r, max(tint.g, tint.b)), 0.001);
    return vec4((0.75 * c + 0.25 * light * pure * 1.6) * pano_gain, max(exp(-6.25 * d.y * d.y), 2.0 * light));
}

float soft(vec3 p) { return 0.57 * value_noise(p) + 0.29 * value_noise(2.03 * p) + 0.14 * value_noise(4.1 * p) - 0.5; }
vec3 swirl(vec3 p) { return vec3(soft(p), soft(p + 31.7), soft(p + 77.1)); }
vec3 bends(vec3 p) { return vec3(fbm(p), fbm(p + 31.7), fbm(p + 77.1)) - 0.5; }

// The gas: soft lumps or sharp wisps.
float relief(vec3 p) {
    float sum = 0.0, strength = 0.5;
    for (int i = 0; i < 6; ++i) {
        float lump = value_noise(p), crest = 1.0 - abs(2.0 * lump - 1.0);
        sum += strength * mix(lump, crest * crest, wisps);
        p = p * 2.07 + 3.1;
        strength *= 0.5;
    }
    return sum;
}

// Noise lies along its axes: turned like this, none of them stands upright in the sky.
const mat3 ASKEW = mat3(0.0, 0.8, 0.6, -0.8, 0.36, -0.48, -0.6, -0.48, 0.64);

vec4 sky(vec3 d) {
    if (has_pano > 0.5) return painted_sky(d);
    vec3 pure = tint / max(max(tint.r, max(tint.g, tint.b)), 0.001);
    pure = mix(pure, vec3(dot(pure, vec3(0.3, 0.5, 0.2))), 0.12);

    vec3 p = 1.2 * scale * (ASKEW * d) + seed;
    vec3 slow = swirl(p), fast = bends(1.3 * p + 1.5 * slow + 5.0);
    vec3 q = p + 1.1 * fast;
    // One bright heart, and a fainter one behind the viewer.
    float toward = clamp(dot(d, core) + 0.5 * slow.z, -1.0, 1.0);
    float heart = exp(4.0 * (toward - 1.0)) + 0.5 * exp(4.0 * (-toward - 1.0));
    vec3 aside = core - d * dot(d, core);
    aside = ASKEW * aside * clamp(8.0 * toward, -1.0, 1.0) / max(length(aside), 0.01);
    float gas = relief(2.2 * q), inward = relief(2.2 * (q + 0.05 * aside));
    float where = smoothstep(0.75 - 0.25 * density - 0.25 * heart, 1.1 - 0.25 * heart, gas + 1.2 * slow.x + 0.12);
    float lit = clamp(0.5 + 5.0 * (gas - inward), 0.03, 1.6); // the sides towards a heart are lit
    vec3 color = mix(pure, accent, smoothstep(-0.1, 0.18, fast.y + 0.06 * heart));
    vec3 light = color * where * lit * (0.08 + 0.42 * heart);
    light += mix(accent, vec3(1.0, 0.95, 0.9), 0.6) * pow(heart, 4.0) * where * lit * 0.3;
    light += mix(pure, accent, 0.4) * heart * heart * 0.05;

    // The galaxy itself, of stars too many to tell apart, with lanes of dust along its middle.
    float off = 2.5 * d.y + slow.y, band = exp(-off * off), grain = fbm(14.0 * d + 3.0 * fast);
    float lane = smoothstep(0.35, 0.65, grain + 0.35 * exp(-30.0 * off * off) - 0.15);
    light += mix(vec3(1.0, 0.8, 0.62), mix(vec3(0.7, 0.8, 1.0), pure, 0.4), smoothstep(0.0, 0.9, abs(off))) *
             band * band * band * (0.15 + 0.85 * gas * gas) * (1.0 - 0.85 * lane) * 0.12;
    light *= 1.0 - 0.9 * smoothstep(0.5, 0.72, fbm(2.6 * q + 91.0) + 0.4 * slow.y); // dust in front of it all
    light /= 1.0 + max(light.r, max(light.g, light.b)); // a background stays one, however bright
    return vec4(light + pure * 0.004, band + 0.7 * heart);
}
