// Props with their bodies.
#include <algorithm>

#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/content/real_ahead.h"
#include "game/content/world_looks.h"
#include "game/core/tables/props.h"
#include "game/worldkit/scene/fountain.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

// Turns recorded props, shells and scenery into objects. made_ remembers how far each list has
// come and keeps the tinted materials that shells share. A prop is a body that may get a crate in
// place of its model; a shell is a model stretched to a given size; scenery is a whole model whose
// parts get their looks first and are then changed by dress(). The results hang under
// made_->still, except the fountain and models with a running clip, which go under root.
constexpr Color kMissing{0.5f, 0.47f, 0.42f};

// A prop whose file is not there still fills its place.
void fill_place(StaticBody& body, const Aabb& box, float scale, bool collide) {
    MeshObject& crate = body.add<MeshObject>(make_mesh(box_surface(box.size() * scale)));
    crate.change().material = Assets::material(kMissing, Pattern::PLAIN);
    // The body itself has no scale, so size and centre are both scaled here. A box from 0 to 1.2 m
    // in height at scale 2 becomes a crate 2.4 m high with its middle at 1.2 m, and still stands
    // on the body's origin.
    crate.set_position(box.center() * scale);
    if (collide) body.add_shape(box_shape(box.size() * scale), crate.local());
}

MaterialPtr tinted_copy(const MaterialPtr& from, Color tint) {
    auto it = from ? copy_of(*from) : make_material(Color{});
    for (std::string_view name : {"albedo_color", "base_color"}) {
        // Only a material that already has base_color gets it tinted; albedo_color is set in any
        // case. The alpha stays as it was.
        if (name == "base_color" && !it->find(name)) continue;
        const Color own = it->color(name);
        it->set(name, Color{own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a});
    }
    return it;
}

// Light mode shows the small things of rooms as plain boxes, and leaves out those that nobody can bump into.
bool simplify(StaticBody& body, bool collide) {
    constexpr float kSmallThings = 45;  // [m] they are seen from no farther
    constexpr Color kPlain{0.42f, 0.35f, 0.28f};
    for (MeshObject* part : body.find_all<MeshObject>()) {
        const float seen = part->look().range.end;
        // An end of zero or less means that the part has no limit, so it counts as large and keeps
        // its mesh.
        if (seen <= 0 || seen > kSmallThings) continue;
        // One small part is enough to give up the whole body: make_props() then drops it.
        if (!collide) return false;
        const Aabb box = part->mesh()->bounds;
        Surface plain = box_surface(box.size());
        // The new box is made around the origin and has to move to where the old mesh had its
        // middle.
        for (Vec3& p : plain.positions) p += box.center();
        part->set_mesh(make_mesh(std::move(plain)));
        part->change().material = Assets::material(kPlain, Pattern::PLAIN);
    }
    return true;
}

}  // namespace

// The next kinds that are missing.
static void make_next_props(const std::deque<MapProp>& all, size_t from) {
    // Up to eight different kinds go into one call, and a kind that occurs again is taken once.
    constexpr size_t kAtOnce = 8;
    std::vector<std::string_view> names;
    for (size_t i = from; i < all.size() && names.size() < kAtOnce; ++i)
        if (!real_prop_ready(all[i].id) && std::ranges::find(names, all[i].id) == names.end())
            names.push_back(all[i].id);
    make_real_props(names);
}

void BuiltMap::make_props() {
    made_->each_in_turn(made_->props, b.props, [&](const MapProp& from) {
        if (!real_prop_ready(from.id)) make_next_props(b.props, made_->props);
        const Aabb box = b.prop_box(from.id);
        const bool there = Assets::is_real(from.id) || Assets::scene(from.id);
        std::unique_ptr<StaticBody> body =
            there ? Assets::prop(from.id, from.scale, from.collide) : make<StaticBody>();
        if (!there && !box.empty()) fill_place(*body, box, from.scale, from.collide);
        if (b.leve && !simplify(*body, from.collide)) return;
        body->surface = from.surface;
        body->soft = from.soft;
        body->climb = from.climb;
        body->see_through = from.see_through;
        body->set_layers(MapBuilder::SOLID_LAYER, 0);
        body->set_local(from.at);
        made_->still->add(std::move(body));
    });
}

void BuiltMap::make_shells() {
    made_->each_in_turn(made_->shells, b.shells, [&](const MapShell& from) {
        const Aabb box = Assets::real_box(from.id);
        const Vec3 own = box.size();
        // A flat or empty box would make the division below fail.
        if (std::min({own.x, own.y, own.z}) <= 0) return;
        auto holder = Assets::real_instance(from.id);
        const Vec3 fit = from.size / own;
        const Mat3 stretch(fit.x, 0, 0, 0, fit.y, 0, 0, 0, fit.z);
        // The middle of the model's underside, which is to land on the record's place. With a
        // lowest point at 0.5 m and a stretch of 2 it would lie at 1 m, so the transform below
        // takes 1 m off again.
        const Vec3 base(box.center().x, box.min.y, box.center().z);
        for (MeshObject* part : holder->find_all<MeshObject>()) {
            Drawable::Look& look = part->change();
            look.shadow = from.shadow ? Shadow::on : Shadow::off;
            // A default Color stands for no tint, and the part keeps its own materials.
            if (from.tint == Color{} || !part->mesh()) continue;
            const size_t surfaces = part->mesh()->surfaces.size();
            look.surface_materials.resize(surfaces);
            for (size_t i = 0; i < surfaces; ++i) {
                MaterialPtr& tinted = made_->tinted[{from.id, i, from.tint.r, from.tint.g, from.tint.b}];
                if (!tinted) tinted = tinted_copy(part->material_of(i), from.tint);
                look.surface_materials[i] = tinted;
            }
        }
        holder->set_local(from.at * Transform{stretch, -(stretch * base)});
        made_->still->add(std::move(holder));
    });
}

void BuiltMap::dress(const SceneryDress& from, const std::vector<Placed*>& nodes) {
    for (const SceneryDress::Part& part : from.parts) {
        auto* mesh = dynamic_cast<MeshObject*>(nodes[size_t(part.node)]);
        if (!mesh) continue;
        mesh->set_visible(!part.hidden);
        Drawable::Look& look = mesh->change();
        look.shadow = part.shadow ? Shadow::on : Shadow::off;
        look.range.end = part.until;
        // With kOwn the materials stay that make_scenery() has set, so this must run after its
        // loop over the parts.
        if (part.material != SceneryDress::kOwn)
            look.surface_materials.assign(mesh->mesh()->surfaces.size(), made_->material(part.material, b));
    }
}

void BuiltMap::make_scenery() {
    each_new(made_->scenery, b.scenery, [&](const MapScenery& from) {
        const ModelPtr model = load_model(from.file);
        if (!model) return;
        std::vector<Placed*> nodes;
        auto it = build_model(*model, nodes);
        if (from.file == kFountainFile) {
            // The fountain gets its looks and its place from dress_fountain(); nothing below
            // applies to it.
            dress_fountain(*it, *model, from.at.origin);
            root.add(std::move(it));
            return;
        }
        for (MeshObject* part : it->find_all<MeshObject>()) {
            Drawable::Look& look = part->change();
            look.shadow = Shadow::on;
            look.range.end = from.until;
            // One material for each surface, in the order of the surfaces, as the list is read by
            // index.
            for (const Surface& surface : part->mesh()->surfaces)
                look.surface_materials.push_back(world_look(surface.material));
        }
        it->set_local(from.at);
        if (from.dress) dress(*from.dress, nodes);
        // A model that should run but has no clip counts as still.
        const bool runs = from.dress && from.dress->runs > 0 && run_first_clip(*it, *model, from.dress->runs);
        (runs ? root : *made_->still).add(std::move(it));
    });
}

}  // namespace game
