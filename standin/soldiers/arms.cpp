// The first-person arms of each soldier.
#include "standin/kit/assets.h"
#include "standin/soldiers/kit/gloves.h"
#include "standin/soldiers/kit/sleeves.h"

namespace standin {
namespace {

// Registers the finish anew on each call and returns its number. Where several pieces share the
// rubber, keep the number, as make_swat() does, instead of calling this again.
int add_rubber(ArmBuilder& arm) {
    return arm.finish([](const Spot& spot) { return rubber_paint(spot, tone::rubber); });
}

// Hard knuckles, a strap, a combat shirt.
Bytes make_swat() {
    ArmBuilder arm;
    int rubber = add_rubber(arm);
    add_glove(arm, {});
    add_knuckle_guard(arm, rubber);
    add_finger_plates(arm, rubber);
    add_wrist_strap(arm, tone::dark_cloth * 0.8f, rubber);
    SleeveLook shirt;
    // Only the badge departs from the defaults of the sleeve, and the glove above takes its
    // defaults throughout.
    shirt.badge = true;
    add_sleeve(arm, shirt);
    return write_glb(arm.build("swat"));
}

// Sleeves turned up, fingers free, a watch.
Bytes make_swat_guy() {
    ArmBuilder arm;
    GloveLook glove;
    // Colours are linear-looking triples well below 1; the leather is darker than the cloth on the
    // back of the hand.
    glove.leather = {0.016f, 0.0105f, 0.0070f};
    glove.back = {0.050f, 0.050f, 0.051f};
    glove.bare_from = 0.46f;
    glove.begins = -0.07f;  // over the bare arm
    add_glove(arm, glove);
    add_knuckle_guard(arm, add_rubber(arm));
    // Named members have to stand in the order in which the struct declares them, and those left
    // out keep their defaults. The seed differs from soldier to soldier, so that no two sleeves
    // fold alike.
    add_rolled_sleeve(arm, {.color = tone::cloth * 1.25f, .baggy = 1.1f, .seed = 110});
    add_watch(arm);
    return write_glb(arm.build("swat_guy"));
}

// Long gauntlets of old leather over a heavy coat.
Bytes make_gas_mask() {
    HandStyle hand;
    // The style must be complete before the builder is made, because the constructor builds its
    // hand from it. Changes to hand after that would have no effect on the arm.
    hand.bulk = 1.07f;
    ArmBuilder arm(hand);
    GloveLook glove;
    glove.leather = {0.038f, 0.022f, 0.012f};
    glove.wear = 1;
    glove.fabric = 0;
    glove.begins = -0.032f;
    add_glove(arm, glove);
    // The gauntlet gets the same look as the glove, so leather and wear match where the two meet.
    // Changes to glove have to come before both calls.
    add_gauntlet(arm, glove);
    add_sleeve(arm,
               {.color = tone::cloth * 0.85f,
                .patch = tone::cloth * 0.55f,
                .baggy = 1.25f,
                .bulk = 0.002f,
                .seed = 210},
               Cuff::none);
    return write_glb(arm.build("gas_mask"));
}

// Close-fitting: thin gloves, ribbed cuffs over the wrists, a braided cord.
Bytes make_swat_feminina() {
    HandStyle hand;
    hand.bulk = 0.88f;
    ArmBuilder arm(hand);
    GloveLook glove;
    glove.leather = {0.0120f, 0.0110f, 0.0105f};
    glove.back = {0.022f, 0.022f, 0.024f};
    glove.thread = {0.16f, 0.035f, 0.050f};
    glove.wear = 0.4f;
    glove.begins = 0.014f;
    add_glove(arm, glove);
    add_finger_plates(arm, add_rubber(arm));
    // The bulk is signed: -0.0035 here against 0.002 for the heavy coat.
    add_sleeve(arm, {.color = tone::cloth * 1.15f, .baggy = 0.7f, .bulk = -0.0035f, .seed = 310},
               Cuff::knitted);
    add_cord(arm, {0.15f, 0.030f, 0.045f});
    return write_glb(arm.build("swat_feminina"));
}

// Plates from the finger tips to the elbow.
Bytes make_supersoldado() {
    HandStyle hand;
    hand.bulk = 1.08f;
    ArmBuilder arm(hand);
    // One steel finish serves the back plate, the knuckle guard and the vambrace. It has to be
    // registered first, since each of them takes its number; the wrist strap gets rubber of its
    // own.
    int plate = arm.finish([](const Spot& spot) { return steel_paint(spot); });
    GloveLook glove;
    glove.leather = {0.0110f, 0.0105f, 0.0100f};
    glove.back = {0.018f, 0.018f, 0.019f};
    glove.thread = {0.03f, 0.03f, 0.03f};
    add_glove(arm, glove);
    add_back_plate(arm, plate);
    add_knuckle_guard(arm, plate);
    add_wrist_strap(arm, tone::dark_cloth * 0.8f, add_rubber(arm));
    add_sleeve(arm, {.color = tone::cloth * 0.9f, .baggy = 0.8f, .seed = 410});
    add_vambrace(arm, plate);
    // build() puts "arms_" before the name, so the model is called "arms_supersoldado".
    return write_glb(arm.build("supersoldado"));
}

// Each entry ties an output path to the function that makes its bytes. The function is handed
// over, not called here. bodies.cpp uses the same names for its own makers; the unnamed namespaces
// keep the two sets apart.
const Asset swat("assets/custom/bracos/swat.glb", make_swat);
const Asset swat_guy("assets/custom/bracos/swat_guy.glb", make_swat_guy);
const Asset gas_mask("assets/custom/bracos/gas_mask.glb", make_gas_mask);
const Asset swat_feminina("assets/custom/bracos/swat_feminina.glb", make_swat_feminina);
const Asset supersoldado("assets/custom/bracos/supersoldado.glb", make_supersoldado);

}  // namespace
}  // namespace standin
