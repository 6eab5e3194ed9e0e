// The first-person arms of each soldier.
#include "standin/kit/assets.h"
#include "standin/soldier_gloves.h"
#include "standin/soldier_sleeves.h"

namespace standin {
namespace {

Bytes make_swat() {
    ArmBuilder arm;
    // The rubber finish is made first because the knuckle guard, the finger plates and the strap's
    // pull tab all take its number, so the three share one finish instead of three copies.
    int rubber = arm.finish([](const Spot& spot) { return rubber_paint(spot, tone::rubber); });
    add_glove(arm, {});
    add_knuckle_guard(arm, rubber);
    add_finger_plates(arm, rubber);
    add_wrist_strap(arm, tone::dark_cloth * 0.6f, rubber);
    add_sleeve(arm, {});
    return write_glb(arm.build("swat"));
}

const Asset swat("assets/custom/bracos/swat.glb", make_swat);

}  // namespace
}  // namespace standin
