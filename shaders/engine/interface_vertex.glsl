layout(location = 0) in vec2 in_position;  // pixels from the upper left corner
layout(location = 1) in vec2 in_uv;
layout(location = 2) in vec4 in_color;
uniform vec2 window;
out vec2 uv;
out vec4 color;
void main() {
    uv = in_uv;
    color = in_color;
    gl_Position = vec4(in_position.x / window.x * 2.0 - 1.0, 1.0 - in_position.y / window.y * 2.0, 0.0, 1.0);
}
