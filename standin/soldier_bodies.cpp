// The soldiers: who wears what.
#include "standin/kit/assets.h"
#include "standin/soldier_clips.h"
#include "standin/soldier_gear.h"

namespace standin {
namespace {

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
    Model model = body.build("swat", 1024);
    model.clips = make_clips(body.figure);
    return write_glb(model);
}

const Asset swat("assets/custom/skins/swat.glb", make_swat);

}  // namespace
}  // namespace standin
