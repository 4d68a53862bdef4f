void main() {
    normal = normalize(gl_FrontFacing ? turned_normal : -turned_normal);
    to_eye = normalize(-at);
    facing = clamp(dot(normal, to_eye), 0.0, 1.0);
    tint = color;
    result = surface();
    result.rgb = in_fog(result.rgb);
#ifdef LOG_DEPTH
    gl_FragDepth = 1.0 - log2(1.0 + depth_w) / 23.0;
#endif
}
