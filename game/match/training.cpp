#include "game/match/training.h"

#include <algorithm>

#include "game/core/tables/weapon_data.h"
#include "game/hud/hud.h"
#include "game/hud/pause_menu.h"
#include "game/hud/training_panel.h"
#include "game/maps/training_hall.h"
#include "game/match/target.h"
#include "game/match/weapon_pickup.h"
#include "game/player/player.h"
#include "game/weapons/grenade.h"
#include "game/weapons/hit_effects.h"
#include "game/weapons/viewmodel.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// All guns that can be bought, then the rare ones.
std::vector<std::string_view> counter_weapons() {
    std::vector<std::string_view> ids;
    auto add = [&](std::string_view id) {
        if (WeaponData::DEFS.has(id) && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    };
    for (std::string_view id : WeaponData::PRIMARIES) add(id);
    for (std::string_view id : WeaponData::SECONDARIES) add(id);
    for (std::string_view id : {"groza", "rambo", "awm_ouro"}) add(id);
    return ids;
}

}  // namespace

void Training::enter() {
    build_range();
    add_targets();
    add_weapons();
    add_player();
    Viewmodel::warm(counter_weapons());
    Grenade::warm_effects();
}

void Training::build_range() {
    MapBuilder b;
    BuiltMap map(*this, b);
    map.setup_environment();
    HitEffects::warm_effects();
    b.indoor = true;
    TrainingHall::build(b, int(counter_weapons().size()));
    map.flush();
}

void Training::add_targets() {
    constexpr float kSway = 2.5f;  // [m] those of the outer lanes stand still, the middle lane has none
    for (int distance : TrainingHall::DISTANCES) {
        for (float x : TrainingHall::LANE_XS) {
            if (x == 0) continue;
            auto target = make<Target>();
            target->move_range = std::abs(x) < 16 ? kSway : 0;
            target->set_position({x, 0, float(TrainingHall::LINE_Z) - float(distance)});
            add(std::move(target));
        }
    }
}

void Training::add_weapons() {
    std::vector<std::string_view> ids = counter_weapons();
    for (size_t i = 0; i < ids.size(); ++i) {
        auto stand = make<WeaponPickup>();
        stand->weapon_id = ids[i];
        stand->set_position(TrainingHall::stand(int(i), int(ids.size())));
        add(std::move(stand));
    }
}

void Training::add_player() {
    auto player = make<Player>();
    player->team = -1;
    player->set_position({0, 0.1f, 6});
    Player& me = add(std::move(player));
    me.weapon->give_weapon("m4a1");
    me.weapon->infinite_grenades = true;

    Layer& screen = add<Layer>(1);
    screen.add<Hud>(me).add_panel<TrainingPanel>();
    screen.add<PauseMenu>();
}

}  // namespace game
