// Paints the far background into one face of a cube map.
in vec2 uv;
uniform vec3 face_middle, face_right, face_up;
out vec4 result;
