/*
 * Moves the transport planes by one shared distance, travel_, and lets the bots aboard jump when
 * it reaches the value kept with their seat. take_off() must come before board(), since it clears
 * the seats and builds the planes that board() looks up by index. Then step() adds to the distance
 * or correct() replaces it, place() sets the planes from it, and take_jumpers() hands over the
 * bots that are due. Planes of kind "drop" come from a stock in the scene state while it lasts.
 */
#include "game/battle_royale/planes.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "engine/scene/sound.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bot.h"
#include "game/vehicles/aircraft.h"

namespace game {

namespace {

struct Hangar {
    std::vector<std::unique_ptr<Placed>> small;  // they drop supplies and bombs
};

}  // namespace

void Planes::make_ahead(int small) {
    auto& planes = Game::current().scene_state<Hangar>().small;
    for (; small > 0; --small) planes.push_back(Aircraft::make("drop"));
}

std::unique_ptr<Placed> Planes::build(std::string_view kind) {
    // Without a display a bare object is enough: it can still be placed and turned like a plane.
    if (!Graphics::has_display()) return make<Placed>();
    auto& ready = Game::current().scene_state<Hangar>().small;
    std::unique_ptr<Placed> plane;
    if (kind == "drop" && !ready.empty()) {
        plane = std::move(ready.back());
        ready.pop_back();
    } else {
        plane = Aircraft::make(kind);
    }
    auto& sound = plane->add<SoundPlayer3D>();
    sound.sound = Sfx::engine(kind);
    // The opening looks from afar at the planes that bring the players, and would be silent.
    sound.reference_distance = 40, sound.largest_distance = kind == "carga" ? 1200 : 420;
    sound.volume_db = -4;
    sound.play();
    return plane;
}

void Planes::take_off(Placed& parent, const std::vector<Flight>& flights, int mine, float half) {
    go();
    flights_ = flights;
    // Keeps the index in range: with 3 flights, 5 becomes 2. For an empty list the inner max turns
    // the upper bound of -1 into 0, as clamp needs one that is not below the lower.
    mine_ = size_t(std::clamp(mine, 0, std::max(int(flights.size()) - 1, 0)));
    travel_ = 0, length_ = Flight::length(half);
    for (const Flight& flight : flights) {
        auto plane = build("carga");
        plane->set_yaw(yaw_forward(flight.dir));
        planes_.emplace_back(&parent.add(std::move(plane)));
    }
    place();
}

void Planes::board(BotSoldier& bot, size_t plane, const DropPlan::Jump& jump) {
    bot.board_plane(*planes_[plane]);
    seats_.push_back({Ref<BotSoldier>(&bot), jump});
}

Placed* Planes::mine() const { return flying() ? planes_[mine_].get() : nullptr; }

size_t Planes::nearest(Vec3 place) const {
    const auto away = [place](const Ref<Placed>& it) { return glm::distance(it->position(), place); };
    return size_t(std::ranges::min_element(planes_, {}, away) - planes_.begin());
}

void Planes::place() {
    for (size_t i = 0; i < planes_.size(); ++i) planes_[i]->set_position(flights_[i].at(travel_));
}

void Planes::step(float dt) {
    travel_ += Flight::SPEED * dt;
    place();
}

void Planes::correct(float travel) {
    constexpr float kNear = 4;  // [m]
    // Small differences are left alone, so that the planes do not twitch: at 500 m here, 503 is
    // ignored and 505 is taken.
    if (!flying() || std::abs(travel - travel_) <= kNear) return;
    travel_ = travel;
    place();
}

std::vector<Ref<BotSoldier>> Planes::take_jumpers() {
    std::vector<Ref<BotSoldier>> jumpers;
    std::erase_if(seats_, [&](const Seat& seat) {
        // A seat is kept until its jump is due or the flight ends. Then it is removed even if the
        // bot is dead or gone, so no seat gives two jumps.
        if (travel_ < seat.jump.at && !at_end()) return false;
        if (seat.who && seat.who->alive) {
            seat.who->jump_from_plane(seat.jump.toward);
            jumpers.push_back(seat.who);
        }
        return true;
    });
    return jumpers;
}

void Planes::go() {
    for (const Ref<Placed>& plane : planes_)
        if (plane) plane->free();
    planes_.clear();
    flights_.clear();
    seats_.clear();
}

}  // namespace game
