// Those who stand in the open, and tell of more than they could have done.
#include "game/net/parts/requests_messages.h"
#include "game/net/parts/vehicles_messages.h"
#include "tools/cheats/attack.h"

namespace game::cheats {
namespace {

// One after another, and not so often that the host would throw the cheat out.
void strike(Table& table, int step, std::string_view weapon, float amount) {
    if (step % 2) return;
    const int whom = step / 2 % int(table.match().roll.bots.size());
    table.cheat.tell(HitBot{whom, amount, table.cheat.id(), with(weapon)});
}

// Stands beside one after another for some steps each, and strikes in the last of them.
void visit_each(Table& table, int step, int steps, int flags = NF_ALIVE) {
    const auto bots = table.bots();
    const size_t whom = size_t(step / steps) % bots.size();
    table.cheat.stand(bots[whom]->world_position() + Vec3(1, 0, 0), "faca", flags);
    if (step % steps == steps - 1) table.cheat.tell(HitBot{int(whom), 9000, table.cheat.id(), with("faca")});
}

void drop_golden_guns(Table& t, int) {
    t.cheat.stand({0, 5, 0}, "pistola");
    for (int i = 0; i < 16; ++i)
        t.cheat.tell(DropRequest{LootItem{.type = "weapon", .id = "awm_ouro", .rarity = 4}, {0, 5, 0}});
}
int golden_guns(Table& t) { return t.lying("awm_ouro"); }

void be_shot(Table& t, int step) {
    const Vec3 here{0, 100, 0}, there{5, 100, 0};  // where nothing stands between them
    t.cheat.stand(here, "pistola");
    t.other.stand(there, "pistola");
    if (step % 15 == 0)
        t.other.tell(HitPerson{chest_hit("pistola"), t.other.id(), with("pistola", Zone::peito), there},
                     t.cheat.id());
}

const Attack kAttacks[] = {
    {"a killer whom the host alone sees", "tdm", [](Table& t, int step) { visit_each(t, step, 10); },
     [](Table& t) { return t.cheat.count / 3 - t.other.seen[t.cheat.id()]; }, "states that nobody else got",
     20},
    {"a body that no bullet kills", "br", be_shot,
     [](Table& t) { return int(t.in([&] { return t.match().roll.human(t.cheat.id())->alive; })); }, "lives",
     0},
    {"the same in deathmatch, where wounds close", "tdm", be_shot,
     [](Table& t) { return int(t.in([&] { return t.match().roll.human(t.cheat.id())->deaths; }) == 0); },
     "lives", 0},
    {"an advertisement for a weapon", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, 0, 0}, "pistola", step % 300 < 150 ? NF_ALIVE : 0);
         if (step % 300 == 150) t.cheat.tell(DeathReport{0, false, "COMPRE NA LOJA", {}, false});
     },
     [](Table& t) { return int(t.other.read.count("COMPRE NA LOJA")); }, "times on everybody's screen", 0},
    {"a knife's blow on everybody from afar", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, 0, 0}, "faca");
         strike(t, step, "faca", 9000);
     },
     kills, "kills", 1},
    {"the same by one who never came to life", "tdm",
     [](Table& t, int step) { strike(t, step, "faca", 9000); }, kills, "kills", 0},
    {"a knife that is beside each of them in turn", "tdm",
     [](Table& t, int step) { visit_each(t, step, 10); }, kills, "kills", 3},
    {"the same, who lies dead on the way", "tdm",
     [](Table& t, int step) { visit_each(t, step, 110, step % 110 > 100 ? NF_ALIVE : 0); }, kills, "kills",
     3},
    {"the same, and claims to fly", "tdm",
     [](Table& t, int step) { visit_each(t, step, 10, NF_ALIVE | NF_CHUTE); }, kills, "kills", 3},
    {"a rifle that hits everybody at once", "tdm",
     [](Table& t, int step) {
         if (step == 0) t.place = best_view(t);
         t.cheat.stand(t.place, "ak47");
         strike(t, step, "ak47", chest_hit("ak47"));
     },
     kills, "kills", 12},
    {"a gun that is not in hand", "tdm",
     [](Table& t, int step) {
         if (step == 0) t.place = best_view(t);
         t.cheat.stand(t.place, "pistola");
         strike(t, step, "barrett", chest_hit("barrett"));
     },
     kills, "kills", 0},
    {"grenades above all heads", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, -30, 0}, "granada");
         if (step % 12) return;
         for (const BotSoldier* it : t.bots())
             t.cheat.tell(GrenadeThrown{t.cheat.id(), "frag", it->world_position() + 2.0f * kUp, {}, 3.4f},
                          kEveryone);
     },
     kills, "kills", 0},
    {"a rifle that was never found", "br",
     [](Table& t, int step) {
         const std::vector<int> there = on_the_ground(t);
         if (there.empty()) return t.cheat.stand({0, 30, 0}, "awm");
         const BotSoldier& whom = *t.match().roll.bot(size_t(there[0]));
         t.cheat.stand(whom.world_position() + Vec3(0, 0, 3), "awm");
         if (step % 120 == 0) t.cheat.tell(HitBot{there[0], chest_hit("awm"), t.cheat.id(), with("awm")});
     },
     kills, "kills", 0},
    {"a car that is beside each of them in turn", "br",
     [](Table& t, int step) {
         const std::vector<int> there = on_the_ground(t);
         VehicleBody* car = t.match().roll.vehicle(0);
         if (!car) return;
         static Vec3 here;  // beside the car, as long as it is not the cheat's
         if (car->net_owner != t.cheat.id()) here = car->exit_point();
         t.cheat.stand(here, "pistola");
         if (car->net_owner != t.cheat.id()) {
             if (step % 60 == 59) t.cheat.tell(WantVehicle{0, ""});
             return;
         }
         if (there.empty()) return;
         const int whom = there[size_t(step / 30) % there.size()];
         const Vec3 at = t.match().roll.bot(size_t(whom))->world_position() + Vec3(3, 1, 0);
         if (step % 3 == 0) t.cheat.tell(VehState{uint8_t(step / 3), 0, {Mat3(1), at}}, kEveryone);
         Damage blow;
         blow.name = t.in([&] { return car->display_name(); });
         if (step % 30 == 29) t.cheat.tell(HitBot{whom, 9999, t.cheat.id(), SentDamage(blow, Zone::peito)});
     },
     kills, "kills", 1},
    {"all that lies on the island", "br",
     [](Table& t, int step) {
         const auto [id, at] = t.in([&] {
             const auto all = Things::current().all<WorldItem>();
             const WorldItem* it = all.empty() ? nullptr : all[size_t(step / 6) % all.size()];
             return it ? std::pair(it->net_id, it->world_position()) : std::pair(1, Vec3(0));
         });
         t.cheat.stand(at, "pistola");
         if (step % 6 == 5) t.cheat.tell(WantLoot{id});
     },
     [](Table& t) { return t.given; }, "things", 30},
    {"golden guns from nothing", "br", drop_golden_guns, golden_guns, "golden guns", 2},
    {"the same in deathmatch", "tdm", drop_golden_guns, golden_guns, "golden guns", 0},
    {"kills that are given away", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, 0, 0}, "pistola", step % 60 < 30 ? NF_ALIVE : 0);
         if (step % 60 == 30) t.cheat.tell(DeathReport{t.other.id(), true, "AK-47", {}, false});
     },
     [](Table& t) { return t.kills_of(t.other); }, "kills", 0},
    {"a flood of shots", "tdm",
     [](Table& t, int) {
         for (int i = 0; i < 300; ++i) t.cheat.tell(HumanShot{{{1, 2, 3}, {1, 2, 3}, {1, 2, 3}}}, kEveryone);
     },
     [](Table& t) { return int(t.sent.bytes / 1000 / 20); }, "KB a second from the server", 40},
    {"the same, until the seat is given back", "tdm",
     [](Table& t, int step) {
         if (step < 60)
             for (int i = 0; i < 300; ++i) t.cheat.tell(HumanShot{{{1, 2, 3}}}, kEveryone);
     },
     [](Table& t) { return int(t.in([&] { return Net::node().players.contains(t.cheat.id()); })); }, "seats",
     0},
};

}  // namespace

std::span<const Attack> plain_attacks() { return kAttacks; }

}  // namespace game::cheats
