// The sky behind everything, and the six sides of the picture that lights the world.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform highp sampler3D haze_grid;
uniform mat4 ways;       // from the corners of the target to directions
uniform vec4 purpose;    // 1 for what is seen: the sun's disc is no part of the light from everywhere
vec3 sky(vec3 way);      // the program's own
void main() {
    vec3 way = normalize((ways * vec4(uv * 2.0 - 1.0, 1.0, 1.0)).xyz), color = sky(way);
    if (purpose.x > 0.5 && fog.w > 0.0) {
        const float kHigh = 15.0;          // metres of fog, as thick as on the ground
        color = mix(far_air(way), color, exp(-fog.w * kHigh / max(way.y, 0.002)));
    }
    if (purpose.x > 0.5 && haze_form.x > 0.5) {
        vec4 air = textureLod(haze_grid, vec3(gl_FragCoord.xy * picture.zw, 1.0), 0.0);
        color = color * air.a + air.rgb;
    }
    out_color = vec4(min(color, vec3(60000.0)), 1.0);
}
