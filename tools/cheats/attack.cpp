#include "tools/cheats/attack.h"

namespace game::cheats {

std::vector<int> on_the_ground(Table& table) {
    std::vector<int> all;
    const auto& bots = table.match().roll.bots;
    for (size_t i = 0; i < bots.size(); ++i)
        if (bots[i] && bots[i]->alive && !bots[i]->is_skydiving()) all.push_back(int(i));
    return all;
}

bool sees(Table& t, Vec3 feet, Vec3 other) {
    return t.in([&] {
        const Hit hit = PhysicsWorld::of_current().ray(feet + 1.6f * kUp, other + kUp);
        return !hit || hit.body->kind() == Body::Kind::character;
    });
}

Vec3 best_view(Table& t) {
    Vec3 best{0};
    int most = -1;
    for (const int it : on_the_ground(t)) {
        const Vec3 at = t.match().roll.bot(size_t(it))->world_position() + Vec3(0.8f, 0, 0);
        int seen = 0;
        for (const int other : on_the_ground(t))
            seen += sees(t, at, t.match().roll.bot(size_t(other))->world_position());
        if (seen > most) most = seen, best = at;
    }
    return best;
}

}  // namespace game::cheats
