// Soft light around a ball: strongest in its middle, nothing at its rim.
vec4 surface() { return vec4(tint.rgb * facing * facing, tint.a); }
