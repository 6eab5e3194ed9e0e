#pragma once
// Makes a map's records into objects under the match's root, with its sky and its light.
//
//     MapBuilder b(4242);
//     BuiltMap map(root, b);
//     map.setup_environment();
//     ...build...
//     map.flush();
//
// Everything that never moves hangs under one object of its own, so that the loop passes it by at once. A match has
// it joined into few large meshes:
//
//     map.defer_parts = true;
//     co_await map.merge_static();    // in place of flush()
#include <memory>

#include "engine/data/material.h"
#include "engine/tree/placed.h"
#include "engine/tree/sequence.h"
#include "game/worldkit/builder/map_builder.h"

namespace engine {
class ClipPlayer;
class PointLight;
class SunLight;
struct Environment;
struct Model;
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

    void setup_environment();  // to be called once, before everything else
    void begin_ground();  // to be called once there is ground: a worker makes its meshes while more is built
    void flush();         // to be called again after building more

    // --- joining what never moves --------------------------------------------------------------------------
    bool defer_parts = false;  // flush() leaves boxes, cylinders and planes to merge_static()
    struct Merged {
        int pieces = 0, groups = 0;
    } merged;
    // To be called once, when everything is built; cells in metres. It includes flush(), and takes some milliseconds
    // of each frame.
    Sequence merge_static(float cell = 64);
    void merge_static_at_once(float cell = 64);  // for tools
    struct MergedBodies {
        int candidates = 0, made = 0;
    };
    // Joins many plain solid things into few: for worlds with thousands of them.
    MergedBodies merge_bodies(float cell = 64);
    float join_bodies =
        // [m] set it before flush(): bodies of the records are then joined in such cells from the beginning
        0;
    int64_t fingerprint() const;  // of everything solid: where it stands and how large it is

    MaterialPtr mat(Color color, Pattern pattern = Pattern::by_color, bool curved = false);
    static MaterialPtr _vc_mat(Pattern pattern, bool curved);  // coloured by the vertices
    static void add_fill_lights(Placed& parent, bool night);   // soft light in houses
    // Keeps its light within the walls, but for a share that leaves by the windows.
    static void keep_in(const BuiltHouse& house, PointLight& lamp, float windows);

    static constexpr std::string_view SKY_DIR = "assets/realistic/sky/",
                                      SKY_CLEAR = "kloofendal_38d_partly_cloudy_puresky.hdr",
                                      SKY_OVERCAST = "kloofendal_overcast_puresky.hdr",
                                      SKY_MIST = "kloofendal_misty_morning_puresky.hdr";
    static constexpr float SUN_ELEVATION = 37.6f, SUN_AZIMUTH = 36.2f;  // degrees; from north to east
    static Vec3 toward_sun(float elevation = SUN_ELEVATION);
    static MaterialPtr make_sky();  // with the panoramas of the game data
    // The object only moves while the camera is so near to it.
    static void anima_so_perto(ClipPlayer& player, Placed& node, float distance);
    // The same for a model's first clip, which begins again and again. False: it has none.
    static bool run_first_clip(Placed& model, const Model& from, float distance);

    // --- of the current game -------------------------------------------------------------------------------
    static const MapSpots& last_spots();  // of the newest map
    static bool in_tall_grass(Vec3 point) { return last_spots().in_tall_grass(point); }
    static bool leve();  // light mode: fewer details; stays until set again
    static void set_leve(bool on);
    static bool wants_leve();

private:
    struct Made;  // which records have become objects already, and what these share
    std::unique_ptr<Made> made_;

    void indoor_environment();
    void make_part(const MapPart& from);

    struct Merging;
    std::shared_ptr<Merging> begin_merge(float cell);
    void place_alone(Merging& work);
    void take_models(Merging& work);
    void place_joined(Merging& work);  // places one of them
    void make_far_blocks(Merging& work);
    void see_by_size();
    void end_merge(const Merging& work, int64_t began);

    // One function for each kind of record; each in the file that its name says.
    void make_bodies();
    bool join_body(const MapBody& from);
    void make_parts();
    void make_texts_and_lights();
    void make_smokes();
    void make_props();
    void make_shells();
    void make_scenery();
    void dress(const SceneryDress& from, const std::vector<Placed*>& nodes);
    void make_plants();
    void _build_impostors();
    void make_leaves();
    void make_grass();
    void make_ground();
    void make_occluders();
    void shade_ground();
    void make_fixtures();
    void _build_glass();
    void make_decals();
};

}  // namespace game
