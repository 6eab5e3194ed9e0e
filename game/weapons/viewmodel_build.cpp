// Putting together what is in hand, each time that it changes.
#include <algorithm>
#include <map>

#include "engine/base/text.h"
#include "engine/scene/draw_ahead.h"
#include "engine/scene/graphics.h"
#include "engine/scene/particles.h"
#include "game/content/gun_hold.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/knives.h"
#include "game/shared/mode.h"
#include "game/weapons/grenade.h"
#include "game/weapons/hit_effects.h"
#include "game/weapons/viewmodel.h"
#include "game/weapons/viewmodel_materials.h"

namespace game {
namespace {

constexpr std::string_view MAG_NAMES[] = {"pente", "mag"};
constexpr std::string_view ACTION_NAMES[] = {"ferrolho", "bolt", "slide", "bomba", "pump"};

constexpr Vec3 kLongHip{0.12f, -0.155f, -0.34f}, kLongGrip{0, -0.03f, 0.06f};
constexpr Vec3 kPistolHip{0.11f, -0.135f, -0.33f}, kPistolGrip{0, -0.02f, -0.02f};
constexpr Vec3 kKnifeHip{0.15f, -0.17f, -0.33f}, kGrenadeHip{0.15f, -0.115f, -0.33f};
constexpr Color kFlash{1, 0.75f, 0.4f};

// How far ahead of the eye the sight is, fully aimed.
float eye_distance(std::string_view optic) {
    const int zoom = WeaponData::optic_zoom(optic);
    // Zoom 2 is tested first, so the middle distance is left for 1 and 3; no zoom, or 4 and more,
    // gives 0.3 m.
    return zoom == 2 ? 0.135f : zoom > 0 && zoom < 4 ? 0.2f : 0.3f;
}

bool contains_any(std::string_view name, std::span<const std::string_view> words) {
    // Only the name is lowered, so the words themselves must be in lower case. A word may stand
    // anywhere in it: "Mag_01" matches "mag".
    const std::string low = to_lower(name);
    return std::ranges::any_of(words,
                               [&](std::string_view word) { return low.find(word) != std::string::npos; });
}

}  // namespace

void Viewmodel::warm(std::span<const std::string_view> weapons) {
    if (!Graphics::has_display()) return;
    // The first-person materials go on before the drawing, since those are what the hand will show
    // later.
    auto show = [](std::unique_ptr<Placed> model) {
        ViewmodelMaterials::put_on(*model);
        draw_ahead(std::move(model));
    };
    for (std::string_view id : weapons) {
        const WeaponDef& def = WeaponData::get_def(id);
        const bool pistol = def.model == "pistol";
        // The same lengths as in _build_long_gun and _build_pistol.
        show(Assets::gun(def, def.length * (pistol ? VIEW_SCALE_PISTOL : VIEW_SCALE), pistol ? "?" : ""));
    }
    for (const KnifeModel& knife : KNIVES) show(Assets::instance(knife.id));
    for (const GrenadeKind& kind : WeaponData::GRENADES) show(Grenade::make_model(kind.id));
}

void Viewmodel::_build_model() {
    if (item_.root) {
        item_.root->set_visible(false);
        item_.root->free();
    }
    // Everything in here and in hand_specs_ points into the old tree, so both are emptied before
    // anything new is built.
    item_ = {};
    item_.root = &add<Placed>();
    item_.kind = weapon.def.model;
    hand_specs_.clear();

    if (item_.kind == "knife")
        _build_knife();
    else if (item_.kind == "grenade")
        _build_grenade_hand();
    else if (item_.kind == "pistol")
        _build_pistol();
    else
        _build_long_gun();
    // The order matters from here on. The arms need the hand_specs_ that the builders above have
    // filled, the materials must reach the arms too, and add_flash hangs its mesh on the muzzle
    // that every builder marks.
    _build_arms();
    ViewmodelMaterials::put_on(*item_.root);
    _ensure_view_fill();
    // Part::put() moves a pivot from its rest, so this must be the place where the finished build
    // left it.
    for (Part* part : {&item_.mag, &item_.lh, &item_.rh, &item_.action})
        if (*part) part->rest = part->pivot->position();
    add_flash();
    _collect_react_mats();
}

// --- guns --------------------------------------------------------------------------------------------------

Viewmodel::PlacedGun Viewmodel::_place_gun_model(float length, Vec3 grip) {
    const bool own_sights = item_.kind == "pistol" && weapon.optic.empty();
    GunModel& gun =
        item_.root->add(Assets::gun(weapon.def, length, own_sights ? "?" : weapon.optic, weapon.gun_skin));
    gun.set_yaw(-kPi / 2);  // its barrel runs toward its own -x
    gun.set_position(grip);
    const GunInfo& info = gun.info;
    // The turn takes the model's x to z, hence the swapped coordinates: a muzzle at x = -0.5 with
    // the grip at z = 0.06 ends at z = -0.44. Both points are taken to lie in the middle plane, x
    // = 0.
    return {&gun, grip.y + info.top, grip + Vec3(0, info.muzzle.y, info.muzzle.x),
            grip + Vec3(0, info.sight.y, info.sight.x)};
}

// Of a shotgun with nothing but a bead.
bool Viewmodel::aims_from_halfway() const {
    return item_.kind == "shotgun" && weapon.optic.empty() && !weapon.def.own_sights;
}

void Viewmodel::_build_long_gun() {
    const WeaponDef& def = weapon.def;
    const bool shotgun = item_.kind == "shotgun";
    const float length = def.length * VIEW_SCALE;
    const PlacedGun placed = _place_gun_model(length, kLongGrip);

    item_.sight = placed.sight;
    if (aims_from_halfway()) {
        // The eye aims over a point half way along the gun, 12 mm above its top, while the bead
        // stands farther ahead. On a gun 1 m long in view they are at z = -0.5 and -0.62.
        item_.sight = {0, placed.top + 0.012f, -0.5f * length};
        const MaterialPtr steel = Arms::_metal({0.2f, 0.2f, 0.22f});
        const Vec3 bead{0, placed.top + 0.004f, -0.62f * length};
        Arms::_part(*item_.root, Vec3(0.008f, 0.016f, 0.008f), bead, steel);
        Arms::_part(*item_.root, Vec3(0.006f, 0.024f, 0.018f), bead - Vec3(0, 0.016f, 0), steel);  // its foot
    }

    const Vec3 mag_at{0, -0.11f, -0.12f * length};
    item_.mag = _extract_part(*placed.gun, MAG_NAMES);
    // A shotgun gets a bare pivot, any other gun a hidden box. Either way mag.pivot is set from
    // here on, and whether it has children tells if there is something to see.
    if (!item_.mag) item_.mag = shotgun ? part_at(mag_at) : _spare_mag(mag_at, {0.032f, 0.11f, 0.055f});
    item_.mag_hold = {-0.03f, -0.07f, 0.02f};
    if (def.rocket && !item_.mag.pivot->children().empty()) {  // by the end of its motor
        const Aabb rocket = Assets::bounds(*item_.mag.pivot);
        // +z is toward the eye, so max.z is the rear end: the hand takes the rocket 8 cm before it
        // and 5 cm below its middle. Subtracting the rest makes the place relative to the pivot.
        item_.mag_hold = Vec3(-0.03f, rocket.center().y - 0.05f, rocket.max.z - 0.08f) - item_.mag.rest;
    }
    item_.action = _extract_part(*placed.gun, ACTION_NAMES);
    if (!item_.action) item_.action = part_at({0, placed.top, 0.02f});

    // The left hand goes a third of the way along the gun, but no farther than 0.3 m: a length of
    // 0.6 gives 0.198, one of 1.2 would give 0.396 and is held at 0.3.
    item_.lh = part_at(item_.kind == "sniper" ? Vec3(-0.03f, -0.1f, -0.22f)
                                              : Vec3(-0.01f, -0.05f, -std::min(0.33f * length, 0.3f)));
    constexpr Vec3 kTrigger{0, -0.075f, 0.075f};
    // Only a sniper rifle that is not semi-automatic, and whose model has a moving action, is
    // worked by hand. Its right hand then gets a pivot of its own, so that it can leave the
    // trigger; otherwise it hangs on the root and moves with the gun.
    const bool bolt = item_.kind == "sniper" && !def.semi && !item_.action.pivot->children().empty();
    if (bolt) {
        const Aabb lever = Assets::bounds(*item_.action.pivot);
        // The knob is looked for at the right, lower, rear corner of the lever's box, a little
        // inside it.
        item_.bolt_knob =
            Vec3(lever.max.x - 0.01f, lever.min.y + 0.01f, lever.max.z - 0.02f) - item_.action.rest;
        item_.rh = part_at(kTrigger);
        _right_arm(*item_.rh.pivot, Vec3(0), def.right_grip);
    } else {
        _right_arm(kTrigger, def.right_grip);
    }
    _left_arm(*item_.lh.pivot, def.left_grip);
    mark_muzzle(*item_.root, placed.muzzle);
    item_.hip = kLongHip;
    // The opposite of the sight's place, so that the sight comes to the middle of the view at the
    // wanted distance. A sight at (0, 0.08, -0.1) and a distance of 0.3 give (0, -0.08, -0.2), and
    // both together (0, 0, -0.3).
    item_.ads = {-item_.sight.x, -item_.sight.y, -eye_distance(weapon.optic) - item_.sight.z};
}

void Viewmodel::_build_pistol() {
    const PlacedGun placed = _place_gun_model(weapon.def.length * VIEW_SCALE_PISTOL, kPistolGrip);
    item_.mag = _extract_part(*placed.gun, MAG_NAMES);
    if (!item_.mag) item_.mag = _spare_mag({0, -0.085f, -0.005f}, {0.022f, 0.07f, 0.03f});
    item_.mag_hold = {-0.03f, -0.07f, 0.02f};
    item_.action = _extract_part(*placed.gun, ACTION_NAMES);
    if (!item_.action) item_.action = part_at(Vec3(0));
    item_.lh = part_at({-0.035f, -0.09f, -0.02f});
    _right_arm({0, -0.06f, 0});
    _left_arm(*item_.lh.pivot, "support");
    mark_muzzle(*item_.root, placed.muzzle);
    item_.hip = kPistolHip;
    item_.sight = placed.sight;
    // With an optic, the sight itself stands 0.2 m ahead. Without one, the viewmodel's origin goes
    // to -0.24 wherever the sight lies along the barrel.
    item_.ads = {-item_.sight.x, -item_.sight.y, weapon.optic.empty() ? -0.24f : -0.2f - item_.sight.z};
}

// The first part with one of these words in its name gets a pivot at its origin.
Viewmodel::Part Viewmodel::_extract_part(Placed& gun, std::span<const std::string_view> names) const {
    Placed* part = nullptr;
    gun.walk([&](Object& object) {
        if (auto* it = dynamic_cast<Placed*>(&object); it && contains_any(it->name, names)) part = it;
        return !part;
    });
    if (!part) return {};
    Transform at = part->local();
    // Gathers the part's place in the root's space, parent by parent, before move_to changes its
    // parent. The gun must already hang below item_.root, where the climb ends.
    for (Object* above = part->parent(); above != item_.root; above = above->parent())
        if (auto* placed = dynamic_cast<Placed*>(above)) at = placed->local() * at;
    // The pivot takes the place alone; turn and scale stay with the part. So the pivot's axes are
    // those of model space, and offsets given to put() run along them.
    Part it = part_at(at.origin);
    part->move_to(*it.pivot);
    part->set_local({at.basis, Vec3(0)});
    return it;
}

Viewmodel::Part Viewmodel::part_at(Vec3 at) const {
    // Directly below the root, so that its position is in model space. With nothing hung on it, it
    // still serves as a place that can be moved.
    Placed& pivot = item_.root->add<Placed>();
    pivot.set_position(at);
    return {&pivot, at};
}

Viewmodel::Part Viewmodel::_spare_mag(Vec3 at, Vec3 size) {
    Part it = part_at(at);
    Arms::_part(*it.pivot, size, Vec3(0), Arms::_metal({0.16f, 0.16f, 0.17f}), {-0.15f, 0, 0});
    // Hidden at first; mag_spare marks it as no part of the gun's model.
    it.pivot->set_visible(false);
    item_.mag_spare = true;
    return it;
}

void Viewmodel::mark_muzzle(Placed& on, Vec3 at) {
    // It moves with whatever it hangs on: the knife's turns with the blade, the others follow the
    // root.
    item_.muzzle = &on.add<Placed>();
    item_.muzzle->set_position(at);
}

// It lights the world too, so it comes after the materials.
void Viewmodel::add_flash() {
    const TracerLook* look = RankRewards::TIROS.find(BattlePass::gear("tiro"));
    // The light belongs to the viewmodel and outlives a rebuild, so it is made once. Its colour is
    // set at each build, as the chosen tracer may have changed.
    if (!flash_light_) {  // beside the gun, so that a shot lights the room also while the scope hides it
        flash_light_ = &add<PointLight>();
        flash_light_->energy = 3;
        flash_light_->range = 6;
        flash_light_->specular = 0.15f;  // or every edge of the gun would be outlined in gold
        flash_light_->set_visible(false);
    }
    flash_light_->color = look ? look->flash : kFlash;
    // The mesh goes away with the old item and is made anew each time. frame() and shot() use it
    // without a test for null.
    MeshObject& mesh = item_.muzzle->add<MeshObject>(HitEffects::flash_mesh());
    mesh.change().shadow = Shadow::off;
    if (look) mesh.change().material = HitEffects::flash_mat(look->id);
    mesh.set_visible(false);
    item_.flash_mesh = &mesh;
}

// --- knife and grenades ------------------------------------------------------------------------------------

void Viewmodel::_build_knife() {
    const float length = weapon.def.length;
    Placed& pivot = item_.root->add<Placed>();
    pivot.set_rotation({0.1f, 0.42f, -0.55f});
    Placed& holder = pivot.add<Placed>();
    // The columns say where the model's axes go: its y, along the blade, to -z. That is why the
    // length below is measured in y.
    holder.set_local({Mat3(Vec3(0, 1, 0), Vec3(0, 0, -1), Vec3(-1, 0, 0)), Vec3(0)});  // the tip ahead

    Placed& knife = holder.add(Assets::instance(BattlePass::knife()));
    // Brings any model to the weapon's length: one 2 units long for a length of 0.5 is scaled by
    // 0.25. The lower bound keeps a model without height from dividing by zero.
    knife.set_scale(length / std::max(Assets::bounds(knife).size().y, 0.001f));

    _right_arm({0, -0.01f, 0.03f}, "knife");
    mark_muzzle(pivot, {0, 0, -0.8f * length});
    // The same place twice, so aiming does not move it.
    item_.hip = item_.ads = kKnifeHip;
    _knife_fx(pivot, length);
}

void Viewmodel::_build_grenade_hand() {
    const std::string_view kind = weapon.grenade_kind;
    const bool bottle = Grenade::row_of(kind).is_bottle();
    Placed& grenade = item_.root->add<Placed>();
    grenade.add(Grenade::make_model(kind));
    grenade.set_position({0, bottle ? 0.04f : 0.045f, -0.02f});
    if (bottle) {
        grenade.set_scale(0.72f);
        grenade.set_rotation({-0.25f, 0, 0});
    }
    item_.grenade = &grenade;
    _right_arm({0, -0.02f, 0.02f}, "nade");
    // A grenade has no barrel, but add_flash() and frame() need a muzzle in every item.
    mark_muzzle(*item_.root, Vec3(0));
    item_.hip = item_.ads = kGrenadeHip;
}

// --- arms --------------------------------------------------------------------------------------------------

// The palm lies against the gun from below, with the knuckles beyond its right side.
Vec3 Viewmodel::under_fore_end(const Grip& grip) {
    // [m] half the palm's thickness; the most that the hand leaves its place in the table.
    constexpr float kPalm = 0.017f, kMost = 0.06f;
    struct Known {
        std::map<std::string_view, Vec3> shifts;  // by weapon
    };
    auto& known = Game::current().state<Known>().shifts;
    // The first result for a weapon id serves later builds too; another skin or optic is not
    // measured again. The keys are views, so the text of the ids must outlive the map.
    if (auto found = known.find(weapon.def.id); found != known.end()) return found->second;
    const Vec3 hand = item_.lh.pivot->position() + grip.offset;
    Vec3 shift = grip.shift;
    if (auto gun = fore_end_at(*item_.root, hand.z, 0.12f)) {
        const Vec3 palm{(gun->left + gun->right) / 2 - 0.016f, gun->bottom - kPalm, hand.z};
        // Where nothing can be measured, the table's shift stands. Otherwise each axis may leave
        // it by 6 cm: with -0.01 in the table, a measured -0.09 becomes -0.07.
        shift = glm::clamp(palm - hand, grip.shift - kMost, grip.shift + kMost);
    }
    return known[weapon.def.id] = shift;
}

// A reload takes the magazine by its foot, with the palm below it. `palm` is where the hand has it.
void Viewmodel::hold_magazine(Vec3 palm) {
    // A rocket keeps the hold that _build_long_gun measured, and a bare pivot has no foot to find.
    if (!item_.mag || item_.mag.pivot->children().empty() || weapon.def.rocket) return;
    constexpr float kPalm = 0.02f;  // [m] half its thickness
    const Aabb box = Assets::bounds(*item_.mag.pivot);
    float foot = box.center().z, lowest = kInfinity;  // curved ones reach forward
    // Seven cuts from front to rear, leaving out the two ends. A later one wins only if it is more
    // than 2 mm lower: of -0.100, -0.101 and -0.110 the first and then the third are taken. The
    // middle of the box remains only if no cut meets anything.
    for (int i = 1; i < 8; ++i) {
        const float z = lerp(box.min.z, box.max.z, float(i) / 8);
        // The box is measured around the rest, the cut in the pivot's own space.
        const auto cut = fore_end_at(*item_.mag.pivot, z - item_.mag.rest.z, kInfinity);
        if (cut && cut->bottom < lowest - 0.002f) lowest = cut->bottom, foot = z;
    }
    // The hand's frame already stands off its pivot by `palm`, so that is taken away again; what
    // remains is where the left hand's pivot has to go.
    item_.mag_hold = Vec3(box.center().x - 0.016f, box.min.y - kPalm, foot) - item_.mag.rest - palm;
}

Placed& Viewmodel::shell_in(Placed& hand) const {
    constexpr float kRadius = 0.0105f, kLength = 0.062f, kBase = 0.014f;  // [m]
    Placed& shell = hand.add<Placed>();
    shell.set_position({0.012f, 0.018f, -0.047f});  // its mouth toward the muzzle
    // The shell lies along the hand's x from -0.031 to 0.031. Its metal base ends at -0.017, and
    // is slightly wider than the red case.
    const Vec3 back{-kLength / 2, 0, 0}, rim = back + Vec3(kBase, 0, 0);
    Arms::_seg(shell, rim, -back, kRadius, Arms::_poly({0.62f, 0.05f, 0.04f}), kRadius * 0.96f);
    Arms::_seg(shell, back, rim, kRadius * 1.06f, Arms::_metal({0.78f, 0.6f, 0.25f}), kRadius * 1.04f);
    shell.set_visible(false);
    return shell;
}

void Viewmodel::_build_arms() {
    const std::string skin = Arms::skin_of(weapon);
    const bool skinned = !FPArms::path_for(skin).empty(), pistol = item_.kind == "pistol";
    const bool one_handed_or_short = pistol || item_.kind == "knife" || item_.kind == "grenade";

    std::vector<HandFrame> hands;
    for (const HandSpec& spec : hand_specs_) {
        const Grip& grip = *spec.grip;
        // The shifts in the table are for skinned arms; the simple ones stay at the plain offset.
        Vec3 shift = !skinned ? Vec3(0) : pistol ? grip.pistol_shift : grip.shift;
        // Only long guns come here, since the knife and the grenade have no left hand. The
        // magazine is measured with the shift just found, because its hold depends on where the
        // palm ends up.
        if (skinned && !spec.right && !pistol) {
            shift = under_fore_end(grip);
            hold_magazine(grip.offset + shift);
        }
        Placed& frame = Arms::hand_frame(*spec.on, spec.right, grip.x, grip.y, spec.at + grip.offset + shift);
        hands.push_back({spec.right, &frame, grip.curl});
        if (item_.kind == "shotgun" && !spec.right) item_.shell = &shell_in(frame);
    }
    react_.outfit = Arms::outfit_of(weapon);
    // The shoulders are given in view space, while the arms hang below the root, which stands at
    // the hip; hence the difference. Adding the hip again below gives arms_base in view.
    item_.arms = FPArms::build(*item_.root, skin, hands, Arms::SHOULDERS - item_.hip,
                               one_handed_or_short ? -0.12f : -0.4f, Arms::team_color(weapon), react_.outfit);
    if (item_.arms) {
        item_.arms_base = {item_.arms->local().basis, item_.arms->position() + item_.hip};
        return;
    }
    // No skinned arms came of it, so each hand gets a simple glove and forearm. `hands` was filled
    // in the order of hand_specs_, so one index serves both.
    for (size_t i = 0; i < hands.size(); ++i) {
        const HandSpec& spec = hand_specs_[i];
        const Vec3 wrist = Arms::_glove_axes(*spec.on, hands[i].frame->position(), spec.grip->x, spec.grip->y,
                                             spec.grip->curl.f[1], !spec.right);
        Arms::_forearm(*spec.on, wrist,
                       spec.right ? spec.at + Vec3(0.06f, -0.15f, 0.4f) : Vec3(-0.2f, -0.18f, 0.32f),
                       Arms::sleeve_color(weapon));
    }
}

// --- light -------------------------------------------------------------------------------------------------

// The same light on the weapon wherever one stands.
void Viewmodel::_ensure_view_fill() {
    if (!view_fill_) {
        // Hangs on the weapon and not on the viewmodel, so bob, sway and kick do not turn it. It
        // reaches only the layer that put_on gives to what is in hand.
        view_fill_ = &weapon.add<SunLight>();
        view_fill_->color = {1, 0.97f, 0.92f};
        view_fill_->reaches = ViewmodelMaterials::LAYER;
        view_fill_->set_rotation({-0.75f, 0.3f, 0});
    }
    constexpr float kByNight = 0.4f;  // less, and the weapon is a black shape
    // Set at each build, also for a light that already exists, as the mode may be another one by
    // then.
    view_fill_->energy = Mode::current().dark_hands ? kByNight : 0.8f;
}

}  // namespace game
