// From records to objects under the map's root: the order, what is seen, what is solid, texts and lamps.
#include "game/worldkit/scene/built_map.h"

#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "engine/scene/light.h"
#include "engine/scene/window.h"
#include "game/content/assets.h"
#include "game/content/prop_sizes.h"
#include "game/content/real_textures.h"
#include "game/core/accents.h"
#include "game/core/settings.h"
#include "game/worldkit/scene/bevelled_box.h"
#include "game/worldkit/scene/made.h"
#include "game/worldkit/scene/water_look.h"

namespace game {
namespace {

struct MapState {  // of the current game
    std::shared_ptr<MapSpots> spots = std::make_shared<MapSpots>();
    bool leve = false;
    std::map<std::pair<Pattern, bool>, MaterialPtr> tinted;
    static MapState& get() { return Game::current().state<MapState>(); }
};

// Edges catch light. Small things have none, and very long ones are walls that meet other walls.
MeshPtr box_mesh(Vec3 size, bool leve) {
    constexpr float kThinnest = 0.12f, kSmallest = 0.6f, kLongest = 6, kWidest = 0.045f;  // [m]
    float least = std::min({size.x, size.y, size.z}), most = std::max({size.x, size.y, size.z});
    if (leve || least < kThinnest || most < kSmallest || most > kLongest) return make_mesh(box_surface(size));
    return make_mesh(bevelled_box(size, std::min(kWidest, 0.15f * least)));
}

MeshPtr own_mesh(const MapMesh& from) {
    Surface surface;
    surface.positions = from.positions;
    surface.normals = from.normals;
    surface.uv = from.uv;
    surface.indices = from.indices;
    make_tangents(surface);
    return make_mesh(std::move(surface));
}

struct SetParameter {
    Material& material;
    std::string_view name;
    void operator()(const std::string& image) const { material.set(name, GameSettings::tex(image)); }
    void operator()(Color color) const { material.set(name, color); }
    void operator()(auto value) const { material.set(name, Param(value)); }
};

}  // namespace

MaterialPtr make_look(const MapMaterial& from) {
    if (from.program == "water")
        return water_material(!from.parameters.empty());  // the one that it has: "sea"
    auto it = std::make_shared<Material>();
    if (from.transparent) it->blend = Blend::alpha;
    it->two_sided = from.two_sided;
    if (!from.program.empty()) {
        it->program = from.program;
        it->set("albedo_color", from.color);
        for (const MapParameter& each : from.parameters) std::visit(SetParameter{*it, each.name}, each.value);
        return it;
    }
    if (from.glows) {
        it->set("albedo_color", from.color);
        it->unshaded = true;
        return it;
    }
    it->program = RealTextures::SURFACE_SHADER;
    it->set("base_color", from.color);
    it->set("pattern", int(from.pattern));
    RealTextures::apply(*it, from.pattern, from.curved ? 1 : 0);
    if (from.road_length > 0) {  // of this road alone
        it->set("road_length", from.road_length);
        return it;
    }
    it->mark_pattern = int(from.pattern);
    it->mark_curved = from.curved;
    it->mark_color = it->color("base_color");
    return it;
}

bool BuiltMap::Made::Less::operator()(const MapForm& a, const MapForm& b) const {
    auto key = [](const MapForm& f) { return std::tuple(f.kind, f.size.x, f.size.y, f.size.z, f.number); };
    return key(a) < key(b);
}

MeshPtr make_form(const MapForm& form, const MapBuilder& from) {
    switch (form.kind) {
        case MapForm::Kind::box: return box_mesh(form.size, from.leve);
        case MapForm::Kind::cylinder:
            return make_mesh(cylinder_surface(form.size.x, form.size.z, form.size.y, form.number));
        case MapForm::Kind::plane: return make_mesh(plane_surface({form.size.x, form.size.z}));
        case MapForm::Kind::mesh: return own_mesh(from.meshes[size_t(form.number)]);
        case MapForm::Kind::sphere: return make_mesh(sphere_surface(form.size.x));
        case MapForm::Kind::capsule: return make_mesh(capsule_surface(form.size.x, form.size.y));
    }
    return {};
}

const MeshPtr& BuiltMap::Made::mesh(const MapForm& form, const MapBuilder& from) {
    MeshPtr& it = meshes[form];
    if (!it) it = make_form(form, from);
    return it;
}

const ShapePtr& BuiltMap::Made::shape(const MapForm& form, const MapBuilder& from) {
    ShapePtr& it = shapes[form];
    if (it) return it;
    switch (form.kind) {
        case MapForm::Kind::box: return it = engine::box_shape(form.size);
        case MapForm::Kind::cylinder: return it = hull_shape(mesh(form, from)->surfaces[0].positions);
        case MapForm::Kind::plane: return it = triangle_shape(*mesh(form, from));
        case MapForm::Kind::mesh: {
            const MapMesh& own = from.meshes[size_t(form.number)];
            return it = triangle_shape(own.positions, own.indices);
        }
        case MapForm::Kind::sphere: return it = sphere_shape(form.size.x);
        case MapForm::Kind::capsule: return it = capsule_shape(form.size.x, form.size.y);
    }
    return it;
}

const MaterialPtr& BuiltMap::Made::material(int number, const MapBuilder& from) {
    materials.resize(from.materials.size());
    MaterialPtr& it = materials[size_t(number)];
    if (!it) it = make_look(from.materials[size_t(number)]);
    return it;
}

BuiltMap::BuiltMap(Placed& root, MapBuilder& builder)
    : root(root), b(builder), made_(std::make_unique<Made>()) {
    if (Assets::renew_textures()) MapState::get().tinted.clear();
    MapState::get().spots = b.spots;
    b.measured = measured_props();
    b.leve = leve();
    b.grass_setting = GameSettings::v("grass").whole();
    made_->still = &root.add<Placed>();
}
BuiltMap::~BuiltMap() {
    for (const std::future<void>* work : {&made_->tiles_made, &made_->parts_taken})
        if (work->valid()) work->wait();
}

const MapSpots& BuiltMap::last_spots() { return *MapState::get().spots; }
bool BuiltMap::leve() { return MapState::get().leve; }
void BuiltMap::set_leve(bool on) { MapState::get().leve = on; }
bool BuiltMap::wants_leve() { return Machine::android || Machine::variable_set("PLAXEN_LEVE"); }

MaterialPtr BuiltMap::mat(Color color, Pattern pattern, bool curved) {
    return made_->material(b.material_of(color, pattern, curved), b);
}

MaterialPtr BuiltMap::_vc_mat(Pattern pattern, bool curved) {
    MaterialPtr& it = MapState::get().tinted[{pattern, curved}];
    if (it) return it;
    it = make_look({Color{}, pattern, curved});
    it->set("use_vcolor", 1);
    return it;
}

void BuiltMap::flush() {
    if (b.indoor && !made_->indoor) indoor_environment();
    made_->indoor = b.indoor;
    make_ground();
    make_bodies();
    make_parts();
    make_texts_and_lights();
    make_smokes();
    make_props();
    make_shells();
    make_scenery();
    make_plants();
    make_leaves();
    make_grass();
    make_fixtures();
    shade_ground();
}

void BuiltMap::make_bodies() {
    made_->each_in_turn(made_->bodies, b.bodies, [&](const MapBody& from) {
        if (from.shapes.empty() || join_body(from)) return;
        auto body = make<StaticBody>();
        for (const MapBody::Piece& piece : from.shapes)
            body->add_shape(made_->shape(piece.form, b), piece.at, std::string(piece.surface));
        body->surface = from.surface;
        body->soft = from.soft;
        body->climb = from.climb;
        body->see_through = from.see_through;
        body->terrain = from.terrain;
        body->set_layers(from.layer, 0);
        body->set_local(from.at);
        made_->still->add(std::move(body));
    });
    if (made_->bodies < b.bodies.size()) return;
    made_->each_in_turn(made_->joined_placed, made_->joined_bodies,
                        [&](std::unique_ptr<StaticBody>& it) { made_->still->add(std::move(it)); });
}

static VisibleRange fading_by(float end) { return {.end = end, .end_margin = end / 8, .fades = true}; }

void BuiltMap::make_part(const MapPart& from) {
    auto it = make<MeshObject>(made_->mesh(from.form, b));
    it->change().material = made_->material(from.material, b);
    it->change().shadow = from.shadow ? Shadow::on : Shadow::off;
    if (from.until > 0) it->change().range = fading_by(from.until);
    it->set_local(from.at);
    made_->still->add(std::move(it));
}

void BuiltMap::make_parts() {
    if (!defer_parts)
        made_->each_in_turn(made_->parts, b.parts, [&](const MapPart& from) { make_part(from); });
}

void BuiltMap::make_texts_and_lights() {
    each_new(made_->fogs, b.fogs, [&](const MapFog& from) {
        environment->fog_volumes.push_back({from.center, from.size, from.color, from.density});
    });
    each_new(made_->texts, b.texts, [&](const MapText& from) {
        auto it = make<WorldText>();
        it->text = Accents::fix(from.text);
        it->font_size = from.font_size;
        it->pixel_size = from.pixel_size;
        it->outline = from.outline;
        it->color = from.color;
        it->facing = from.painted ? Facing::fixed : Facing::camera_upright;
        it->two_sided = !from.painted;
        it->lit = from.lit;
        if (from.until > 0) it->change().range = fading_by(from.until);
        it->set_local({from.basis, from.at});
        made_->still->add(std::move(it));
    });
    each_new(made_->lights, b.lights, [&](const MapLight& from) {
        std::unique_ptr<PointLight> it;
        if (from.cone > 0) {
            auto spot = make<SpotLight>();
            spot->angle = from.cone;
            spot->look_at(from.at - kUp);
            it = std::move(spot);
        } else {
            it = make<PointLight>();
        }
        it->color = from.color;
        it->energy = from.energy;
        it->range = from.range;
        it->attenuation = from.attenuation;
        it->specular = from.specular;
        it->fade_begin = from.fade_begin;
        it->fade_length = from.fade_length;
        it->fog_share = from.fog_share;
        if (from.shadows) {
            auto follow = [light = it.get()](std::string_view changed) {
                if (GameSettings::concerns(changed, "shadows"))
                    light->shadows = GameSettings::v("shadows").whole() > 0;
            };
            follow({});
            GameSettings::on_changed(*it, follow);
        }
        it->set_position(from.at);
        made_->still->add(std::move(it));
    });
}

}  // namespace game
