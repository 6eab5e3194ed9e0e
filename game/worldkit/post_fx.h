#pragma once
// What the eyes of this machine's player do to the picture: fear, pain, water, night vision, rain on the lens, the
// weather's colours. The player makes it; call suppress() to frighten the player.
#include "engine/data/material.h"
#include "game/shared/fighter.h"

namespace game {

class PostFX : public Object {
public:
    static constexpr float SHARPEN_LEVELS[] = {0, 0.35f, 0.65f, 1};  // by the setting "map_sharpen"

    static PostFX& create(Object& parent, const Fighter& player);
    static PostFX* instance();  // the newest, or null
    static void suppress(float amount);

    Ref<const Fighter> player;
    void enter() override;
    void leave() override;
    void frame(float dt) override;

private:
    void set(std::string_view parameter, Param value);  // of both programs
    void set_colors(bool effects);
    void set_rain(bool effects, float dt);
    float set_burn();
    bool open_sky() const;

    MaterialPtr full_, light_;  // the light one has no blurs
    float suppression_ = 0;
    float lens_rain_ = 0, rain_goal_ = 0, sky_check_ = 0;
    int shown_ = 0;  // frames
    int storm_look_ = 0;
};

}  // namespace game
