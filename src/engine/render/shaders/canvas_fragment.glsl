in vec2 uv;
in vec4 color;
uniform sampler2D picture;
uniform bool multiplied; // the picture's colours by its alpha
out vec4 result;

void main() {
    vec4 shade = texture(picture, uv);
    if (!multiplied) shade.rgb *= shade.a;
    result = shade * color;
}
