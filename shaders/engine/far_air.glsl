uniform highp samplerCube sky_light;      // rougher from level to level; the last is the light that falls on a plane

// Air of which so much lies before the eye that nothing is seen through it: what sea and sky meet in.
vec3 far_air(vec3 way) {
    vec3 air = fog.rgb, above = normalize(vec3(way.x, abs(way.y) + 0.10, way.z));
    if (sky_form.y > 0.5) air = mix(air, textureLod(sky_light, above, sky_form.x * 0.15).rgb * sky_shown(), fog_form.y);
    return air + sun_color[0].rgb * (fog_form.x * pow(clamp(dot(way, sun_toward[0].xyz), 0.0, 1.0), 8.0));
}
