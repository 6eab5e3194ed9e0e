// Paint for guns: one material for each skin and each material that it covers.
#include "engine/base/cache.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "game/content/gun_assembly.h"
#include "game/core/settings.h"
#include "game/core/tables/weapon_skins.h"

namespace game {
namespace {

constexpr std::string_view kDetail = "assets/guns/skin_detalhe.png";

struct Paints {
    Cache<std::tuple<const Material*, const SkinDef*, const RealSkin*>, MaterialPtr> made{Lifetime::owner};
    MaterialPtr bare = std::make_shared<Material>();  // in place of a surface's that has none
};

void set_image(Material& to, std::string_view param, std::string_view file) {
    if (Files::exists(file)) to.set(param, GameSettings::tex(file, false));
}

void set_mask(Material& to, const RealSkin& real) {
    set_image(to, "mascara_tex", real.mascara_skin);
    to.set("mascara_canal", Vec4(real.canal, 0));
    to.set("estilo", real.estilo);
    to.set("desgaste", real.desgaste);
    to.set("c4", real.c4);
    to.set("cortes", real.cortes);
    to.set("mancha_escala", real.escala);
    to.set("grade", real.grade);
    to.set("riscos", real.riscos);
    to.set("riscado_cor", real.riscado_cor);
}

MaterialPtr paint(const SkinDef& skin, const RealSkin* real, const Material& source) {
    auto it = std::make_shared<Material>();
    it->program = Assets::SKIN_SHADER;
    it->set("pattern", real ? real->padrao : skin.pattern);
    it->set("c1", real ? real->c1 : skin.c1);
    it->set("c2", real ? real->c2 : skin.c2);
    it->set("c3", real ? real->c3 : skin.c3);
    it->set("metal", skin.metal);
    it->set("rough", real ? real->rough : skin.rough);
    it->set("glow", skin.glow);
    it->set("glow2", skin.glow2);
    it->set("glow_energy", skin.glow_energy);
    it->set("flow", skin.flow);
    it->set("kill_glow", 1);
    it->set("vein_width", skin.vein_width());
    if (source.program != "standard") return it;

    if (TexturePtr image = source.texture("albedo_tex")) it->set("base_tex", image);
    if (TexturePtr image = source.texture("normal_tex"))
        it->set("normal_tex", image), it->set("has_normal", 1);
    if (!real) return it;
    if (!real->mascara.empty()) {
        set_image(*it, "metal_tex", real->mascara);
        it->set("tinta_no_metal", 1);
        set_image(*it, "detail_tex", kDetail);
    } else if (TexturePtr image = source.texture("metallic_tex")) {
        it->set("metal_tex", image);
        set_image(*it, "detail_tex", kDetail);
    }
    if (!real->mascara_skin.empty()) set_mask(*it, *real);
    return it;
}

// Scopes, optics, built sights and silencers keep their own look.
bool takes_paint(const Object& part, const Object& gun) {
    for (const Object* o = &part; o && o != &gun; o = o->parent()) {
        std::string name = to_lower(o->name);
        if (name == "mira" || name == "silenciador" || name.find("scope") != std::string::npos ||
            name.find("mirafer") != std::string::npos)
            return false;
    }
    return true;
}

}  // namespace

void put_skin_on(GunModel& gun, std::string_view skin_id, std::string_view model_name) {
    const SkinDef& skin = WeaponData::SKINS[skin_id];
    const RealSkin* real = skin.real_on(model_name);
    if (real && !real->mascara_skin.empty() && !Files::exists(real->mascara_skin))
        real = nullptr;  // would be plain
    Paints& paints = Game::current().state<Paints>();
    auto painted = [&](const MaterialPtr& worn) {
        const MaterialPtr source = worn ? worn : paints.bare;
        return paints.made.get(
            {source.get(), &skin, real}, [&] { return paint(skin, real, *source); }, source);
    };
    for (MeshObject* part : gun.find_all<MeshObject>()) {
        if (!part->mesh() || !takes_paint(*part, gun)) continue;
        auto& look = part->change();
        if (look.material) {
            look.material = painted(look.material);
            continue;
        }
        std::vector<MaterialPtr> worn;
        for (size_t i = 0; i < part->mesh()->surfaces.size(); ++i)
            worn.push_back(painted(part->material_of(i)));
        look.surface_materials = std::move(worn);
    }
}

void put_gold_on(Placed& model) {
    struct Gold {
        MaterialPtr plain = make_material({0.97f, 0.83f, 0.54f}, 0.32f, 1);
        Cache<const Texture*, MaterialPtr> with_relief{Lifetime::owner};
    };
    Gold& gold = Game::current().state<Gold>();
    for (MeshObject* part : model.find_all<MeshObject>()) {
        bool scope = false;
        for (const Object* o = part; o && o != &model; o = o->parent())
            scope |= to_lower(o->name).find("scope") != std::string::npos;
        if (scope || !part->mesh()) continue;
        auto& worn = part->change().surface_materials;
        worn.clear();
        for (const Surface& surface : part->mesh()->surfaces) {
            TexturePtr relief = surface.material ? surface.material->texture("normal_tex") : nullptr;
            auto with_relief = [&] {
                MaterialPtr it = copy_of(*gold.plain);
                it->set("normal_tex", relief);
                return it;
            };
            worn.push_back(relief ? gold.with_relief.get(relief.get(), with_relief, relief) : gold.plain);
        }
    }
}

}  // namespace game
