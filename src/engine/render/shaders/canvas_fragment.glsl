in vec2 uv;
in vec4 color;
uniform sampler2D picture;
uniform bool multiplied; // the picture's colours by its alpha
out vec4 result;

void main() {
    vec4 shade = texture(picture, uv, -0.5); // rather a copy that is too large than one that is too small
    if (!multiplied) shade.rgb *= shade.a;
    result = shade * color;
}
