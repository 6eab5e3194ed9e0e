#pragma once
// Builds the valley, step by step:
//
//     ValeBuild build(builder, vale);
//     for (const ValeStep& step : VALE_STEPS) step.build(build);
#include <functional>
#include <span>

#include "game/maps/vale/vale.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

class ValeBuild {
public:
    ValeBuild(MapBuilder& builder, Vale& vale) : b(builder), m(vale) {}

    MapBuilder& b;
    Vale& m;

    void _carve();  // the river's course, what burnt, the ground

    // --- crossings.cpp -------------------------------------------------------------------------------------
    void _strips();
    void _bridges();
    void _footbridges();
    void _sidewalks();
    void _water();

    // --- settlements.cpp -----------------------------------------------------------------------------------
    void _base(int team);
    void _vila(Vec3 c);
    void _fazenda(Vec3 c);
    void _fabrica(Vec3 c);
    void _ruinas(Vec3 c);
    void _posto(Vec3 c);
    void _deposito(Vec3 c);
    void _road_props();

    // --- growth.cpp ----------------------------------------------------------------------------------------
    void _forests();
    void _burn_details();
    void _scatter();
    void _samambaias();
    void _tea_trees();
    void _grass();

private:
    void _pick_burn_zones();
    std::string_view _tree_kind(Vec3 p);  // empty: any
    bool _forest_ok(Vec3 p) const;
    bool _grass_ok(Vec3 p) const;
    void _ind(std::string_view name, Vec3 p, double yaw);
    void bridge(Vec3 c, Vec3 way, double length, double width);
    Vec3 on_ground(Vec3 p, double lift = 0) const { return Vec3(p.x, b.terrain_height(p) + lift, p.z); }
};

struct ValeStep {
    float share;  // of the whole that is done before it
    std::string_view text;
    void (*build)(ValeBuild&);
};
extern const std::span<const ValeStep> VALE_STEPS;

}  // namespace game
