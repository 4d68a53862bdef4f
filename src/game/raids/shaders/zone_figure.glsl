// What a zone draws on the plane in which ships fly. Its edge is bright, with a dark seam. One that will burst fills up
// from its middle, and arrows run out of it; one that lasts burns; one that calls ships or shelters them has arrows that
// run into it.
uniform float shape; // ball, band, line, cone
uniform float mood; // bursts, lasts, calls, shelters
uniform vec3 size; // radius, of a band the inner one; length or outer radius; half a cone's width for each unit of length
uniform vec3 reach; // half of the square's sides
uniform float age; // the share of its time that is over

float edge; // units to the nearest edge, negative outside
float width; // units from the middle to the edge
float around; // steps along the edge, each as long as `pitch`
float pitch;

void measure_round(vec2 p) {
    bool band = shape > 0.5;
    float away = length(p), middle = band ? 0.5 * (size.x + size.y) : 0.0;
    width = band ? 0.5 * (size.y - size.x) : size.x;
    edge = width - abs(away - middle);
    pitch = clamp(0.17 * width, 8.0, 50.0);
    float rim = away < middle ? size.x : middle + width;
    around = (atan(p.y, p.x) / 6.2831853 + 0.5) * max(floor(6.2831853 * rim / pitch), 3.0);
}

void measure_line(vec2 p) {
    float along = p.y + 0.5 * size.y;
    width = size.x;
    edge = min(width - abs(p.x), min(along, size.y - along));
    pitch = clamp(0.3 * width, 8.0, 50.0);
    around = along / pitch;
}

void measure_cone(vec2 p) {
    float along = p.y + 0.5 * size.y;
    vec2 side = normalize(vec2(size.z, 1.0)); // along its edge
    width = max(along * side.x, 1.0);
    edge = min(along * side.x - abs(p.x) * side.y, size.y - along);
    pitch = 50.0;
    around = (along * side.y + abs(p.x) * side.x) / pitch;
}

// A line where `away` is 0, this many units to each side, but no thinner than so many pixels.
float stroke(float away, float thick, float pixels) {
    float pixel = fwidth(edge), reach = max(thick, pixels * pixel);
    return 1.0 - smoothstep(reach, reach + pixel, abs(away));
}

// Arrows that run towards the edge, or with -1 away from it.
float arrows(float way) {
    float bend = abs(fract(around) - 0.5), at = fract(edge / pitch + way * (0.9 * time - 0.8 * bend));
    float fine = 1.0 - smoothstep(0.1, 0.4, fwidth(edge) / pitch);
    return fine * smoothstep(0.55, 0.62, at) * smoothstep(0.95, 0.88, at) * smoothstep(0.42, 0.36, bend);
}

void lay(inout vec4 under, vec3 light, float cover) {
    float all = cover + under.a * (1.0 - cover);
    under = vec4(mix(under.rgb, light, cover / max(all, 0.001)), all);
}

vec4 surface() {
    vec2 p = (uv * 2.0 - 1.0) * reach.xy;
    if (shape < 1.5) measure_round(p);
    else if (shape < 2.5) measure_line(p);
    else measure_cone(p);
    float line = clamp(0.016 * width, 1.0, 10.0), inside = smoothstep(0.0, line, edge);
    float spread = 1.0 - edge / width, near_edge = mix(1.0, 0.3, smoothstep(0.5 * pitch, 3.0 * pitch, edge));
    vec4 seen = vec4(0.0, 0.0, 0.0, 0.5 * inside); // a shade, without which it would be lost before a star
    if (mood < 0.5) {
        float front = (age - spread) * width;
        lay(seen, tint.rgb, inside * (0.004 + 0.026 * smoothstep(0.0, line, front)));
        lay(seen, tint.rgb, inside * near_edge * 0.3 * arrows(1.0));
        lay(seen, tint.rgb * 1.6, inside * stroke(front, 0.7 * line, 0.7));
    } else if (mood < 1.5) {
        vec3 q = vec3(p / max(2.0 * pitch, 20.0), 0.35 * time);
        float flames = value_noise(q + 2.0 * value_noise(q * 0.7 + 5.0));
        float veins = pow(1.0 - abs(2.0 * flames - 1.0), 4.0);
        edge += 0.16 * width * (flames - 0.5);
        inside = smoothstep(0.0, line, edge);
        lay(seen, tint.rgb * (0.3 + 1.6 * veins), inside * (0.01 + 0.25 * veins * smoothstep(0.8, 0.0, edge / width)));
    } else {
        lay(seen, tint.rgb, inside * 0.01);
        lay(seen, tint.rgb * 1.3, inside * 0.3 * arrows(-1.0));
        if (mood < 2.5) lay(seen, tint.rgb * 2.0, inside * stroke((1.0 - age - spread) * width, 0.7 * line, 0.7));
    }
    float dashes = mood > 1.5 && mood < 2.5 ? smoothstep(0.3, 0.34, abs(fract(0.5 * around - 0.4 * time) - 0.5)) : 1.0;
    lay(seen, vec3(0.0), 0.8 * stroke(edge, 2.6 * line, 2.5));
    lay(seen, mix(tint.rgb, vec3(1.0), 0.03) * 1.7, dashes * stroke(edge, line, 0.7));
    return vec4(seen.rgb, seen.a * tint.a);
}
