// A soft copy of the picture, for a target of half or of twice its size.
in vec2 uv;
uniform sampler2D picture;
uniform vec2 pixel; // of the picture
uniform float strength;
out vec4 result;

void main() {
    vec3 sum = texture(picture, uv).rgb * 4.0;
    sum += texture(picture, uv + pixel * vec2(-1, -1)).rgb + texture(picture, uv + pixel * vec2(1, -1)).rgb +
           texture(picture, uv + pixel * vec2(-1, 1)).rgb + texture(picture, uv + pixel * vec2(1, 1)).rgb;
    result = vec4(sum * 0.125 * strength, 1.0);
}
