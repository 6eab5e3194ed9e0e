#pragma once
// The square map in a corner. Zone control and bomb rounds show all of their map with north up (FixedMap); the other
// modes show what is near, turned with the player (LocalMap).
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/hud/hud_paint.h"
#include "game/shared/game_map.h"

namespace game {

class Player;

inline constexpr float kSmallMap = 220;            // units a side
Vec2 _mm_origin(const HudPaint& hud, float size);  // its upper left corner; `size` in units

struct MapPeople {                            // the fighters that a map may show
    static constexpr float SHOT_SEEN = 1.5f;  // [s] for which a shot gives an enemy away
    Vec3 me{0};
    bool alive = true;
    float yaw = 0;
    std::vector<Vec3> allies, shooters;
};
void fill(MapPeople& people, const Player& player);

class FixedMap {
public:
    FixedMap(const HudPaint& hud, float size, float half);
    const HudPaint& hud;
    Rect r;
    float k;  // pixels of a metre
    Vec2 at(Vec3 place) const { return {r.x + (place.x + half_) * k, r.y + (place.z + half_) * k}; }
    void square(Vec3 place, float size, Color color) const;  // in units
    void dots(const std::vector<Vec3>& places, float radius, Color color) const;
    void finish(const MapPeople& people) const;  // the player's arrow and the frame

private:
    float half_;
};

// Words on a map that never lie on each other: each stands on the first of some lines where there is room, and where there
// is none on any of them, it is left out.
class MapNames {
public:
    MapNames(const HudPaint& hud, Rect map, float size, Color color)
        : hud_(hud), map_(map), size_(size), color_(color) {}
    void keep_free(Rect r) { taken_.push_back(r); }
    // The lines are baselines, units below the place.
    void put(Vec2 place, std::string_view name, std::span<const float> lines) {
        put(place, name, lines, {size_, color_});
    }
    void put(Vec2 place, std::string_view name, std::span<const float> lines, HudPaint::Text look);

private:
    const HudPaint& hud_;
    Rect map_;
    float size_;  // units
    Color color_;
    std::vector<Rect> taken_;
};

struct MapWord {  // over a mark
    Vec3 at;
    float up = 0;  // [m] on the map
    std::string_view text;
    Color color;
};
void put_words(MapNames& names, const std::vector<MapWord>& words, const std::function<Vec2(Vec3)>& at,
               float k);

struct LocalMap {
    float span = 80;  // [m] across
    MapPeople people;
    Vec3 center{0};
    float yaw = 0;  // the direction that is up on the map
    TexturePtr ground;
    Vec3 ground_center{0};
    float ground_half = 0;  // [m]
    std::vector<MapPlace> places;
    std::vector<MapWord> words;
};
void fill(LocalMap& map, const Player& player);
void draw_local_map(const HudPaint& hud, const LocalMap& map, float size);

}  // namespace game
