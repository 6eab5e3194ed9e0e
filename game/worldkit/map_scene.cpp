// From records to objects under the map's root: what is seen, what is solid, texts and lamps.
#include <map>

#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "engine/scene/light.h"
#include "engine/scene/window.h"
#include "game/content/real_textures.h"
#include "game/worldkit/map_builder.h"

namespace game {
namespace {

struct MapState {  // of the current game
    // Starts as an empty set, so last_spots() has something to return before the first builder
    // exists.
    std::shared_ptr<MapSpots> spots = std::make_shared<MapSpots>();
    bool leve = false;
    std::map<std::pair<Pattern, bool>, MaterialPtr> tinted;
    static MapState& get() { return Game::current().state<MapState>(); }
};

struct FormLess {
    // Compares every field of MapForm, as its == does. A field added there must be added here too,
    // or forms that differ only in it would share one mesh.
    bool operator()(const MapForm& a, const MapForm& b) const {
        auto key = [](const MapForm& f) {
            return std::tuple(f.kind, f.size.x, f.size.y, f.size.z, f.number);
        };
        return key(a) < key(b);
    }
};

// Edges catch light. Small things have none, and very long ones are walls that meet other walls.
MeshPtr box_mesh(Vec3 size) {
    constexpr float kThinnest = 0.12f, kSmallest = 0.6f, kLongest = 6, kWidest = 0.045f;  // m
    float least = std::min({size.x, size.y, size.z}), most = std::max({size.x, size.y, size.z});
    if (MapBuilder::leve() || least < kThinnest || most < kSmallest || most > kLongest)
        return make_mesh(box_surface(size));
    // The edge is 15% of the thinnest side, up to 4.5 cm: a side of 0.2 m gives 0.03, one of 0.5 m
    // gives 0.045. Edges on opposite sides therefore cannot meet.
    return make_mesh(rounded_box_surface(size, std::min(kWidest, 0.15f * least), 1));
}

MeshPtr own_mesh(const MapMesh& from) {
    Surface surface;
    surface.positions = from.positions;
    surface.normals = from.normals;
    surface.uv = from.uv;
    surface.indices = from.indices;
    // Comes last, because tangents are worked out from the positions, normals, uv and indices
    // above.
    make_tangents(surface);
    return make_mesh(std::move(surface));
}

MaterialPtr make_look(const MapMaterial& from) {
    auto it = std::make_shared<Material>();
    // Glowing things leave here without the surface program, so their pattern, curve and road
    // length have no effect.
    if (from.glows) {
        it->set("albedo_color", from.color);
        it->unshaded = true;
        return it;
    }
    it->program = RealTextures::SURFACE_SHADER;
    it->set("base_color", from.color);
    it->set("pattern", int(from.pattern));
    if (from.road_length > 0) it->set("road_length", from.road_length);
    RealTextures::apply(*it, from.pattern, from.curved ? 1 : 0);
    it->mark_pattern = int(from.pattern);
    it->mark_curved = from.curved;
    it->mark_color = it->color("base_color");
    return it;
}

}  // namespace

// What has been made of the records so far. Equal forms share one mesh and one shape.
struct MapBuilder::Made {
    std::vector<MaterialPtr> materials;
    std::map<MapForm, MeshPtr, FormLess> meshes;
    std::map<MapForm, ShapePtr, FormLess> shapes;
    // How many records of each list already have objects. flush() goes on from these counts, so
    // records may only be appended: one that is changed or removed after its flush does not alter
    // what stands in the scene.
    size_t parts = 0, bodies = 0, texts = 0, lights = 0;

    const MeshPtr& mesh(const MapForm& form, const MapBuilder& from) {
        // Puts in an empty entry that the switch fills. The returned reference stays good when
        // more forms are added, since a std::map does not move its entries.
        MeshPtr& it = meshes[form];
        if (it) return it;
        switch (form.kind) {
            case MapForm::Kind::box: return it = box_mesh(form.size);
            case MapForm::Kind::cylinder:
                // The record holds top, height, bottom, while the surface takes top, bottom,
                // height. A cylinder stored as (1, 5, 2) is passed on as 1, 2, 5.
                return it = make_mesh(cylinder_surface(form.size.x, form.size.z, form.size.y, form.number));
            case MapForm::Kind::plane: return it = make_mesh(plane_surface({form.size.x, form.size.z}));
            // The number is used as an index without a check, so the mesh must be in the builder's
            // list before a form that names it is made.
            case MapForm::Kind::mesh: return it = own_mesh(from.meshes[size_t(form.number)]);
        }
        return it;
    }
    const ShapePtr& shape(const MapForm& form, const MapBuilder& from) {
        ShapePtr& it = shapes[form];
        if (it) return it;
        switch (form.kind) {
            // Built from the size and not from the mesh, so the solid box keeps sharp edges where
            // the visible one is rounded.
            case MapForm::Kind::box: return it = engine::box_shape(form.size);
            // The hull of the visible mesh's points gives the body the same flat sides as the
            // picture. This also fills the mesh cache, so a part of equal form reuses the mesh.
            case MapForm::Kind::cylinder: return it = hull_shape(mesh(form, from)->surfaces[0].positions);
            case MapForm::Kind::plane:
            case MapForm::Kind::mesh: return it = triangle_shape(*mesh(form, from));
        }
        return it;
    }
};

// Grass draws from a generator of its own, so the amount of grass does not shift the random
// numbers of the rest. Seed 10 gives it 317.
MapBuilder::MapBuilder(Placed& root, uint64_t seed)
    : root(&root), rng(seed), grass_rng(seed * 31 + 7), spots(std::make_shared<MapSpots>()) {
    // Shares this builder's spots with the game, so last_spots() answers with those of the newest
    // builder, even while it is still filling them.
    MapState::get().spots = spots;
}

const MapSpots& MapBuilder::last_spots() { return *MapState::get().spots; }
bool MapBuilder::leve() { return MapState::get().leve; }
// Set this before flush(): box meshes read it when they are made, and those already made stay as
// they are.
void MapBuilder::set_leve(bool on) { MapState::get().leve = on; }
bool MapBuilder::wants_leve() { return Machine::android || Machine::variable_set("PLAXEN_LEVE"); }

MaterialPtr MapBuilder::mat(Color color, P pattern, bool curved) {
    return made_material(material_of(color, pattern, curved));
}

MaterialPtr MapBuilder::made_material(int number) {
    if (!made_) made_ = std::make_shared<Made>();
    // The list of records may have grown since the last call. Growing keeps the materials already
    // made; the new places stay empty until asked for. `number` must be an index into that list.
    made_->materials.resize(materials.size());
    MaterialPtr& it = made_->materials[size_t(number)];
    if (!it) it = make_look(materials[size_t(number)]);
    return it;
}

MaterialPtr MapBuilder::_vc_mat(P pattern, bool curved) {
    // Kept with the game and not with the builder, so all builders share these materials, and a
    // parameter set on one shows wherever it is used.
    MaterialPtr& it = MapState::get().tinted[{pattern, curved}];
    if (it) return it;
    it = make_look({Color{}, pattern, curved});
    it->set("use_vcolor", 1);
    return it;
}

// May be called again after more records were added: each loop starts at the first record that has
// no object yet.
void MapBuilder::flush() {
    if (!made_) made_ = std::make_shared<Made>();
    for (; made_->bodies < bodies.size(); ++made_->bodies) {
        const MapBody& from = bodies[made_->bodies];
        auto body = make<StaticBody>();
        for (const MapBody::Piece& piece : from.shapes)
            body->add_shape(made_->shape(piece.form, *this), piece.at, std::string(piece.surface));
        body->surface = from.surface;
        body->soft = from.soft;
        body->climb = from.climb;
        body->see_through = from.see_through;
        body->terrain = from.terrain;
        body->set_layers(from.layer, 0);
        // Placed before it is added, so the body enters the tree where it belongs.
        body->set_local(from.at);
        root->add(std::move(body));
    }
    for (; made_->parts < parts.size(); ++made_->parts) {
        const MapPart& from = parts[made_->parts];
        // Parts of equal form point to the same mesh; place, material and shadow belong to the
        // object.
        auto it = make<MeshObject>(made_->mesh(from.form, *this));
        it->change().material = made_material(from.material);
        it->change().shadow = from.shadow ? Shadow::on : Shadow::off;
        it->set_local(from.at);
        root->add(std::move(it));
    }
    for (; made_->texts < texts.size(); ++made_->texts) {
        const MapText& from = texts[made_->texts];
        auto it = make<WorldText>();
        it->text = from.text;
        // Letter size in the world follows from this and pixel_size: 64 pixels of 0.01 m make
        // about 0.64 m.
        it->font_size = 64;
        it->pixel_size = from.pixel_size;
        it->outline = 12;
        it->facing = Facing::camera_upright;
        it->set_position(from.at);
        root->add(std::move(it));
    }
    for (; made_->lights < lights.size(); ++made_->lights) {
        const MapLight& from = lights[made_->lights];
        auto it = make<PointLight>();
        it->color = from.color;
        it->energy = from.energy;
        it->range = from.range;
        it->attenuation = from.attenuation;
        it->specular = from.specular;
        it->fade_begin = from.fade_begin;
        it->fade_length = from.fade_length;
        it->fog_share = from.fog_share;
        it->set_position(from.at);
        root->add(std::move(it));
    }
}

}  // namespace game
