#pragma once
// What makes a match special: one in four has an event that everybody sees, and in some weeks of the year there are
// pumpkins or lit Christmas trees. Each machine shows it for itself; none of it touches the fight.
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/data/material.h"
#include "engine/tree/placed.h"

namespace engine {
class Emitter;
}

namespace game {
using namespace engine;

struct MapPlace;
struct MatchOptions;

class GameEvents : public Placed {
public:
    static constexpr double PLAXENS_CHANCE = 0.07, ECLIPSE_CHANCE = 0.06, LONDON_SNOW_CHANCE = 0.12;
    static constexpr float ECLIPSE_AT = 240, ECLIPSE_LEN = 110;  // [s] of the match

    // "brasas" (sparks rain), "eclipse", "neve_londres" (it snows over London) or, mostly, "". Always the same for
    // one seed.
    static std::string_view choose(int64_t seed);
    static std::string_view season(const Date& day);                       // "halloween", "natal" or ""
    static std::string choose(const MatchOptions& options, int64_t seed);  // unless the options name one
    static std::string season(const MatchOptions& options);  // unless the options name one: today's
    static bool christmas_snow(std::string_view season, double roll);

    // To be called once the match begins. `sky` may be null.
    static GameEvents& start(Placed& match, MaterialPtr sky, std::string_view event, std::string_view season);
    const std::string event;

    explicit GameEvents(std::string event, MaterialPtr sky) : event(std::move(event)), sky_(std::move(sky)) {}
    void frame(float dt) override;

private:
    struct Sky {  // something that falls round the camera
        int amount;
        float size;  // [m]
        Color from, to;
        Vec3 drift;  // [m/s²]
        bool glows = false;
    };
    Emitter& rain(const Sky& look);
    void snow_on_london();
    void eclipse();
    void announce(std::string_view news);

    void pumpkins();
    void christmas_trees();
    void decorate(std::string_view model, Vec3 place, float yaw, float scale);
    struct Lamp {
        Color color;
        float energy, range, height, seen;  // [m], all but the first
    };
    void light(Vec3 place, const Lamp& lamp);

    MaterialPtr sky_;
    Emitter *sparks_ = nullptr, *flakes_ = nullptr;
    float time_ = 0;  // [s] of play
    bool told_ = false;
};

}  // namespace game
