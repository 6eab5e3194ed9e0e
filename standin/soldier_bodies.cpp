// The soldiers: who wears what.
#include "standin/kit/assets.h"
#include "standin/soldier_clips.h"
#include "standin/soldier_heads.h"

namespace standin {
namespace {

// Takes the body by reference after the last piece has been added. The clips are baked from that
// same body's figure and must be set before write_glb, which turns the finished model into bytes.
Bytes packed(BodyBuilder& body, const std::string& name) {
    Model model = body.build(name, 1024);
    model.clips = make_clips(body.figure);
    return write_glb(model);
}

Bytes make_swat() {
    BodyBuilder body;
    Kit kit(body);
    add_trousers(body, kit);
    add_shirt(body, kit);
    add_boots(body, kit);
    add_gloves(body, kit);
    add_knee_pads(body, kit);
    add_elbow_pads(body, kit);
    add_plate_carrier(body, kit);
    add_belt(body, kit);
    add_balaclava(body, kit);
    add_goggles(body, kit);
    add_helmet(body, kit);
    add_headset(body, kit);
    return packed(body, "swat");
}

// Cap and sunglasses, sleeves turned up, magazines on a harness.
Bytes make_swat_guy() {
    BodyBuilder body;
    // These two colours replace the Kit defaults. The default cloth is tone::cloth times 1.5, so
    // 1.8 makes this soldier's cloth 1.2 times as bright, while the 1.3 used for gas_mask gives
    // about 0.87.
    Kit kit(body, tone::cloth * 1.8f, {0.105f, 0.070f, 0.036f});
    add_trousers(body, kit, 140);
    add_shirt(body, kit, 0.335f, 150);
    add_boots(body, kit);
    add_gloves(body, kit);
    add_knee_pads(body, kit);
    add_chest_rig(body, kit);
    add_belt(body, kit);
    add_bearded_face(body);
    add_sunglasses(body, kit);
    add_cap(body);
    add_headset(body, kit);
    return packed(body, "swat_guy");
}

// A mask below a hood, a pack on his back.
Bytes make_gas_mask() {
    BodyBuilder body;
    Kit kit(body, tone::cloth * 1.3f, {0.062f, 0.038f, 0.018f});
    add_trousers(body, kit, 240);
    add_shirt(body, kit, 0.517f, 250);
    add_boots(body, kit);
    add_gloves(body, kit);
    add_chest_rig(body, kit);
    add_rucksack(body, kit);
    add_belt(body, kit);
    add_balaclava(body, kit);
    add_gas_mask(body, kit);
    add_hood(body, kit);
    return packed(body, "gas_mask");
}

// The recipe is passed as a function, not as finished bytes. soldier_arms.cpp also has a swat and
// a make_swat; the unnamed namespaces keep the two pairs apart when the program is linked.
const Asset swat("assets/custom/skins/swat.glb", make_swat);
const Asset swat_guy("assets/custom/skins/swat_guy.glb", make_swat_guy);
const Asset gas_mask("assets/custom/skins/gas_mask.glb", make_gas_mask);

}  // namespace
}  // namespace standin
