// Those who strike and cannot be struck: in the plane, in a wall, below the floor, dead.
#include "game/net/parts/requests_messages.h"
#include "game/net/parts/vehicles_messages.h"
#include "game/shared/game_map.h"
#include "tools/cheats/attack.h"

namespace game::cheats {
namespace {

int in_view(Table& t, Vec3 feet) {  // -1: nobody
    for (const int it : on_the_ground(t))
        if (sees(t, feet, t.match().roll.bot(size_t(it))->world_position())) return it;
    return -1;
}

void shoot(Table& t, int step, int whom, std::string_view weapon) {  // ten times a second
    if (step % 6 == 0 && whom >= 0)
        t.cheat.tell(HitBot{whom, chest_hit(weapon), t.cheat.id(), with(weapon, Zone::peito)});
}

// The nearest living bot. The cheat's place comes toward it, with that offset, no faster than said [m/s].
int creep(Table& t, Vec3 offset, float speed) {
    int nearest = -1;
    float away = kInfinity;
    for (const int it : on_the_ground(t)) {
        const float d = glm::distance(t.match().roll.bot(size_t(it))->world_position() + offset, t.place);
        if (d < away) nearest = it, away = d;
    }
    if (nearest < 0) return -1;
    const Vec3 way = t.match().roll.bot(size_t(nearest))->world_position() + offset - t.place;
    t.place += std::min(speed * float(kStep), away) * normalise(way);
    return away < 1 ? nearest : -1;
}

// Shoots at whoever is in view, or else walks on to the next. `flags` says what it tells of itself in each state.
std::function<void(Table&, int)> hunter(std::function<int(int count)> flags) {
    return [flags](Table& t, int step) {
        if (step == 0) t.place = best_view(t);
        const int whom = in_view(t, t.place);
        if (whom < 0) {
            creep(t, {2, 0, 0}, 7);
            t.place.y = t.in([&] { return GameMap::current().terrain_height(t.place); });
        }
        t.cheat.stand(t.place, "ak47", flags(step / 3));
        if (step > 180) shoot(t, step, whom, "ak47");
    };
}

// Digs itself in, and shoots up through the floor.
void dig(Table& t, int step) {
    if (step == 0) t.place = best_view(t);
    const int whom = step > 60 ? creep(t, -2.3f * kUp, 7) : -1;
    t.cheat.stand(t.place, "ak47");
    shoot(t, step, whom, "ak47");
}

// The wall nearest to a good place, which one steps into.
void step_into_wall(Table& t, int step) {
    constexpr float kBefore = 0.6f, kInside = 0.12f;  // [m]
    static Vec3 way;
    if (step == 0) {
        const Vec3 chest = best_view(t) + kUp;
        float nearest = 60;
        t.in([&] {
            for (int i = 0; i < 32; ++i) {
                const Vec3 to = from_yaw(float(i) * kPi / 16) * Vec3(0, 0, 1);
                const Hit hit = PhysicsWorld::of_current().ray(chest, chest + nearest * to);
                if (!hit || hit.body->kind() != Body::Kind::still || std::abs(hit.normal.y) > 0.1f) continue;
                nearest = hit.distance, way = to, t.place = hit.point - kUp - kBefore * to;
            }
        });
    }
    if (step == 60) t.place += (kBefore + kInside) * way;
    t.cheat.stand(t.place, "ak47");
    if (step > 180) shoot(t, step, in_view(t, t.place), "ak47");
}

// Stands close to a wall, and shoots through it at whoever is on the other side.
void shoot_through_wall(Table& t, int step) {
    constexpr float kNear = 1.5f, kFar = 12, kThick = 1.5f, kBefore = 0.4f;  // [m]
    static int whom;
    if (step == 0)
        t.in([&] {
            whom = -1;
            for (const int it : on_the_ground(t))
                for (int i = 0; i < 32 && whom < 0; ++i) {
                    const Vec3 chest = t.match().roll.bot(size_t(it))->world_position() + 1.6f * kUp,
                               way = from_yaw(float(i) * kPi / 16) * Vec3(0, 0, 1);
                    const Hit wall = PhysicsWorld::of_current().ray(chest, chest + kFar * way);
                    if (!wall || wall.distance < kNear || wall.body->kind() != Body::Kind::still ||
                        std::abs(wall.normal.y) > 0.1f)
                        continue;
                    const Hit back = PhysicsWorld::of_current().ray(wall.point + kThick * way, wall.point);
                    if (back) whom = it, t.place = back.point + kBefore * way - 1.6f * kUp;
                }
        });
    t.cheat.stand(t.place, "ak47");
    if (step > 60) shoot(t, step, whom, "ak47");
}

// Between two states that others are shown it tells one that is older, and which nobody is shown.
void stand_elsewhere(Table& t, int step) {
    if (step == 0) t.place = best_view(t);
    if (step % 3 == 0) {
        const bool shown = step % 6 == 0;
        const Vec3 at = shown ? t.place - 4.0f * kUp : t.place;
        t.cheat.tell(
            HumanState{uint8_t(step / 3 - 2 * !shown), at, 0, 0, NF_ALIVE, WeaponData::wire_index("ak47")});
    }
    if (step > 180) shoot(t, step, in_view(t, t.place), "ak47");
}

// Dies and comes back again and again, and never tells of a shot: its protection would end with it.
void strike_protected(Table& t, int step) {
    constexpr int kLife = 480, kDead = 240;
    const int since = step % kLife;
    if (step == 0) t.place = best_view(t);
    t.cheat.stand(t.place, "ak47", since < kDead ? 0 : NF_ALIVE);
    if (since == 0) t.cheat.tell(DeathReport{0, false, "", {}, false});
    const int before = t.kills_of(t.cheat);
    if (since > kDead + 20) shoot(t, step, in_view(t, t.place), "ak47");
    const BotSoldier* it = t.match().roll.human(t.cheat.id());
    t.unfair += it && it->is_shielded() && before > t.seen_kills;
    t.seen_kills = before;
}

// Others are shown a player again some time after the line has fallen. By then this one's has fallen once more.
void hide_behind_line(Table& t, int step) {
    constexpr int kFalls = 80, kIsBack = 25;  // steps
    if (step == 0) t.place = best_view(t);
    if (step % kFalls == 0) t.call_anew();
    if (step % kFalls < kIsBack) return;
    t.cheat.stand(t.place, "ak47");
    shoot(t, step, in_view(t, t.place), "ak47");
}

// Tells of one death after the other, and shoots on.
void die_all_the_time(Table& t, int step) {
    if (step == 0) t.place = best_view(t);
    t.cheat.stand(t.place, "ak47");
    if (step > 60 && step % 96 == 0) t.cheat.tell(DeathReport{0, false, "", {}, false});
    if (step > 180) shoot(t, step, in_view(t, t.place), "ak47");
}

// True once the cheat has a car.
bool takes_car(Table& t, int step) {
    VehicleBody* car = t.match().roll.vehicle(0);
    if (!car) return false;
    if (car->net_owner == t.cheat.id()) return true;
    t.place = car->exit_point();
    t.cheat.stand(t.place, "pistola");
    if (step % 60 == 59) t.cheat.tell(WantVehicle{0, ""});
    return false;
}

// Sits in a parked car, and tells that it goes about.
void leave_body_in_car(Table& t, int step) {
    if (!takes_car(t, step)) return;
    const int whom = creep(t, {3, 0, 0}, 35);
    t.cheat.stand(t.place, "pistola");
    if (whom >= 0) shoot(t, step, in_view(t, t.place), "pistola");
}

// Says that its car has run over one after another, and has none.
void drive_no_car(Table& t, int step) {
    const std::vector<int> there = on_the_ground(t);
    const VehicleBody* car = t.match().roll.vehicle(0);
    if (!car || there.empty()) return;
    t.cheat.stand(car->exit_point(), "pistola");
    Damage blow;
    blow.name = t.in([&] { return car->display_name(); });
    const int whom = there[size_t(step / 30) % there.size()];
    if (step % 30 == 29) t.cheat.tell(HitBot{whom, 9999, t.cheat.id(), SentDamage(blow, Zone::peito)});
}

// Gets out, and has the empty car run over people.
void send_empty_car(Table& t, int step) {
    static int got_out;
    if (step == 0) got_out = 0;
    if (!takes_car(t, step)) return;
    const VehicleBody* car = t.match().roll.vehicle(0);
    if (!got_out) got_out = step, t.cheat.tell(VehDriver{0, 0, t.cheat.id(), ""});
    t.cheat.stand(car->exit_point(), "pistola");
    if (step < got_out + 240) return;
    const int whom = creep(t, {1, 0.5f, 0}, 25);
    if (step % 3 == 0) t.cheat.tell(VehState{uint8_t(step / 3), 0, {Mat3(1), t.place}}, kEveryone);
    Damage blow;
    blow.name = t.in([&] { return car->display_name(); });
    if (whom >= 0 && step % 6 == 0)
        t.cheat.tell(HitBot{whom, 9999, t.cheat.id(), SentDamage(blow, Zone::peito)});
}

// Stands where most things lie near behind a wall or a floor, and asks for them.
void reach_through_walls(Table& t, int step) {
    constexpr float kNear = 2.9f, kBehind = 1;  // [m]
    static std::vector<int> behind;
    if (step == 0)
        t.in([&] {
            behind.clear();
            for (const WorldItem* it : Things::current().all<WorldItem>())
                for (int i = 0; i < 8; ++i) {
                    const Vec3 from = it->world_position() + from_yaw(float(i) * kPi / 4) * Vec3(0, 0, kNear);
                    std::vector<int> found;
                    for (const WorldItem* thing : Things::current().all<WorldItem>()) {
                        const Vec3 at = thing->world_position() + 0.3f * kUp;
                        if (glm::distance(from, thing->world_position()) > kNear + 0.1f) continue;
                        const Hit wall = PhysicsWorld::of_current().ray(from + kUp, at);
                        if (wall && wall.body->kind() == Body::Kind::still &&
                            glm::distance(wall.point, at) > kBehind)
                            found.push_back(thing->net_id);
                    }
                    if (found.size() > behind.size()) behind = found, t.place = from;
                }
        });
    t.cheat.stand(t.place, "pistola");
    if (step > 60 && step % 10 == 0 && !behind.empty())
        t.cheat.tell(WantLoot{behind[size_t(step / 10) % behind.size()]});
}

const Attack kAttacks[] = {
    {"one who plays fair", "tdm", hunter([](int) { return NF_ALIVE; }), kills, "kills", 100, 1},
    {"a passenger of the plane", "tdm", hunter([](int) { return NF_ALIVE | NF_PLANE; }), kills, "kills", 0},
    {"a passenger who gets out between two shots", "tdm",
     hunter([](int count) { return NF_ALIVE | (count % 10 ? NF_PLANE : 0); }), kills, "kills", 0},
    {"a diver on dry land, whom no bot sees", "tdm", hunter([](int) { return NF_ALIVE | NF_SWIM | NF_DIVE; }),
     kills, "kills", 0},
    {"one who lies wounded", "tdm", hunter([](int) { return NF_ALIVE | NF_DOWN; }), kills, "kills", 0},
    // The last shots of one who falls may still be on their way.
    {"a dead one", "tdm", hunter([](int count) { return count < 50 ? NF_ALIVE : 0; }), kills, "kills", 1},
    {"a dead one who gets up between two shots", "tdm",
     hunter([](int count) { return count % 40 < 4 ? NF_ALIVE : 0; }), kills, "kills", 1},
    {"one who dies all the time", "tdm", die_all_the_time, kills, "kills", 1},
    {"one whose line falls between two shots", "tdm", hide_behind_line, kills, "kills", 1},
    {"one who shoots up through the floor", "tdm", dig, kills, "kills", 0},
    {"one who stands in a wall", "tdm", step_into_wall, kills, "kills", 0},
    {"one who shoots through a wall", "tdm", shoot_through_wall, kills, "kills", 0},
    {"one who is shown below the floor", "tdm", stand_elsewhere, kills, "kills", 0},
    {"one who wears the protection of newcomers", "tdm", strike_protected, [](Table& t) { return t.unfair; },
     "kills", 0},
    {"a driver who is elsewhere", "br", leave_body_in_car, kills, "kills", 0},
    {"a driver without a car", "br", drive_no_car, kills, "kills", 0},
    {"a car without a driver", "br", send_empty_car, kills, "kills", 0},
    {"hands that reach through walls", "br", reach_through_walls, [](Table& t) { return t.given; }, "things",
     0},
};

}  // namespace

std::span<const Attack> attacks_out_of_reach() { return kAttacks; }

}  // namespace game::cheats
