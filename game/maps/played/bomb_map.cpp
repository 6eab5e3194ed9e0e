/*
 * Turns a drawn grid of letters into a playable bomb map. The constructor settles the layout,
 * reads its drawing and calls plan(), which derives spawns, sites, holds and walking ways from the
 * cells. build() later raises the arena step by step and paints the minimap from the same layout_.
 * So layout_ must hold its final drawing before plan() runs, and the order of the steps inside
 * plan() matters too.
 */
#include "game/maps/played/bomb_map.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/files/json.h"
#include "engine/tree/game.h"
#include "game/content/assets.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/maps/played/build_steps.h"
#include "game/shared/water.h"

namespace game {
namespace {

// An unknown id is replaced by a random layout; only then is a number taken from the match's
// generator.
std::string_view known(std::string_view id) {
    const auto& all = BombLayout::LAYOUTS;
    if (std::ranges::find(all, id) != all.end()) return id;
    return all[Game::current().match_rng.u32() % all.size()];
}

// Reads two numbers from position first on; a list too short gives (-1, -1). Clamping comes before
// the conversion, because a real too large for int has no defined result: -7 becomes -1, and 1e12
// becomes 1000000.
IVec2 cell_from(const List& list, size_t first) {
    if (list.size() < first + 2) return {-1, -1};
    auto whole = [](const Value& v) { return int(std::clamp(v.real(-1), -1.0, 1e6)); };
    return {whole(list[first]), whole(list[first + 1])};
}

std::string key_text(const Record::Key& key) {
    if (const auto* number = std::get_if<int64_t>(&key)) return std::to_string(*number);
    return std::get<std::string>(key);
}
// Routes may name a waypoint by number or by text. Both become text, so 3 finds the waypoint "3"
// that plan() makes from a cell with that digit.
std::string as_text(const Value& value) {
    const std::string* text = value.as<std::string>();
    return text ? *text : std::to_string(value.whole());
}

// Only gathers what the file holds; read_drawing() has BombLayout judge whether it can be played.
BombDrawing drawing_from(const Record& file) {
    BombDrawing it;
    it.cell = file.real("cell", 1.5);
    for (const Value& row : file.list("grid")) it.grid.push_back(row.text());
    for (const Value& callout : file.list("callouts"))
        if (!callout.list().empty())
            it.callouts.push_back({callout.list().front().text(), cell_from(callout.list(), 1)});
    // Each site owns a list of routes, and each route is a list of waypoint names in walking
    // order.
    for (const auto& [site, routes] : file.record("routes"))
        for (const Value& route : routes.list()) {
            auto& keys = it.routes[key_text(site)].emplace_back();
            for (const Value& key : route.list()) keys.push_back(as_text(key));
        }
    for (const auto& [name, cell] : file.record("waypoints"))
        it.waypoints.push_back({key_text(name), cell_from(cell.list(), 0)});
    for (const auto& [area, cells] : file.record("holds")) {
        auto& points = it.holds.emplace_back(key_text(area), std::vector<IVec2>()).second;
        for (const Value& cell : cells.list()) points.push_back(cell_from(cell.list(), 0));
    }
    return it;
}

}  // namespace

std::string_view BombMap::name_of(std::string_view layout_id) {
    return layout_id == "colonia" ? "COLONIA" : "DESERTO";
}

// fault carries the reason through the nested tests, from a file not found to a drawing that
// BombLayout rejects. Each failure ends in the complaint and the built-in arena, so the caller
// gets a drawing in any case.
BombDrawing BombMap::read_drawing(std::string_view layout_id) {
    const std::string path = "assets/mapas_bomba/" + std::string(layout_id) + ".json";
    std::string fault = "not found";
    if (const Result<std::string> text = Files::read_text(path)) {
        if (const Result<Value> file = read_json(*text)) {
            BombDrawing drawing = drawing_from(file->record());
            fault = BombLayout(layout_id, drawing).fault();
            if (fault.empty()) return drawing;
        } else {
            fault = "no JSON";
        }
    }
    complain("[Mapa] {}: {}; the built-in arena takes its place", path, fault);
    return BombLayout::built_in();
}

// layout_ is first made with an empty drawing just to fix the id, then made again with the drawing
// read for it. Calling known() a second time could pick another random layout.
BombMap::BombMap(std::string_view id) : layout_(known(id), {}) {
    layout_ = BombLayout(layout_.layout_id, read_drawing(layout_.layout_id));
    map_name = name_of(layout_id());
    half = float(layout_.half());
    view_half = half;
    spawn_max_y = float(BombLayout::UPPER) + 1;
    highest_ledge = float(BombLayout::UPPER) + 1.3f;  // the parapets of the upper floors
    bases = {Vec3(0), Vec3(0)};
    for (const BombDrawing::Callout& callout : layout_.drawing.callouts) {
        MapPlace place;
        place.name = callout.name;
        place.pos = layout_.cell_pos(callout.cell);
        pois.push_back(std::move(place));
    }
    plan();
}

void BombMap::plan() {
    constexpr float kOfSite = 30;  // [m] from its centre
    const BombLayout& l = layout_;
    plan_.routes = l.drawing.routes;
    // The three areas exist from the start, even if no cell falls into them.
    plan_.holds = {{"A", {}}, {"B", {}}, {"meio", {}}};
    l.each_cell([&](IVec2 c) {
        const char ch = l.at(c);
        if (ch == 'T') plan_.spawns_t.push_back(l.cell_pos(c));
        if (ch == 'C') plan_.spawns_ct.push_back(l.cell_pos(c));
        if (ch >= '0' && ch <= '9') plan_.waypoints[std::string(1, ch)] = l.cell_pos(c);
    });
    for (const char site : {'A', 'B'}) {
        BombSite& it = plan_.sites[std::string(1, site)];
        it = {l.site_center(site), l.site_cells(site)};
        // A site cell becomes a hold when at least one neighbour cannot be walked on, so that a
        // defender has something beside him.
        for (IVec2 c : it.cells)
            if (std::ranges::any_of(BombLayout::NEIGHBOURS, [&](IVec2 d) { return !l.walkable(c + d); }))
                plan_.holds[std::string(1, site)].push_back(l.cell_pos(c));
    }
    const Vec3 a = plan_.sites["A"].center, b = plan_.sites["B"].center;
    l.each_cell([&](IVec2 c) {
        if (l.at(c) != 'p') return;
        const Vec3 p = l.cell_pos(c);
        const float da = glm::length(p - a), db = glm::length(p - b);
        // Goes to A if it is within 30 m and nearer than B, otherwise to B if that is within 30 m,
        // otherwise to the middle. Distances 20 and 25 give "A", 25 and 20 give "B", 40 and 35
        // give "meio"; a tie within reach goes to B.
        plan_.holds[da < kOfSite && da < db ? "A" : db < kOfSite ? "B" : "meio"].push_back(p);
    });
    // Runs after the digit cells, so a waypoint named in the drawing replaces a digit of the same
    // name.
    for (const auto& [name, cell] : l.drawing.waypoints) plan_.waypoints[name] = l.cell_pos(cell);
    for (const auto& [area, cells] : l.drawing.holds)
        for (IVec2 c : cells) plan_.holds[area].push_back(l.cell_pos(c));
    // Must come after sites and waypoints are filled, and before the shuffle: it starts from the
    // middle entry of spawns_t, which would otherwise differ from match to match.
    lay_ways();
    Game::current().match_rng.shuffle(plan_.spawns_t);
    Game::current().match_rng.shuffle(plan_.spawns_ct);
    // After the shuffle, since the stable partition keeps the random order within the free and the
    // obstructed places.
    free_views_first(plan_.spawns_t, 'T');
    free_views_first(plan_.spawns_ct, 'C');
    spawns = plan_.spawns_t;
    spawns.insert(spawns.end(), plan_.spawns_ct.begin(), plan_.spawns_ct.end());
}

// No fighter needs to begin with a post of the net before the eyes: there are more places than soldiers.
void BombMap::free_views_first(std::vector<Vec3>& starts, char side) const {
    // [m]; cosine of the angle from the way in which the fighter looks
    constexpr float kNear = 3, kAside = 0.8f;
    const auto net = layout_.net(side);
    if (!net) return;
    // Fighters are taken to look toward the point halfway between the two sites.
    const Vec3 middle = 0.5f * (plan_.sites.at("A").center + plan_.sites.at("B").center);
    const std::vector<Vec3> posts = net->posts();
    std::ranges::stable_partition(starts, [&](Vec3 start) {
        const Vec3 look = normalise(flat(middle - start));
        return std::ranges::none_of(posts, [&](Vec3 post) {
            const Vec3 way = flat(post - start);
            // A post is in the way when it is nearer than 3 m and within about 37 degrees of the
            // look. One 2 m ahead and 1 m aside counts, as 2 > 0.8 * 2.24; one 2 m ahead and 2 m
            // aside does not, as 2 < 0.8 * 2.83.
            return glm::length(way) < kNear && glm::dot(way, look) > kAside * glm::length(way);
        });
    });
}

// Chains each route from a T start through its waypoints to the centre of the site; at remembers
// where the last leg ended. It needs at least one T start, and at() throws if a route names an
// unknown waypoint or site.
void BombMap::lay_ways() {
    const BombLayout& l = layout_;
    for (const auto& [site, routes] : plan_.routes)
        for (const auto& route : routes) {
            std::vector<Vec3>& way = ways_[site].emplace_back();
            IVec2 at = l.cell_of(plan_.spawns_t[plan_.spawns_t.size() / 2]);
            auto lead = [&](Vec3 place) {
                const IVec2 to = l.cell_of(place);
                for (IVec2 c : l.way(at, to)) way.push_back(l.cell_pos(c));
                at = to;
            };
            for (const std::string& name : route) lead(plan_.waypoints.at(name));
            lead(plan_.sites.at(site).center);
        }
}

bool BombMap::in_site(Vec3 p, char site) const {
    constexpr float kHigh = 3;  // [m]: from there on it is a roof
    return layout_.at(layout_.cell_of(p)) == site && std::abs(p.y) < kHigh;
}

std::string_view BombMap::site_at(Vec3 p) const { return in_site(p, 'A') ? "A" : in_site(p, 'B') ? "B" : ""; }

// A coroutine that keeps only a reference to builder, so the builder must outlive the sequence.
Sequence BombMap::build(MapBuilder& builder) {
    b = &builder;
    // Water is shared state, so it is reset before the steps build anything.
    Water::get() = {};
    BombArena arena(builder, layout_, [](std::string_view id) { return Assets::is_real(id); });
    BuildSteps steps(*this);
    for (const BombStep& step : BOMB_STEPS) {
        steps._step(step.share, step.text);
        // Gives up a frame between the announcement and the work, so that the text can appear
        // before a long step.
        co_await engine::frames();
        step.build(arena);
    }
    _make_minimap();
}

void BombMap::_make_minimap() {
    constexpr int kPicture = 384;  // pixels a side
    auto color_of = [](char ch) -> Color {
        switch (ch) {
            case ',': return {0.38f, 0.37f, 0.35f};
            case 'h':
            case 'u': return {0.62f, 0.6f, 0.55f};
            case '/': return {0.55f, 0.53f, 0.48f};
            case 'A': return {0.75f, 0.48f, 0.2f};
            case 'B': return {0.25f, 0.5f, 0.75f};
            case 'T': return {0.65f, 0.4f, 0.3f};
            case 'C': return {0.3f, 0.45f, 0.65f};
            case 'j': return {0.35f, 0.55f, 0.65f};
            default: break;
        }
        // Asked only after the switch, so that sites and starts keep their own colours even where
        // they count as floor.
        if (BombLayout::is_floor(ch)) return {0.5f, 0.48f, 0.44f};
        if (std::string_view("cbxkvrot").find(ch) != std::string_view::npos) return {0.3f, 0.27f, 0.22f};
        return {0.12f, 0.13f, 0.14f};
    };
    Image image(kPicture, kPicture);
    // Takes the centre of the pixel: with half = 48, pixel 0 is at -47.875 m and pixel 383 at
    // 47.875 m. Rows follow z, so the first row is the -z edge.
    auto metres = [&](int pixel) { return -half + (float(pixel) + 0.5f) * 2 * half / kPicture; };
    for (int y = 0; y < kPicture; ++y)
        for (int x = 0; x < kPicture; ++x)
            image.set(x, y, color_of(layout_.at(layout_.cell_of({metres(x), 0, metres(y)}))));
    minimap_texture = make_texture("minimapa", std::move(image), true, false);
}

}  // namespace game
