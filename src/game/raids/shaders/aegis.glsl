// A standing shield: a frame of light over a ball, bright at its rim and where it is fed.
uniform vec3 feed_0, feed_1, feed_2; // towards what feeds it, unit length; zero without one
uniform float strength; // from 0 to 1

const float LONG = 0.8090170, SHORT = 0.3090170; // half the golden ratio and half its inverse

float bar(vec3 pole) { // a circle around the middle of the ball
    float away = dot(normal, pole), pixel = fwidth(away);
    return 1.0 - smoothstep(0.006, 0.008 + 1.5 * pixel, abs(away));
}

// The fifteen circles that cut a ball into 120 equal triangles.
float frame() {
    float light = bar(vec3(1, 0, 0)) + bar(vec3(0, 1, 0)) + bar(vec3(0, 0, 1));
    for (int i = 0; i < 4; ++i) {
        vec3 p = vec3(i < 2 ? 1.0 : -1.0, i % 2 == 0 ? 1.0 : -1.0, 1.0) * vec3(0.5, LONG, SHORT);
        light += bar(p) + bar(p.yzx) + bar(p.zxy);
    }
    return min(light, 2.0);
}

float fed(vec3 way) {
    if (dot(way, way) < 0.5) return 0.0;
    float away = acos(clamp(dot(normal, way), -1.0, 1.0)), wave = 0.5 + 0.5 * cos(10.0 * away - 6.0 * time);
    return exp(-2.0 * away) * (0.3 + wave * wave) + exp(-40.0 * away * away);
}

vec4 surface() {
    float flow = fed(feed_0) + fed(feed_1) + fed(feed_2), rim = pow(1.0 - facing, 3.0);
    return vec4(tint.rgb * (0.03 + 0.9 * rim + 0.2 * flow + (0.12 + flow) * frame()) * strength, 1.0);
}
