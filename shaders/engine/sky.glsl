// The sky behind everything, and the six sides of the picture that lights the world.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform mat4 ways;       // from the corners of the target to directions
uniform vec4 purpose;    // 1 for the sun's disc, which is no part of the light from everywhere
vec3 sky(vec3 way);      // the program's own
void main() { out_color = vec4(min(sky(normalize((ways * vec4(uv * 2.0 - 1.0, 1.0, 1.0)).xyz)), vec3(60000.0)), 1.0); }
