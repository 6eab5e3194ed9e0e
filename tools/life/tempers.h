#pragma once
// Ways in which different people play battle royale.
#include "game/shared/vehicle.h"
#include "tools/together/islander.h"

namespace game {

class Temper : public Islander {
public:
    enum Way : uint8_t {
        plays,    // as one should
        fumbles,  // as one should, with a slow and unsteady hand
        lingers,  // searches near the landing place until the fire is there
        hides,    // goes into the nearest bunker or lone house, and waits for the fire
        rides,    // stays in the plane to its end, and then stands still
        swims,    // out to sea, and back only from the fire
        drives,   // the nearest car, all match long
        stabs,    // fights with the knife only
        WAYS
    };
    static constexpr std::string_view NAMES[] = {"plays", "fumbles", "lingers", "hides",
                                                 "rides", "swims",   "drives",  "stabs"};
    explicit Temper(Way way);
    void step(float dt) override;

protected:
    Vec3 choose_goal(const Player& me) override;
    bool takes_what_is_offered() const override;

private:
    Vec3 hideout(Vec3 here) const;
    VehicleBody* nearest_car(Vec3 here) const;
    void stab(Player& me, float dt);
    void watch(float dt);
    void drive(Player& me, float dt);

    Way way_;
    Vec3 home_ = kNowhere;
    std::vector<Vec3> route_;
    float backs_ = 0, stuck_ = 0, watches_ = 0;  // [s]
};

}  // namespace game
