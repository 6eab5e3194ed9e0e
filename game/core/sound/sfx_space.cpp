// What the world does to sounds.
#include "engine/scene/graphics.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/shared/game_map.h"
#include "game/shared/network.h"
#include "game/shared/water.h"

namespace game {
namespace {

bool is_vehicle(const Body* body) { return dynamic_cast<const VehicleBody*>(body) != nullptr; }

// Fighters and vehicles hide no sound, but a look passes only so many of them.
bool wall_between(Vec3 listener, Vec3 source, const Body* own) {
    constexpr size_t kMostLooks = 4;
    constexpr float kStruck = 0.2f;  // [m] a wall hides no sound that comes from its surface
    source -= normalise(source - listener) * std::min(kStruck, glm::distance(listener, source));
    std::vector<const Body*> passed;
    while (passed.size() < kMostLooks) {
        Hit hit = PhysicsWorld::of_current().ray(
            listener, source, {.mask = collision::world | collision::doors, .self = own, .without = passed});
        if (!hit) return false;
        if (hit.body->kind() != Body::Kind::character && !is_vehicle(hit.body)) return true;
        passed.push_back(hit.body);
    }
    return false;
}

void route(SoundPlayer3D& player, std::string_view bus, float cutoff) {
    Hearing::of_current().bus(bus).low_pass = cutoff;
    player.bus = bus;
}

// The further away a sound is, the more of it comes over roofs and hills: so much that a far fight is heard, and so
// little that it still gets softer all the way.
void hide(SoundPlayer3D& player, float distance) {
    constexpr float kTreble = 33;  // [dB] that the filter takes
    // [dB] that come round with each doubling of the distance.
    constexpr float kMoreTreble = 5, kMoreOfAll = 2;
    if (distance <= Sfx::WALL_NEAR) {
        route(player, "Abafado", Sfx::WALL_CUTOFF_HZ);
        player.volume_db += Sfx::WALL_DB;
        return;
    }
    const float doublings = std::log2(distance / Sfx::WALL_NEAR);
    const float treble = std::max(kTreble - kMoreTreble * doublings, 0.0f);
    // The player spreads its damping over the whole way that it is heard.
    player.damping_db += 2 * treble * player.largest_distance / distance;
    player.volume_db += std::min(Sfx::WALL_DB + kMoreOfAll * doublings, 0.0f);
}

}  // namespace

void Sfx::spatial(SoundPlayer3D& player, Vec3 point, const Body* own) {
    constexpr float kAir = 12;  // [dB] of the high tones
    player.bus.clear();
    player.damping_db = kAir;
    std::optional<Transform> listener = Hearing::listener();
    if (!player.inside() || !listener) return;
    Vec3 source = point + Vec3(0, 0.4f, 0);
    Vec3 way = source - listener->origin;
    const float distance = glm::length(way);
    if (distance < player.largest_distance && wall_between(listener->origin, source, own)) {
        hide(player, distance);
    } else if (glm::dot(normalise(way), normalise(-listener->basis[2])) < -0.25f) {
        route(player, "Atras", BEHIND_CUTOFF_HZ);
    }
}

void Sfx::play_at(Object* parent, Vec3 point, SoundPtr sound, float volume_db, float pitch,
                  float largest_distance, const Body* own) {
    if (!sound || !parent || !parent->inside() || Network::current().dedicated()) return;
    auto player = make<SoundPlayer3D>();
    player->sound = std::move(sound);
    player->volume_db = volume_db;
    player->pitch = pitch;
    player->largest_distance = largest_distance;
    player->frees_itself = true;
    SoundPlayer3D& there = parent->add(std::move(player));
    there.set_world_position(point);
    spatial(there, point, own);
    there.play();
}

float Sfx::listener_dist(const Object& object, Vec3 point) {
    std::optional<Transform> listener = Hearing::listener();
    return object.inside() && listener ? glm::distance(listener->origin, point) : 0;
}

std::string Sfx::surface_at(const Body& body, Vec3 point) {
    if (Water::in_water(point)) return "agua";
    Hit below = PhysicsWorld::of_current().ray(point + Vec3(0, 0.3f, 0), point - Vec3(0, 0.6f, 0),
                                               {.mask = collision::world, .self = &body});
    if (!below) return "grama";
    if (is_vehicle(below.body)) return "metal";
    if (below.body->kind() != Body::Kind::still) return "concreto";
    if (!below.body->terrain) {
        const std::string& surface = below.body->surface_of(below.shape);
        return surface == "arame" ? "metal" : surface;
    }
    return std::string(GameMap::current().ground_surface(point));
}

SoundPlayer* Sfx::start_ambience(Object& parent) {
    SoundPtr birds = stream("ambiente/passaros");
    if (!birds) return nullptr;
    auto player = make<SoundPlayer>();
    player->name = "Ambiente";
    player->sound = looped(std::move(birds));
    player->volume_db = -17;
    player->play();  // once it is added
    return &parent.add(std::move(player));
}

}  // namespace game
