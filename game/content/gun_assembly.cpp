// Guns are assembled once for each definition, length, optic and paint; each request gets a copy.
#include "game/content/gun_assembly.h"

#include <tuple>

#include "engine/base/cache.h"
#include "engine/base/hash.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/content/gun_hold.h"
#include "game/core/tables/weapon_skins.h"

namespace game {
namespace {

// All that assembly reads of a definition: two that agree in it are the same gun.
int64_t looks_of(const WeaponDef& def) {
    // A field that assembly starts to read must be added here, or guns that differ in it would
    // share one template.
    StableHash hash;
    hash.add(def.mesh).add(def.model).add(def.slot).add(double(def.length));
    hash.add(double(def.grip_along))
        .add(double(def.grip_up))
        .add(double(def.sight_frac))
        .add(double(def.optic_scale));
    hash.add(def.own_sights).add(def.flip).add(def.gold).add(def.silenced);
    for (const IronSight& box : def.irons) hash.add(Vec3(box.x_from, box.x_to, box.y_from));
    return hash.value();
}

using Key = std::tuple<int64_t, int, std::string, std::string>;  // definition, length, optic, skin
// The cache owns the templates and hands out references; what leaves for a caller outside is a
// copy.
struct Templates {
    Cache<Key, std::unique_ptr<GunModel>> guns{Lifetime::owner};
};
Templates& templates() { return Game::current().state<Templates>(); }

// Gold guns take no skin, and an unknown skin counts as none. Both end up with the empty name, and
// so with the key of the unpainted gun.
std::string_view skin_worn(const WeaponDef& def, std::string_view skin) {
    return def.gold || !WeaponData::SKINS.has(skin) ? std::string_view() : skin;
}
// Lengths are told apart to a tenth of a millimetre: 0.65 gives 6500. Rounding, not cutting off,
// keeps a float just under 0.65 from becoming 6499.
Key key_of(const WeaponDef& def, float length, std::string_view optic, std::string_view skin) {
    return {looks_of(def), round_i(double(length) * 10000), std::string(optic), std::string(skin)};
}

std::unique_ptr<GunModel> copy_of(const GunModel& from) {
    auto gun = make<GunModel>();
    gun->name = from.name;
    copy_below(from, *gun);
    gun->info = from.info;
    // The copied pointer still leads into the gun it was copied from, so it is looked up again by
    // name among the copy's own children. The optic must therefore be called "Mira".
    if (gun->info.optic) gun->info.optic = gun->find<Placed>("Mira");
    return gun;
}

void add_silencer(GunAssembly& it) {
    Vec3& muzzle = it.gun.info.muzzle;
    // Only height and side are corrected from the points at the front; x stays, as the barrel's
    // end is already known.
    if (auto tip = barrel_tip(it.points, muzzle.x, 0.03f * it.length)) muzzle.y = tip->y, muzzle.z = tip->z;
    constexpr float kRadius = 0.021f, kOverlap = 0.01f;  // [m]
    float size = 0.2f * it.length;
    Surface tube = cylinder_surface(kRadius, kRadius, size, 16);
    static const MaterialPtr dark = make_material({0.05f, 0.05f, 0.055f}, 0.45f, 0.6f);
    // The barrel points to -x, and the tube starts 1 cm inside it. For a gun of 0.5 m the tube is
    // 0.1 m long, its centre lies 0.04 m ahead of the muzzle, and the muzzle then moves 0.09 m
    // forward.
    add_part(it.gun, std::move(tube), muzzle - Vec3(size / 2 - kOverlap, 0, 0), dark, {0, 0, kPi / 2});
    // Names the child added last, so nothing may be added between these two lines.
    it.gun.children().back()->name = "Silenciador";
    muzzle.x -= size - kOverlap;
}

void find_holds(GunAssembly& it) {
    // Of the way to the muzzle; [m] that an arm reaches beyond the shoulder with the butt, and that two hands need.
    constexpr float kAhead = 0.55f, kReach = 0.53f, kApart = 0.14f;
    GunInfo& info = it.gun.info;
    Aabb rear;
    for (Vec3 p : it.points)
        if (p.x > info.back - 0.03f * it.length) rear.add(p);
    if (!rear.empty()) info.butt = {info.back, rear.center().y, rear.center().z};
    // Muzzle -0.6 and back 0.25 give the larger of -0.33 and -0.28, so the arm's reach decides:
    // -0.28. A short gun with muzzle -0.15 and back 0.05 gives -0.0825, which is moved out to
    // -0.14 to leave room for both hands.
    info.guard.x = std::min(std::max(kAhead * info.muzzle.x, info.back - kReach), -kApart);
    // Turns the gun so that its x becomes z, the axis that fore_end_at cuts across. Its -z becomes
    // x, hence the minus sign when the middle is turned back. Without a cut, the guard keeps the
    // height and side it had.
    const Mat3 barrel_ahead = from_yaw(-kPi / 2);
    if (const auto cut = fore_end_at(it.gun, info.guard.x, kInfinity, {barrel_ahead, {}}))
        info.guard = {info.guard.x, cut->bottom, -(cut->left + cut->right) / 2};
}

std::unique_ptr<GunModel> assemble(const WeaponDef& def, float length, std::string_view optic) {
    auto gun = make<GunModel>();
    gun->name = "Arma";
    Placed& model = gun->add(Assets::instance(def.mesh));
    if (def.flip) model.set_local({Mat3(1, 0, 0, 0, -1, 0, 0, 0, -1), Vec3(0)});
    GunAssembly it{def, length, optic, *gun, model};

    // A scope of its own is better than any strong optic, and makes room for the others.
    int zoom = WeaponData::optic_zoom(optic);
    if (auto scopes = model.find_all<Placed>("Scope"); !scopes.empty()) it.scope = scopes.back();
    // With a scope of its own, a gun takes an optic of zoom 2 and loses the scope, but keeps the
    // scope when zoom 4 is asked for. Without any optic the scope goes too; "?" leaves it on.
    it.mounts = zoom > 0 && !(it.scope && zoom >= 4);
    if (it.scope && optic != "?" && (it.mounts || zoom == 0)) {
        it.scope->free_now();
        it.scope = nullptr;
    }

    // Measured after the scope has gone and before the iron sights do, so a removed scope doesn't
    // count, while stripping the irons changes neither scale nor grip.
    it.box = Assets::bounds(model);
    if (it.mounts) strip_irons(model, def);
    it.scale = length / std::max(it.box.size().x, 0.001f);

    Vec3 size = it.box.size();
    std::vector<Vec3> points = points_of(model);
    it.grip = it.box.min + size * Vec3(def.grip_along, def.grip_up, 0);
    it.grip.z = def.own_sights ? 0 : it.box.center().z;
    // Still in the model's own units, so the slice is 3% of the unscaled length.
    if (!def.own_sights && !def.flip)
        if (auto tip = barrel_tip(points, it.box.min.x, 0.03f * size.x)) it.grip.z = tip->z;
    // Puts the grip at the gun's origin. The points follow through the same transform, and from
    // here on every step works in the gun's space, in metres.
    model.set_local({model.local().basis * it.scale, -it.grip * it.scale});
    for (Vec3& p : points) p = model.local()(p);
    it.points = std::move(points);

    GunInfo& info = gun->info;
    info.top = (it.box.max.y - it.grip.y) * it.scale;
    info.bottom = (it.box.min.y - it.grip.y) * it.scale;
    info.muzzle = {(it.box.min.x - it.grip.x) * it.scale,
                   (it.box.min.y + 0.72f * size.y - it.grip.y) * it.scale, 0};
    info.back = (it.box.max.x - it.grip.x) * it.scale;
    // Comes before the sight and the silencer are added, so that neither is cut as part of the
    // fore-end. The silencer has to be last of the three, because it moves the muzzle that the
    // other two read.
    find_holds(it);
    fit_sight(it);

    if (def.gold) put_gold_on(model);
    if (def.gold || def.silenced) add_silencer(it);
    for (Drawable* part : gun->find_all<Drawable>()) part->change().shadow = Shadow::off;
    return gun;
}

const GunModel& template_of(const WeaponDef& def, float length, std::string_view optic,
                            std::string_view skin) {
    // A painted gun starts from a copy of the unpainted template, so all skins share one assembly.
    // The cache is entered again while it is building; the empty skin ends that after one step.
    return *templates().guns.get(key_of(def, length, optic, skin), [&] {
        if (skin.empty()) return assemble(def, length, optic);
        std::unique_ptr<GunModel> painted = copy_of(template_of(def, length, optic, {}));
        put_skin_on(*painted, skin, def.mesh);
        return painted;
    });
}

}  // namespace

// Transforms add up from the children down; the model's own is left out, so moving the model
// doesn't change the result. Hidden meshes count too.
std::vector<Vec3> points_of(const Placed& model) {
    std::vector<Vec3> points;
    auto take = [&](const Object& object, Transform at, auto&& self) -> void {
        if (auto* placed = dynamic_cast<const Placed*>(&object)) at = at * placed->local();
        if (auto* part = dynamic_cast<const MeshObject*>(&object); part && part->mesh())
            for (const Surface& surface : part->mesh()->surfaces)
                for (Vec3 p : surface.positions) points.push_back(at(p));
        for (const Object* child : object.children()) self(*child, at, self);
    };
    for (const Object* child : model.children()) take(*child, {}, take);
    return points;
}

// The front is at low x. The middle of the box is used, not the mean of the points, so a side with
// more vertices doesn't pull it over. Empty if no point lies in the slice.
std::optional<Vec3> barrel_tip(const std::vector<Vec3>& points, float front_x, float slice) {
    Aabb tip;
    for (Vec3 p : points)
        if (p.x < front_x + slice) tip.add(p);
    if (tip.empty()) return {};
    return tip.center();
}

void add_part(Placed& to, Surface form, Vec3 at, MaterialPtr material, Vec3 rotation) {
    form.material = std::move(material);
    MeshObject& part = to.add<MeshObject>(make_mesh(std::move(form)));
    part.set_position(at);
    part.set_rotation(rotation);
}

std::unique_ptr<GunModel> Assets::gun(const WeaponDef& def, float length, std::string_view optic,
                                      std::string_view skin) {
    return copy_of(template_of(def, length, optic, skin_worn(def, skin)));
}

// Builds nothing. It must form its key just as gun() does, or the answer would be about another
// template.
bool Assets::gun_ready(const WeaponDef& def, float length, std::string_view optic, std::string_view skin) {
    return templates().guns.ready(key_of(def, length, optic, skin_worn(def, skin)));
}

}  // namespace game
