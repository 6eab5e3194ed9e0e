#include "game/match/training.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "game/content/assets.h"
#include "game/content/loading_screen.h"
#include "game/content/warm_up.h"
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
    if (Graphics::has_display()) return run(*this, load());
    build_range();
    add_targets();
    add_weapons();
    add_player();
}

Sequence Training::load() {
    LoadingScreen& screen = LoadingScreen::create(*this, "TREINO", "CAMPO DE TREINO", "tdm");
    co_await engine::frames(2);
    screen.set_progress(0.05f, "Lendo as armas");
    for (std::string_view id : counter_weapons()) read_ahead(Assets::file(WeaponData::get_def(id).mesh));
    co_await until([] { return all_ahead_loaded(); }, 30);

    struct Step {
        float from;
        std::string_view stage;
        void (Training::*make)();
    };
    for (const Step& it : {Step{0.4f, "Montando o campo", &Training::build_range},
                           Step{0.6f, "Colocando os alvos", &Training::add_targets},
                           Step{0.65f, "Colocando as armas", &Training::add_weapons},
                           Step{0.8f, "Preparando as armas", &Training::warm_up},
                           Step{0.95f, "Entrando", &Training::add_player}}) {
        screen.set_progress(it.from, it.stage);
        co_await engine::frames(2);
        (this->*it.make)();
    }
    screen.finish();
}

void Training::warm_up() {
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
