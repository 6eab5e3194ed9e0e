// What others see and hear of a bot: its clothes, its name, its light, its shots.
#include <algorithm>

#include "engine/base/hash.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/scene/graphics.h"
#include "game/bots/bot.h"
#include "game/bots/name_tag.h"
#include "game/content/assets.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/soft_circle.h"
#include "game/core/sound/sfx.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_skins.h"
#include "game/core/teams.h"
#include "game/player/body/skins.h"
#include "game/player/player.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/world_items.h"
#include "game/weapons/combat.h"
#include "game/worldkit/post_fx.h"

namespace game {

// Whatever a bot may be given later is built while the match loads.
void Bot::warm_guns() {
    struct Warm {
        bool done = false;
    };
    if (std::exchange(Game::current().scene_state<Warm>().done, true)) return;
    for (const WeaponDef& it : WeaponData::DEFS)
        if (it.slot < 2) BotBody::gun_of(it, "", "");
}

// Bots wear what they like, or the uniform of their side; a person of another machine wears what they chose there,
// as far as the catalogues here hold it.
void Bot::dress() {
    skin = Skins::pick_for_bot();
    if (habits().uniforms) {
        const char* wanted = team == 0 ? "skins/gas_mask" : chance(0.5f) ? "skins/swat" : "skins/swat_guy";
        if (Skins::has(wanted)) skin = wanted;
    }
    outfit = Outfits::pick_for_bot(skin);

    if (look.empty()) {
        const int64_t hash = stable_hash(display_name);
        if (hash % 3 == 0) look_tiro = RankRewards::TIROS.at(int(hash / 3 % 4)).id;
        if (hash % 5 == 0) look_nade = RankRewards::GRANADAS.at(int(hash / 5 % 2)).id;
    } else {
        std::vector<std::string> chosen = split(look, "|");
        chosen.resize(5);
        if (Skins::has(chosen[0])) {
            skin = chosen[0];
            outfit = Outfits::has(chosen[1]) ? chosen[1] : "";
        }
        if (RankRewards::TIROS.has(chosen[2])) look_tiro = chosen[2];
        if (RankRewards::GRANADAS.has(chosen[3])) look_nade = chosen[3];
        look_skins_ = chosen[4];
    }
    body = &add<BotBody>();
    body->dress(skin, outfit, Teams::color(team));
    add_label();
}

std::string Bot::chosen_skin(std::string_view weapon) const {
    for (const std::string& pair : split(look_skins_, ",")) {
        const size_t at = pair.find('=');
        if (at == std::string::npos || pair.substr(0, at) != weapon) continue;
        const std::string wanted = pair.substr(at + 1);
        return WeaponData::SKINS.has(wanted) ? wanted : "";
    }
    return {};
}

void Bot::set_weapon(std::string_view id, std::string_view optic_id, std::string_view gun_skin_id) {
    const WeaponDef* wanted = WeaponData::DEFS.find(id);
    if (!wanted) return;
    weapon_id = id, gun_skin = gun_skin_id;
    optic = optic_id == "?" || !WeaponData::optic_fits(id, optic_id) ? "" : optic_id;
    def = wanted;
    damage_ = damage_of(*def);
    ammo = def->mag;
    gun_.reload = 0;
    if (!body) return;
    ProfScope prof("bots_arma_mao");
    body->hold(*def, optic, gun_skin);
    if (!alive) body->set_gun_shown(false);  // nobody is there to hold it
    if (!puppet && def->slot == 0)           // the bot may drop it
        WorldItems::current().prewarm({.type = "weapon", .id = weapon_id, .optic = optic, .skin = gun_skin});
    _audio->sound = Combat::shot_sound(weapon_id);
}

void Bot::set_special(std::string_view special) {
    gg_special = special;
    if (!body) return;
    if (gg_special == "faca") _audio->sound = Combat::knife_sound("swing");
    body->_show_knife(gg_special == "faca");
}

// --- its name ----------------------------------------------------------------------------------------------

void Bot::add_label() {
    _name_label = &add<NameTag>();
    _name_label->text = display_name;
    _name_label->font_size = 36;
    _name_label->pixel_size = 0.006f;
    _name_label->outline = 8;
    _name_label->facing = Facing::camera;
    _name_label->color = Teams::color(team).lightened(0.3f);
    _name_label->set_position({0, 2.1f, 0});
    _name_label->set_visible(false);
}

void Bot::show_name(bool on) {
    _shows_name = on;
    if (_name_label) _name_label->set_visible(on && alive);
}

void Bot::show_ally_mark() {
    show_name(true);
    _name_label->over_everything = _name_label->constant_size = true;
    _name_label->pixel_size = 0.00055f;
    _name_label->set_scale(1.0f);  // until now it was smaller the nearer the bot stood
    _name_label->color = ALLY_MARK;
    _name_label->change();
    if (ally_dot_) return;
    static const MeshPtr quad = make_mesh(quad_surface(Vec2(1)), "ally_dot");
    static const MaterialPtr color = [] {
        MaterialPtr it = make_material(ALLY_MARK);
        it->set("albedo_tex", soft_circle());
        it->blend = Blend::alpha;
        it->facing = Facing::camera;
        it->unshaded = true;
        it->depth_test = it->fogged = it->receives_shadows = false;
        return it;
    }();
    MeshObject& dot = _name_label->add<MeshObject>(quad);
    dot.change().material = color;
    dot.change().shadow = Shadow::off;
    ally_dot_ = &dot;
}

// --- its clips ---------------------------------------------------------------------------------------------

float Bot::aim_pitch_now() const {
    if (!aims()) return 0;
    const Vec3 at = *_target->get_aim_point(), eye = eye_point();
    return std::atan2(at.y - eye.y, std::max(flat_distance(at, eye), 0.5f));
}

void Bot::animate(float dt) {
    ProfScope prof("bots_animar");
    if (!puppet) aim_pitch = aim_pitch_now();
    BotBody::Motion it;
    it.velocity = in_own_space(velocity);
    it.alive = alive, it.posture = posture_of(*this), it.lean = lean;
    it.firing = is_firing(), it.aims = aims() || (puppet && is_aiming);
    it.reloading = gun_.reload > 0, it.busy = time < busy_until_;
    it.aim_pitch = aim_pitch, it.knife = gg_special == "faca";
    it.under_chute = sky_state == SkyState::CHUTE;
    body->_animate(it, dt);
    if (_shows_name && !_name_label->constant_size)  // right beside the camera the name would fill the view
        _name_label->set_scale(std::clamp(to_camera() / 8, 0.2f, 1.0f));
    const Camera* camera = Graphics::of_current().camera.get();
    if (ally_dot_ && camera) {
        // It keeps its size on the screen, as the name does, also behind a scope, and must not become a cedilla.
        const float high = 2 * std::tan(radians(camera->fov) / 2) * to_camera();  // [m] in view there
        ally_dot_->set_position({0, -std::max(0.14f, 0.0175f * high), 0});
        ally_dot_->set_scale(0.0122f * high);
    }
}

void Bot::set_light(bool on) {
    flashlight_on = on;
    if (on && !torch_) {
        torch_ = &add(Player::make_torch(false));
        torch_->set_pitch(-0.12f);
    }
    if (!torch_) return;
    if (torch_->visible() != on) torch_->set_visible(on);
    if (on) torch_->set_position(shape_of(*this).leaning(lean) + Vec3(0.18f, -0.17f, -0.35f));
}

// --- its shots ---------------------------------------------------------------------------------------------

float Bot::to_camera() const { return Sfx::listener_dist(*this, feet()); }

void Bot::_play_shot() {
    if (Network::current().dedicated()) return;  // nobody hears it there
    const bool far = to_camera() > Sfx::FAR_DIST;
    const std::string_view gun = Sfx::heard_as(weapon_id, silenced);
    if (gg_special != "faca") {
        SoundPtr shot = far ? Sfx::gun_far(gun) : Sfx::gun(gun);
        _audio->sound = shot ? shot : Combat::shot_sound(gun);
    }
    _audio->volume_db = (far ? 2.0f : -4.0f) + Sfx::gun_db(gun);
    _audio->pitch = luck(0.95f, 1.05f);
    Sfx::spatial(*_audio, _audio->world_position());
    _audio->play();
}

// A bullet that passes close by the camera cracks, and shakes its picture.
void Bot::_near_miss(Vec3 from, Vec3 to) const {
    constexpr float kNear = 3, kHit = 0.35f;  // [m]
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (!camera) return;
    const Vec3 ear = camera->world_position(), way = to - from;
    const float t = clamp01(glm::dot(ear - from, way) / std::max(glm::dot(way, way), 0.001f));
    const Vec3 nearest = from + way * t;
    const float distance = glm::distance(nearest, ear);
    if (distance >= kNear || distance <= kHit || t >= 0.999f) return;
    Sfx::play_at(parent(), nearest, Sfx::crack(), lerp(-2, -12, distance / kNear), luck(0.9f, 1.15f), 20);
    PostFX::suppress(lerp(0.7f, 0.25f, distance / kNear));
}

}  // namespace game
