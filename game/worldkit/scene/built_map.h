#pragma once
// What a map's records become: objects under the match's root, its sky and its light.
//
//     MapBuilder b(4242);
//     BuiltMap map(root, b);
//     map.setup_environment();
//     ...build...
//     map.flush();
//
// All that never moves hangs under one object of its own, so that the loop passes it by at once.
#include <memory>

#include "engine/data/material.h"
#include "engine/tree/placed.h"
#include "game/worldkit/builder/map_builder.h"

namespace engine {
class SunLight;
struct Environment;
}  // namespace engine

namespace game {

class BuiltMap {
public:
    BuiltMap(Placed& root, MapBuilder& builder);
    ~BuiltMap();
    BuiltMap(const BuiltMap&) = delete;

    Placed& root;  // at the world's origin
    MapBuilder& b;
    std::shared_ptr<Environment> environment;
    Ref<SunLight> sun_light;
    MaterialPtr sky_mat;

    void setup_environment();  // first, once
    void flush();              // again after building more
    MaterialPtr mat(Color color, Pattern pattern = Pattern::by_color, bool curved = false);
    static MaterialPtr _vc_mat(Pattern pattern, bool curved);  // coloured by the vertices
    static void add_fill_lights(Placed& parent, bool night);   // soft light in houses

    static constexpr std::string_view SKY_DIR = "assets/realistic/sky/",
                                      SKY_CLEAR = "kloofendal_38d_partly_cloudy_puresky.hdr",
                                      SKY_OVERCAST = "kloofendal_overcast_puresky.hdr",
                                      SKY_MIST = "kloofendal_misty_morning_puresky.hdr";
    static constexpr float SUN_ELEVATION = 37.6f, SUN_AZIMUTH = 36.2f;  // degrees; from north to east
    static Vec3 toward_sun(float elevation = SUN_ELEVATION);

    // --- of the current game -------------------------------------------------------------------------------
    static const MapSpots& last_spots();  // of the newest map
    static bool in_tall_grass(Vec3 point) { return last_spots().in_tall_grass(point); }
    static bool leve();  // light mode: fewer details; stays until set again
    static void set_leve(bool on);
    static bool wants_leve();

private:
    struct Made;  // from which records there are objects already, and what they share
    std::unique_ptr<Made> made_;

    void indoor_environment();
    // One for each kind of record; each in the file that its name says.
    void make_bodies();
    void make_parts();
    void make_texts_and_lights();
    void make_smokes();
    void make_props();
    void make_shells();
    void make_plants();
    void make_grass();
    void make_ground();
    void make_fixtures();
};

}  // namespace game
