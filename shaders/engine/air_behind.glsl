// Where there is no sky: one colour behind everything, seen through fog like all else.
layout(location = 0) out vec4 out_color;
uniform highp sampler3D haze_grid;
uniform vec4 back;
void main() {
    vec4 air = textureLod(haze_grid, vec3(gl_FragCoord.xy * picture.zw, 1.0), 0.0);
    out_color = vec4(back.rgb * air.a + air.rgb, 1.0);
}
