#include "game/net/parts/vehicles_part.h"

#include "game/core/career/battle_pass.h"
#include "game/shared/makers.h"
#include "game/vehicles/vehicle.h"

namespace game {

using Stands = Referee::Stands;

void VehiclesPart::enter() {
    take<VehState>([this](const VehState& it, int from) {
        VehicleBody* car = match.roll.vehicle(it.vehicle);
        if (!car || car->net_owner != from) return;
        if (is_host())
            match.referee.saw(Referee::VEHICLES - it.vehicle,
                              {it.place.origin, car->driver ? Stands::open : Stands::covered});
        car->net_push(match.date(from, it.count), it.place);
    });
    take<WantVehicle>([this](const WantVehicle& it, int from) { grant(it, from); });
    take<VehDriver>([this](const VehDriver& it, int from) { take_driver(it, from); });
    take<VehDent>([this](const VehDent& it, int from) {
        VehicleBody* car = match.roll.vehicle(it.vehicle);
        if (car && car->net_owner == from) car->dent(it.at, it.strength);
    });
    take<VehHit>([this](const VehHit& it, int from) { take_hit(it, from); });
    take<VehLights>([this](const VehLights& it, int from) {
        VehicleBody* car = match.roll.vehicle(it.vehicle);
        if (car && (from == kHost || car->net_owner == from)) repeat([&] { car->set_lights(it.on); });
    });
    take<VehHealth>([this](const VehHealth& it, int) {
        if (VehicleBody* car = match.roll.vehicle(it.vehicle); car && car->alive) car->health = it.health;
    });
    take<VehBoom>([this](const VehBoom& it, int) {
        VehicleBody* car = match.roll.vehicle(it.vehicle);
        if (!car || !car->alive) return;
        car->health = 0;
        if (auto* real = dynamic_cast<Vehicle*>(car)) real->last_attacker = match.roll.node_of(it.by);
        repeat([&] { car->_destroy(); });
    });
}

void VehiclesPart::match_loads() {
    told_at_rest_.clear();
    told_health_.clear();
    drove_.clear();
    Events& events = Events::current();
    tell_surely(events.driver_changed, [this](const DriverChange& it) { tell_driver(it); });
    tell_surely(events.dented, [this](const Dent& it) {
        if (it.vehicle.net_id >= 0 && it.vehicle.net_owner == net().my_id())
            send(VehDent{it.vehicle.net_id, it.at, std::clamp(it.strength, 0.0f, 1.0f)});
    });
    tell_surely(events.lights_switched, [this](const VehicleBody& car) {
        if (car.net_id >= 0) send(VehLights{car.net_id, car.lights_on});
    });
    tell(events.vehicle_destroyed, [this](const VehicleBody& car) {
        const auto* real = dynamic_cast<const Vehicle*>(&car);
        if (real && car.net_id >= 0 && is_host())
            send(VehBoom{car.net_id, match.roll.code_of(real->last_attacker.get())});
    });
}

// --- all of them -------------------------------------------------------------------------------------------

void VehiclesPart::number_all() {
    if (!match.roll.vehicles.empty()) return;
    for (VehicleBody* car : VehicleBody::all()) {
        car->net_id = int(match.roll.vehicles.size());
        match.roll.vehicles.emplace_back(car);
    }
}

void VehiclesPart::write(WorldData& world, int) {
    number_all();
    for (const Ref<VehicleBody>& car : match.roll.vehicles) {
        WorldData::Vehicle& it = world.vehicles.emplace_back();
        if (!car) continue;
        it = {car->kind,
              car->world(),
              car->paint_color,
              car->net_owner,
              match.roll.code_of(car->driver.get()),
              car->alive,
              std::max(car->health, 0.0f)};
        it.place.basis = orthonormalised(it.place.basis);
    }
}

void VehiclesPart::apply(const WorldData& world) {
    for (size_t i = 0; i < world.vehicles.size(); ++i) {
        const WorldData::Vehicle& it = world.vehicles[i];
        if (i >= match.roll.vehicles.size()) {
            Ref<VehicleBody>& made = match.roll.vehicles.emplace_back();
            if (it.kind.empty()) continue;
            auto car = Makers::current().vehicle(it.kind);
            car->paint_color = it.paint;
            car->net_id = int(i);
            made = &game().scene()->add(std::move(car));
        }
        VehicleBody* car = match.roll.vehicle(int(i));
        if (!car) continue;
        if (it.alive && car->alive) car->health = it.health;
        const bool drives = car->driver && car->driver == Fighter::local();
        // The host gives the car back to a player who returns.
        if (drives && it.driver == 0 && it.alive) continue;
        repeat([&] {
            if (car->net_owner != it.owner || car->net_owner != net().my_id()) {
                car->set_net_owner(it.owner);
                car->set_world(it.place);
                car->snap();
            }
            if (match.roll.code_of(car->driver.get()) != it.driver)
                seat(*car, {int(i), it.driver, it.owner, ""});
            if (!it.alive && car->alive) car->health = 0, car->_destroy();
        });
    }
}

void VehiclesPart::send_states(int64_t number) {
    if (is_host()) number_all(), give_back(), tell_health();
    told_at_rest_.resize(match.roll.vehicles.size(), AT_REST);
    for (size_t i = 0; i < match.roll.vehicles.size(); ++i) {
        const VehicleBody* car = match.roll.vehicles[i].get();
        if (!car || car->net_owner != net().my_id()) continue;
        int& rests = told_at_rest_[i];
        rests = car->frozen() ? rests + 1 : 0;
        if (rests <= AT_REST)
            send(VehState{
                uint8_t(number), int(i), {orthonormalised(car->world().basis), car->world().origin}});
        else
            rests = AT_REST;
    }
}

// --- who drives --------------------------------------------------------------------------------------------

void VehiclesPart::tell_driver(const DriverChange& change) {
    VehicleBody& car = change.vehicle;
    const Fighter* who = change.now ? change.now : change.before;
    if (car.net_id < 0 || !who || !net().owns(*who)) return;
    const int me = net().my_id();
    std::string paint;
    if (change.now && is_host()) {
        repeat([&] { car.set_net_owner(me); });
        if (change.now == Fighter::local()) paint = BattlePass::vehicle_paint(car.kind);
        if (!paint.empty()) car.paint_skin(paint);
    }
    // A client only tells that it got out: the host has told everybody that it got in.
    if (!change.now || is_host()) send(VehDriver{car.net_id, match.roll.code_of(change.now), me, paint});
}

void VehiclesPart::grant(const WantVehicle& it, int from) {
    VehicleBody* car = match.roll.vehicle(it.vehicle);
    BotSoldier* who = match.roll.human(from);
    if (!car || !who || !car->may_board(*who) || !match.referee.may_act(from)) return;
    // [m] to the car; [m] that the player may be closer than it looks here
    constexpr float kReach = 3, kAhead = 2;
    const Vec3 way = glm::abs(car->world().inverse()(who->world_position())) - car->fit.box / 2.0f;
    if (glm::length(glm::max(way, Vec3(0))) > kReach + kAhead) return;
    const VehDriver granted{it.vehicle, from, from, it.paint};
    send(granted);
    seat(*car, granted);
}

void VehiclesPart::take_driver(const VehDriver& it, int from) {
    VehicleBody* car = match.roll.vehicle(it.vehicle);
    if (!car) return;
    const bool gets_out = it.driver == 0 && it.owner == from && car->net_owner == from;
    if (from == kHost || gets_out) seat(*car, it);
}

void VehiclesPart::seat(VehicleBody& car, const VehDriver& it) {
    Fighter* now = match.roll.node_of(it.driver);
    bool refuses = false;
    repeat([&] {
        if (car.net_owner != it.owner) car.set_net_owner(it.owner);
        if (!it.paint.empty()) car.paint_skin(it.paint);
        if (const Ref<Fighter> before = car.driver; before && before != now) {
            before->exit_vehicle(true);
            if (car.driver) car.set_driver(nullptr);
        }
        if (!now || car.driver == now) return;
        if (now == Fighter::local()) {
            refuses = car.reserved_by != now || !now->enter_vehicle(car);
            car.reserved_by = nullptr;
        } else if (auto* replica = dynamic_cast<Replica*>(now)) {
            replica->puppet_enter_vehicle(car);
            car.set_driver(now);
        }
    });
    // The player died on the way, drives already, or got out while the line was down.
    if (refuses) send(VehDriver{it.vehicle, 0, net().my_id(), ""});
}

void VehiclesPart::renumber(int before, int now) {
    for (const Ref<VehicleBody>& car : match.roll.vehicles)
        if (car && car->net_owner == before) car->net_owner = now;
    if (auto seat = drove_.extract(before); !seat.empty()) {
        seat.key() = now;
        drove_.insert(std::move(seat));
    }
}

// The host looks after the car of a player who is away, until they are back.
void VehiclesPart::is_away(int peer, bool) {
    for (size_t i = 0; i < match.roll.vehicles.size(); ++i) {
        VehicleBody* car = match.roll.vehicles[i].get();
        if (!car || car->net_owner != peer) continue;
        if (car->driver && car->driver == match.roll.human(peer)) drove_[peer] = int(i);
        seat(*car, {int(i), 0, kHost, ""});
    }
}

// On that player's own machine they still sit in the car.
void VehiclesPart::give_back() {
    std::erase_if(drove_, [this](const auto& it) {
        const auto& [peer, number] = it;
        BotSoldier* who = match.roll.human(peer);
        VehicleBody* car = match.roll.vehicle(number);
        if (!who || !car || !net().players.contains(peer)) return !who || !car;
        if (!who->alive) return false;  // no state of that fighter has arrived yet
        const bool free = car->may_board(*who);
        const VehDriver now{number, free ? peer : match.roll.code_of(car->driver.get()),
                            free ? peer : car->net_owner, ""};
        free ? send(now) : send(now, peer);
        if (!free) return true;
        match.referee.sends(Referee::VEHICLES - number);  // it has gone on there meanwhile
        seat(*car, now);
        return true;
    });
}

// What the last host moved goes on from where it was seen.
void VehiclesPart::take_over(int my_old) {
    drove_.clear();
    for (const Ref<VehicleBody>& car : match.roll.vehicles) {
        if (!car) continue;
        if (car->driver && !car->driver->alive) car->set_driver(nullptr);
        if (car->net_owner == my_old) {
            car->net_owner = kHost;
        } else if (car->net_owner == kHost) {
            car->net_owner = 0;
            car->set_net_owner(kHost);
        }
    }
}

// --- harm --------------------------------------------------------------------------------------------------

void VehiclesPart::tell_health() {
    told_health_.resize(match.roll.vehicles.size(), -1);
    for (size_t i = 0; i < match.roll.vehicles.size(); ++i) {
        const VehicleBody* car = match.roll.vehicles[i].get();
        if (!car || !car->alive) continue;
        const float before = std::exchange(told_health_[i], car->health);
        if (before != car->health && (before >= 0 || car->health < car->max_health))
            send(VehHealth{int(i), std::max(car->health, 0.0f)});
    }
}

void VehiclesPart::hit(const VehicleBody& car, float amount, Vec3 at, Object* attacker,
                       const Damage& damage) {
    if (car.net_id >= 0)
        send(VehHit{car.net_id, amount, match.roll.code_of(attacker), SentDamage(damage, damage.force_zone),
                    car.world().inverse()(at)});
}

void VehiclesPart::take_hit(const VehHit& it, int from) {
    VehicleBody* car = match.roll.vehicle(it.vehicle);
    if (!car || !car->alive || (it.attacker != 0 && it.attacker != from)) return;
    const std::optional<Damage> damage = match.referee.weigh(
        from, it.damage, it.amount,
        {car->world_position(), Referee::VEHICLES - it.vehicle, glm::length(car->fit.box) / 2});
    if (!damage) return;
    car->take_damage(it.amount, car->world()(it.at), match.roll.node_of(it.attacker), *damage);
}

}  // namespace game
