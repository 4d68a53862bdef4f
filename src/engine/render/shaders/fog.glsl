in vec3 at; // relative to the eye
uniform vec4 fog; // colour and density
uniform float fog_share; // 0 for what only adds its light: it fades away instead

vec3 in_fog(vec3 light) { return fog.a > 0.0 ? mix(fog.rgb * fog_share, light, exp(-length(at) * fog.a)) : light; }
