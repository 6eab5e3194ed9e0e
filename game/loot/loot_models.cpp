/*
 * Builds a new model for one loot item. Guns come from `Assets::gun`; other things take a prop
 * from `kProps` if its asset is real, else a shape put together here from boxes and cylinders, and
 * a grey striped box if nothing else matches. The shapes need not stand on y 0, since
 * loot_looks.cpp lifts the whole model by its bounds.
 */
#include "game/loot/loot_models.h"

#include <algorithm>

#include "engine/scene/drawable.h"
#include "game/content/assets.h"
#include "game/core/loot_names.h"
#include "game/core/tables/weapon_data.h"
#include "game/weapons/grenade.h"

namespace game {
namespace {

struct Prop {
    std::string_view type, name;
    float size;  // [m] of its longest side
    bool lies = false;
};
// The type is matched with `LootItem::type`, the name is that of the asset. A row whose asset is
// not real is passed over, and the item goes on to the later branches of `loot_model`.
constexpr Prop kProps[] = {
    {"ammo", "caixa_municao", 0.42f},     {"armor", "placa_colete", 0.42f},
    {"lanterna", "lanterna", 0.3f, true}, {"medkit", "kit_medico", 0.48f},
    {"mochila", "item_mochila", 0.6f},    {"mochila_militar", "item_mochila_militar", 0.7f},
    {"revida", "item_revida", 0.45f},     {"seringa", "item_seringa", 0.55f}};

// The new object belongs to `on`; the reference is returned so that the caller can still turn it.
MeshObject& part(Placed& on, Surface shape, Vec3 at, const MaterialPtr& look) {
    MeshObject& it = on.add<MeshObject>(make_mesh(std::move(shape)));
    it.change().material = look;
    it.set_position(at);
    return it;
}

// A box that stands on y 0, with a band in the item's colour.
void striped_box(Placed& on, Vec3 size, Vec3 foot, float tilt, Color color, Color stripe) {
    Placed& box = on.add<Placed>();
    // The object sits at the middle of the box, so the tilt turns it about its centre. A box 0.26
    // high has its middle 0.13 above the foot.
    box.set_position(foot + Vec3(0, size.y / 2, 0));
    box.set_rotation({0, 0, -tilt});
    part(box, box_surface(size), Vec3(0), Assets::material(color, Pattern::PAINT));
    // 2% wider than the box, so that the band stands out from its sides instead of lying in the
    // same plane.
    part(box, box_surface(size * Vec3(1.02f, 0.18f, 1.02f)), Vec3(0),
         Assets::material(stripe, Pattern::PLAIN));
}

void magazines(Placed& on, std::string_view kind, Color color) {
    constexpr Color kDark{0.14f, 0.14f, 0.15f};
    struct Stack {
        int boxes;
        Vec3 size;
        float along, up, tilt;  // of each to the one below
    };
    // In each stack `up` is 0.01 less than the height of a box, so neighbours overlap a little. In
    // the last one the third box stands at x 0.07 and y 0.24, tilted by 0.36.
    const Stack it = kind == "leve"     ? Stack{2, {0.035f, 0.15f, 0.025f}, 0, 0.14f, 0}
                     : kind == "sniper" ? Stack{2, {0.07f, 0.1f, 0.04f}, 0, 0.09f, 0}
                                        : Stack{3, {0.05f, 0.13f, 0.03f}, 0.035f, 0.12f, 0.18f};
    for (int i = 0; i < it.boxes; ++i) {
        const float n = float(i);
        striped_box(on, it.size, {n * it.along, n * it.up, 0}, n * it.tilt, kDark, color);
    }
}

void pill_bottle(Placed& on) {
    struct Ring {
        float radius, height, middle;
        MaterialPtr look;
    };
    // Body, label and cap, each given by the height of its middle: the body reaches from 0 to 0.15
    // and the cap from there to 0.19. The label is 0.0005 wider in radius than the body, or it
    // would vanish in it.
    for (const Ring& it : {Ring{0.045f, 0.15f, 0.075f, make_material({0.95f, 0.5f, 0.1f}, 0.3f)},
                           Ring{0.0455f, 0.07f, 0.07f, make_material({0.96f, 0.95f, 0.92f}, 0.6f)},
                           Ring{0.05f, 0.04f, 0.17f, make_material({0.96f, 0.95f, 0.92f}, 0.6f)}})
        part(on, cylinder_surface(it.radius, it.radius, it.height, 16), {0, it.middle, 0}, it.look);
}

MaterialPtr shining(Color color, Color light, float energy) {
    MaterialPtr it = make_material(color, 0.5f);
    it->set("emission_color", light);
    it->set("emission_energy", energy);
    return it;
}

void goggles(Placed& on) {
    const MaterialPtr dark = make_material({0.06f, 0.07f, 0.06f}, 0.6f),
                      lens = shining({0.1f, 0.4f, 0.15f}, {0.2f, 1, 0.3f}, 2);
    // Scales all parts below; `loot_model` passes a child object, so the root keeps its own scale.
    on.set_scale(1.6f);
    part(on, box_surface({0.2f, 0.05f, 0.07f}), Vec3(0), dark);
    for (const float x : {-0.05f, 0.05f}) {
        part(on, cylinder_surface(0.028f, 0.032f, 0.1f), {x, 0, -0.07f}, dark).set_pitch(-kPi / 2);
        // The tube ends at z -0.12, and the lens reaches from -0.1195 to -0.1245, so it closes the
        // end and shows in front.
        part(on, cylinder_surface(0.025f, 0.025f, 0.005f), {x, 0, -0.122f}, lens).set_pitch(-kPi / 2);
    }
}

void quadcopter(Placed& on) {
    const MaterialPtr dark = Assets::material({0.12f, 0.13f, 0.14f}, Pattern::METAL),
                      red = Assets::material({0.9f, 0.15f, 0.12f}, Pattern::METAL);
    part(on, box_surface({0.18f, 0.06f, 0.12f}), Vec3(0), dark);
    part(on, box_surface({0.05f, 0.03f, 0.05f}), {0, -0.04f, -0.03f}, dark);
    part(on, box_surface({0.1f, 0.012f, 0.02f}), {0, 0.035f, 0}, red);
    for (int i = 0; i < 4; ++i) {
        const float angle = radians(45 + 90 * float(i));
        const Vec3 out(std::cos(angle), 0, std::sin(angle));
        // Each arm is 0.14 long with its middle at 0.07, so it starts at the centre of the body.
        // The yaw is negated because z grows with the angle in `out`, while a positive yaw turns x
        // towards -z.
        part(on, box_surface({0.14f, 0.014f, 0.018f}), 0.07f * out, dark).set_yaw(-angle);
        part(on, box_surface({0.025f, 0.02f, 0.025f}), 0.13f * out, dark);
        // The rotors at 45 and 135 degrees are red, which marks one side of the craft.
        part(on, box_surface({0.11f, 0.004f, 0.11f}), 0.15f * out + 0.02f * kUp, i < 2 ? red : dark);
    }
}

void add_prop(Placed& on, const Prop& prop, Color color) {
    Placed& model = on.add(Assets::instance(prop.name));
    const Vec3 size = Assets::bounds(model).size();
    // Brings the longest side to `size`: a model 2.1 long is scaled by 0.2 to reach 0.42. The 0.01
    // keeps the division from zero when the bounds are empty.
    model.set_scale(model.scale() * prop.size / std::max({size.x, size.y, size.z, 0.01f}));
    if (prop.lies) model.set_pitch(-kPi / 2);
    if (prop.type != "ammo") return;
    // Measured again, since the model has been scaled and perhaps turned since the first time.
    const Aabb box = Assets::bounds(model);  // a band tells the kind
    const Vec3 whole = box.size(), middle = box.center();
    const MaterialPtr band = shining(color, color, 0.3f);
    // Covers the sides from 30% to 60% of the height, 4% wider than the box.
    part(on, box_surface(whole * Vec3(1.04f, 0.3f, 1.04f)), {middle.x, box.min.y + 0.45f * whole.y, middle.z},
         band);
    // The plate on the lid is 0.012 thick and sunk 0.002 into it, so no gap shows.
    part(on, box_surface({0.9f * whole.x, 0.012f, 0.9f * whole.z}), {middle.x, box.max.y + 0.004f, middle.z},
         band);
}

}  // namespace

std::unique_ptr<Placed> loot_model(const LootItem& item) {
    if (item.type == "weapon") {
        // A copy, because the silencer of this one item must not change the shared definition. A
        // gun that is silenced by definition stays so.
        WeaponDef def = WeaponData::get_def(item.id);
        def.silenced |= item.silencer;
        return Assets::gun(def, 1.5f * def.length, item.optic, item.skin);
    }
    auto it = make<Placed>();
    const Color color = color_of(item);
    const auto prop = std::ranges::find(kProps, item.type, &Prop::type);
    if (prop != std::end(kProps) && Assets::is_real(prop->name))
        add_prop(*it, *prop, color);
    else if (item.type == "optic")
        it->add(Assets::optic_model(item.id)).set_scale(1.8f);
    else if (item.type == "mag")
        magazines(*it, item.id, color);
    else if (item.type == "bandage")
        pill_bottle(*it);
    else if (item.type == "visao_noturna")
        goggles(it->add<Placed>());
    else if (item.type == "vant")
        quadcopter(*it);
    else if (const GrenadeKind* grenade = WeaponData::GRENADES.find(item.type))
        it->add(Grenade::make_model(item.type)).set_scale(grenade->is_bottle() ? 1.5f : 2.0f);
    else if (item.type == "quick")
        striped_box(*it, {0.1f, 0.26f, 0.05f}, Vec3(0), 0, {0.2f, 0.55f, 0.7f}, color);
    else
        striped_box(*it, {0.3f, 0.2f, 0.3f}, Vec3(0), 0, {0.4f, 0.4f, 0.4f}, color);
    return it;
}

}  // namespace game
