// From the size of the 3D picture to the window's: a smooth curve through the texels, then sharper where it is flat
// enough not to ring.
in vec2 uv;
layout(location = 0) out vec4 out_color;
uniform sampler2D source;
uniform vec4 form;       // sharpness
vec4 curved(vec2 at, vec2 size) {        // nine taps stand for sixteen texels
    vec2 p = at * size - 0.5, cell = floor(p), f = p - cell;
    vec2 w0 = f * (f * (1.0 - 0.5 * f) - 0.5), w3 = f * f * (0.5 * f - 0.5), w1 = 1.0 + f * f * (1.5 * f - 2.5), w2 = 1.0 - w0 - w1 - w3;
    vec2 w12 = w1 + w2, a = (cell - 0.5) / size, b = (cell + 0.5 + w2 / w12) / size, c = (cell + 2.5) / size;
    return textureLod(source, vec2(a.x, b.y), 0.0) * (w0.x * w12.y) + textureLod(source, vec2(b.x, a.y), 0.0) * (w12.x * w0.y) +
           textureLod(source, b, 0.0) * (w12.x * w12.y) + textureLod(source, vec2(c.x, b.y), 0.0) * (w3.x * w12.y) +
           textureLod(source, vec2(b.x, c.y), 0.0) * (w12.x * w3.y) + textureLod(source, a, 0.0) * (w0.x * w0.y) +
           textureLod(source, vec2(c.x, a.y), 0.0) * (w3.x * w0.y) + textureLod(source, vec2(a.x, c.y), 0.0) * (w0.x * w3.y) + textureLod(source, c, 0.0) * (w3.x * w3.y);
}
void main() {
    vec2 size = vec2(textureSize(source, 0)), texel = 1.0 / size;
    vec4 c = curved(uv, size);
    vec4 n = textureLod(source, uv + vec2(0.0, texel.y), 0.0), s = textureLod(source, uv - vec2(0.0, texel.y), 0.0);
    vec4 e = textureLod(source, uv + vec2(texel.x, 0.0), 0.0), w = textureLod(source, uv - vec2(texel.x, 0.0), 0.0);
    vec4 here = textureLod(source, uv, 0.0), low = min(min(min(n, s), min(e, w)), here), high = max(max(max(n, s), max(e, w)), here);
    vec4 room = min(low, 1.0 - high) / max(high, vec4(1e-3));   // how far it may go without clipping
    c += (c - (n + s + e + w) * 0.25) * sqrt(clamp(room, 0.0, 1.0)) * form.x;
    out_color = clamp(c, low, high);
}
