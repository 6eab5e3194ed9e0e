// Houses to look at and to walk through.
#include <cstdlib>

#include "game/core/tables/props.h"
#include "game/maps/arena.h"
#include "game/match/interact_prompt.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/interior_probes.h"
#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/weather.h"
#include "tools/gallery/gallery.h"
#include "tools/worlds/world.h"

using namespace gallery;

namespace {

void build_street(game::MapBuilder& b) {
    for (const TestWorld* it = TestWorld::first(); it; it = it->next)
        if (std::string_view(it->name) == "street") it->build(b, {b, {}});
}

// Stands before one house after the other, a second each.
class Passer : public Object {
public:
    explicit Passer(std::vector<game::BuiltHouse> houses) : houses_(std::move(houses)) {}
    void enter() override { camera_ = &look_from(*nearest_above<Placed>(), Vec3(0), kForward, 65); }
    void frame(float dt) override {
        time_ += dt;
        const game::BuiltHouse& house = houses_[size_t(time_) % houses_.size()];
        const Vec3 front = from_yaw_front(house.yaw), aside = glm::cross(kUp, front);
        const float away = house.size.z / 2 + std::max(8.5f, 0.8f * house.size.x);
        const Vec3 eye = house.base + front * away + aside * 3.5f;
        camera_->set_position({eye.x, house.base.y + 1.7f, eye.z});
        camera_->look_at(house.base + Vec3(0, std::min(0.55f * house.size.y, 3.4f), 0));
    }

private:
    std::vector<game::BuiltHouse> houses_;
    Camera* camera_ = nullptr;
    double time_ = 0;
};

// The key works on what the player stands at, and its prompt is drawn here: there is no HUD.
class Hand : public Object {
public:
    explicit Hand(game::Player& player) : player_(player) {
        text_ = &player.camera->add<WorldText>();
        text_->pixel_size = 0.0008f;
        text_->outline = 4;
        text_->set_position({0, -0.15f, -0.6f});
    }
    void frame(float dt) override {
        prompt_._process_usables(player_, dt);
        text_->text = game::HudCalls::current().interact_text;
    }

private:
    game::Player& player_;
    game::InteractPrompt prompt_;
    WorldText* text_;
};

int number_from(const char* variable, int otherwise) {
    const char* text = std::getenv(variable);
    return text ? std::atoi(text) : otherwise;
}

// The middle of the doorway that lies nearest to the middle of its front, or that itself.
Vec3 entrance(const game::MapBuilder& b, const game::BuiltHouse& house) {
    const Vec3 front = house.base + from_yaw_front(house.yaw) * (house.size.z / 2);
    Vec3 best = front;
    float least = house.size.x / 2 + 1;
    for (const game::MapDoor& door : b.doors) {
        const Vec3 middle = door.hinge(Vec3(door.width / 2, 0, 0));
        if (const float away = glm::distance(middle, front); away < least) least = away, best = middle;
    }
    return best;
}

void walk(Placed& root, const std::function<void(game::MapBuilder&)>& build) {
    game::MapBuilder b(4242);
    game::BuiltMap map(root, b);
    map.setup_environment();
    build(b);
    map.flush();
    const char* state = std::getenv("WEATHER");
    game::BuiltMap::add_fill_lights(root, state && game::Weather::create(map, root, true, state).is_night);
    if (number_from("PROBES", 1)) game::InteriorProbes::create(root, b.interior_spots);
    const game::BuiltHouse& house = b.built[size_t(number_from("HOUSE", 8)) % b.built.size()];
    const Vec3 door = entrance(b, house);
    put_player(root, door + from_yaw_front(house.yaw) * 3.5f + Vec3(0, 0.2f, 0), door);
}

}  // namespace

void gallery::put_player(Placed& root, Vec3 feet, Vec3 toward) {
    auto player = make<game::Player>();
    player->set_position(feet);
    player->set_rotation({0, yaw_front(feet - toward), 0});
    root.add<Hand>(root.add(std::move(player)));
}

GALLERY("houses", "The test street's houses from the pavement, one a second") {
    game::MapBuilder b(4242);
    game::BuiltMap map(root, b);
    map.setup_environment();
    build_street(b);
    map.flush();
    game::BuiltMap::add_fill_lights(root, false);
    root.add<Passer>(b.built);
}
GALLERY("house_walk",
        "The player before a house of the test street; HOUSE=3 takes another one, PROBES=0 has its rooms "
        "mirror the sky") {
    walk(root, build_street);
}
GALLERY("one_house",
        "The player before a house that stands alone; WEATHER=chuva lets it rain, PROBES=0 as above") {
    walk(root, [](game::MapBuilder& b) {
        b.box({0, -0.5f, 0}, {60, 1, 60}, game::MapBuilder::PAVING);
        game::building(b, {0, 0.02f, 0}, {11, 6.4f, 9}, game::MapBuilder::WALL_A, 0, game::Pattern::PLASTER,
                       {.pitched = false});
    });
}
GALLERY("thing_walk", "The player before a house of the catalogue; PROP=barracao takes another one") {
    const char* wanted = std::getenv("PROP");
    const game::Prop* row = game::Prop::find(wanted ? wanted : "casa_interior1");
    walk(root, [&](game::MapBuilder& b) {
        b.box({0, -0.5f, 0}, {80, 1, 80}, game::MapBuilder::PAVING);
        if (!row) return;
        game::prop(b, row->id, Vec3(0), 0);
        b.built.push_back({Vec3(0), b.prop_box(row->id).size(), 0});
    });
}
GALLERY("vila_walk", "The player before a house of the village; HOUSE=3 takes another one") {
    walk(root, [](game::MapBuilder& b) {
        game::Arena arena(b);
        for (const game::ArenaStep& step : game::VILLAGE) step.build(arena);
    });
}
