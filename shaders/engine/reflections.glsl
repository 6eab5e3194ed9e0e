// What a smooth surface mirrors, where the picture holds it: from the picture before, along the depths of this one.
uniform sampler2D last_picture;            // half the size, with its smaller levels

vec4 mirrored_picture(vec3 way, float rough) {
    float wanted = switches.w * (1.0 - smoothstep(0.25, 0.45, rough));
    int steps = wanted > 0.0 ? 22 : 0;
    float size = 0.06 + 0.012 * at.distance, went = size * (0.6 + 0.8 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))));
    vec3 from = at.position + at.normal * 0.02;
    // Far off, a pixel of level ground is metres deep: what lies less behind it than that is the ground itself.
    float own = 1.5 * fwidth(dot(at.position, eye_forward.xyz));
    vec4 found = vec4(0.0);
    for (int i = 0; i < steps; ++i) {
        vec3 p = from + way * went;
        vec4 clip = to_clip * vec4(p, 1.0);
        vec2 uv = clip.xy / clip.w * 0.5 + 0.5;
        if (clip.w <= 0.05 || any(lessThan(uv, vec2(0.0))) || any(greaterThan(uv, vec2(1.0)))) break;
        float there = textureLod(scene_depth, uv, 0.0).r, behind = dot(p, eye_forward.xyz) - there;
        if (there > 0.0 && behind > own && behind < own + size * 1.6 + 0.04) {
            vec4 then = last_to_clip * vec4(p - way * min(behind, size * 0.5), 1.0);
            vec2 old = then.xy / then.w * 0.5 + 0.5, rim = smoothstep(vec2(0.0), vec2(0.12), old) * (vec2(1.0) - smoothstep(vec2(0.88), vec2(1.0), old));
            found = vec4(textureLod(last_picture, old, rough * 9.0).rgb, rim.x * rim.y * wanted * (1.0 - float(i) / 22.0));
            break;
        }
        size *= 1.22;
        went += size;
    }
    return found;
}
