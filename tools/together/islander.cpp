/*
 * Plays a match by itself: it lands in a town, gathers things, goes after enemies and binds its
 * wounds. In the air, step lets come_down steer in place of Pilot::step; on the ground Pilot::step
 * goes first, then tend and look_at_map. What look_at_map finds it leaves in shot_at_, which
 * choose_goal reads. Former goals and searched places are remembered, so that the pilot moves on
 * and does not go back to them.
 */
#include "tools/together/islander.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/printf_text.h"
#include "game/hud/minimap.h"
#include "game/loot/chest.h"
#include "game/loot/kit.h"
#include "game/loot/reach.h"
#include "game/player/player.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"
#include "game/wildlife/bear.h"

namespace game {

// The pilot's diary, for people who read along.
void Islander::note(std::string_view what) {
    // Prints only what is new. An empty note prints nothing but is remembered, so the same words
    // may be printed again after it.
    if (std::exchange(noted_, what) == what || what.empty()) return;
    std::printf("%6.0f s  %.*s\n", double(Mode::current().match_time), int(what.size()), what.data());
}

void Islander::note_news(const Player& me) {
    if (me.is_skydiving()) return note(me.sky_state == SkyState::PLANE ? "in the plane" : "in the air");
    if (!me.alive) return note("dead");
    if (enemy()) return note("sees " + enemy()->display_name);
    std::string guns;
    for (const auto& it : me.weapon->slots) guns += it ? " " + it->id : "";
    const char* where = me.vehicle ? "drives" : me.swimming ? "swims" : me.downed ? "down" : "on foot";
    note(printf_text("%s,%s, %d kills", where, guns.empty() ? " no gun" : guns, me.kills));
}

void Islander::note_halts() {
    const std::vector<Trail::Halt>& halts = trail().halts;
    for (; halts_ < halts.size(); ++halts_) {
        const auto& [time, at, to] = halts[halts_];
        std::printf("%6.0f s  got nowhere for %.0f s at %.1f %.1f %.1f, toward %.1f %.1f %.1f\n",
                    double(Mode::current().match_time), double(time), double(at.x), double(at.y),
                    double(at.z), double(to.x), double(to.y), double(to.z));
    }
}

void Islander::step(float dt) {
    auto* me = dynamic_cast<Player*>(Fighter::local());
    const bool plays = me && Mode::present() && Mode::current().state == Mode::State::PLAYING && !resting;
    if (plays && keeps_diary) note_news(*me), note_halts();
    if (plays && me->alive && me->is_skydiving()) return come_down(*me, dt);
    land_at_ = kNowhere;  // whoever comes back lands elsewhere
    Pilot::step(dt);
    if (plays && me->alive) tend(*me, dt), look_at_map(*me, dt);
}

void Islander::come_down(Player& me, float dt) {
    constexpr float kOver = 130, kTown = 20;  // [m]
    // Let go first in each turn, so that the jump below is a fresh press and not a key still held.
    hold("jump", false);
    if (me.sky_state == SkyState::PLANE) {
        for (const MapPlace& place : GameMap::current().all_places()) {
            if (place.r < kTown || flat_distance(place.pos, me.feet()) > kOver) continue;
            // A place counts once, by its name, and passes says how many to fly over: at 2, the
            // third one is where it jumps.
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

constexpr float kOffLairs = 10;  // [m] more than a bear needs to wake

Placed* Islander::nearest_thing(const Player& me) {
    constexpr float kReach = 60, kTried = 2;  // [m]
    const bool armed = is_armed(me);
    Placed* best = nullptr;
    float least = kReach;
    // Distance is weighed: at 40 m a gun counts as 20 and comes first, a chest as 40, another item
    // as 60, which is out of reach. Places within 2 m of an earlier goal are skipped, or the pilot
    // could try forever for what it cannot get.
    auto look_at = [&](Placed& it, float factor) {
        const Vec3 there = it.world_position();
        const float away = glm::distance(there, me.feet()) * factor;
        if (away < least && !Bear::wakes_at(there, kOffLairs) &&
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

// With a rifle for which the pilot has rounds.
bool Islander::is_armed(const Player& me) {
    // A rifle without rounds counts as none, so nearest_thing goes on looking for a gun.
    return std::ranges::any_of(me.weapon->slots, [&](const std::optional<GunSlot>& it) {
        return it && WeaponData::get_def(it->id).slot == 0 &&
               (it->ammo > 0 || me.weapon->inv.count(Inventory::ammo_id(it->id)) > 0);
    });
}

// After things, then after enemies whom the map shows, and through one place after another.
Vec3 Islander::choose_goal(const Player& me) {
    const Mode& mode = Mode::current();
    const Vec3 here = me.feet();
    Placed* thing = mode.is_clear_of_fire(here) ? nearest_thing(me) : nullptr;
    // Noted when chosen, not when reached, so it is not chosen a second time.
    if (thing) tried_.push_back(thing->world_position());
    if (thing) return thing->world_position();
    if (!mode.is_safe(here)) return Pilot::choose_goal(me);
    // Once within 10 m of the spot, the pilot goes on to the places below instead of standing
    // there.
    if (somewhere(shot_at_) && flat_distance(shot_at_, here) > 10) return shot_at_;
    std::optional<Vec3> nearest;
    for (const MapPlace& place : GameMap::current().all_places()) {
        constexpr float kSeen = 20;  // [m]
        const float away = flat_distance(place.pos, here);
        // Marked when the pilot comes within 20 m, even on the way to another goal; the nearest
        // place not yet marked is next.
        if (away < kSeen) searched_.insert(place.pos.x);
        if (searched_.contains(place.pos.x) || !mode.is_safe(place.pos) ||
            Bear::wakes_at(place.pos, kOffLairs))
            continue;
        if (!nearest || away < flat_distance(*nearest, here)) nearest = place.pos;
    }
    return nearest ? Navigation::current().nav_closest(*nearest) : Pilot::choose_goal(me);
}

// The map shows for a moment who fires.
void Islander::look_at_map(const Player& me, float dt) {
    constexpr float kFar = 250, kForgets = 25;  // [m, s]
    if ((shot_since_ += dt) > kForgets) shot_at_ = kNowhere;
    // An enemy in sight sets the spot first; a shooter within 250 m then replaces it, but only
    // while the pilot is armed and the spot is safe.
    if (enemy()) shot_at_ = enemy()->world_position(), shot_since_ = 0;
    MapPeople people;
    fill(people, me);
    float nearest = kFar;
    for (const Vec3 it : people.shooters) {
        const float away = glm::distance(it, me.feet());
        if (away < nearest && is_armed(me) && Mode::current().is_safe(it))
            nearest = away, shot_at_ = it, shot_since_ = 0;
    }
}

// Doors, chests and things; the pilot drives no cars, and shuts only the door that stands open in its way.
bool Islander::takes_what_is_offered() const {
    constexpr float kBlocked = 1;  // [s]
    // The words below must be those of the HUD text, since the choice rests on how it begins; an
    // offer not named there is refused.
    const std::string& text = HudCalls::current().interact_text;
    if (text.starts_with("[F] Fechar")) return trail().waits() > kBlocked;
    const auto* me = dynamic_cast<const Player*>(Fighter::local());
    const auto* thing = me ? dynamic_cast<const WorldItem*>(nearest_interactable(*me)) : nullptr;
    if (thing && thing->item.type == "weapon" && text.starts_with("[F] Trocar"))
        return !is_armed(*me) && WeaponData::get_def(thing->item.id).slot == 0;
    return std::ranges::any_of(
        std::initializer_list<std::string_view>{"[F] Abrir", "[F] Pegar", "[F] Colocar"},
        [&](std::string_view it) { return text.starts_with(it); });
}

// Nobody binds wounds while running.
void Islander::tend(const Player& me, float dt) {
    constexpr float kCalm = 3, kHurt = 70;
    // An enemy sets it back to 0, so more than 3 s without one must pass before any care begins.
    calm_ = enemy() ? 0 : calm_ + dt;
    const bool rests = calm_ > kCalm && !me.is_healing();
    const bool heals = rests && me.health < kHurt && me.bandages() > 0;
    // Never together with the heal: at 60 health and 30 armor it first heals, and from 70 health
    // on it puts on a plate.
    const bool plates = rests && me.health >= kHurt && me.armor < 50 && me.plates() > 0;
    sprints = !heals && !plates && !me.is_healing();
    // Turns over in every step, so the key goes down and up and every second step is a new press.
    press_ = !press_;
    hold("heal", heals && press_);
    hold("plate", plates && press_);
}

}  // namespace game
