#pragma once
// The concrete floor on which the arsenal lays its guns and knives.
#include "game/menu/turntable.h"

namespace game {

class ArsenalStage : public Turntable {
public:
    void enter() override;
    void show_gun(std::string_view weapon, std::string_view skin);
    void show_knife(std::string_view model);

private:
    void add_floor();
    void add_lights();
    // Lays it flat on the floor, as large as its longer and its shorter side allow.
    void lay(Placed& pivot, std::unique_ptr<Placed> thing, Vec3 rotation, Vec2 room);

    float rest_ = 0.05f;  // [m] height of its middle
};

}  // namespace game
