// Things of a map that move, can be used or break: doors, ladders, ropes, window panes. They have lives of their
// own, so they hang under the root.
#include "engine/scene/drawable.h"
#include "game/worldkit/door.h"
#include "game/worldkit/glass_panes.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/scene/made.h"
#include "game/worldkit/zipline.h"

namespace game {

void BuiltMap::make_fixtures() {
    each_new(made_->doors, b.doors, [&](const MapDoor& from) {
        auto door = Door::make(from.color, from.width, from.height, from.style);
        door->set_local(from.hinge);
        root.add(std::move(door));
    });
    each_new(made_->ladders, b.ladders, [&](const MapLadder& from) {
        Ladder& ladder = root.add(Ladder::make(from.height));
        ladder.set_position(from.foot);
        ladder.set_yaw(from.yaw);
        ladder.face_as_placed();
    });
    each_new(made_->ziplines, b.ziplines,
             [&](const MapZipline& from) { root.add(Zipline::make(from.a, from.b)); });
    each_new(made_->ropes, b.ropes,
             [&](const MapRope& from) { root.add(Zipline::rope(from.tip, from.ground, from.roof)); });
    _build_glass();
    make_decals();
}

// All panes of a block are one mesh; the registry cuts out of it what breaks.
void BuiltMap::_build_glass() {
    constexpr float kSeen = 420;  // [m]
    if (made_->panes == b.panes.size()) return;
    MaterialPtr look;
    std::set<std::pair<int, int>> grown;
    each_new(made_->panes, b.panes, [&](const MapPane& from) {
        const std::pair<int, int> block(from.block.x, from.block.y);
        std::vector<Vec3>& vertices = made_->glass[block].vertices;
        if (from.breaks)
            GlassPanes::add(from.center, from.normal, from.half_width, from.half_height, from.block,
                            vertices.size());
        const Vec3 right = normalise(glm::cross(kUp, from.normal)) * from.half_width,
                   up = kUp * from.half_height;
        const Vec3 corners[] = {from.center - right - up, from.center + right - up, from.center + right + up,
                                from.center - right + up};
        for (int i : {0, 1, 2, 0, 2, 3}) vertices.push_back(corners[i]);
        grown.insert(block);
    });
    for (const auto& block : grown) {
        Made::Glass& glass = made_->glass[block];
        if (!glass.drawn) {
            if (!look) look = std::make_shared<Material>(), look->program = "janela";
            auto it = make<MeshObject>();
            it->change().material = look;
            it->change().shadow = Shadow::off;
            it->change().range.end = kSeen;
            glass.drawn = &root.add(std::move(it));
        }
        GlassPanes::set_block({block.first, block.second}, *glass.drawn, glass.vertices);
    }
}

}  // namespace game
