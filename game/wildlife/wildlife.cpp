#include "game/wildlife/wildlife.h"

#include <fmt/format.h>

#include "engine/base/prof.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/shared/collision.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/wildlife/animal_look.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

// --- who lives here ----------------------------------------------------------------------------------------

// Not in a trough, nor in what stands in a room.
static bool has_room(const AnimalKind& kind, Vec3 feet) {
    constexpr float kOver = 0.1f;  // [m] the ground
    const ShapePtr body = box_shape({kind.box.x, 0.6f * kind.box.y, kind.box.x});
    return !PhysicsWorld::of_current().overlaps(
        *body, {Mat3(1), feet + Vec3(0, kOver + 0.5f * kind.box.y, 0)}, {.mask = collision::world});
}

Wildlife& Wildlife::create(Object& parent, const GameMap& map) { return parent.add<Wildlife>(map); }

void Wildlife::enter() {
    name = "Bichos";
    Events::current().noise.connect(*this, [this](const Noise& it) { noise(it.from, it.radius); });
    for (const AnimalPen& pen : map_.found.animal_pens)
        for (int i = 0; i < AnimalKind::of(pen.kind).in_pen; ++i) {
            constexpr int kTries = 8;
            Vec3 at(0);
            for (int k = 0; k < kTries; ++k) {
                const float x = luck(-0.8f, 0.8f) * pen.half.x, z = luck(-0.8f, 0.8f) * pen.half.y;
                at = pen.center + from_yaw(pen.yaw) * Vec3(x, 0, z);
                if (has_room(AnimalKind::of(pen.kind), {at.x, map_.terrain_height(at), at.z})) break;
            }
            _spawn(pen.kind, at, pen);
        }
    if (map_.b) {
        std::vector<Vec3> spots = map_.b->cat_spots;
        std::erase_if(spots, [](Vec3 spot) { return !has_room(AnimalKind::of("gato"), spot); });
        game().fx_rng.shuffle(spots);
        spots.resize(std::min(spots.size(), MAX_CATS));
        for (Vec3 spot : spots) _spawn("gato", spot, {.center = spot, .half = Vec2(2.5f), .kind = "gato"});
    }
    for (size_t i = 0; i < FLOCKS; ++i) {
        const float x = luck(-0.8f, 0.8f) * map_.half, z = luck(-0.8f, 0.8f) * map_.half;
        flocks.push_back(&add<Flock>(Vec3(x, luck(28, 45), z)));
    }
}

void Wildlife::_spawn(std::string_view kind, Vec3 at, const AnimalPen& pen) {
    auto made = make<AnimalBody>(AnimalKind::of(kind), pen);
    if (kind != "gato") at.y = map_.terrain_height(at);
    const float yaw = luck(0, 2 * kPi);
    made->set_position(at);
    made->set_yaw(yaw);
    made->dir = from_yaw_front(yaw);
    made->walk = luck(0, 4);
    if (Graphics::has_display()) made->look = &made->add(AnimalLook::of(kind));
    animals.push_back(&add(std::move(made)));
}

void Wildlife::add_critters(Placed& parent, const GameMap& map) {
    constexpr float CRITTER_SCALE = 1.6f, CRITTER_RANGE = 55;  // [m]
    if (!Graphics::has_display()) return;
    for (const Critter& it : map.found.critters) {
        const std::string path = fmt::format("assets/realistic/props/sf/{}.glb", it.kind);
        const ModelPtr file = Files::exists(path) ? load_model(path) : nullptr;
        if (!file) continue;
        Placed& critter = parent.add(build_model(*file));
        critter.set_position({it.pos.x, map.terrain_height(it.pos), it.pos.z});
        critter.set_yaw(it.yaw);
        critter.set_scale(CRITTER_SCALE);
        for (MeshObject* part : critter.find_all<MeshObject>()) {
            part->change().range.end = CRITTER_RANGE;
            part->change().shadow = Shadow::off;
        }
        for (const ClipPtr& clip : file->clips)
            if (clip->name.find("sitting") != std::string::npos) {
                clip->loop = true;
                critter.find<ClipPlayer>()->play(clip->name);
                break;
            }
    }
}

// --- what they do ------------------------------------------------------------------------------------------

void Wildlife::frame(float dt) {
    ProfScope prof("bichos");
    _t += dt;
    give_way();
    const Ref<Camera>& camera = Graphics::of_current().camera;
    const Vec3 eye = camera ? camera->world_position() : Vec3(0);
    const bool far_ones_too = game().frame_number() % FAR_EVERY == 0;
    for (AnimalBody* it : animals) {
        if (!it->alive) continue;
        const Vec3 way = it->position() - eye;
        if (glm::dot(way, way) <= FAR * FAR)
            it->_step_animal(dt, map_, true);
        else if (far_ones_too)
            it->_step_animal(FAR_EVERY * dt, map_, false);
    }
    for (Flock* it : flocks) it->_step_flock(dt, _t);
}

// Small ones run from under the feet of whoever walks.
void Wildlife::give_way() {
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive || one->vehicle) continue;
        for (AnimalBody* it : animals)
            if (it->alive && it->is_small()) it->give_way(*one);
    }
}

void Wildlife::noise(Vec3 from, float radius) {
    constexpr float kFartherUp = 2.5f, kScattered = 5;  // [s]
    for (AnimalBody* it : animals)
        if (it->alive && glm::distance(it->position(), from) <= radius) it->flee(from);
    for (Flock* it : flocks)
        if (glm::distance(it->center, from) <= kFartherUp * radius) it->scatter = kScattered;
}

}  // namespace game
