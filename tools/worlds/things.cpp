/*
 * Sets the props named in PROPS, or a default list, in a row along x on a paved yard, and passes
 * over names that the catalogue lacks.
 */
#include <cstdlib>
#include <sstream>

#include "game/core/tables/props.h"
#include "game/worldkit/builder/props.h"
#include "tools/worlds/world.h"

using namespace game;

WORLD("things", "Houses of the catalogue that one enters, on a yard; PROPS=\"barracao sofa\" shows others",
      77) {
    const char* wanted = std::getenv("PROPS");
    std::istringstream names(wanted ? wanted
                                    : "barracao casa_interior1 casa_americana militar_baixo celeiro_madeira "
                                      "militar_controle militar_hq casa_velha galpao_industrial");
    b.box({0, -0.5f, 0}, {300, 1, 300}, MapBuilder::PAVING);
    float x = 0;  // the first one stands in the middle
    for (std::string name; names >> name;) {
        // A model file is placed at the current x, which moves on only if the name is also in the
        // catalogue.
        if (name.ends_with(".glb")) b.scenery.push_back({name, {Mat3(1), Vec3(x, 0, 0)}});
        const Prop* row = Prop::find(name);
        if (!row) continue;
        const float width = b.prop_box(row->id).size().x;
        // From here on x is the near edge of the next prop. After a first one 6 m wide it is 3 + 1
        // + 1 = 5, so one 4 m wide stands at 7 and leaves a gap of 2 m.
        if (x > 0) x += width / 2;
        prop(b, row->id, {x, 0, 0}, 0);
        x += width / 2 + 1 + width / 6;
    }
    stage("props");
}
