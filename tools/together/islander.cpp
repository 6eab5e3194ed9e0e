#include "tools/together/islander.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/printf_text.h"
#include "game/loot/chest.h"
#include "game/loot/kit.h"
#include "game/player/player.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"

namespace game {

// His diary, for who reads along.
void Islander::note(std::string_view what) {
    if (std::exchange(noted_, what) == what || what.empty()) return;
    std::printf("%6.0f s  %.*s\n", double(Mode::current().match_time), int(what.size()), what.data());
}

void Islander::note_news(const Player& me) {
    if (me.is_skydiving()) return note(me.sky_state == SkyState::PLANE ? "in the plane" : "in the air");
    if (!me.alive) return note("dead");
    if (enemy()) return note("sees " + enemy()->display_name);
    const auto& gun = me.weapon->slots[0];
    note(printf_text("on foot, %s, %d kills", gun ? gun->id : "no gun", me.kills));
}

void Islander::step(float dt) {
    auto* me = dynamic_cast<Player*>(Fighter::local());
    const bool plays = me && Mode::present() && Mode::current().state == Mode::State::PLAYING && !resting;
    if (plays) note_news(*me);
    if (plays && me->alive && me->is_skydiving()) return come_down(*me, dt);
    Pilot::step(dt);
    if (plays && me->alive) tend(*me, dt);
}

void Islander::come_down(Player& me, float dt) {
    constexpr float kOver = 130, kTown = 20;  // [m]
    hold("jump", false);
    if (me.sky_state == SkyState::PLANE) {
        for (const MapPlace& place : GameMap::current().all_places()) {
            if (place.r < kTown || flat_distance(place.pos, me.feet()) > kOver) continue;
            if (!passed_.insert(place.name).second || passes-- > 0) continue;
            land_at_ = place.pos;
            return hold("jump", true);
        }
        return;
    }
    if (!somewhere(land_at_)) land_at_ = Mode::current().zone_pos();
    land_at_.y = GameMap::current().terrain_height(land_at_);
    const float away = flat_distance(land_at_, me.feet());
    if (away > 15) face(me, land_at_, dt / 3);
    hold("move_forward", away > 8);
}

Placed* Islander::nearest_thing(const Player& me) {
    constexpr float kReach = 60, kTried = 2;  // [m]
    const auto& guns = me.weapon->slots;
    const bool armed =
        std::ranges::any_of(guns, [](const auto& it) { return it && WeaponData::get_def(it->id).slot == 0; });
    Placed* best = nullptr;
    float least = kReach;
    auto look_at = [&](Placed& it, float factor) {
        const Vec3 there = it.world_position();
        const float away = glm::distance(there, me.feet()) * factor;
        if (away < least &&
            std::ranges::none_of(tried_, [&](Vec3 p) { return glm::distance(p, there) < kTried; }))
            best = &it, least = away;
    };
    for (Chest* chest : Chest::closed())
        if (!chest->falling()) look_at(*chest, 1);
    for (WorldItem* it : WorldItems::current().near(me.feet(), kReach)) {
        const bool gun = it->item.type == "weapon";
        const bool wanted = gun ? !armed && WeaponData::get_def(it->item.id).slot == 0 : !it->item.largado;
        if (wanted && kit::can_take(me, it->item)) look_at(*it, gun ? 0.5f : 1.5f);
    }
    return best;
}

Vec3 Islander::choose_goal(const Player& me) {
    const Mode& mode = Mode::current();
    Placed* thing = mode.is_clear_of_fire(me.feet()) ? nearest_thing(me) : nullptr;
    if (!thing) return Pilot::choose_goal(me);
    tried_.push_back(thing->world_position());
    return thing->world_position();
}

bool Islander::takes_what_is_offered() const {
    const std::string& text = HudCalls::current().interact_text;
    return text.starts_with("[") && text.find("Trocar") == std::string::npos;
}

void Islander::tend(const Player& me, float dt) {
    constexpr float kCalm = 3, kHurt = 70;
    calm_ = enemy() ? 0 : calm_ + dt;
    const bool rests = calm_ > kCalm && !me.is_healing();
    hold("heal", rests && me.health < kHurt && me.bandages() > 0);
    hold("plate", rests && me.health >= kHurt && me.armor < 50 && me.plates() > 0);
}

}  // namespace game
