/*
 * Draws a model in software, without a graphics device. The nodes are placed, their materials
 * unpacked and their corners moved into the camera's space; triangles are then cut at the near
 * plane and sorted into horizontal bands of the picture. Each band is filled by its own job, which
 * first finds the nearest triangle for each sample and only then shades it. Samples are finally
 * averaged into pixels. The contact sheet draws four views this way and stacks them.
 */
#include "standin/kit/preview.h"

#include "engine/base/jobs.h"

namespace standin {
namespace {

constexpr int kFine = 2;  // samples a pixel, each way

// Serves both as a corner of a triangle and as a sample inside one. A new field must also be
// blended in mix() and in the shading loop of draw().
struct Seen {
    Vec3 view;  // x right, y up, z ahead
    Vec3 position, normal;
    Vec4 tangent;
    Vec2 uv;
};

// A null texture leaves the plain number in force; color, roughness and metallic textures multiply
// theirs.
struct Skin {  // a material, unpacked
    TexturePtr color, normal, rough, metal, shade;
    Vec4 tint;
    float roughness, metallic, strength;
    int rough_channel, metal_channel, shade_channel;
    bool vertex_color;
};

// Blends the four nearest texels and repeats the image outside 0 to 1. Texel centres lie at
// halves, hence the 0.5: at u = 0, x is -0.5 and the last and first columns mix equally.
Vec4 texel(const Texture& t, Vec2 uv) {
    const Image& im = t.image;
    float x = (uv.x - std::floor(uv.x)) * float(im.width) - 0.5f,
          y = (uv.y - std::floor(uv.y)) * float(im.height) - 0.5f;
    int x0 = floor_i(x), y0 = floor_i(y);
    float fx = x - float(x0), fy = y - float(y0);
    auto at = [&](int i, int j) { return im.color(pos_mod(i, im.width), pos_mod(j, im.height)).rgba(); };
    return (at(x0, y0) * (1 - fx) + at(x0 + 1, y0) * fx) * (1 - fy) +
           (at(x0, y0 + 1) * (1 - fx) + at(x0 + 1, y0 + 1) * fx) * fy;
}

// Above 3 stands for the mean of red, green and blue.
float channel(Vec4 c, int k) { return k > 3 ? (c.x + c.y + c.z) / 3 : c[k]; }

// The studio as a mirror sees it, more blurred as roughness grows.
Vec3 studio(Vec3 d, float roughness) {
    // Widens each transition below: the horizon fades within 0.08 of level for a perfect mirror,
    // and over nearly the whole height at roughness 1.
    float blur = 0.08f + roughness * 0.9f;
    float sky = smoothstep(-blur, blur, d.y);
    Vec3 light = lerp(Vec3(0.10f, 0.095f, 0.09f), Vec3(0.42f, 0.45f, 0.5f), sky);
    auto lamp = [&](Vec3 at, float size, Vec3 color) {
        float c = glm::dot(d, normalise(at));
        // Compares cosines, so d must have length 1. For the first lamp at roughness 0 the glow
        // rises from 0.868 to 0.96. The divisor dims it as it spreads, to a sixth at roughness 1.
        return color * smoothstep(1 - size - blur * 0.9f, 1 - size + blur * 0.25f, c) / (1 + 5 * roughness);
    };
    return light + lamp({-0.5f, 0.8f, 0.7f}, 0.06f, Vec3(4.2f, 4.0f, 3.7f)) +
           lamp({0.7f, 0.35f, -0.6f}, 0.05f, Vec3(1.6f, 1.8f, 2.1f)) +
           lamp({0.6f, 0.5f, 0.8f}, 0.04f, Vec3(1.2f, 1.2f, 1.2f));
}

// eye_way points from the surface to the eye and must have length 1. The normal arrives blended
// between corners, so it is normalised again before use.
Vec3 shaded(const Skin& s, const Seen& c, Vec3 eye_way) {
    Vec3 albedo = srgb_to_linear(Vec3(s.tint));
    if (s.color) albedo *= srgb_to_linear(Vec3(texel(*s.color, c.uv)));
    float rough = s.roughness, metal = s.metallic, open = 1;
    if (s.rough) rough *= channel(texel(*s.rough, c.uv), s.rough_channel);
    if (s.metal) metal *= channel(texel(*s.metal, c.uv), s.metal_channel);
    if (s.shade) open = channel(texel(*s.shade, c.uv), s.shade_channel);
    Vec3 n = normalise(c.normal);
    if (s.normal) {
        // The sign in w tells which way the third axis points, which differs where the texture is
        // mirrored.
        Vec3 t = normalise(Vec3(c.tangent)), b = glm::cross(n, t) * c.tangent.w;
        // Stored as 0 to 1, meant as -1 to 1. Strength scales only the sideways parts, so 0 gives
        // back the smooth normal.
        Vec3 m = Vec3(texel(*s.normal, c.uv)) * 2.0f - 1.0f;
        n = normalise(t * (m.x * s.strength) + b * (m.y * s.strength) + n * m.z);
    }
    float facing = std::max(glm::dot(n, eye_way), 0.0f);
    Vec3 mirror = n * (2 * glm::dot(n, eye_way)) - eye_way;
    // Non-metals reflect 4 percent straight on; metals reflect in their own color and lose their
    // diffuse part below.
    Vec3 f0 = lerp(Vec3(0.04f), albedo, metal);
    float edge = (1 - facing) * (1 - facing);
    // Completes the fifth power of 1 - facing, so reflection rises steeply towards the rim.
    edge = edge * edge * (1 - facing);
    // The rim's brightness is limited by 1 - rough, which keeps rough things from getting a shiny
    // outline, but it never drops below f0.
    Vec3 gloss = f0 + (glm::max(Vec3(1 - rough), f0) - f0) * edge;
    // Looking up the studio along the normal at full roughness stands for light gathered from all
    // around.
    Vec3 diffuse = albedo * (1 - metal) * studio(n, 1.0f);
    // Closed-in places lose gloss twice: at open 0 diffuse keeps 0.3 of its light, gloss only 0.35
    // * 0.3, about a tenth.
    return (diffuse * 1.5f + gloss * studio(mirror, rough) * lerp(0.35f, 1.0f, open)) *
           lerp(0.3f, 1.0f, open);
}

// A surface without a material comes out as mid grey with roughness 0.7 and no textures.
Skin unpack(const Material* m) {
    Skin s{};
    s.tint = Vec4(0.5f, 0.5f, 0.5f, 1);
    s.roughness = 0.7f;
    s.strength = 1;
    if (!m) return s;
    s.tint = m->color("albedo_color").rgba();
    s.color = m->texture("albedo_tex");
    s.normal = m->texture("normal_tex");
    s.strength = m->real("normal_scale", 1);
    s.roughness = m->real("roughness", 1);
    s.metallic = m->real("metallic", 0);
    s.rough = m->texture("roughness_tex");
    s.metal = m->texture("metallic_tex");
    s.shade = m->texture("ao_tex");
    s.rough_channel = round_i(m->real("roughness_channel"));
    s.metal_channel = round_i(m->real("metallic_channel"));
    s.shade_channel = round_i(m->real("ao_channel"));
    return s;
}

}  // namespace

Image draw(const Model& model, const PreviewCamera& camera, IVec2 size) {
    int w = size.x * kFine, h = size.y * kFine;
    // up must not run along the view, or the cross product has no direction. The second product
    // makes the three axes square to each other even if camera.up is tilted.
    Vec3 ahead = normalise(camera.target - camera.eye), right = normalise(glm::cross(ahead, camera.up)),
         up = glm::cross(right, ahead);
    // Samples per unit of length: at distance 1 with perspective, at any distance without. A fov
    // of 90 degrees and 1000 rows give 500.
    float zoom = camera.fov > 0 ? static_cast<float>(h) / 2 / std::tan(radians(camera.fov) / 2)
                                : static_cast<float>(h) / camera.height;

    struct Drawn {
        std::array<Seen, 3> corner;
        size_t skin;
    };
    std::vector<Drawn> triangles;
    std::vector<Skin> skins;
    std::vector<Transform> placed;
    for (const ModelNode& node : model.nodes) {
        // Parents must come before their children in the list. Each node adds an entry, even
        // without a mesh, so that parent indices keep fitting.
        placed.push_back(node.parent >= 0 ? placed[size_t(node.parent)] * node.local : node.local);
        if (!node.mesh) continue;
        const Transform& at = placed.back();
        for (const Surface& s : node.mesh->surfaces) {
            skins.push_back(unpack(s.material.get()));
            std::vector<Seen> corners;
            for (size_t i = 0; i < s.positions.size(); ++i) {
                // Starts at zero, as a surface may come without normals, tangents or uv.
                Seen c{};
                c.position = at(s.positions[i]);
                Vec3 d = c.position - camera.eye;
                c.view = {glm::dot(d, right), glm::dot(d, up), glm::dot(d, ahead)};
                if (i < s.normals.size()) c.normal = at.basis * s.normals[i];
                if (i < s.tangents.size()) c.tangent = Vec4(at.basis * Vec3(s.tangents[i]), s.tangents[i].w);
                if (i < s.uv.size()) c.uv = s.uv[i];
                corners.push_back(c);
            }
            // The second and third corners change places. With y running down on the screen, a
            // triangle facing the camera then has a negative det in the fill loop.
            for (size_t i = 0; i + 2 < s.indices.size(); i += 3)
                triangles.push_back(
                    {{corners[s.indices[i]], corners[s.indices[i + 2]], corners[s.indices[i + 1]]},
                     skins.size() - 1});
        }
    }

    auto mix = [](const Seen& a, const Seen& b, float t) {
        Seen c = a;
        c.view = lerp(a.view, b.view, t), c.position = lerp(a.position, b.position, t),
        c.normal = lerp(a.normal, b.normal, t);
        c.tangent = a.tangent + (b.tangent - a.tangent) * t, c.uv = a.uv + (b.uv - a.uv) * t;
        return c;
    };
    if (camera.fov > 0) {  // cut at the near plane
        std::vector<Drawn> before;
        before.swap(triangles);
        // This has to come before the division by depth, which fails at the eye and mirrors what
        // lies behind it.
        for (const Drawn& t : before) {
            std::vector<Seen> kept;
            for (size_t i = 0; i < 3; ++i) {
                const Seen &a = t.corner[i], &b = t.corner[(i + 1) % 3];
                if (a.view.z >= camera.near) kept.push_back(a);
                // An edge that crosses the plane adds the crossing point: from z = -1 to z = 3
                // with near at 0.03, t is about 0.26.
                if ((a.view.z >= camera.near) != (b.view.z >= camera.near))
                    kept.push_back(mix(a, b, (camera.near - a.view.z) / (b.view.z - a.view.z)));
            }
            // One corner in front leaves three points and one triangle; two in front leave four
            // points, split here into two triangles.
            for (size_t i = 2; i < kept.size(); ++i)
                triangles.push_back({{kept[0], kept[i - 1], kept[i]}, t.skin});
        }
    }

    // y is subtracted because rows count downwards.
    auto on_screen = [&](const Seen& c) {
        float k = camera.fov > 0 ? zoom / c.view.z : zoom;
        return Vec2(float(w) / 2 + c.view.x * k, float(h) / 2 - c.view.y * k);
    };
    constexpr int kRows = 32;
    // The extra band takes the rows left over when h is not a multiple of 32.
    std::vector<std::vector<uint32_t>> bands(size_t(h / kRows + 1));
    for (size_t i = 0; i < triangles.size(); ++i) {
        float low = kInfinity, high = -kInfinity;
        for (const Seen& c : triangles[i].corner)
            low = std::min(low, on_screen(c).y), high = std::max(high, on_screen(c).y);
        // A triangle is listed in each band it touches. Clamping to the bands that exist drops
        // those wholly above or below the picture.
        for (int b = std::max(0, floor_i(low / kRows));
             b <= std::min(int(bands.size()) - 1, floor_i(high / kRows)); ++b)
            bands[size_t(b)].push_back(uint32_t(i));
    }
    std::vector<Vec3> colors(size_t(w) * size_t(h), Vec3(0.19f, 0.2f, 0.215f));
    // A job writes only the rows of its own band in colors and keeps its own depth buffer; all
    // else is just read, so no locks are needed.
    Jobs::each(bands.size(), [&](size_t band) {
        int top = int(band) * kRows, bottom = std::min(h, top + kRows);
        std::vector<float> depth(size_t(w) * kRows, kInfinity);
        std::vector<std::pair<int, Vec3>> seen(size_t(w) * kRows, {-1, Vec3(0)});
        for (uint32_t index : bands[band]) {
            const Drawn& t = triangles[index];
            std::array<Vec2, 3> p{on_screen(t.corner[0]), on_screen(t.corner[1]), on_screen(t.corner[2])};
            Vec2 a = p[1] - p[0], b = p[2] - p[0];
            float det = a.x * b.y - a.y * b.x;
            // det is twice the signed area, so this also drops triangles without area before the
            // divisions by det.
            if (det >= 0) continue;  // turned away
            Vec2 low = glm::min(glm::min(p[0], p[1]), p[2]), high = glm::max(glm::max(p[0], p[1]), p[2]);
            for (int y = std::max(top, floor_i(low.y)); y < std::min(bottom, floor_i(high.y) + 1); ++y)
                for (int x = std::max(0, floor_i(low.x)); x < std::min(w, floor_i(high.x) + 1); ++x) {
                    Vec2 d = Vec2(x, y) + 0.5f - p[0];
                    // Shares of the second and third corner; the first gets what is left of 1. Any
                    // share below 0 puts the sample outside.
                    float s = (d.x * b.y - d.y * b.x) / det, u = (a.x * d.y - a.y * d.x) / det;
                    if (s < 0 || u < 0 || s + u > 1) continue;
                    Vec3 weights{1 - s - u, s, u};
                    if (camera.fov > 0) {
                        // Shares measured on the screen are not even in space. Dividing by depth
                        // mends that: 0.5 and 0.5 at depths 1 and 3 become 0.75 and 0.25.
                        weights /= Vec3(t.corner[0].view.z, t.corner[1].view.z, t.corner[2].view.z);
                        weights /= weights.x + weights.y + weights.z;
                    }
                    float z = t.corner[0].view.z * weights.x + t.corner[1].view.z * weights.y +
                              t.corner[2].view.z * weights.z;
                    size_t i = size_t(y - top) * size_t(w) + size_t(x);
                    // At equal depth the earlier triangle stays, which also settles samples on a
                    // shared edge.
                    if (z >= depth[i]) continue;
                    depth[i] = z;
                    // Only the triangle and the weights are kept, so hidden surfaces cost no
                    // shading.
                    seen[i] = {int(index), weights};
                }
        }
        // The last band may be shorter than its buffers; the row test stops at the bottom of the
        // picture.
        for (size_t i = 0; i < seen.size() && top + int(i) / w < bottom; ++i) {
            if (seen[i].first < 0) continue;
            const Drawn& t = triangles[size_t(seen[i].first)];
            Vec3 k = seen[i].second;
            const auto& q = t.corner;
            Seen c{};
            c.position = q[0].position * k.x + q[1].position * k.y + q[2].position * k.z;
            c.normal = q[0].normal * k.x + q[1].normal * k.y + q[2].normal * k.z;
            c.tangent = q[0].tangent * k.x + q[1].tangent * k.y + q[2].tangent * k.z;
            c.uv = q[0].uv * k.x + q[1].uv * k.y + q[2].uv * k.z;
            // Without perspective all lines of sight are parallel.
            Vec3 eye_way = camera.fov > 0 ? normalise(camera.eye - c.position) : -ahead;
            colors[size_t(top) * size_t(w) + i] = shaded(skins[t.skin], c, eye_way);
        }
    });
    Image image(size.x, size.y);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            Vec3 sum{0};
            for (int k = 0; k < kFine * kFine; ++k) {
                Vec3 c = colors[size_t(y * kFine + k / kFine) * size_t(w) + size_t(x * kFine + k % kFine)];
                // Bright values are compressed before averaging, 4 to 2.2 and 1 to 0.88, so one
                // lamp reflection weighs less against its darker neighbours.
                sum += c / (Vec3(1) + c * 0.25f) * 1.1f;
            }
            Vec3 c = linear_to_srgb(glm::clamp(sum / float(kFine * kFine), 0.0f, 1.0f));
            image.set(x, y, {c.x, c.y, c.z, 1});
        }
    return image;
}

// All views share one width in metres, the larger of the model's x and z plus 4 percent, so the
// scale is the same across the sheet.
Image contact_sheet(const Model& model, int width) {
    Aabb box = model.bounds();
    Vec3 c = box.center(), s = box.size();
    float wide = std::max(s.x, s.z) * 1.04f;
    struct View {
        Vec3 from;
        Vec3 up;
        float tall;
    };
    // Seen from above, y lies along the view and cannot serve as up, so -z does. The slanted view
    // adds shares of depth and length to its height because they show there too.
    std::vector<View> views{{{0, 0, 1}, {0, 1, 0}, s.y * 1.08f},
                            {{0, 0, -1}, {0, 1, 0}, s.y * 1.08f},
                            {{0.0f, 1, 0}, {0, 0, -1}, std::max(s.z * 1.3f, wide * 0.1f)},
                            {{0.45f, 0.5f, 1}, {0, 1, 0}, s.y * 1.1f + s.z * 0.6f + s.x * 0.22f}};
    float tall = 0;
    for (const View& v : views) tall += v.tall;
    // Keeps the sheet near width * width pixels: with tall at 4 times wide, 1600 becomes 800, and
    // the sheet grows 3200 high.
    if (tall > wide)
        width = round_i(static_cast<float>(width) * std::sqrt(wide / tall));  // pistols, soldiers
    std::vector<Image> images;
    int height = 0;
    for (const View& v : views) {
        // A fov of 0 draws without perspective, so the distance of the eye does not change the
        // size.
        PreviewCamera camera{c + normalise(v.from) * (wide + 1), c, 0, v.tall, v.up};
        IVec2 size{width, std::max(16, round_i(float(width) * v.tall / wide))};
        images.push_back(draw(model, camera, size));
        height += size.y;
    }
    Image sheet(width, height);
    int y = 0;
    for (const Image& im : images) {
        // Each picture is as wide as the sheet, so its rows can be copied as one block, four
        // values a pixel.
        std::copy(im.pixels.begin(), im.pixels.end(),
                  sheet.pixels.begin() + std::ptrdiff_t(size_t(y) * size_t(width) * 4));
        y += im.height;
    }
    return sheet;
}

}  // namespace standin
