// Each named place as a world of its own, on a meadow or on the ground that it is made for. To look at one:
//
//     EYE=40,2,30 AT=0,6,0 WEATHER=noite snapshot world_cidade out.png
#include "game/maps/places/places.h"

#include "game/maps/places/castle.h"
#include "game/maps/places/favela_ground.h"
#include "game/worldkit/builder/terrain.h"
#include "tools/worlds/world.h"

namespace {

using namespace game;

struct Ground {
    double half = 120, step = 3;              // [m]
    std::function<double(Vec3)> height = {};  // none: flat
};

void build_place(MapBuilder& b, const WorldStage& stage, std::string_view kind, Vec3 c, double r,
                 const Ground& ground = {}, const Land& land = {}) {
    terrain(
        b, ground.half, ground.step, ground.half - ground.step,
        ground.height ? ground.height : [](Vec3) { return 0.0; },
        [](Vec3, Vec3 normal) {
            return Color{clamp01((0.96f - normal.y) * 6), 0.2f, 0, 1};
        });
    stage("ground");
    Found found;
    Places(b, land, found).build(kind, c, r);
    stage(kind);
}

}  // namespace

WORLD("cidade", "A city of nine blocks", 20261019) { build_place(b, stage, "cidade", Vec3(0), 78); }
WORLD("destruida", "A city in ruins", 20261019) { build_place(b, stage, "destruida", Vec3(0), 60); }
WORLD("favela", "The favela on its terraces", 20261019) {
    build_place(b, stage, "favela", Vec3(0), 105,
                {.half = 150, .step = 1.7, .height = [](Vec3 p) {
                     return favela_ground(p, Vec3(0), 18 * smoothstep(-90.0, 90.0, double(p.z)));
                 }});
}
WORLD("estadio", "The stadium", 20261019) { build_place(b, stage, "estadio", Vec3(0), 58, {.half = 150}); }
WORLD("castelo", "The castle on its hill", 20261019) {
    build_place(b, stage, "castelo", Vec3(0), 30, {.half = 120, .step = 2, .height = castle_hill});
}
