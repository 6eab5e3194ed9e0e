#pragma once
// How the fire looks and sounds: its wall with flames, sparks and smoke, its glow in the sky, and what a player
// feels whom it hurts. The weather makes it a fire, a snowstorm or a thunderstorm.
#include "engine/data/material.h"
#include "engine/scene/particles.h"
#include "engine/scene/sound.h"
#include "engine/tree/placed.h"
#include "game/battle_royale/storm.h"

namespace game {

class Player;
class WeatherView;

class StormLook {
public:
    enum Look { fire, snow, rain };
    static int look_of(const WeatherView& weather);

    StormLook(Placed& match, MaterialPtr sky);
    void show(const Storm& storm, int look, const Player* player, bool seen);  // to be called in each step
    void hurt(int look);      // the fire has hurt this machine's player
    void breathe(bool hard);  // the sound of the player's breath
    void hush();              // the match is over

private:
    MeshObject& add_cylinder(Surface form, std::string_view program);
    void add_sparks();
    void add_sounds();
    void glow(const Storm& storm, int look, Vec3 eye);

    Placed& match_;
    MaterialPtr sky_;
    MeshObject *wall_ = nullptr, *flames_ = nullptr, *smoke_ = nullptr;
    Emitter* sparks_ = nullptr;
    SoundPlayer3D* roar_ = nullptr;
    SoundPlayer *shock_ = nullptr, *breath_ = nullptr;
};

}  // namespace game
