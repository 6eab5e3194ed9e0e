// Asks the program for its surface and lights it.
void main() {
#ifdef DISSOLVES
    dissolve(v_form.y);
#endif
#if !defined(DEPTH_ONLY) || defined(CUT_OUT)
    float front = gl_FrontFacing ? 1.0 : -1.0;
    float far = length(v_position);
    at = Point(v_position, v_position + eye.xyz, normalize(v_normal) * front, vec4(normalize(v_tangent.xyz), v_tangent.w * front),
               v_color, v_uv.xy, v_uv.zw, v_object_position, v_object_normal * front, v_custom, far);
    Surface it = Surface(vec3(1.0), 1.0, at.normal, 1.0, 0.0, 0.5, 1.0, vec3(0.0), vec3(0.0));
#ifdef PARTICLES
    it.normal = normalize(it.normal + vec3(0.0, 0.7, 0.0));  // a cloud, lit from above more than a card would be
#endif
    surface(it);
#ifdef PARTICLES
    it.albedo *= at.color.rgb;
    it.alpha *= at.color.a * smoothstep(0.08, 0.5, far);
#endif
#ifdef CUT_OUT
    // A pixel wide: of several samples as many are covered as the edge covers of the pixel.
    // Each card and blade has its own pattern, or the sky would shine through a whole forest at the same pixels.
    float luck = 0.5;
    if (covers) luck = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))) + 5.0 * at.color.g + 3.0 * at.color.r) * 0.98 + 0.01;
    else it.alpha = clamp((it.alpha - cut_at) / max(fwidth(it.alpha), 0.001) + 0.5, 0.0, 1.0);
    int covered = int(it.alpha * max(switches.z, 1.0) + luck);
    if (covered == 0) discard;
    if (switches.z > 1.0) gl_SampleMask[0] = (1 << covered) - 1;
    it.alpha = 1.0;
#endif
#endif
#if defined(UNLIT)
    out_color = vec4(it.albedo + it.emission, it.alpha * v_form.z);
#elif !defined(DEPTH_ONLY)
#ifdef OPAQUE
    add_decals(it, layers_of(v_form.x));
#endif
    out_color = lit(it);
#ifndef OPAQUE
    if (soft_depth > 0.0) {
        float behind = texelFetch(scene_depth, ivec2(gl_FragCoord.xy) / 2, 0).r;
        if (behind > 0.0) out_color.a *= clamp((behind - dot(v_position, eye_forward.xyz)) / soft_depth, 0.0, 1.0);  // else the weapon
    }
#endif
#endif
}
