#pragma once
// Tells whether there is room for something. Ask here before putting or planting things on a map.
#include <optional>

#include "game/maps/land/land.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

class Room {
public:
    Room(const Land& land, const MapBuilder& builder) : m(land), b(builder) { changed(); }
    void changed();  // to be called after bunkers, houses or places were added to the land

    // At least so many metres away from the beach and from all bases, places, houses and bunkers; works up to 60.
    bool _clear_of_features(Vec3 p, double margin) const;
    bool _in_future_place(Vec3 p, double margin) const;
    bool _forest_ok(Vec3 p) const;  // for trees and what grows between them
    bool _grass_ok(Vec3 p) const;
    bool in_a_tree(Vec3 p, double reach) const;
    bool at_a_door(Vec3 p, double reach) const;
    bool is_taken(Vec3 p, double reach) const;  // by a wall, a trunk or a thing; p lies on the ground
    // A free and level spot so many metres from c, with `raio` metres round it, on the ground.
    std::optional<Vec3> _livre(Vec3 c, double r0, double r1, double raio, Rng& rng) const;

private:
    struct Feature {
        Vec3 center;
        double radius;
        bool flat;  // counts the distance over the ground, whatever the heights are
    };
    const Land& m;
    const MapBuilder& b;
    std::vector<Feature> features_;
    SegmentGrid grid_{32};
};

}  // namespace game
