// Where the wind pushes something that gives way by a metre in a storm: gusts that run over the land. Needs noise.glsl.
vec2 pushed(vec2 where) {
    vec2 way = dot(wind_dir, wind_dir) > 0.1 ? wind_dir : vec2(0.8, 0.6);
    float strength = 0.12 + weather_wind;
    float gust = noise(where * 0.07 - way * (eye.w * 0.55)) + 0.5 * noise(where * 0.23 - way * (eye.w * 1.1));
    float sway = sin(eye.w * 1.7 + where.x * 0.6) * 0.18 + sin(eye.w * 2.9 + where.y * 0.8) * 0.10;
    return way * (strength * (gust * gust * 0.6 + sway)) + vec2(-way.y, way.x) * (strength * 0.22 * sin(eye.w * 1.3 + where.x * 0.9 + where.y * 0.5));
}
