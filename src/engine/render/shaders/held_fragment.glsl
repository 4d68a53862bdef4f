// A surface whose corners hold the light that falls there.
in vec3 held;
in vec2 uv;
uniform sampler2D picture;
#ifdef MIRROR
uniform sampler2D normal_picture;
uniform float normal_strength;
uniform sampler2D mirror; // the world upside down, seen through the floor
uniform vec2 mirror_pixel; // of the picture being drawn, to the mirror's width and height of 1
uniform float mirror_share;

// Only what is nearer to the eye than the place itself: farther away begins what stands on the floor.
vec3 mirrored(vec2 change) {
    return texture(mirror, gl_FragCoord.xy * mirror_pixel + change * 0.012 - vec2(0.0, 0.011)).rgb;
}
#endif

void main() {
    vec3 shade = texture(picture, uv).rgb;
    vec3 light = held * color.rgb * shade * shade; // the square is close to the display's curve
#ifdef MIRROR
    vec2 change = (texture(normal_picture, uv).xy * 2.0 - 1.0) * normal_strength;
    float rim = 1.0 - max(dot(seen_normal(), normalize(-at)), 0.0);
    light += mirrored(change) * shade.g * (mirror_share + (1.0 - mirror_share) * rim * rim * rim * rim);
#endif
    finish(vec4(light, 1.0));
}
