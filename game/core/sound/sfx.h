#pragma once
// The sound library: finds recordings, plays them at a place, and muffles sounds behind a wall or behind the
// listener. A sound id is a recording's path below assets/sounds without its ending. A recording that does not exist
// is null, and plays as silence.
#include <string>
#include <string_view>

#include "engine/scene/sound.h"

namespace engine {
class Body;
}

namespace game {
using namespace engine;

class Sfx {
public:
    static constexpr float FAR_DIST = 55;  // [m] from which a bot's shot is the distant recording
    static constexpr float WALL_CUTOFF_HZ = 750, BEHIND_CUTOFF_HZ = 5500;
    static constexpr float WALL_DB = -7;    // [dB] behind a wall
    static constexpr float WALL_NEAR = 32;  // [m]; of what is farther away more comes round the wall

    // --- recordings ----------------------------------------------------------------------------------------
    static SoundPtr stream(std::string_view id);
    static SoundPtr pick(std::string_view prefix, int count);  // one of prefix_0 to prefix_(count - 1)
    // Whose recordings and loudness a gun has when it is fired: with a silencer, all have the same.
    static std::string_view heard_as(std::string_view weapon, bool silenced);
    static SoundPtr gun(std::string_view weapon);
    static SoundPtr gun_far(std::string_view weapon);
    static float gun_db(std::string_view weapon);  // [dB] that its shot is louder than those of other guns
    static SoundPtr step(std::string_view surface, bool running);
    static SoundPtr impact(std::string_view material);

    // --- in the world --------------------------------------------------------------------------------------
    static std::string surface_at(const Body& body, Vec3 point);  // the surface under the body at that point
    // To be called once for a player, when it starts and after its volume is set. `own` makes the sound, and hides it
    // from nobody.
    static void spatial(SoundPlayer3D& player, Vec3 point, const Body* own = nullptr);
    static void play_at(Object* parent, Vec3 point, SoundPtr sound, float volume_db = 0, float pitch = 1,
                        float largest_distance = 60, const Body* own = nullptr);
    static float listener_dist(const Object& object, Vec3 point);  // 0 without a listener
    static SoundPlayer* start_ambience(Object& parent);            // birds; null without their recording

    // --- made in code --------------------------------------------------------------------------------------
    static SoundPtr crack();                        // a bullet passes close by
    static SoundPtr ear_ring();                     // after a flash
    static SoundPtr heartbeat();                    // loops
    static SoundPtr engine(std::string_view kind);  // loops; "carga", or any other for the higher one
    static SoundPtr chute_flutter();                // loops
    static SoundPtr chute_open();
    static SoundPtr splash();
};

}  // namespace game
