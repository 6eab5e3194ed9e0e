#pragma once
// A yard with a floor, a mode that only takes notes, and bots in it.
#include <gtest/gtest.h>

#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/mode.h"

namespace game {

class Yard : public testing::Test {
protected:
    struct Notes : Mode {
        Vec3 goal = kNowhere;
        struct Kill {
            Object* killer;
            Fighter* victim;
            bool headshot;
        };
        std::vector<Kill> kills;
        float people2 = 0;  // [m²] to the nearest person
        void on_kill(Object* killer, Fighter& victim, bool headshot, std::string_view) override {
            EXPECT_FALSE(victim.alive);
            kills.push_back({killer, &victim, headshot});
        }
        int asked = 0;  // where to go
        ObjectiveSpot get_objective_spot(const Fighter&) override { return ++asked, ObjectiveSpot{goal}; }
        Vec3 zone_pos() const override { return goal; }
        float nearest_human_dist2(Vec3) const override { return people2; }
    };

    Game game;
    Game::Use use{game};
    Notes mode;

    Yard() {
        mode.make_current();
        wall({400, 1, 400}, {0, -0.5f, 0});
    }
    StaticBody& wall(Vec3 size, Vec3 center) {
        StaticBody& body = game.root().add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(center);
        return body;
    }
    Bot& put(int team, Vec3 place, float yaw = 0, std::string_view weapon = "ak47") {
        auto made = make<Bot>();
        made->team = team;
        made->weapon_id = weapon;
        made->set_level(1);
        made->skill = 0.5f;
        made->set_position(place);
        made->set_rotation({0, yaw, 0});
        Bot& bot = game.root().add(std::move(made));
        mode.combatants.emplace_back(&bot);
        return bot;
    }
    static Damage bullet(Zone zone = Zone::peito) {
        Damage damage = damage_of(WeaponData::get_def("ak47"));
        damage.force_zone = zone;
        return damage;
    }
};

}  // namespace game
