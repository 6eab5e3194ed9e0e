// The player's soldier on a small course: play it by hand or with a file of input.
#include <fmt/format.h>

#include "game/player/player.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/zipline.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;

// The block's base stands on floor_center: the body is lifted by half its height, so a size.y of
// 0.9 on floor 0 fills 0 to 0.9. Collision box and mesh take the same size, which keeps what is
// seen and what stops the player together. A pitch turns the block about its middle, not its base.
void block(Placed& root, Vec3 size, Vec3 floor_center, Color color = {0.5f, 0.49f, 0.46f}, float pitch = 0) {
    StaticBody& body = root.add<StaticBody>();
    body.add_shape(box_shape(size));
    body.set_position(floor_center + Vec3(0, size.y / 2, 0));
    body.set_rotation({pitch, 0, 0});
    MeshObject& look = body.add<MeshObject>(make_mesh(box_surface(size)));
    look.change().material = make_material(color, 0.8f);
}

// What the player feels is drawn here: there is no HUD.
class Readout : public WorldText {
public:
    explicit Readout(game::Player& player) : player_(player) {
        pixel_size = 0.0008f;
        outline = 4;
        set_position({0, -0.24f, -0.6f});
    }
    void frame(float) override {
        const game::Inventory& bag = player_.weapon->inv;
        // The speed leaves out the vertical part, so a plain fall shows 0.0 m/s. The last field is
        // empty unless the player is healing.
        text = fmt::format(
            "{}  {:.1f} m/s   vida {:.0f}  colete {:.0f}\n{} pilulas  {} placas  {} kits  {} seringas{}",
            player_.get_state_name(), glm::length(flat(player_.velocity)), player_.health, player_.armor,
            bag.count("bandage"), bag.count("plate"), bag.count("medkit"), bag.count("seringa"),
            player_.is_healing() ? fmt::format("   {} {:.1f} s", player_.heal_kind, player_.heal_timer) : "");
    }

private:
    game::Player& player_;
};

// Uses what the player stands at, as a match does.
class Hand : public Object {
public:
    explicit Hand(game::Player& player) : player_(player) {}
    void step(float) override {
        if (!player_._just("interact")) return;
        // The first usable in the group's order within 2.6 m is taken, even if another is closer.
        // The return ends the search, so one press uses one object at most.
        for (Object* object : game().group(Group::usable))
            if (auto* it = dynamic_cast<game::Usable*>(object); it && it->usable_dist(player_) < 2.6f)
                return it->use(player_);
    }

private:
    game::Player& player_;
};

}  // namespace

GALLERY("course",
        "The player on a course: steps, bars to slide under, ledges of 0.8 to 2 m, a bench, a wall to vault "
        "over, a "
        "tower with a ladder, a rope (F) and a cable, too high to fall from") {
    sunshine(root);
    floor(root, 80);
    // floor() only draws. This box, 1 m thick with its middle at -0.5, has its top at 0, level
    // with the drawn plane.
    root.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});

    constexpr Color kOrange{0.75f, 0.35f, 0.1f}, kBlue{0.2f, 0.35f, 0.5f};
    for (float z : {-10.0f, -11.5f}) {  // bars, 1.1 m above the floor
        for (float x : {-1.2f, 1.2f}) block(root, {0.12f, 1.3f, 0.12f}, {x, 0, z}, kOrange);
        block(root, {2.4f, 0.2f, 0.12f}, {0, 1.1f, z}, kOrange);
    }
    for (int i = 0; i < 4; ++i)  // ledges of 0.8 to 2 m
        block(root, {1.8f, 0.8f + 0.4f * float(i), 2}, {4 + 2 * float(i), 0, -8}, kBlue);
    // Each step is a whole block from the ground up, 0.3 higher than the last. The sixth is 1.8
    // high and ends at z -6.75, where the platform of the same height begins.
    for (int i = 0; i < 6; ++i) block(root, {1.6f, 0.3f * float(i + 1), 0.5f}, {-4, 0, -4 - 0.5f * float(i)});
    block(root, {1.6f, 1.8f, 4}, {-4, 0, -8.75f});
    block(root, {2.2f, 0.5f, 0.5f}, {-7, 0, -5}, kOrange);   // a bench
    block(root, {1.8f, 0.9f, 0.2f}, {-9.5f, 0, -5}, kBlue);  // a wall to vault over

    constexpr float kTower = 23;
    block(root, {4, kTower, 4}, {-16, 0, -14});
    auto ladder = game::Ladder::make(kTower);
    // The tower's front face is at z -12, so the ladder stands 5 cm before it.
    ladder->set_position({-17, 0, -11.95f});
    root.add(std::move(ladder));
    root.add(game::Zipline::rope({-15, kTower + 2.2f, -11}, 0, {-15, kTower, -13}));
    // From 2.2 m over the tower's top, at 25.2, the cable comes down to 2.3 over some 47 m of
    // ground.
    root.add(game::Zipline::make({-14, kTower + 2.2f, -12.6f}, {20, 2.3f, 20}));

    // The inner add runs first, so the player exists before Hand takes its reference.
    root.add<Hand>(root.add<game::Player>());
}

GALLERY(
    "healing",
    "A wounded player at night with a full bag: 5 pills, X a plate, 6 the kit, L the torch, V the goggles") {
    Environment& night = *Graphics::of_current().environment;
    // The environment is shared, so it goes back to its defaults before this scene sets its own
    // values.
    night = {};
    night.ambient_energy = 0.06f;
    floor(root, 80);
    root.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});
    for (int i = -3; i <= 3; ++i) block(root, {1, 2.5f, 0.3f}, {2.2f * float(i), 0, -7 - float(i * i)});
    game::Player& player = root.add<game::Player>();
    for (const char* item : {"bandage", "plate", "medkit"}) player.weapon->inv.add(item, 3);
    for (const char* item : {"seringa", "lanterna", "visao_noturna"}) player.weapon->inv.add(item, 1);
    player.health = 35;
    player.since_damage = -1000;  // it doesn't come back by itself
    player.camera->add<Readout>(player);
}
