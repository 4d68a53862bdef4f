vec4 sky(vec3 d) { return vec4(0.0); }
