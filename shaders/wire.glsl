// Wire netting, its diamonds on their points; a unit of its picture is a metre. Where a wire is thinner than a
// pixel it covers its share of it: from afar the netting is a thin veil.
@modes alpha two_sided no_shadows
@parameters
color albedo_color 0.6 0.62 0.64 1
float apart 0.07                 // metres from wire to wire
float thick 0.006                // metres

@surface
// How much of a pixel the wires cover that run at whole numbers.
float covered(float across) {
    float reach = 0.5 * thick / apart, pixel = max(fwidth(across), 1e-4), away = 0.5 - abs(fract(across) - 0.5);
    float one = max(min(away + 0.5 * pixel, reach) - max(away - 0.5 * pixel, -reach), 0.0) / pixel;
    return mix(one, 2.0 * reach, smoothstep(0.4, 1.0, pixel));
}

void surface(inout Surface it) {
    vec2 along = vec2(at.uv.x + at.uv.y, at.uv.x - at.uv.y) * (0.7071 / apart);
    it.alpha = 1.0 - (1.0 - covered(along.x)) * (1.0 - covered(along.y));
    it.albedo = albedo_color.rgb;
    it.metallic = 0.3;
    it.roughness = 0.5;
}
