#include "game/menu/hangar.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/input/input.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/content/read_first.h"
#include "game/core/career/battle_pass.h"
#include "game/core/settings.h"
#include "game/core/soft_circle.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/teams.h"
#include "game/menu/painted_vehicle.h"
#include "game/menu/turntable.h"
#include "game/player/body/rifle_rig.h"
#include "game/vehicles/aircraft.h"

namespace game {
namespace {

constexpr float kDistance = 5.4f, kEyeHeight = 1.35f;  // [m] of the camera
constexpr float kHeroYaw = kPi + 0.3f;
constexpr float kLampEnergy = 5;
constexpr float kHandguard = 0.07f;  // [m] that the left hand lies below the barrel's line
constexpr Vec3 kGrip{0, -0.02f, 0};  // of the gun in the right hand

struct HangarProp {
    std::string_view id;
    Vec3 at;
    float yaw;
};
constexpr HangarProp PROPS[] = {
    {"caixa_militar", {-5.5f, 0, -7.0f}, 0.4f}, {"caixa_militar", {-5.2f, 0.6f, -7.1f}, 1.0f},
    {"exploding_barrel", {4.6f, 0, -6.0f}, 0},  {"exploding_barrel", {5.3f, 0, -5.6f}, 1.2f},
    {"pallet", {6.5f, 0, -9.5f}, 0.3f},         {"crate", {-7.0f, 0, -10.0f}, 0.8f},
    {"galao", {3.9f, 0, -4.4f}, 0.5f},          {"tires", {-6.0f, 0, -7.5f}, 0},
};

MaterialPtr lamp_material() {
    MaterialPtr it = make_material({0.85f, 0.92f, 1});
    it->set("emission_color", Color{0.8f, 0.9f, 1});
    it->set("emission_energy", 3);
    return it;
}

MaterialPtr floor_material() {  // wet concrete
    MaterialPtr it = make_material({0.09f, 0.1f, 0.11f}, 0.22f, 0.3f);
    if (TexturePtr bumps = load_texture("assets/realistic/textures/concrete_wall_008_nor.jpg", false)) {
        it->set("normal_tex", bumps);
        it->set("normal_scale", 0.4);
        it->set("uv_scale", Vec2(6));
    }
    return it;
}

void shine(Placed& on, Vec3 from, Vec3 at, Color color, float energy, float range, float angle,
           bool shadows = false) {
    SpotLight& light = on.add<SpotLight>();
    light.color = color, light.energy = energy, light.range = range, light.angle = angle;
    light.shadows = shadows;
    light.fog_share = 0.3f;
    light.set_position(from);
    light.look_at(at);
}

const WeaponDef& gun_to_show() {
    const std::string id = GameSettings::v("menu_gun").text();
    if (!WeaponData::DEFS.has(id)) return WeaponData::get_def("ak47");
    const WeaponDef& def = WeaponData::get_def(id);
    const bool small = def.model == "pistol" || def.model == "knife" || def.model == "grenade";
    return small ? WeaponData::get_def("ak47") : def;
}

}  // namespace

void Hangar::enter() { _build_hangar(); }

void Hangar::_build_hangar() {
    set_air();
    add_walls();
    add_lamps();
    add_props();
    add_plane();
    add_dust();
    camera_ = &add<Camera>();
    camera_->fov = OUTRAS_FOV;
    camera_->set_position({0, kEyeHeight, kDistance});
    camera_->make_current();
    _show_hero();
}

void Hangar::set_air() {
    auto air = std::make_shared<Environment>();
    air->background_color = {0.02f, 0.025f, 0.035f};
    air->ambient = {0.45f, 0.5f, 0.58f};
    air->ambient_energy = 0.8f;
    air->exposure = 1.3f;
    air->glow_strength = 0.6f, air->glow_bloom = 0.08f;
    air->fog_color = {0.1f, 0.12f, 0.16f};
    air->fog_density = 0.015f;
    air->fog_from_sky = 0;
    air->volumetric_density = 0.0015f, air->volumetric_length = 24;
    air->volumetric_color = {0.7f, 0.8f, 1};
    auto follow_settings = [air](std::string_view = {}) {
        auto wanted = [](std::string_view key) { return GameSettings::v(key).flag(); };
        air->glow = wanted("glow"), air->occlusion = wanted("ssao"), air->reflections = wanted("ssr");
        air->volumetric = wanted("vol_fog");
    };
    follow_settings();
    GameSettings::on_changed(*this, follow_settings);
    Graphics::of_current().environment = air;
}

MeshObject& Hangar::_slab(Vec3 size, Vec3 at, const MaterialPtr& material) {
    MeshObject& slab = add<MeshObject>(make_mesh(box_surface(size)));
    slab.change().material = material;
    slab.set_position(at);
    return slab;
}

void Hangar::add_walls() {
    const MaterialPtr wall = make_material({0.16f, 0.17f, 0.19f}, 0.8f);
    _slab({40, 0.1f, 40}, {0, -0.05f, -6}, floor_material());
    _slab({40, 12, 0.4f}, {0, 6, -16}, wall);
    for (float x : {-14.0f, 14.0f}) _slab({0.4f, 12, 40}, {x, 6, -6}, wall);
    _slab({40, 0.3f, 40}, {0, 7.5f, -6}, wall);
}

void Hangar::add_lamps() {
    const MaterialPtr strip = lamp_material();
    for (float x : {-6.0f, 0.0f, 6.0f})
        for (float z : {-2.0f, -6.0f, -10.0f, -14.0f})
            _slab({4.2f, 0.06f, 0.5f}, {x, 7.3f, z}, strip).change().shadow = Shadow::off;
    for (int i = 0; i < 2; ++i) {
        PointLight& lamp = add<PointLight>();
        lamp.color = {0.75f, 0.85f, 1};
        lamp.energy = kLampEnergy, lamp.range = 14;
        lamp.set_position({0, 6.8f, i == 0 ? -3.0f : -9.0f});
        _hangar_lamps[i] = &lamp;
    }
    shine(*this, {2.5f, 5, 4}, {0, 1, 0}, {1, 0.9f, 0.78f}, 30, 14, 26, true);
    shine(*this, {-3, 2.2f, 3.5f}, {0, 1.2f, 0}, {0.4f, 0.75f, 1}, 9, 12, 30);
    shine(*this, {3, 3.5f, -3.5f}, {0, 1.3f, 0}, {1, 0.5f, 0.16f}, 26, 12, 32);
}

void Hangar::add_props() {
    for (const HangarProp& prop : PROPS) {
        if (!Assets::is_real(prop.id)) continue;
        Placed& it = add(Assets::instance(prop.id));
        it.set_position(prop.at);
        it.set_yaw(prop.yaw);
    }
}

// Its green light is out: it would lie on the soldier.
void Hangar::add_plane() {
    Aircraft& plane = add(Aircraft::make("carga"));
    plane.set_frames(false);
    plane.set_scale(0.4f);
    plane.set_position({6.5f, 1.1f, -11});
    plane.set_yaw(-2.3f);
    for (PointLight* light : plane.find_all<PointLight>()) {
        if (light->color.g < 0.9f || light->color.r > 0.5f) continue;
        light->set_visible(false);
        for (MeshObject* bulb : plane.find_all<MeshObject>())
            if (bulb->position() == light->position()) bulb->set_visible(false);
    }
}

void Hangar::add_dust() {
    auto dust = make<Emitter>();
    Emission& it = dust->emission;
    it.amount = 90, it.life = 9, it.pre_run = 9;
    it.source = Emission::Source::box;
    it.source_size = {5, 3, 3};
    it.spread = 180;
    it.speed = {0.02f, 0.1f};
    it.acceleration = {0.01f, 0.015f, 0};
    it.size = 0.035f * Vec2(0.5f, 1.6f);
    it.bounds = {{-7, -5, -6}, {7, 6, 6}};
    it.material = make_material({1, 0.92f, 0.8f, 0.2f});
    it.material->blend = Blend::additive;
    it.material->unshaded = true;
    it.material->set("albedo_tex", soft_circle());
    dust->change().shadow = Shadow::off;
    dust->set_position({0, 3, -2});
    add(std::move(dust));
}

// --- the camera --------------------------------------------------------------------------------------------

void Hangar::_cam_view(bool close) {
    close ? _cam_para(JOGAR_FOV, JOGAR_TILT, 0) : _cam_para(OUTRAS_FOV, OUTRAS_TILT, 0);
}

void Hangar::op_camera(float fov, float pitch, float side) {
    const Vec2 window(Graphics::of_current().window);
    const float width = 2 * kDistance * std::tan(radians(fov) / 2) * window.x / std::max(window.y, 1.0f);
    _cam_para(fov, pitch, -width * side);
}

void Hangar::_cam_para(float fov, float pitch, float shift) {
    if (!camera_) return;
    camera_way_.stop();
    const Vec3 from(camera_->fov, camera_->rotation().x, camera_->shift_x), to(fov, pitch, shift);
    auto put = [this, from, to](float way) {
        const Vec3 now = lerp(from, to, way);
        camera_->fov = now.x;
        camera_->set_pitch(now.y);
        camera_->shift_x = now.z;
    };
    if (!std::exchange(_cam_pronta, true)) return put(1);
    camera_way_ = Tween(*this).run(0.35f, Curve::sine_out, put).running();
}

// --- the hero ----------------------------------------------------------------------------------------------

void Hangar::_show_hero() { op_mostra_operador(Skins::player_skin(), Skins::player_outfit()); }

void Hangar::op_mostra_operador(std::string_view skin, std::string_view outfit) {
    const std::string gun = GameSettings::v("menu_gun").text();
    std::string key = fmt::format("{}|{}|{}|{}", skin, outfit, gun, BattlePass::skin_for(gun));
    next_ = nullptr;
    if (hero_ && key == _hero_chave) return;
    next_file_ = Assets::file(skin);
    next_ = [this, key = std::move(key), skin = std::string(skin), outfit = std::string(outfit)] {
        remove_hero();
        if (vehicle_) vehicle_->free();
        vehicle_ = nullptr;
        _hero_chave = key;
        hero_ = &add(SkinModel::create(skin, Teams::color(2), outfit));
        hero_->set_yaw(kHeroYaw);
        hero_->play("Idle", 0.2f);
        hero_->later([this, hero = hero_] {
            if (hero == hero_) _give_hero_gun();
        });
    };
    put_next();
}

// An empty hall does not wait.
void Hangar::put_next() {
    if (!next_) return;
    const bool waits = (hero_ || vehicle_) && !read_first(next_file_);
    if (!waits) std::exchange(next_, nullptr)();
}

void Hangar::remove_hero() {
    if (hero_) hero_->free();
    if (gun_) gun_->free();
    hero_ = nullptr, gun_ = nullptr;
}

void Hangar::op_mostra_veiculo(std::string_view kind, std::string_view paint) {
    std::string key = fmt::format("{}|{}", kind, paint);
    next_ = nullptr;
    if (vehicle_ && key == _hero_chave) return;
    next_file_ = vehicle_file(kind);
    next_ = [this, key = std::move(key), kind = std::string(kind), paint = std::string(paint)] {
        remove_hero();
        _hero_chave = key;
        if (vehicle_) vehicle_->free();
        Placed& holder = add<Placed>();
        vehicle_ = &holder;
        fit(holder.add(vehicle_model(kind, paint, true)), kind == "carro" ? 2.5f : 2.1f);
        holder.set_position({0, Assets::bounds(holder).size().y / 2 + 0.02f, 0});
        holder.set_yaw(_veiculo_giro);
    };
    put_next();
}

void Hangar::_give_hero_gun() {
    skeleton_ = hero_->find<Skeleton>();
    if (!skeleton_) return;
    const WeaponDef& def = gun_to_show();
    auto gun = Assets::gun(def, 1.25f * def.length, "1x", BattlePass::skin_for(def.id));
    if (!hero_->has_rifle_anims()) {
        RifleRig& rig = RifleRig::attach(*hero_, skeleton_.get(), std::move(gun));
        rig.low = 0.55f, rig.pitch = -0.1f;
        return;
    }
    right_hand_ = skeleton_->find_bone("RightHandMiddle1");
    left_hand_ = skeleton_->find_bone("LeftHandMiddle1");
    gun->set_yaw(-kPi / 2);
    gun->set_position(kGrip);
    Placed& holder = add<Placed>();
    holder.add(std::move(gun));
    gun_ = &holder;
    skeleton_->posed.connect(holder, [this] { _follow_hero_gun(); });
}

void Hangar::_follow_hero_gun() {
    if (!gun_ || right_hand_ < 0 || left_hand_ < 0) return;  // the soldier may be leaving
    const Vec3 right = skeleton_->in_world(right_hand_).origin;
    const Vec3 way = skeleton_->in_world(left_hand_).origin - Vec3(0, kHandguard, 0) - right;
    if (glm::length(way) > 1e-4f) gun_->set_world({looking_along(way), right});
}

// --- each frame --------------------------------------------------------------------------------------------

void Hangar::frame(float dt) {
    t_ += dt;
    put_next();
    if (hero_) hero_->set_yaw(kHeroYaw + 0.35f * std::sin(0.4f * t_));
    if (vehicle_) vehicle_->set_yaw(_veiculo_giro += 0.3f * dt);
    _alive_hangar(dt);
}

void Hangar::_alive_hangar(float dt) {
    const Vec2 window(Graphics::of_current().window);
    if (window.x > 0) {
        const Vec2 pointer = Input::of_current().pointer() / window - 0.5f;
        const float less = camera_->fov / OUTRAS_FOV;  // from near
        const Vec3 to((0.32f * pointer.x + 0.07f * std::sin(0.23f * t_)) * less,
                      kEyeHeight + (-0.14f * pointer.y + 0.03f * std::sin(0.31f * t_)) * less,
                      kDistance + 0.06f * std::sin(0.17f * t_));
        camera_->set_position(lerp(camera_->position(), to, ease(2.5f, dt)));
    }
    _lamp_dip = std::max(_lamp_dip - 3 * dt, 0.0f);
    if (game().fx_rng.real() < 0.12 * dt) _lamp_dip = 1;
    for (int i = 0; i < 2; ++i) {
        const float n = float(i), dip = i == 0 ? 0.55f * _lamp_dip : 0;
        _hangar_lamps[i]->energy =
            kLampEnergy * (1 + 0.04f * std::sin(t_ * (7 + 3.1f * n)) + 0.03f * std::sin(23 * t_ + n) - dip);
    }
}

}  // namespace game
