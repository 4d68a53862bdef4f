// From light to what a screen can show.
in vec2 uv;
uniform sampler2D picture;
uniform sampler2D glow;
uniform float exposure, glow_strength;
uniform bool upside_down;
out vec4 result;

void main() {
    ivec2 size = textureSize(picture, 0), at = ivec2(gl_FragCoord.xy);
    if (upside_down) at.y = size.y - 1 - at.y;
    vec4 light = texelFetch(picture, at, 0);
    vec3 color = light.rgb;
#ifdef GLOW
    color += texture(glow, (vec2(at) + 0.5) / vec2(size)).rgb * glow_strength;
#endif
    color *= exposure;
#ifdef ACES
    color *= 0.6;
    color = (color * (2.51 * color + 0.03)) / (color * (2.43 * color + 0.59) + 0.14);
#endif
#ifdef FILMIC
    color *= 2.0;
    color = (color * (0.15 * color + 0.05) + 0.004) / (color * (0.15 * color + 0.5) + 0.06) - 0.0667;
    color *= 1.0 / 0.7246; // so that a light of 11 is white
#endif
    color = clamp(color, 0.0, 1.0);
    // Close to the display's curve and cheaper.
    vec3 root = sqrt(color), fourth = sqrt(root);
    result = vec4(max(0.585122381 * root + 0.783140355 * fourth - 0.368262736 * sqrt(fourth), 0.0), light.a);
}
