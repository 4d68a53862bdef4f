// The skin of the room that a zone takes: its outline, seen from outside, and a fence where it cuts the plane in which
// ships fly, which is all that one sees from within.
uniform vec3 lift; // from a point of the mesh to its height above that plane
uniform float fence; // units
uniform float churn; // how much it is a cloud

vec4 surface() {
    float height = abs(dot(local, lift)), sides = step(abs(local.y), 0.999);
    float outline = gl_FrontFacing ? pow(1.0 - facing, 3.0) : 0.0;
    float lines = 0.5 * sin(18.0 * height / fence - 5.0 * time) * (1.0 - smoothstep(0.03, 0.12, fwidth(height) / fence));
    float cloud = churn > 0.0 ? value_noise(3.0 * normal + vec3(0.0, -0.3 * time, 0.0)) * value_noise(7.0 * normal + 0.2 * time) : 0.0;
    float light = 0.5 * outline + 0.8 * exp(-3.0 * height / fence) * (0.6 + lines) + churn * 0.35 * cloud;
    return vec4(tint.rgb * light * sides, tint.a);
}
