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

// Its smaller copies are the softer ones. More so from top to bottom, as polished metal is; and only towards the eye,
// for farther away begins what stands on the floor.
vec3 mirrored(vec2 change) {
    vec2 place = gl_FragCoord.xy * mirror_pixel + change * 0.012, step = vec2(0.0016, -0.006);
    return (textureLod(mirror, place + step * vec2(1.0, 0.3), 1.0).rgb +
            textureLod(mirror, place + step * vec2(-1.0, 1.3), 1.0).rgb +
            textureLod(mirror, place + step * vec2(1.0, 2.3), 1.0).rgb +
            textureLod(mirror, place + step * vec2(-1.0, 3.3), 1.0).rgb) * 0.25;
}
#endif

void main() {
    normal = seen_normal();
    vec3 shade = texture(picture, uv).rgb;
    vec3 light = held;
#ifdef LAMPS
    for (int k = 0; k < 8; ++k) {
        int i = near_lamp(k);
        if (i == NO_LAMP) break;
        vec3 way, from_lamp = shine(i, way);
        light += from_lamp * max(dot(normal, way), 0.0);
    }
#endif
    light *= color.rgb * shade * shade; // the square is close to the display's curve
#ifdef MIRROR
    vec2 change = (texture(normal_picture, uv).xy * 2.0 - 1.0) * normal_strength;
    float rim = 1.0 - max(dot(normal, normalize(-at)), 0.0);
    light += mirrored(change) * shade.g * (mirror_share + (1.0 - mirror_share) * rim * rim * rim * rim);
#endif
    finish(vec4(light, 1.0));
}
