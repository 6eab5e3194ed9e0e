#include "game/battle_royale/world_shapes.h"

#include <fmt/format.h>

#include <fstream>

#include "engine/physics/physics.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

bool write_world_shapes(const BuiltMap& built, const std::string& path) {
    std::ofstream out(path);
    out << built.b.rng.state() << ' ' << built.fingerprint() << '\n';
    for (const Body* body : built.root.find_all<Body>()) {
        if (body->kind() == Body::Kind::rigid) continue;
        const Object* part = body;  // of the map
        while (part->parent() && part->parent() != &built.root) part = part->parent();
        for (const PlacedShape& shape : body->shapes()) {
            const Vec3 at = (body->world() * shape.at).origin;
            out << fmt::format("{} {:.2f} {:.2f} {:.2f}\n", part->name, at.x, at.y, at.z);
        }
    }
    return bool(out.flush());
}

}  // namespace game
