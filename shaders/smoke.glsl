// A puff of smoke or dust: a picture that turns to the camera and is lit as the walls beside it are. Many puffs lie over each
// other, so each works its light out at its corners alone.
@modes alpha unshaded no_shadows
@parameters
color albedo_color 1 1 1 1
image albedo_tex white
vec2 uv_scale 1 1
vec2 uv_offset 0 0

@vertex
@use air_light
@use roofs
void vertex(inout Vertex it) {
    const float kSun = 0.18, kSky = 0.5, kLamps = 0.3;        // shares of what falls on a wall that faces them
    vec3 middle = vec3(object_x.w, object_y.w, object_z.w), p = mix(middle, it.position, 0.5);
    vec3 everywhere = ambient.rgb;
    if (sky_form.y > 0.5) everywhere += textureLod(sky_light, vec3(0.0, 1.0, 0.0), sky_form.x - 1.0).rgb * (ambient.w * mix(0.25, 1.0, sky_above(p, vec3(0.0))));
    vec4 seen = to_clip * vec4(p, 1.0);
    vec2 where = seen.w > 0.0 ? clamp(seen.xy / seen.w * 0.5 + 0.5, 0.0, 1.0) : vec2(0.5);
    vec3 light = sun_color[0].rgb * (kSun * sun_reaches(p)) + everywhere * kSky +
                 lamps_at(p, where, max(dot(p, eye_forward.xyz), 0.01)) * kLamps;
    it.color = vec4(light, 1.0);
}

@surface
void surface(inout Surface it) {
    vec4 color = texture(albedo_tex, at.uv * uv_scale + uv_offset) * albedo_color;
    it.albedo = color.rgb * at.color.rgb;
    it.alpha = color.a;
}
