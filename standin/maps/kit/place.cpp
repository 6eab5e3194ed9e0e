/*
 * Gathers flat and round pieces into one Surface for each pair of piece name and material, and
 * turns these into the nodes of a Model. Materials come first: surface and passable note in laid_
 * how many metres a picture spans, and the drawing methods divide by it to get uv; a material
 * without a note counts as 2 m. Drawing appends to the Surface that of finds for the current
 * piece, with indices offset by the vertices already there. model comes last, since it empties the
 * parts.
 */
#include "standin/maps/kit/place.h"

#include <algorithm>
#include <cmath>

#include "engine/base/log.h"
#include "standin/kit/dress.h"
#include "standin/maps/kit/made.h"
#include "standin/textures/noise.h"

namespace standin {
namespace {

Image picture(const Bytes& file, bool smaller) {
    Result<Image> image = read_image(file);
    if (!image) return {};
    return smaller ? image->halved() : std::move(*image);
}

}  // namespace

// --- looks -------------------------------------------------------------------------------------------------

MaterialPtr Place::surface(std::string name, std::string set, float metres, Color tint, float metal,
                           float rough) {
    MaterialPtr it = make_material(tint, rough, metal);
    it->name = std::move(name);
    laid_[it] = {metres};
    if (set.empty()) return it;
    // The textures are kept by set, so materials with other names, tints or widths share them.
    // While the files aren't there own.colors stays empty, and the next call for that set looks
    // again.
    Pictures& own = sets_[set];
    if (!own.colors) {
        const std::vector<Bytes> files = files_of("assets/realistic/textures/" + set + "_diff.jpg");
        if (files.size() == 3) {
            own.colors = make_texture(set, picture(files[0], false));
            own.relief = make_texture(set + "_relief", picture(files[1], true), false);
            own.look = make_texture(set + "_look", picture(files[2], true), false);
        } else {
            complain("there is no surface {}", set);
        }
    }
    it->set("albedo_tex", own.colors);
    it->set("normal_tex", own.relief);
    for (int channel = 0; channel < 3; ++channel) {
        constexpr const char* kNames[] = {"ao", "roughness", "metallic"};
        it->set(std::string(kNames[channel]) + "_tex", own.look);
        it->set(std::string(kNames[channel]) + "_channel", channel);
    }
    it->set("metallic", 1);
    return it;
}

MaterialPtr Place::glass(std::string name, Color tint) {
    MaterialPtr it = make_material(tint, 0.08f, 0);
    it->name = std::move(name);
    it->blend = Blend::alpha;
    it->two_sided = true;
    return it;
}

MaterialPtr Place::lamp(std::string name, Color color, float energy) {
    MaterialPtr it = make_material(color, 0.6f, 0);
    it->name = std::move(name);
    it->set("emission_color", color);
    it->set("emission_energy", energy);
    return it;
}

MaterialPtr Place::passable(const MaterialPtr& like, std::string name) {
    MaterialPtr it = copy_of(*like);
    it->name = std::move(name);
    it->blend = Blend::cut_out;
    // The copy needs its own note, or its pictures would be laid on at 2 m instead.
    laid_[it] = laid_[like];
    return it;
}

// --- flat pieces -------------------------------------------------------------------------------------------

Surface& Place::of(const MaterialPtr& look) {
    // The reference given back points into parts_, and a new part may move the others: it holds
    // only until of is called for another pair.
    for (Part& part : parts_)
        if (part.piece == piece && part.surface.material == look) return part.surface;
    Part& made = parts_.emplace_back();
    made.piece = piece;
    made.surface.material = look;
    return made.surface;
}

// From one corner along u and v. The picture goes on from one piece to the next: it is laid on by the world's metres.
void Place::quad(Vec3 corner, Vec3 u, Vec3 v, Vec3 out, const MaterialPtr& look, float shade_low,
                 float shade_high) {
    Surface& s = of(look);
    const float metres = laid_[look].metres;
    const auto first = uint32_t(s.positions.size());
    // For a wall, side runs level and down runs toward the ground: with out at (0, 0, 1), side is
    // (1, 0, 0) and down is (0, -1, 0). Where out is mostly vertical, its cross product with kUp
    // would come near zero, so x and z are used.
    const Vec3 side = std::abs(out.y) > 0.7f ? Vec3(1, 0, 0) : normalise(glm::cross(kUp, out)),
               down = std::abs(out.y) > 0.7f ? Vec3(0, 0, 1) : normalise(glm::cross(side, out));
    // Bit 0 of i adds u and bit 1 adds v, so corner 3 lies opposite corner 0, and shade_high goes
    // to the two corners at the far end of v.
    for (int i = 0; i < 4; ++i) {
        const Vec3 p = corner + (i & 1 ? u : Vec3(0)) + (i & 2 ? v : Vec3(0));
        s.positions.push_back(p);
        s.normals.push_back(out);
        s.uv.push_back(Vec2(glm::dot(p, side), glm::dot(p, down)) / metres);
        const float shade = i & 2 ? shade_high : shade_low;
        s.colors.push_back({shade, shade, shade, 1});
    }
    // The order of the corners is picked so that the cross product of a triangle's first two edges
    // points against out, however u and v are turned. floor keeps to the same winding.
    const bool seen = glm::dot(glm::cross(u, v), out) < 0;
    if (seen)
        s.add_triangle(first, first + 1, first + 3), s.add_triangle(first, first + 3, first + 2);
    else
        s.add_triangle(first, first + 3, first + 1), s.add_triangle(first, first + 2, first + 3);
}

void Place::box(Vec3 low, Vec3 high, const MaterialPtr& look) {
    constexpr float kDirty = 1.1f, kDark = 0.62f, kBelow = 0.5f, kBody = 1.5f;  // [m]; shades; [m]
    const Vec3 size = high - low, x(size.x, 0, 0), y(0, size.y, 0), z(0, 0, size.z);
    quad(low + y, x, z, kUp, look);
    quad(low, x, z, -kUp, look, kBelow, kBelow);
    // The foot of a wall is darker, where rain splashes and light is scarce.
    const bool stands = low.y < 0.6f && size.y > 1.8f * kDirty;
    // A wall from 0 to 3 m gets a strip of 1.1 m that goes from shade 0.62 up to 1, and 1.9 m
    // above it at full light. A box that is lower, or begins higher up, keeps one quad a side.
    const float foot = stands ? kDirty : size.y;
    auto side = [&](Vec3 corner, Vec3 along, Vec3 out) {
        quad(corner, along, Vec3(0, foot, 0), out, look, low.y < 0.6f ? kDark : 0.85f, 1);
        if (stands) quad(corner + Vec3(0, foot, 0), along, Vec3(0, size.y - foot, 0), out, look);
    };
    side(low, x, {0, 0, -1}), side(low + z, x, {0, 0, 1});
    side(low, z, {-1, 0, 0}), side(low + x, z, {1, 0, 0});
    // Boxes at least 0.6 m across both ways also get level quads inside, 1.5 m apart, as the outer
    // faces alone would leave them hollow: 4 m of height gives layers at 1.5 and 3.
    if (std::min(size.x, size.z) < 0.6f) return;
    for (float up = kBody; up < size.y - 0.1f; up += kBody) quad(low + Vec3(0, up, 0), x, z, kUp, look);
}

void Place::turned_box(Vec3 center, Vec3 size, float yaw, const MaterialPtr& look) {
    // box draws into an empty list here, so that only its vertices are turned; the parts drawn
    // before come back right after.
    std::vector<Part> aside = std::exchange(parts_, {});
    // Drawn about the origin, the box has its low end below 0.6, so it gets the dark foot shades
    // wherever center lies, and its picture turns with it.
    box(-size * 0.5f, size * 0.5f, look);
    const std::vector<Part> made = std::exchange(parts_, std::move(aside));
    const Transform at{from_yaw(yaw), center};
    for (const Part& part : made) {
        Surface& to = of(look);
        const auto first = uint32_t(to.positions.size());
        for (size_t i = 0; i < part.surface.positions.size(); ++i) {
            to.positions.push_back(at(part.surface.positions[i]));
            to.normals.push_back(at.basis * part.surface.normals[i]);
            to.uv.push_back(part.surface.uv[i]);
            to.colors.push_back(part.surface.colors[i]);
        }
        for (uint32_t i : part.surface.indices) to.indices.push_back(first + i);
    }
}

void Place::floor(Vec2 low, Vec2 high, float y, const MaterialPtr& look, float uneven) {
    constexpr float kCell = 4;  // [m]: oil and dust lie in patches
    // Cells come out near 4 m, and there is at least one: 11 m gives 3 cells of 3.67 m.
    const int nx = std::max(1, round_i((high.x - low.x) / kCell)),
              nz = std::max(1, round_i((high.y - low.y) / kCell));
    Surface& s = of(look);
    const float metres = laid_[look].metres;
    const auto first = uint32_t(s.positions.size());
    for (int j = 0; j <= nz; ++j)
        for (int i = 0; i <= nx; ++i) {
            const Vec3 p(lerp(low.x, high.x, float(i) / float(nx)), y,
                         lerp(low.y, high.y, float(j) / float(nz)));
            // The shade hangs on the place alone, rounded to the metre, so equally uneven floors
            // agree at a corner they share. With uneven at 0.12, a patch of 0.5 gives 1 - 0.12 =
            // 0.88.
            const float patch =
                unit(scramble(uint32_t(round_i(p.x) + 1000), uint32_t(round_i(p.z) + 1000), 77));
            const float shade = 1 - uneven * patch * 2;
            s.positions.push_back(p);
            s.normals.push_back(kUp);
            s.uv.push_back(Vec2(p.x, p.z) / metres);
            s.colors.push_back({shade, shade, shade, 1});
        }
    const auto row = uint32_t(nx) + 1;
    for (uint32_t j = 0; j < uint32_t(nz); ++j)
        for (uint32_t i = 0; i < uint32_t(nx); ++i) {
            const uint32_t a = first + j * row + i;
            s.add_triangle(a, a + 1, a + row), s.add_triangle(a + 1, a + row + 1, a + row);
        }
}

// Along x or z. Between its openings it stands whole, and over and below them in pieces.
void Place::wall(Vec3 from, Vec3 to, float height, const MaterialPtr& look, std::vector<Opening> openings,
                 float thick) {
    const Vec3 way = normalise(to - from), across = glm::abs(glm::cross(way, kUp)) * (thick / 2);
    const float length = glm::distance(from, to);
    auto piece_of = [&](float a, float z, float low, float high) {
        if (z - a < 0.01f || high - low < 0.01f) return;
        const Vec3 p = from + way * a, q = from + way * z;
        box(glm::min(p, q) - across + Vec3(0, low, 0), glm::max(p, q) + across + Vec3(0, high, 0), look);
    };
    std::ranges::sort(openings, {}, &Opening::from);
    float done = 0;
    // Take 36 m of wall, 8 m high, with one opening from 26, 5 wide and 4.5 high: it stands whole
    // from 0 to 26, from 4.5 up to 8 over the opening, and whole again from 31 to 36.
    for (size_t i = 0; i < openings.size();) {
        // Openings one above the other share their stretch of the wall.
        const float a = openings[i].from, z = a + openings[i].wide;
        piece_of(done, a, 0, height);
        std::vector<Opening> stack;
        for (; i < openings.size() && openings[i].from < z - 0.01f; ++i) stack.push_back(openings[i]);
        std::ranges::sort(stack, {}, &Opening::low);
        float up = 0;
        for (const Opening& it : stack) {
            piece_of(a, z, up, it.low);
            // high counts from the opening's own low: low 1 and high 1.2 put the next piece at
            // 2.2.
            up = it.low + it.high;
        }
        piece_of(a, z, up, height);
        done = z;
    }
    piece_of(done, length, 0, height);
}

// --- round and drawn pieces --------------------------------------------------------------------------------

void Place::add(const Solid& solid, const MaterialPtr& look, float crease) {
    const Surface drawn = plain_surface(solid, look, 1, crease);
    Surface& s = of(look);
    const float metres = laid_[look].metres;
    const auto first = uint32_t(s.positions.size());
    for (size_t i = 0; i < drawn.positions.size(); ++i) {
        // The solid's own uv is not used. The picture is laid on along the two axes that the
        // normal points along least, with -p.y on the sides so that it hangs the same way down as
        // in quad.
        const Vec3 p = drawn.positions[i], n = drawn.normals[i], big = glm::abs(n);
        s.positions.push_back(p);
        s.normals.push_back(n);
        s.uv.push_back((big.y > 0.7f    ? Vec2(p.x, p.z)
                        : big.x > big.z ? Vec2(p.z, -p.y)
                                        : Vec2(p.x, -p.y)) /
                       metres);
        s.colors.push_back({1, 1, 1, 1});
    }
    for (uint32_t i : drawn.indices) s.indices.push_back(first + i);
}

void Place::drum(Vec3 foot, float radius, float height, const MaterialPtr& look, int sides, float top) {
    const float upper = top < 0 ? radius : top;
    Surface& s = of(look);
    const float metres = laid_[look].metres;
    const Surface drawn = cylinder_surface(upper, radius, height, sides, height > 3 ? 2 : 1, true, false);
    const auto first = uint32_t(s.positions.size());
    for (size_t i = 0; i < drawn.positions.size(); ++i) {
        const Vec3 p = drawn.positions[i] + Vec3(0, height / 2, 0);
        const bool lid = drawn.normals[i].y > 0.9f;
        s.positions.push_back(foot + p);
        s.normals.push_back(drawn.normals[i]);
        // A whole number of pictures goes round, so that the two ends meet at the seam: radius 1
        // and pictures of 2 m give 3.14, rounded to 3.
        s.uv.push_back(lid ? Vec2(p.x, p.z) / metres
                           : Vec2(drawn.uv[i].x * std::round(2 * kPi * radius / metres), -p.y / metres));
        const float shade = p.y < 0.1f && foot.y < 1 ? 0.62f : 1;
        s.colors.push_back({shade, shade, shade, 1});
    }
    for (uint32_t i : drawn.indices) s.indices.push_back(first + i);
    for (float up = 1.5f; up < height - 0.1f; up += 1.5f) {
        // Half a side of 0.68 radii puts the corners of the square at 0.68 * 1.414 = 0.96, just
        // inside the round wall.
        const float r = lerp(radius, upper, up / height) * 0.68f;
        quad(foot + Vec3(-r, up, -r), {2 * r, 0, 0}, {0, 0, 2 * r}, kUp, look);
    }
}

void Place::lying_drum(Vec3 from, Vec3 to, float radius, const MaterialPtr& look, int sides) {
    add(rod(from, to, radius, sides), look);
}

void Place::beam(Vec3 from, Vec3 to, float thick, const MaterialPtr& look) {
    const Vec3 half(thick / 2), low = glm::min(from, to) - half, high = glm::max(from, to) + half;
    const Vec3 way = glm::abs(to - from);
    // Boxes lie along the axes, so a beam that runs along more than one of them becomes a rod with
    // four sides.
    const bool straight = (way.x > 0.01f) + (way.y > 0.01f) + (way.z > 0.01f) <= 1;
    if (straight) return box(low, high, look);
    add(rod(from, to, thick * 0.6f, 4), look, 20);
}

void Place::rail(const std::vector<Vec3>& line, const MaterialPtr& look) {
    constexpr float kHigh = 1.05f, kPost = 2;
    Solid s;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        // Posts stand about 2 m apart, with one at both ends: 6 m gives 3 parts and 4 posts.
        const int parts = std::max(1, round_i(glm::distance(line[i], line[i + 1]) / kPost));
        for (int k = 0; k <= parts; ++k) {
            const Vec3 p = lerp(line[i], line[i + 1], float(k) / float(parts));
            s.add(rod(p, p + Vec3(0, kHigh, 0), 0.025f, 4));
        }
        for (float up : {0.5f * kHigh, kHigh})
            s.add(rod(line[i] + Vec3(0, up, 0), line[i + 1] + Vec3(0, up, 0), 0.028f, 5));
    }
    add(s, look);
}

Vec3 Place::stairs(Vec3 foot, Vec3 way, float width, float rise, const MaterialPtr& plate,
                   const MaterialPtr& treads, const MaterialPtr& rails) {
    constexpr float kStep = 0.2f, kThick = 0.06f, kSunk = 0.04f;  // [m]
    const float run = rise * kSteep;
    const Vec3 top = foot + way * run + Vec3(0, rise, 0), right = glm::cross(way, kUp) * (width / 2);
    // One walks on the plate; the treads stand a little out of it.
    const Vec3 slope = top - foot,
               out = normalise(glm::cross(slope, right)) * (glm::cross(slope, right).y > 0 ? 1.0f : -1.0f);
    const Vec3 down(0, -kSunk, 0);
    quad(foot - right + down, right * 2.0f, slope, out, plate);
    quad(foot - right + down - out * kThick, right * 2.0f, slope, -out, plate, 0.6f, 0.6f);
    // A rise of 3 m gives 15 steps over a run of 6 m, 0.4 m for each. A rise under 0.1 m gives
    // none, and the loop with its divisions is skipped.
    const int steps = round_i(rise / kStep);
    for (int i = 0; i < steps; ++i) {
        const Vec3 p = foot + way * (run * (float(i) + 0.5f) / float(steps)) +
                       Vec3(0, rise * float(i + 1) / float(steps), 0);
        const Vec3 half = glm::abs(right) + glm::abs(way) * (run / float(steps) / 2 + 0.02f);
        box(p - half - Vec3(0, 0.05f, 0), p + half, treads);
    }
    for (float side : {-1.0f, 1.0f}) {
        const Vec3 edge = right * side;
        add(rod(foot + edge + Vec3(0, 0.05f, 0), top + edge + Vec3(0, 0.05f, 0), 0.09f, 4), rails, 20);
        rail({foot + edge, top + edge}, rails);
    }
    return top;
}

// --- the file ----------------------------------------------------------------------------------------------

Model Place::model(std::string name, float scale, Vec3 moved) {
    Model out;
    out.name = std::move(name);
    for (Part& part : parts_) {
        Surface& s = part.surface;
        // uv was laid on before, in unscaled metres, so the pictures grow or shrink with the
        // place.
        for (Vec3& p : s.positions) p = p * scale + moved;
        make_tangents(s);
        ModelNode& node = out.nodes.emplace_back();
        node.name = part.piece + "_" + s.material->name;
        // The surface is moved out, so model can be called once and nothing may be drawn into
        // these parts afterwards. The node takes the material's name before that.
        node.mesh = make_mesh(std::move(s), node.name);
    }
    return out;
}

}  // namespace standin
