void main() {
    normal = seen_normal();
    to_eye = normalize(-at);
    facing = clamp(dot(normal, to_eye), 0.0, 1.0);
    tint = color;
    finish(surface());
}
