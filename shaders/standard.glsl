// The physically based material of models and of what the game builds itself; engine/data/material.h lists its
// parameters.
@parameters
color albedo_color 1 1 1 1
image albedo_tex white
image normal_tex flat
float normal_scale 1
float metallic 0
image metallic_tex white
float metallic_channel 0
float roughness 1
image roughness_tex white
float roughness_channel 0
image ao_tex white
float ao_channel 0
float specular 0.5
color emission_color 0 0 0 1
float emission_energy 1
float by_night 0               // 1: it shines as far as it is night, -1: as it is day
image emission_tex white
vec2 uv_scale 1 1
vec2 uv_offset 0 0
float triplanar 0
float vertex_color 0
vec3 flip 0 0 0

@surface
// One picture on all three sides of the object, each where the surface faces it.
vec4 look_up(sampler2D picture, vec2 uv) {
    if (triplanar < 0.5) return texture(picture, uv);
    vec3 p = at.object_position * uv_scale.x, share = pow(abs(at.object_normal), vec3(6.0));
    share /= share.x + share.y + share.z;
    return texture(picture, vec2(p.z, -p.y)) * share.x + texture(picture, p.xz) * share.y + texture(picture, vec2(p.x, -p.y)) * share.z;
}

#ifdef OPAQUE
@use noise
@use weather
#endif
#ifndef DEPTH_ONLY
// The relief of all three sides, turned with the object.
vec3 relief() {
    vec3 p = at.object_position * uv_scale.x, n = at.object_normal, share = pow(abs(n), vec3(6.0));
    share *= normal_scale / (share.x + share.y + share.z);
    vec2 x = texture(normal_tex, vec2(p.z, -p.y)).rg * 2.0 - 1.0, y = texture(normal_tex, p.xz).rg * 2.0 - 1.0,
         z = texture(normal_tex, vec2(p.x, -p.y)).rg * 2.0 - 1.0;
    vec3 lean = vec3(0.0, x.y, x.x) * share.x + vec3(y.x, 0.0, -y.y) * share.y + vec3(z.x, z.y, 0.0) * share.z;
    mat3 own = mat3(dFdx(at.object_position), dFdy(at.object_position), n), there = mat3(dFdx(at.position), dFdy(at.position), at.normal);
    return abs(determinant(own)) > 1e-20 ? normalize(at.normal + there * (inverse(own) * lean)) : at.normal;
}
#endif

void surface(inout Surface it) {
    vec2 uv = at.uv * uv_scale + uv_offset;
    if (flip.x > 0.5) {                      // a flipbook: columns, rows, loops or not
        float frame = at.custom.x * flip.x * flip.y;
        frame = flip.z > 0.5 ? mod(floor(frame), flip.x * flip.y) : min(floor(frame), flip.x * flip.y - 1.0);
        uv = (clamp(uv, 0.002, 0.998) + vec2(mod(frame, flip.x), floor(frame / flip.x))) / flip.xy;
    }
    vec4 color = look_up(albedo_tex, uv) * albedo_color;
#ifndef PARTICLES                         // whose colour counts in any case
    if (vertex_color > 0.5) color *= at.color;
#endif
    it.albedo = color.rgb;
    it.alpha = color.a;
#ifndef DEPTH_ONLY
    it.normal = triplanar > 0.5 ? relief() : bumped(texture(normal_tex, uv).rgb, normal_scale);
    it.metallic = metallic * channel(look_up(metallic_tex, uv), metallic_channel);
    it.roughness = roughness * channel(look_up(roughness_tex, uv), roughness_channel);
    it.occlusion = channel(look_up(ao_tex, uv), ao_channel);
    it.specular = specular;
    it.emission = emission_color.rgb * emission_energy * texture(emission_tex, uv).rgb *
                  (by_night < 0.0 ? 1.0 - weather_night : mix(1.0, weather_night, by_night));
#endif
#ifdef OPAQUE
    if (unshaded < 0.5 && (layers_of(v_form.x) & kWeaponLayer) == 0u) weather(it);
#endif
}
