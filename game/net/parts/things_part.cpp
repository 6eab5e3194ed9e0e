#include "game/net/parts/things_part.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

#include "game/net/parts/things_messages.h"
#include "game/shared/doors.h"

namespace game {

void ThingsPart::enter() {
    line().on<LootAhead>(*this, [this](const LootAhead& it, int) {  // the match does not run here yet
        if (it.seed != net().match_settings.seed) return;
        if (it.begins) ahead_.clear();
        std::ranges::copy(it.loot, std::back_inserter(ahead_));
    });
    take<LootAdd>([](const LootAdd& it, int) { lay(it.it); });
    take<LootDel>([](const LootDel& it, int) { take_away(it.id); });
    take<ChestOpen>([this](const ChestOpen& it, int) {
        auto* chest = Things::current().find<ChestBody>(it.id);
        if (chest && !chest->is_open) repeat([&] { chest->open(); });
    });
    line().check<DoorMoved>(*this, [this](const DoorMoved& it, int from, int) {
        constexpr float kReach = 6;  // [m]: the player is seen here a little late
        const BotSoldier* who = match.referee.may_act(from) ? match.roll.human(from) : nullptr;
        return who && who->alive && glm::distance(who->world_position(), it.hinge) < kReach;
    });
    take<DoorMoved>([this](const DoorMoved& it, int from) {
        Doors::current().move({match.roll.human(from), it.hinge, it.from, it.opens});
    });
    take<ChestReset>([this](const ChestReset& it, int) {
        if (auto* chest = Things::current().find<ChestBody>(it.id)) repeat([&] { chest->reset(); });
    });
    take<GiveLoot>([this](const GiveLoot& it, int) {
        if (Fighter* me = Fighter::local()) repeat([&] { ModeEvents::current().loot_given(*me, it.item); });
        net().kit_changed();
    });
    take<SupplyStart>([this](const SupplyStart& it, int) {
        repeat([&] { ModeEvents::current().supply_started({it.start, it.dir, it.target}); });
    });
    take<SupplyRelease>([this](const SupplyRelease& it, int) {
        repeat([&] { ModeEvents::current().supply_released(it.target, it.crate); });
    });
    take<RaidStart>([this](const RaidStart& it, int) {
        repeat([&] { ModeEvents::current().raid_started({it.center, it.dir, it.radius, it.seed}); });
    });
    take<BoxAdd>([this](const BoxAdd& it, int) {
        repeat([&] { ModeEvents::current().box_added({it.box.id, it.box.pos, it.box.dropped}); });
    });
    take<BoxDel>(
        [this](const BoxDel& it, int) { repeat([&] { ModeEvents::current().box_taken(it.id, nullptr); }); });
    take<BoxAmmo>([this](const BoxAmmo&, int) {  // the box itself has gone
        repeat([&] { ModeEvents::current().box_taken(0, Fighter::local()); });
    });
}

void ThingsPart::match_loads() {
    boxes_.clear();
    ahead_.clear();
    ModeEvents& events = ModeEvents::current();
    // What is laid before the start is told with all the rest.
    events.loot_added.connect(*this, [this](WorldItem& it) {
        if (match.runs() && is_host()) send(LootAdd{{it.net_id, it.item, it.world_position()}});
    });
    events.loot_removed.connect(*this, [this](const WorldItem& it) {
        if (match.runs() && is_host()) send(LootDel{it.net_id});
    });
    tell_surely(Events::current().door_moved, [this](const DoorMove& it) {
        if (it.by && net().owns(*it.by)) send(DoorMoved{it.hinge, it.from, it.opens});
    });
    tell(events.chest_opened, [this](const ChestBody& it) {
        if (is_host()) send(ChestOpen{it.net_id});
    });
    tell(events.chest_reset, [this](const ChestBody& it) {
        if (is_host()) send(ChestReset{it.net_id});
    });
    tell(events.loot_given, [this](Fighter& who, const LootItem& item) {
        if (const int code = match.roll.code_of(&who); is_host() && code > kHost) send(GiveLoot{item}, code);
    });
    tell(events.supply_started, [this](const SupplyFlight& it) {
        if (is_host()) send(SupplyStart{it.start, it.dir, it.target});
    });
    tell(events.supply_released, [this](Vec3 target, int crate) {
        if (is_host()) send(SupplyRelease{target, crate});
    });
    tell(events.raid_started, [this](const Raid& it) {
        if (is_host()) send(RaidStart{it.center, it.dir, it.radius, it.seed});
    });
    events.box_added.connect(*this, [this](const AmmoBox& it) {
        const WorldData::Box& box = boxes_[it.id] = {it.id, it.pos, it.dropped};
        if (match.runs() && is_host()) send(BoxAdd{box});
    });
    events.box_taken.connect(*this, [this](int id, Fighter* by) { tell_taken(id, by); });
}

void ThingsPart::tell_taken(int id, const Fighter* by) {
    boxes_.erase(id);
    if (!match.runs() || !is_host()) return;
    send(BoxDel{id});
    if (const int code = match.roll.code_of(by); code > kHost) send(BoxAmmo{}, code);
}

// --- all that lie about ------------------------------------------------------------------------------------

void ThingsPart::write(WorldData& world, int whom) {
    for (const DoorMove& it : Doors::current().open_ones()) world.doors.push_back({it.hinge, it.from});
    for (const auto& [id, box] : boxes_) world.boxes.push_back(box);
    bool begins = true;
    for (const WorldItem* it : Things::current().all<WorldItem>()) {
        if (world.loot.size() == WorldData::MOST_LOOT)
            send(LootAhead{world.seed, std::exchange(begins, false), std::exchange(world.loot, {})}, whom);
        world.loot.push_back({it->net_id, it->item, it->world_position()});
    }
    for (const ChestBody* it : Things::current().all<ChestBody>()) {
        world.chests.push_back({it->net_id, it->record()});
        float& yaw = world.chests.back().record.yaw;  // of a wall that was turned round and round
        yaw = std::remainder(yaw, 2 * kPi);
    }
}

void ThingsPart::apply(const WorldData& world) {
    std::vector<DoorMove> open;
    for (const WorldData::Door& it : world.doors) open.push_back({nullptr, it.hinge, it.from, true});
    Doors::current().open_these(open);
    const auto listed = [](const auto& all) {
        std::set<int> ids;
        for (const auto& it : all) ids.insert(it.id);
        return ids;
    };
    std::vector<WorldData::Item> all = std::exchange(ahead_, {});
    std::ranges::copy(world.loot, std::back_inserter(all));
    const std::set<int> loot = listed(all), boxes = listed(world.boxes);
    for (const WorldItem* it : Things::current().all<WorldItem>())
        if (!loot.contains(it->net_id)) take_away(it->net_id);
    for (const WorldData::Item& it : all)  // a new host may have given a number once more
        if (const auto* here = Things::current().find<WorldItem>(it.id); here && !(here->item == it.item))
            take_away(it.id);
    for (const WorldData::Item& it : all)
        if (!Things::current().find<WorldItem>(it.id)) lay(it);
    repeat([&] {
        for (const WorldData::Chest& it : world.chests) put(it);
        for (const auto& [id, box] : std::map(boxes_))
            if (!boxes.contains(id)) ModeEvents::current().box_taken(id, nullptr);
        for (const WorldData::Box& it : world.boxes)
            ModeEvents::current().box_added({it.id, it.pos, it.dropped});
    });
}

void ThingsPart::lay(const WorldData::Item& it) {
    WorldItem* item = WorldItems::current().spawn(*Game::current().scene(), it.pos, it.item);
    if (!item) return;
    item->set_world_position(it.pos);  // what it lies on may not be here yet
    Things::current().add(*item, it.id);
}

void ThingsPart::take_away(int id) {
    auto* item = Things::current().find<WorldItem>(id);
    if (!item) return;
    Things::current().forget(*item);
    item->free();
}

void ThingsPart::put(const WorldData::Chest& it) {
    Things& things = Things::current();
    if (auto* chest = things.find<ChestBody>(it.id)) {  // this machine was away meanwhile
        if (it.record.is_open && !chest->is_open) chest->open();
        if (!it.record.is_open && chest->is_open) chest->reset();
    } else if (ChestBody* made = WorldItems::current().spawn_chest(*Game::current().scene(), it.record)) {
        things.add(*made, it.id);
    }
}

}  // namespace game
