// Props of the realistic catalogue: one mesh each, in their real size, and what is solid of them.
#include <algorithm>
#include <map>
#include <numeric>

#include "engine/base/cache.h"
#include "engine/base/exact.h"
#include "engine/base/jobs.h"
#include "engine/data/shadow_levels.h"
#include "engine/files/file_tree.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/content/prop_sizes.h"
#include "game/content/real_ahead.h"
#include "game/content/world_looks.h"
#include "game/core/tables/props.h"

namespace game {
namespace {

constexpr float NEAR_PROPS = 32;  // [m] small things of rooms are seen from here
constexpr int HULL_SAMPLES = 1500, HULL_DIRECTIONS = 72;

struct Distance {
    std::string_view file;
    float metres;
};
constexpr Distance HEAVY_PROPS[] = {{"pacote2/cabine_tel", 170},
                                    {"pacote2/leao", 170},
                                    {"pacote2/academia", 45},
                                    {"pacote2/fonte_lago", 260},
                                    {"pacote2/fonte_gotica", 500},
                                    {"pacote2/torre_agua", 700},
                                    {"pacote2/torre_neve", 600},
                                    {"pacote2/tanque_ferrugem", 260},
                                    {"pacote/onibus_cidade", 320},
                                    {"pacote/onibus_turismo", 320},
                                    {"pacote/onibus_escolar", 320},
                                    {"pacote/onibus_destruido", 320},
                                    {"pacote/rodoviaria", 320},
                                    {"pacote/parada_moderna", 220},
                                    {"pacote/parada_russa", 220},
                                    {"carro_abandonado", 260},
                                    {"blindado", 320},
                                    {"sf/carcaca", 260},
                                    {"sf/cherokee", 260},
                                    {"sf/lada", 260},
                                    {"sf/van", 260},
                                    {"sf/carros_queimados", 260},
                                    {"sf/policia_queimada", 260}};
constexpr std::string_view SF_NEAR[] = {"sf/extintor",
                                        "sf/galao_novo",
                                        "sf/poltrona_antiga",
                                        "sf/comoda_nova",
                                        "sf/prateleira_metal",
                                        "sf/armario_cozinha",
                                        "sf/cadeira_escritorio",
                                        "sf/mesa_office",
                                        "sf/vaso_flor",
                                        "sf/quadro_branco",
                                        "sf/violao",
                                        "sf/tapete_persa",
                                        "sf/brinquedos",
                                        "sf/gato",
                                        "sf/capivara",
                                        "sf/piso_molhado"};

struct Paint {
    std::string_view file, material;
    Color color;
    Pattern pattern;
};
constexpr Paint RETEX[] = {{"blindado", "Pintura", {0.6f, 0.5f, 0.36f}, Pattern::PAINT},
                           {"blindado", "Pneu", {0.06f, 0.06f, 0.06f}, Pattern::PLAIN},
                           {"blindado", "Ferro", {0.2f, 0.18f, 0.16f}, Pattern::METAL}};

constexpr float kGlass = 0.9f;  // share of a bullet's damage that goes through a pane

struct RealProp {
    MeshPtr mesh;  // null: its file is not there
    VisibleRange range;
    bool shadow = true;
    std::vector<ShapePtr> shapes, panes;  // the latter let bullets through
};

bool is_near(std::string_view file) {
    return file.starts_with("moveis/") || std::ranges::find(SF_NEAR, file) != std::end(SF_NEAR);
}

// Leaves have clean edges, seen from both sides.
MaterialPtr leaf_look(const MaterialPtr& from) {
    if (!from || from->program != "standard" || from->blend == Blend::opaque) return from;
    auto it = std::make_shared<Material>(*from);
    it->blend = Blend::cut_out;
    it->cut_at = 0.12f;
    it->two_sided = true;
    return it;
}

MaterialPtr look_of(const Prop& row, const MaterialPtr& own) {
    for (const Paint& paint : RETEX)
        if (own && paint.file == row.file && paint.material == own->name)
            return Assets::material(paint.color, paint.pattern);
    const std::string_view name = row.file.substr(row.file.rfind('/') + 1);
    return name.starts_with("arvore_") ? leaf_look(own) : world_look(own);
}

// The outermost points towards directions all round.
ShapePtr hull_of(const std::vector<std::vector<Vec3>>& meshes) {
    std::vector<Vec3> points;
    for (const std::vector<Vec3>& corners : meshes) {
        const size_t step = std::max<size_t>(corners.size() / HULL_SAMPLES, 1);
        for (size_t i = 0; i < corners.size(); i += step) points.push_back(corners[i]);
    }
    if (points.size() < 4) return nullptr;
    Vec3 middle(0);
    for (Vec3 p : points) middle += p / float(points.size());
    std::vector<Vec3> chosen;
    for (int n = 0; n < HULL_DIRECTIONS; ++n) {
        const double y = 1 - 2 * (n + 0.5) / HULL_DIRECTIONS, r = std::sqrt(std::max(1 - y * y, 0.0)),
                     a = n * 2.39996;
        const Vec3 way(r * exact::cos(a), y, r * exact::sin(a));
        auto reach = [&](Vec3 p) { return glm::dot(p - middle, way); };
        const Vec3 best = *std::ranges::max_element(points, {}, reach);
        if (std::ranges::find(chosen, best) == chosen.end()) chosen.push_back(best);
    }
    return hull_shape(std::move(chosen));
}

bool by_triangles(const Prop& row) { return row.solid == PropSolid::exact || row.solid == PropSolid::open; }

ShapePtr triangles_of(const std::vector<Vec3>& corners) {
    if (corners.empty()) return nullptr;
    std::vector<uint32_t> indices(corners.size());
    std::iota(indices.begin(), indices.end(), 0u);
    return triangle_shape(corners, std::move(indices));
}

std::vector<ShapePtr> shapes_of(const Prop& row, const std::vector<std::vector<Vec3>>& meshes) {
    std::vector<ShapePtr> made;
    if (row.solid == PropSolid::hulls)
        for (const auto& corners : meshes) made.push_back(hull_of({corners}));
    if (row.solid == PropSolid::hull) made.push_back(hull_of(meshes));
    if (by_triangles(row))
        for (const auto& corners : meshes) made.push_back(triangles_of(corners));
    std::erase(made, nullptr);
    return made;
}

RealProp build(const Prop& row) {
    RealProp it;
    const std::string path = row.path();
    if (row.file.empty() || !Files::exists(path)) return it;
    const ModelPtr model = load_model(path);
    if (!model) return it;
    Assets::pbr_upgrade(*model);

    const Transform fit = prop_fit(row, model->bounds());
    const std::vector<Transform> places = model->placements();
    auto mesh = std::make_shared<Mesh>();
    mesh->name = row.id;
    std::vector<MaterialPtr> own;
    std::vector<std::vector<Vec3>> solid;
    std::vector<Vec3> panes;
    for (size_t n = 0; n < model->nodes.size(); ++n) {
        const MeshPtr& part = model->nodes[n].mesh;
        if (!part) continue;
        const Transform at = fit * places[n];
        auto& corners = solid.emplace_back();
        for (const Surface& surface : part->surfaces) {
            const bool glass =
                by_triangles(row) && surface.material && surface.material->blend == Blend::alpha;
            for (uint32_t corner : surface.indices)
                (glass ? panes : corners).push_back(at(surface.positions[corner]));
            const size_t i = size_t(std::ranges::find(own, surface.material) - own.begin());
            if (i == own.size()) {
                own.push_back(surface.material);
                mesh->surfaces.emplace_back().material = look_of(row, surface.material);
            }
            append(mesh->surfaces[i], surface, at);
        }
    }
    it.shapes = shapes_of(row, solid);
    if (!panes.empty()) it.panes.push_back(triangles_of(panes));
    const bool near = is_near(row.file);
    mesh->update_bounds();
    it.mesh = mesh;
    it.shadow = !near;
    if (near) it.range.end = NEAR_PROPS;
    for (const Distance& heavy : HEAVY_PROPS)
        if (heavy.file == row.file) it.range.end = heavy.metres;
    return it;
}

struct Shelf {
    Cache<std::string, RealProp> props{Lifetime::owner};
};
Cache<std::string, RealProp>& shelf() { return Game::current().state<Shelf>().props; }

const RealProp* find(std::string_view name) {
    if (!Prop::find(name)) return nullptr;
    if (!real_prop_ready(name)) make_real_props(std::span(&name, 1));
    const RealProp& it = shelf().get(std::string(name), [] { return RealProp(); });
    return it.mesh ? &it : nullptr;
}

std::unique_ptr<MeshObject> mesh_object(const RealProp& prop) {
    auto it = make<MeshObject>(prop.mesh);
    it->change().range = prop.range;
    it->change().shadow = prop.shadow ? Shadow::on : Shadow::off;
    return it;
}

}  // namespace

bool real_prop_ready(std::string_view name) { return !Prop::find(name) || shelf().ready(std::string(name)); }

bool real_prop_is_read(std::string_view name) {
    const Prop* row = Prop::find(name);
    return !row || row->file.empty() || ready(row->path()) || !Files::exists(row->path());
}

void make_real_props(std::span<const std::string_view> names) {
    constexpr size_t kWorthSimplifying = 400;  // triangles
    std::vector<RealProp> made;
    std::vector<Surface*> complex;
    std::vector<const Shape*> shapes;
    for (std::string_view name : names) {
        const RealProp& it = made.emplace_back(build(*Prop::find(name)));
        for (const ShapePtr& shape : it.shapes) shapes.push_back(shape.get());
        if (!it.mesh || !it.shadow) continue;  // small ones are never seen from afar
        for (Surface& surface : it.mesh->surfaces)
            if (surface.triangles() > kWorthSimplifying) complex.push_back(&surface);
    }
    Jobs::each(complex.size() + shapes.size(), [&](size_t i) {
        i < complex.size() ? make_all_levels(*complex[i]) : prepare_shape(*shapes[i - complex.size()]);
    });
    for (size_t i = 0; i < names.size(); ++i)
        shelf().get(std::string(names[i]), [&] { return std::move(made[i]); });
}

bool Assets::is_real(std::string_view name) { return find(name) != nullptr; }

std::unique_ptr<Placed> Assets::real_instance(std::string_view name) {
    auto it = make<Placed>();
    it->name = name;
    if (const RealProp* prop = find(name)) it->add(mesh_object(*prop));
    return it;
}

Aabb Assets::real_box(std::string_view name) {
    const RealProp* prop = find(name);
    return prop ? prop->mesh->bounds : Aabb{Vec3(0), Vec3(0)};
}

std::unique_ptr<StaticBody> Assets::prop(std::string_view name, float scale, bool collide) {
    auto body = make<StaticBody>();
    const RealProp* real = find(name);
    if (!real) {
        Placed& model = body->add(instance(name));
        model.set_scale(scale);
        if (!collide) return body;
        for (MeshObject* part : model.find_all<MeshObject>()) {
            if (!part->mesh()) continue;
            Transform at;
            for (const Object* o = part; o && o != body.get(); o = o->parent())
                if (auto* placed = dynamic_cast<const Placed*>(o)) at = placed->local() * at;
            body->add_shape(triangle_shape(*part->mesh()), at);
        }
        return body;
    }
    if (!name.starts_with("rocha")) scale = std::clamp(scale, 0.85f, 1.15f);
    const Transform at{Mat3(scale), Vec3(0)};
    body->add(mesh_object(*real)).set_local(at);
    if (!collide) return body;
    for (const ShapePtr& shape : real->shapes) body->add_shape(shape, at);
    for (const ShapePtr& shape : real->panes) {
        StaticBody& glass = body->add<StaticBody>();
        glass.soft = kGlass;
        glass.see_through = true;
        glass.add_shape(shape, at);
    }
    if (real->shapes.empty()) {
        const Aabb& box = real->mesh->bounds;
        body->add_shape(box_shape(box.size() * scale), {Mat3(1), box.center() * scale});
    }
    return body;
}

}  // namespace game
