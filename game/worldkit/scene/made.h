#pragma once
// What the files that make a map's objects share.
#include <future>
#include <map>
#include <optional>
#include <set>

#include "engine/base/clock.h"
#include "engine/data/mesh.h"
#include "engine/data/shape.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

// Calls f for every record that was written since the last call.
template <class List, class F>
void each_new(size_t& done, const List& list, F f) {
    for (; done < list.size(); ++done) f(list[done]);
}

struct BuiltMap::Made {
    struct Less {
        bool operator()(const MapForm& a, const MapForm& b) const;
    };
    Ref<Placed> still;  // the parent of everything that never moves
    std::shared_ptr<const bool> stands =
        // False once the map is gone, for work that still asks the builder.
        std::make_shared<const bool>(true);
    std::vector<MaterialPtr> materials;
    std::vector<MeshPtr> models;              // of plants
    std::map<MapForm, MeshPtr, Less> meshes;  // equal forms share one
    std::map<MapForm, ShapePtr, Less> shapes;
    std::map<std::tuple<std::string, size_t, float, float, float>, MaterialPtr> tinted;  // of shells
    using BodyKind = std::tuple<int, int, uint32_t, bool, float, std::string_view, bool>;
    std::map<BodyKind, size_t> joined_of;  // the newest joined body of each kind, as a place among
    std::vector<std::unique_ptr<StaticBody>> joined_bodies;  // bodies that are added when they are whole
    size_t joined_placed = 0;
    struct Glass {  // of a block of windows
        Ref<MeshObject> drawn;
        std::vector<Vec3> vertices;
    };
    std::map<std::pair<int, int>, Glass> glass;
    size_t doors = 0, panes = 0, decals = 0;
    size_t parts = 0, bodies = 0, texts = 0, lights = 0, fogs = 0, smokes = 0, props = 0, shells = 0,
           scenery = 0, instances = 0, far_trees = 0, leaves = 0, grass = 0, grass_fields = 0, ladders = 0,
           ziplines = 0, ropes = 0, occluders = 0, far_blocks = 0, shaded = 0;
    bool ground = false, indoor = false;
    struct Tiles;  // of the ground
    std::shared_ptr<Tiles> tiles;
    std::future<void> tiles_made, parts_taken;  // by workers, while this thread makes objects

    // Does some of a long piece of work; true while more is left, for the next frame.
    template <class Work>
    bool turn(Work work) {
        constexpr int64_t kTurn = 28'000;  // [µs] the loading screen moves 30 times a second
        turn_ends_ = Clock::microseconds() + kTurn;
        left_ = false;
        work();
        turn_ends_ = INT64_MAX;
        return left_;
    }
    bool takes_turns() const { return turn_ends_ != INT64_MAX; }
    void come_again() { left_ = true; }  // a worker is still busy with it
    // Like each_new(), for records that take long: it stops when the turn is over, and goes on in the next one.
    template <class List, class F>
    void each_in_turn(size_t& done, List& list, F f) {
        while (done < list.size()) {
            f(list[done]);
            if (++done < list.size() && Clock::microseconds() > turn_ends_) return come_again();
        }
    }

    const MeshPtr& mesh(const MapForm& form, const MapBuilder& from);
    const ShapePtr& shape(const MapForm& form, const MapBuilder& from);
    const MaterialPtr& material(int number, const MapBuilder& from);

private:
    int64_t turn_ends_ = INT64_MAX;
    bool left_ = false;
};

MaterialPtr make_look(const MapMaterial& from);
MeshPtr make_form(const MapForm& form, const MapBuilder& from);  // any thread
// A part of a wall or a floor: smaller than it on all sides, it hides what is behind.
std::optional<MapOccluder> middle_plane(const MapPart& part);

}  // namespace game
