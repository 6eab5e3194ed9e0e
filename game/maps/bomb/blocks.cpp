// The ground, the streets' floors, and the blocks between them.
#include <algorithm>

#include "engine/base/exact.h"
#include "engine/base/hash.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/terrain.h"

namespace game {
namespace {
using Map = MapBuilder;
}  // namespace

void BombArena::ground() {
    b.values.push_back({"storm_radius", 100000.0f});
    b.values.push_back({"storm_burn", 0.0f});
    b.values.push_back({"beach_r", 0.0f});
    auto tint = [&](Vec3 p, Vec3) {
        const bool dirt = old_town() || l.walkable(l.cell_of(p));
        return dirt ? Color{theme.dirt, 0.25f, 0, 1} : Color{0.3f, 0.3f, 0.2f, 1};
    };
    terrain(
        b, l.half() + 40, 2, l.half() + 4, [](Vec3) { return 0.0; }, tint);
}

void BombArena::street_floors() {
    constexpr double kThick = 0.05;
    auto kind = [&](IVec2 c) {
        const char ch = l.at(c);
        if (covered(c)) return kNone;
        if (ch == 'A' || ch == 'B') return 2;
        if (ch == 'T' || ch == 'C') return 3;
        return std::string_view("#hu/").find(ch) == std::string_view::npos ? 1 : kNone;
    };
    for (const CellRect& r : _rects(kind)) {
        const Ground g = _rect_box(r);
        const Color color = r.key == 2   ? theme.floor.lightened(0.12f)
                            : r.key == 3 ? theme.floor.darkened(0.08f)
                                         : theme.floor;
        b.visual_box(g.center + Vec3(0, kThick / 2, 0), Vec3(g.width, kThick, g.depth), color, Vec3(0),
                     theme.floor_p);
    }
}

// --- blocks ------------------------------------------------------------------------------------------------

double BombArena::plot_height(IVec2 plot) const {
    const int64_t h = stable_hash(IVec2(plot.x + int(l.layout_id.size()), plot.y + 7));
    return 6 + double(h % 6) * 1.1;
}

BombArena::Plot BombArena::plot_at(IVec2 c) const {
    const auto found = plots_.find(plot_key(plot_of(c)));
    return found == plots_.end() ? Plot{8, theme.pattern, theme.walls.front()} : found->second;
}

std::vector<BombArena::CellRect> BombArena::_split_rect(const CellRect& r) const {
    constexpr double kThin = 3.5, kLongest = 2.6, kCut = 2.2;
    const int nx = r.x1 - r.x0 + 1, nz = r.y1 - r.y0 + 1;
    const int narrow = std::min(nx, nz), length = std::max(nx, nz);
    if (narrow * l.cell < kThin || double(length) / narrow <= kLongest) return {r};
    const int parts = int(std::ceil(length / (narrow * kCut)));
    std::vector<CellRect> pieces;
    for (int i = 0; i < parts; ++i) {
        const int from = length * i / parts, to = length * (i + 1) / parts - 1;
        if (nx >= nz)
            pieces.push_back({r.x0 + from, r.y0, r.x0 + to, r.y1, r.key});
        else
            pieces.push_back({r.x0, r.y0 + from, r.x1, r.y0 + to, r.key});
    }
    return pieces;
}

void BombArena::blocks() {
    constexpr double kHigherBorder = 3;
    Rng rng = generator(3);
    auto key = [&](IVec2 c) { return l.at(c) == '#' ? plot_key(plot_of(c)) : kNone; };
    std::vector<CellRect> pieces;
    for (const CellRect& r : _rects(key)) {
        const std::vector<CellRect> cut = _split_rect(r);
        pieces.insert(pieces.end(), cut.begin(), cut.end());
    }
    for (const CellRect& r : pieces) {
        const IVec2 plot(r.key % 1000, r.key / 1000);
        const Ground g = _rect_box(r);
        const bool border = r.x0 == 0 || r.y0 == 0 || r.x1 == l.W - 1 || r.y1 == l.H - 1;
        const double extra = border ? kHigherBorder : 0;
        const ZoneStyle style = _zone_style(g.center);
        const std::span<const Color> colors = style.colors.empty() ? theme.walls : style.colors;
        Plot& it = plots_[r.key];
        it = {plot_height(plot), style.pattern, colors[size_t(hash_of(plot)) % colors.size()]};

        const Fit fit = _fit_building(g.width, g.depth, rng);
        if (fit.id.empty()) {
            procedural_block(g, it.height + extra, it.color, it.pattern, rng);
            continue;
        }
        const double h = std::clamp(fit.height, 6.5, 15.0) + extra;
        b.box(g.center + Vec3(0, h / 2, 0), Vec3(g.width, h, g.depth), it.color, Vec3(0), it.pattern, false);
        b.visual_box(g.center + Vec3(0, 0.025, 0), Vec3(g.width, 0.05, g.depth), theme.floor.darkened(0.1f),
                     Vec3(0), theme.floor_p);
        _put_building(fit, g.center, Vec3(g.width, h, g.depth),
                      lerp(Color{}, it.color.lightened(0.15f), 0.45f));
        for (int y = r.y0; y <= r.y1; ++y)
            for (int x = r.x0; x <= r.x1; ++x) _model_cells.insert({y, x});
    }
}

// A plinth in the old town; factories are painted as high as a hand reaches, with a stripe above.
void BombArena::foot_of_wall(const Ground& g, Color color) {
    auto layer = [&](double y, double height, double wider, Color shade) {
        b.visual_box(g.center + Vec3(0, y, 0), Vec3(g.width + wider, height, g.depth + wider), shade, Vec3(0),
                     old_town() ? P::STONE : P::CONCRETE);
    };
    if (old_town()) return layer(0.3, 0.6, 0.08, color.darkened(0.18f));
    layer(0.6, 1.2, 0.04, color.darkened(0.45f));
    layer(1.24, 0.08, 0.05, {0.82f, 0.78f, 0.66f});
}

void BombArena::procedural_block(const Ground& g, double h, Color color, P pattern, Rng& rng) {
    const Color dark = color.darkened(0.22f);
    auto layer = [&](double y, double height, double wider, Color shade) {
        b.visual_box(g.center + Vec3(0, y, 0), Vec3(g.width + wider, height, g.depth + wider), shade, Vec3(0),
                     old_town() ? P::STONE : P::CONCRETE);
    };
    b.box(g.center + Vec3(0, h / 2, 0), Vec3(g.width, h, g.depth), color, Vec3(0), pattern);
    foot_of_wall(g, color);
    for (double band : {3.45, 6.75})
        if (h > band + 1.2) layer(band, 0.16, 0.12, dark);
    layer(h + 0.05, 0.1, 0.2, dark);
    if (std::min(g.width, g.depth) <= 2) return;

    const Color rim = color.darkened(0.08f);
    for (double side : {1.0, -1.0})
        b.visual_box(g.center + Vec3(0, h + 0.35, side * (g.depth / 2 - 0.1)), Vec3(g.width + 0.2, 0.6, 0.2),
                     rim, Vec3(0), pattern);
    for (double side : {1.0, -1.0})
        b.visual_box(g.center + Vec3(side * (g.width / 2 - 0.1), h + 0.35, 0), Vec3(0.2, 0.6, g.depth + 0.2),
                     rim, Vec3(0), pattern);
    roof_clutter(g, h, dark, pattern, rng);
    const double narrow = std::min(g.width, g.depth);
    const Vec3 roof = g.center + Vec3(0, h, 0);
    if (narrow < 4.4) return;
    if (old_town()) {
        if (rng.real() < 0.28) _dome(roof, 0.36 * narrow, rng);
    } else if (rng.real() < 0.3) {
        _shed_roof(roof, Vec3(g.width, h, g.depth), color, rng);
    }
}

void BombArena::roof_clutter(const Ground& g, double h, Color dark, P pattern, Rng& rng) {
    const double area = g.width * g.depth;
    const int count = 1 + (area > 40) + (area > 90);
    for (int i = 0; i < count; ++i) {
        if (rng.real() < 0.3) continue;
        const double x = rng.real(-0.35, 0.35) * g.width;
        const double z = rng.real(-0.35, 0.35) * g.depth;
        const Vec3 p = g.center + Vec3(x, h, z);
        switch (rng.u32() % 4) {
            case 0:
                if (std::min(g.width, g.depth) > 3.5 && rng.real() < 0.25)
                    prop(b, "caixa_predio", p, rng.real() * kTurn, 1, false);
                break;
            case 1: prop(b, "ar_condicionado", p, rng.real() * kTurn, 1, false); break;
            case 2:
                b.visual_box(p + Vec3(0, 0.7, 0), {0.7f, 1.4f, 0.7f}, dark, Vec3(0), pattern);
                b.visual_box(p + Vec3(0, 1.45, 0), {0.9f, 0.1f, 0.9f}, dark.darkened(0.2f), Vec3(0),
                             P::STONE);
                break;
            case 3: {
                const float yaw = float(rng.real() * kTurn / 2);
                if (old_town()) {
                    b.visual_box(p + Vec3(0, 0.45, 0), {1.4f, 0.9f, 1}, {0.8f, 0.78f, 0.72f}, {0, yaw, 0},
                                 P::PLAIN);
                    break;
                }
                const Color mast{0.25f, 0.25f, 0.26f};
                b.visual_cylinder(p + Vec3(0, 1.6, 0), 0.04, 3.2, mast, Vec3(0), P::METAL, 6);
                b.visual_box(p + Vec3(0, 2.6, 0), {1.2f, 0.05f, 0.05f}, mast, {0, yaw, 0}, P::METAL);
            }
        }
    }
}

void BombArena::_dome(Vec3 base, double r, Rng& rng) {
    constexpr int kRings = 6;
    const Color color = rng.real() < 0.6 ? Color{0.93f, 0.92f, 0.88f} : Color{0.22f, 0.52f, 0.58f};
    b.visual_cylinder(base + Vec3(0, 0.35, 0), 1.05 * r, 0.7, {0.85f, 0.8f, 0.7f}, Vec3(0), P::PLASTER, 20);
    for (int i = 0; i < kRings; ++i) {
        const double from = i * kTurn / 4 / kRings, to = (i + 1) * kTurn / 4 / kRings;
        const double low = exact::sin(from) * r, high = exact::sin(to) * r;
        // Each ring narrows upward, so that the outline is round.
        const int material = b.material_of(color, P::PLASTER, true);
        b._add_part(MapForm::cylinder(std::max(exact::cos(to) * r, 0.02), exact::cos(from) * r,
                                      high - low + 0.02, 20),
                    {Mat3(1), base + Vec3(0, 0.7 + (low + high) / 2, 0)}, material);
    }
    b.visual_cylinder(base + Vec3(0, 0.7 + r + 0.35, 0), 0.06, 0.7, {0.75f, 0.62f, 0.3f}, Vec3(0), P::METAL,
                      6);
}

void BombArena::_shed_roof(Vec3 base, Vec3 size, Color color, Rng& rng) {
    const bool along_x = size.x >= size.z;
    const double w = std::min(size.x, size.z) / 2, length = std::max(size.x, size.z) + 0.3;
    const double rise = std::min(0.45 * w, 1.8), slope = exact::atan2(rise, w);
    const Color sheet = rng.real() < 0.6 ? Color{0.42f, 0.44f, 0.45f} : Color{0.55f, 0.28f, 0.22f};
    // Built with its ridge along x and turned as a whole.
    const float yaw = along_x ? 0 : kPi / 2;
    auto at = [&](Vec3 local) { return base + from_yaw(yaw) * local; };
    for (double side : {1.0, -1.0})
        b.visual_box(at(Vec3(0, rise / 2, side * w / 2)),
                     Vec3(length, 0.1, std::sqrt(w * w + rise * rise) + 0.15), sheet,
                     Vec3(side * slope, yaw, 0), P::METAL);
    MapMesh gable;  // a triangle on each side of the wall
    for (float front : {1.0f, -1.0f}) {
        const auto first = uint32_t(gable.positions.size());
        const float x = front * 0.06f;
        gable.positions.insert(gable.positions.end(),
                               {{x, 0, float(-w)}, {x, 0, float(w)}, {x, float(rise), 0}});
        gable.normals.insert(gable.normals.end(), 3, {front, 0, 0});
        gable.uv.insert(gable.uv.end(), {{0, 0}, {float(2 * w), 0}, {float(w), float(rise)}});
        if (front > 0)
            gable.indices.insert(gable.indices.end(), {first, first + 1, first + 2});
        else
            gable.indices.insert(gable.indices.end(), {first, first + 2, first + 1});
    }
    b.meshes.push_back(std::move(gable));
    const int form = int(b.meshes.size()) - 1, material = b.material_of(color.darkened(0.1f), P::CONCRETE);
    for (double end : {1.0, -1.0})
        b._add_part(MapForm::mesh(form), {from_yaw(yaw), at(Vec3(end * (length / 2 - 0.15), 0, 0))},
                    material);
}

}  // namespace game
