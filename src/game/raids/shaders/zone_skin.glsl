// The skin of the room that a zone takes: its outline, seen from outside, and a fence where it cuts the plane in which
// ships fly, which is all that one sees from within.
uniform vec3 lift; // from a point of the mesh to its height above that plane
uniform float fence; // units
uniform float haze; // how much is seen of all the rest

vec4 surface() {
    float height = abs(dot(local, lift)) / fence, sides = step(abs(local.y), 0.999);
    float outline = gl_FrontFacing ? pow(1.0 - facing, 7.0) : 0.0;
    float lines = 0.25 * sin(30.0 * height - 5.0 * time) * (1.0 - smoothstep(0.02, 0.07, fwidth(height)));
    float light = 0.25 * outline + 0.35 * exp(-5.0 * height) * (0.6 + lines);
    if (haze > 0.0) {
        vec3 drift = vec3(0.0, 0.3 * time, 0.0);
        light += haze * value_noise(3.0 * normal - drift) * value_noise(7.0 * normal + drift);
    }
    return vec4(1.2 * tint.rgb, min(light, 0.9) * sides * tint.a);
}
