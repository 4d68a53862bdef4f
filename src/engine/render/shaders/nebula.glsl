// Clouds of gas in a system's colours, in front of the galaxy's band, or a painted panorama. The alpha says how near the
// band is.
uniform vec3 tint, accent;
uniform float seed;
uniform float density, wisps, scale; // what the clouds are like
uniform vec3 core;                   // where they are brightest
uniform sampler2D pano;
uniform float has_pano, pano_gain, pano_yaw;

// Sharp crests instead of soft lumps.
float crests(vec3 point) {
    float sum = 0.0, strength = 0.5;
    for (int i = 0; i < 5; ++i) {
        float crest = 1.0 - abs(2.0 * value_noise(point) - 1.0);
        sum += strength * crest * crest;
        point *= 2.13;
        strength *= 0.5;
    }
    return sum;
}

vec4 sky(vec3 d) {
    if (has_pano > 0.5) {
        vec2 place = vec2(atan(d.x, d.z) / 6.2831853 + 0.5 + pano_yaw, acos(clamp(d.y, -1.0, 1.0)) / 3.14159265);
        vec3 c = pow(pow(textureLod(pano, place, 0.0).rgb, vec3(2.2)), vec3(1.35));
        float light = dot(c, vec3(0.3, 0.5, 0.2));
        vec3 pure = tint / max(max(tint.r, max(tint.g, tint.b)), 0.001);
        return vec4((0.75 * c + 0.25 * light * pure * 1.6) * pano_gain, max(exp(-6.25 * d.y * d.y), 2.0 * light));
    }
    // Everything is bent by a slow swirl, so that clouds have edges and tails rather than lumps.
    vec3 p = scale * d + seed;
    vec3 swirl = vec3(fbm(1.7 * p), fbm(1.7 * p + 31.7), fbm(1.7 * p + 77.1)) - 0.5;
    vec3 q = p + 1.3 * swirl;
    float n = fbm(2.2 * q), m = fbm(4.5 * q + 13.0), crest = crests(2.6 * q + 51.0);

    float off = 2.5 * d.y + n - 0.5, band = exp(-off * off);
    float heart = exp(3.0 * (dot(d, core) - 1.0));
    float cloud = smoothstep(0.62 - 0.25 * density - 0.2 * heart, 0.95, n + 0.25 * (crest - 0.4));
    float thread = pow(crest, 3.0) * smoothstep(0.3, 0.7, n) * wisps;
    float dust = smoothstep(0.45, 0.75, fbm(3.1 * q + 91.0 + 0.8 * swirl.zxy));

    vec3 pure = tint / max(max(tint.r, max(tint.g, tint.b)), 0.001);
    vec3 color = pure * cloud * (0.05 + 0.5 * m * m) * (0.5 + 1.5 * heart);
    color += mix(pure, accent, 0.7) * thread * 0.35 * (0.3 + heart);
    color += accent * smoothstep(0.5, 0.85, m + 0.2 * heart) * cloud * 0.3;
    color += mix(vec3(1.0), pure, 0.3) * pow(cloud * m, 3.0) * heart * 2.0;
    color *= 1.0 - 0.85 * dust;
    // The galaxy itself: the light of stars too many to tell apart, behind lanes of dust.
    float lane = smoothstep(0.35, 0.7, fbm(vec3(5.0, 11.0, 5.0) * d + 2.0 * swirl + 7.0));
    color += mix(vec3(0.8, 0.75, 0.7), vec3(0.55, 0.65, 0.9), n) * band * band * (0.015 + 0.05 * m) * (1.0 - 0.8 * lane);
    return vec4(color, band);
}
