#pragma once
// The animals of the island: cows, pigs and chickens in their pens, cats at the houses, birds overhead. They are
// scenery. Each machine has its own, one bullet fells one, and no rule depends on them. Loud things frighten them
// (Events::noise).
//
//     Wildlife::create(world, *map);
#include "game/wildlife/animal_body.h"
#include "game/wildlife/flock.h"

namespace game {

class Wildlife : public Placed {
public:
    static constexpr size_t MAX_CATS = 60, FLOCKS = 7;
    static constexpr float FAR = 160;    // [m] from the camera, beyond which an animal moves
    static constexpr int FAR_EVERY = 6;  // in every so many frames

    static Wildlife& create(Object& parent, const GameMap& map);
    // The sitting dogs of lone houses and whatever else a map lists to be looked at.
    static void add_critters(Placed& parent, const GameMap& map);

    explicit Wildlife(const GameMap& map) : map_(map) {}
    std::vector<AnimalBody*> animals;
    std::vector<Flock*> flocks;
    void noise(Vec3 from, float radius);

    void enter() override;
    void frame(float dt) override;

private:
    void give_way();
    void _spawn(std::string_view kind, Vec3 at, const AnimalPen& pen);
    const GameMap& map_;
    float _t = 0;  // [s]
};

}  // namespace game
