void main() { result = sky(normalize(face_middle + (uv.x * 2.0 - 1.0) * face_right + (uv.y * 2.0 - 1.0) * face_up)); }
