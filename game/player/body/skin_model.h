#pragma once
// The body of one soldier: a skin in the team's colour or an outfit, facing -z, with clips that answer to short
// names.
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/drawable.h"
#include "game/player/body/skins.h"

namespace game {
using namespace engine;

class PoseModifier;

class SkinModel : public Placed {
public:
    static constexpr DrawLayers SELF_BODY_LAYER = draw_layers::own_body;
    static constexpr Color NO_TEAM{1.0f, 0.55f, 0.15f};

    // An id that is no soldier of the game's data gives the skin that the player wears.
    static std::unique_ptr<SkinModel> create(std::string_view skin = Skins::DEFAULT, Color team = NO_TEAM,
                                             std::string_view outfit = {});

    std::string skin;  // the one that is shown
    Placed* model = nullptr;
    ClipPlayer* anim = nullptr;
    PoseModifier* pose = nullptr;  // null without a skeleton, as `anim` is without clips

    void play(std::string_view clip, float blend = 0.2f, float speed = 1);
    std::optional<Vec3> head() const;  // its middle, in the world
    // Where `body`, which holds the soldier or is it, must be in the fighter's space for the head to be where the eyes
    // are: clips keep the hips over the feet.
    Vec3 off_eyes(const Placed& body, Vec3 eyes) const;
    bool has_rifle_anims() const;
    void set_shadow_only(bool on);  // it throws a shadow and is not seen

private:
    const Skeleton* skeleton_ = nullptr;
    int head_ = -1, top_ = -1;
};

}  // namespace game
