#include "game/player/body/skin_model.h"

#include <algorithm>

#include "game/content/assets.h"
#include "game/core/soft_circle.h"

namespace game {
namespace {

struct Fallback {
    std::string_view asked, others[5];
};
constexpr Fallback kFallbacks[] = {
    {"Run_Gun", {"Run", "Run_F", "Correr", "Walk", "Andar"}},
    {"Run", {"Run_Gun", "Run_F", "Correr", "Walk"}},
    {"Idle_Shoot", {"Idle_Gun", "Idle_Aim", "Shoot", "Idle", "Parado"}},
    {"Idle", {"Parado", "Idle_Gun"}},
    {"Death", {"Die", "Death_Front", "Morrer", "Morte"}},
};
constexpr std::string_view kLooping[] = {
    "Idle",       "Run",        "Run_Gun",   "Idle_Shoot", "Walk",
    "Run_Shoot",  "Idle_Gun",   "Correr",    "Andar",      "Parado",
    "Shoot",      "Idle_Aim",   "Sprint_F",  "Fire",       "Fire_Crouch_Walk",
    "Prone_Idle", "Prone_Fire", "Jump_Loop", "Wounded",    "Climb",
    "Hang",       "Swim"};
// The list needs the exact name, the prefixes take in whole families: "Run_F" loops by its prefix.
// A clip such as "Death" matches neither, and create() leaves its loop flag alone.
bool loops(std::string_view clip) {
    return std::ranges::count(kLooping, clip) || clip.starts_with("Walk_") || clip.starts_with("Run_") ||
           clip.starts_with("Crouch_");
}

}  // namespace

std::unique_ptr<SkinModel> SkinModel::create(std::string_view skin, Color team, std::string_view outfit) {
    auto it = make<SkinModel>();
    it->skin = Skins::has(skin) ? std::string(skin) : Skins::player_skin();
    it->model = &it->add(Assets::instance(it->skin));
    Assets::team_tint(*it->model, team, outfit);
    it->model->set_yaw(kPi);
    it->pose = Assets::add_pose_modifier(*it->model);
    it->anim = it->model->find<ClipPlayer>();
    if (const Skeleton* skeleton = it->skeleton_ = it->model->find<Skeleton>())
        it->head_ = skeleton->find_bone("Head"), it->top_ = skeleton->find_bone("HeadTop_End");
    add_ground_spot(*it);
    if (!it->anim) return it;
    Assets::lock_root_motion(*it->anim);
    for (const ClipPtr& clip : it->anim->clips)
        if (loops(clip->short_name())) clip->loop = true;
    return it;
}

void SkinModel::play(std::string_view clip, float blend, float speed) {
    if (!anim) return;
    if (clip == anim->current() || anim->has(clip)) {
        anim->play(clip, blend, speed);
        return;
    }
    for (const auto& [asked, others] : kFallbacks) {
        if (asked != clip) continue;
        for (std::string_view other : others)
            if (!other.empty() && anim->has(other)) {
                anim->play(other, blend, speed);
                return;
            }
    }
}

std::optional<Vec3> SkinModel::head() const {
    if (head_ < 0) return {};
    const Vec3 neck = skeleton_->world()(skeleton_->in_skeleton(head_).origin);
    if (top_ < 0) return neck + Vec3(0, 0.1f, 0);
    // A bit below halfway from the head bone to the crown: with these at heights 1.5 and 1.7 the
    // middle is at 1.59.
    return lerp(neck, skeleton_->world()(skeleton_->in_skeleton(top_).origin), 0.45f);
}

Vec3 SkinModel::off_eyes(const Placed& body, Vec3 eyes) const {
    const std::optional<Vec3> now = head();
    if (!now) return Vec3(0);
    // The head is taken into the body's own space, then turned as the body is turned. The body's
    // present position is left out, since that is what is sought: with no turn, eyes at height 1.7
    // and a head at 1.6 give 0.1.
    return eyes - body.local().basis * body.world().inverse()(*now);
}

bool SkinModel::has_rifle_anims() const { return anim && anim->has("Idle_Aim") && anim->has("Run_F"); }

void SkinModel::set_shadow_only(bool on) {
    for (Drawable* part : model->find_all<Drawable>()) {
        part->change().layers = on ? SELF_BODY_LAYER : draw_layers::world;
        part->change().shadow = on ? Shadow::only : Shadow::on;
    }
}

}  // namespace game
