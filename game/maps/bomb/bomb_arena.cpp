// The order of the build, the themes, and what the other files share.
#include "game/maps/bomb/bomb_arena.h"

#include <algorithm>

#include "engine/base/hash.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

const BombTheme& old_town() {
    static const BombTheme theme{
        {{0.86f, 0.74f, 0.55f},
         {0.8f, 0.66f, 0.46f},
         {0.9f, 0.8f, 0.62f},
         {0.74f, 0.6f, 0.42f},
         {0.83f, 0.7f, 0.58f}},
        P::STONE,
        Map::PAVING,
        P::PAVING,
        0.9f,
        {0.62f, 0.55f, 0.45f},
        {0.55f, 0.42f, 0.3f},
        {{0.75f, 0.25f, 0.18f}, {0.2f, 0.45f, 0.6f}, {0.85f, 0.65f, 0.25f}, {0.3f, 0.55f, 0.35f}},
        {"vaso_barro", "vaso_barro", "barril_vinho", "caixote", "banco_madeira", "galao"}};
    return theme;
}

const BombTheme& factories() {
    static const BombTheme theme{
        {{0.55f, 0.57f, 0.6f}, {0.62f, 0.5f, 0.42f}, {0.45f, 0.5f, 0.55f}, {0.7f, 0.68f, 0.62f}, Map::BRICK},
        P::CONCRETE,
        Map::ASPHALT,
        P::ASPHALT,
        0.2f,
        {0.5f, 0.5f, 0.48f},
        {0.35f, 0.36f, 0.38f},
        {{0.3f, 0.32f, 0.35f}, {0.6f, 0.2f, 0.15f}, {0.2f, 0.35f, 0.5f}},
        {"exploding_barrel", "gas_tank", "pallet", "tires", "lixeira", "caixa_luz", "gerador", "dumpster"}};
    return theme;
}

constexpr BombStep STEPS[] = {
    {0.1f, "Preparando o terreno", [](BombArena& a) { a.ground(); }},
    {0.3f, "Levantando os predios", [](BombArena& a) { a.street_floors(), a.blocks(), a._facades(); }},
    {0.45f, "Subindo sacadas e escadas",
     [](BombArena& a) { a._platforms(), a._stairs_build(), a._arches(); }},
    {0.5f, "Cobrindo as passagens", [](BombArena& a) { a._roofs(); }},
    {0.6f, "Espalhando as coberturas",
     [](BombArena& a) {
         a._covers();
         a._decor();
         a._street_details();
         a._art();
         a._stencils();
         a._site_marks();
         a._street_lights();
         a._border();
         a.skyline();
     }},
};

}  // namespace

const std::span<const BombStep> BOMB_STEPS = STEPS;

const BombTheme& BombTheme::of(std::string_view layout_id) {
    return layout_id == "colonia" ? factories() : old_town();
}

BombArena::BombArena(MapBuilder& builder, const BombLayout& drawn, HasModel has_model)
    : b(builder),
      l(drawn),
      theme(BombTheme::of(drawn.layout_id)),
      has_model_(has_model ? std::move(has_model) : [](std::string_view) { return false; }) {
    _lot = cells_of(24, 1);
}

Rng BombArena::generator(int64_t k) const { return Rng(uint64_t(stable_hash(l.layout_id) + k)); }
int64_t BombArena::hash_of(IVec2 c) { return stable_hash(c); }

std::vector<BombArena::CellRect> BombArena::_rects(const std::function<int(IVec2)>& key) const {
    std::vector<int> left(size_t(l.W) * size_t(l.H));
    auto at = [&](int x, int y) -> int& { return left[size_t(y) * size_t(l.W) + size_t(x)]; };
    l.each_cell([&](IVec2 c) { at(c.x, c.y) = key(c); });
    std::vector<CellRect> found;
    l.each_cell([&](IVec2 c) {
        const int k = at(c.x, c.y);
        if (k == kNone) return;
        int x1 = c.x, y1 = c.y;
        while (x1 + 1 < l.W && at(x1 + 1, c.y) == k) ++x1;
        auto same_row = [&](int y) {
            for (int x = c.x; x <= x1; ++x)
                if (at(x, y) != k) return false;
            return true;
        };
        while (y1 + 1 < l.H && same_row(y1 + 1)) ++y1;
        for (int y = c.y; y <= y1; ++y)
            for (int x = c.x; x <= x1; ++x) at(x, y) = kNone;
        found.push_back({c.x, c.y, x1, y1, k});
    });
    return found;
}

BombArena::Ground BombArena::_rect_box(const CellRect& r) const {
    const double width = (r.x1 + 1 - r.x0) * l.cell, depth = (r.y1 + 1 - r.y0) * l.cell;
    return {Vec3((r.x0 - l.W / 2.0) * l.cell + width / 2, 0, (r.y0 - l.H / 2.0) * l.cell + depth / 2), width,
            depth};
}

BombArena::Face BombArena::face(IVec2 c, IVec2 d, double out) const {
    const Vec3 n(d.x, 0, d.y);
    const Vec3 at = flat(l.cell_pos(c)) + n * float(l.cell / 2 + out);
    return {at, n, Vec3(std::abs(d.y), 0, std::abs(d.x)), yaw_front(n)};
}

Aabb BombArena::on_wall(const Face& f, Vec3 place, Vec3 size) {
    const Vec3 middle = f.point(place), half = f.size(size) * 0.5f;
    return {middle - half, middle + half};
}

bool BombArena::room_for(const Face& f, Vec3 place, Vec3 size) const {
    for (float side : {-0.5f, 0.0f, 0.5f}) {
        const Vec3 at = f.at + f.along * (place.x + side * size.x);
        const IVec2 before = l.cell_of(at + f.n * 0.3f);
        if (l.at(l.cell_of(at - f.n * 0.3f)) != '#' || !l.walkable(before) || l.floor_h(before) > 0.1)
            return false;
    }
    const Aabb wanted = on_wall(f, place, size + Vec3(0.1f, 0.1f, 0.2f));
    return std::ranges::none_of(on_walls_, [&](const Aabb& it) { return it.touches(wanted); });
}

void BombArena::piece(const Face& f, Vec3 place, Vec3 size, Color color, P pattern) {
    b.visual_box(f.point(place), f.size(size), color, Vec3(0), pattern);
}

void BombArena::disc(const Face& f, Vec3 place, double radius, double depth, Color color, P pattern) {
    b.visual_cylinder(f.point(place), radius, depth, color, {kPi / 2, f.yaw, 0}, pattern, 14);
}

void BombArena::_text(const Face& f, Vec3 place, std::string text, int font_size, double pixel_size,
                      Color color) {
    MapText it;
    it.text = std::move(text);
    it.at = f.point(place);
    it.pixel_size = float(pixel_size);
    it.font_size = font_size;
    it.outline = 0;
    it.color = color;
    it.painted = true;
    it.basis = from_yaw(f.yaw);
    b.texts.push_back(std::move(it));
}

void BombArena::_look(std::string_view id, Vec3 at, double yaw, double scale) {
    const Aabb box = b.prop_box(id);
    if (!box.empty())
        b.shells.push_back(
            {std::string(id), {from_yaw(float(yaw)), at}, box.size() * float(scale), {}, true});
}

// Cells in a row, `from` included.
int BombArena::run(IVec2 from, IVec2 way, int most, const std::function<bool(IVec2)>& goes_on) const {
    int count = 0;
    while (count < most && goes_on(from + way * count)) ++count;
    return count;
}

}  // namespace game
