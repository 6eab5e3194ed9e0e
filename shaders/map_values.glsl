// Values that hold for the whole map. Code sets them by name; these are a dry day without snow or storm.
@parameters
image terrain_hmap black            // heights, one texel a grid point
image ground_ao white               // shade under buildings and trees
image coast_sand black              // sand along the coast
vec4 terrain_hmap_rect 0 0 0 0      // lower x, lower z, width, depth; metres
vec4 snow_zone 0 0 0 0              // x, z, radius, amount
vec4 beach_zone 0 0 0 0             // x, z, angle, arc
vec2 storm_center 0 0
vec2 wind_dir 0 0
float storm_radius 100000
float storm_burn 0
float zone_look 0                   // 0 fire, 1 snow, 2 rain
float water_ice 0
float beach_r 0
float parallax_on 0
float weather_night 0
float weather_rain 0
float weather_wet 0
float weather_snow 0
float weather_wind 0
