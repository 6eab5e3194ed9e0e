// The soldiers: who wears what.
#include "standin/kit/assets.h"
#include "standin/soldiers/kit/clips.h"
#include "standin/soldiers/kit/heads.h"

namespace standin {
namespace {

// The last step for each soldier. The clips are baked from the figure of this very body, so a body
// with other proportions gets poses worked out for it. They are added to the finished model just
// before it is written.
Bytes packed(BodyBuilder& body, const std::string& name) {
    Model model = body.build(name, 1024);
    model.clips = make_clips(body.figure);
    return write_glb(model);
}

Bytes make_swat() {
    BodyBuilder body;
    // The kit is made from the body before anything is put on, because nearly all the pieces below
    // take both. Here it keeps its default colours; the other soldiers pass two of their own.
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
    Kit kit(body, tone::cloth * 1.8f, {0.105f, 0.070f, 0.036f});
    add_trousers(body, kit, 140);
    // The shirt call gets 0.335 where the three soldiers below pass 0.517; this is the one with
    // the sleeves turned up. The last number differs for each soldier, as it does for the
    // trousers.
    add_shirt(body, kit, 0.335f, 150);
    add_boots(body, kit);
    add_gloves(body, kit);
    add_knee_pads(body, kit);
    add_chest_rig(body, kit);
    add_belt(body, kit);
    // Face and cap take the body alone, so the colours given to the kit don't reach them through
    // these calls.
    add_bearded_face(body);
    add_sunglasses(body, kit);
    add_cap(body);
    add_headset(body, kit);
    return packed(body, "swat_guy");
}

// A mask below a hood, a pack on the back.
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
    // The hood goes with the balaclava and the mask; this soldier has neither helmet nor headset.
    add_hood(body, kit);
    return packed(body, "gas_mask");
}

// Slimmer, a braid below the helmet.
Bytes make_swat_feminina() {
    // The 1 selects the slimmer figure; the other soldiers use the default. Since packed() bakes
    // from body.figure, the choice reaches the clips as well.
    BodyBuilder body(1);
    Kit kit(body, tone::cloth * 1.6f, tone::webbing * 0.8f);
    add_trousers(body, kit, 340);
    add_shirt(body, kit, 0.517f, 350);
    add_boots(body, kit);
    add_gloves(body, kit);
    add_knee_pads(body, kit);
    add_chest_rig(body, kit);
    add_belt(body, kit);
    add_balaclava(body, kit);
    add_goggles(body, kit);
    add_helmet(body, kit);
    add_headset(body, kit);
    add_braid(body);
    return packed(body, "swat_feminina");
}

// Blued steel from head to shin.
Bytes make_supersoldado() {
    BodyBuilder body;
    Kit kit(body, tone::cloth * 1.2f, tone::webbing * 0.7f);
    // Registered before the armour and the closed helmet, which both take this number and so share
    // one steel.
    int plate = body.finish([](const Spot& spot) { return steel_paint(spot); });
    add_trousers(body, kit, 440);
    add_shirt(body, kit, 0.517f, 450);
    add_boots(body, kit);
    add_gloves(body, kit);
    // The armour stands in for the pads and the carrier that the first soldier wears as separate
    // pieces.
    add_armour(body, plate);
    add_belt(body, kit);
    add_balaclava(body, kit);
    add_closed_helmet(body, kit, plate);
    return packed(body, "supersoldado");
}

// The file names are the same as those of the arms in arms.cpp, with skins in place of bracos. A
// soldier renamed here has to be renamed there too if the pairs are to keep matching.
const Asset swat("assets/custom/skins/swat.glb", make_swat);
const Asset swat_guy("assets/custom/skins/swat_guy.glb", make_swat_guy);
const Asset gas_mask("assets/custom/skins/gas_mask.glb", make_gas_mask);
const Asset swat_feminina("assets/custom/skins/swat_feminina.glb", make_swat_feminina);
const Asset supersoldado("assets/custom/skins/supersoldado.glb", make_supersoldado);

}  // namespace
}  // namespace standin
