/*
 * Keeps the ammunition boxes of a match. The deciding side calls _update_boxes, which only
 * announces new and used boxes through ModeEvents; add() and remove() then change the list and the
 * scene. turn() is for looks, and _give_ammo fills up a player's guns.
 */
#include "game/match/deathmatch/ammo_boxes.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "game/content/assets.h"
#include "game/content/outline.h"
#include "game/core/input_setup.h"
#include "game/player/player.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/things.h"
#include "game/weapons/weapon.h"

namespace game {

void AmmoBoxes::_spawn_box(Vec3 place, bool dropped) {
    constexpr float kOnGround = 0.6f;  // [m]; further up it lies on a floor or a roof
    const float ground = GameMap::current().terrain_height(place);
    // A place half a metre above or below the terrain is put onto it, while one 3 m up on a roof
    // keeps its height.
    if (std::abs(place.y - ground) < kOnGround) place.y = ground;
    ModeEvents::current().box_added({Things::current().take(), place + Vec3(0, 0.02f, 0), dropped});
}

void AmmoBoxes::_update_boxes(float dt, const std::function<Vec3()>& random_spot) {
    const Mode& mode = Mode::current();
    _box_t += dt;
    int loose = 0;
    // Boxes whose node was freed elsewhere are dropped first, as the loop below reads the node's
    // position.
    std::erase_if(boxes_, [](const Box& box) { return !box.node; });
    // Walks over a copy, because announcing a box as taken can lead to remove(), which would erase
    // from boxes_ in the middle of the loop.
    for (const Box& box : std::vector<Box>(boxes_.rbegin(), boxes_.rend())) {
        if (box.dropped && mode.match_time - box.born > BOX_LIFE) {
            // Taken by nobody: the time of a dropped box has run out.
            ModeEvents::current().box_taken(box.id, nullptr);
            continue;
        }
        loose += !box.dropped;
        const Vec3 place = box.node->world_position();
        // If several stand within reach, the first in the list of combatants gets it.
        const auto taker = std::ranges::find_if(mode.combatants, [&](const Ref<Fighter>& who) {
            return who && who->alive && glm::distance(who->world_position(), place) <= PICK_DIST;
        });
        if (taker != mode.combatants.end()) ModeEvents::current().box_taken(box.id, taker->get());
    }
    // The clock runs on while the ground is full, so after a long wait a new box comes as soon as
    // there is room for it.
    if (_box_t < BOX_EVERY || loose >= MAX_BOXES) return;
    _box_t = 0;
    _spawn_box(random_spot(), false);
}

void AmmoBoxes::add(Object& parent, const AmmoBox& box) {
    // An id that is known already is ignored, so a repeated announcement makes no second box.
    if (std::ranges::any_of(boxes_, [&](const Box& it) { return it.id == box.id; })) return;
    Things::current().taken(box.id);
    Placed& node = parent.add<Placed>();
    node.name = "CaixaMunicao";
    node.set_position(box.pos);
    node.set_yaw(float(parent.game().fx_rng.real(0, 2 * kPi)));
    Placed& model = node.add<Placed>();
    model.set_scale(2.2f);
    model.set_position({0, 0.06f, 0});
    model.add(Assets::real_instance("caixa_municao"));
    if (Graphics::has_display()) add_outline(model);
    boxes_.push_back({box.id, &node, Mode::current().match_time, box.dropped});
}

void AmmoBoxes::remove(int id) {
    std::erase_if(boxes_, [&](const Box& box) {
        if (box.id == id && box.node) box.node->free();
        return box.id == id;
    });
}

void AmmoBoxes::turn(float dt) {
    if (!Graphics::has_display()) return;
    constexpr float kTurn = 0.8f;  // [rad/s]
    // Kept between -pi and pi, as an ever growing angle would lose precision in a float.
    for (const Box& box : boxes_)
        if (box.node) box.node->set_yaw(std::remainder(box.node->rotation().y + kTurn * dt, 2 * kPi));
}

void AmmoBoxes::_give_ammo(Player& me) {
    int added = 0;
    // Asks for two magazines of rounds per gun: 60 for a magazine of 30. Guns without a magazine
    // are skipped, and if nothing was added there is neither message nor click.
    for (const auto& gun : me.weapon->slots)
        if (gun && WeaponData::get_def(gun->id).mag > 0)
            added += me.weapon->inv.add(Inventory::ammo_id(gun->id), 2 * WeaponData::get_def(gun->id).mag);
    if (added == 0) return;
    HudCalls::current().pickup_flash("Municao", {1, 0.85f, 0.4f});
    GameInputSounds::click();
}

}  // namespace game
