#pragma once
// Static batching: things that never move are joined into one mesh for each material, cell of the map and way of
// being drawn, so that an arena of thousands of boxes takes some hundred draw calls.
//
//     StaticBatches batches(64);
//     for (...) batches.add(mesh, 0, at, {.material = wall, .cell = batches.cell_of(at.origin)});
//     batches.join();  // any thread
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/data/mesh.h"
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class StaticBatches {
public:
    explicit StaticBatches(float cell) : cell(cell) {}
    const float cell;  // [m]

    struct Key {  // pieces with an equal key become one mesh
        MaterialPtr material = {};
        IVec2 cell{0};
        DrawLayers layers = draw_layers::world;
        Shadow shadow = Shadow::on;
        uint8_t channels = 0;   // add() fills it
        bool building = false;  // is not drawn where the far blocks are
        bool inside = false;    // of a house, and only seen from near
        bool narrow = false;    // its cells are half as wide
        bool far = false;       // stands in for the rest of its cell, where that is too far to be drawn
        bool operator==(const Key&) const = default;
    };
    struct Piece {
        const Surface* surface;
        Transform at;
        Color color;
    };
    struct Group {
        Key key;
        std::vector<Piece> pieces;
        Surface joined;  // about the middle of the cell
    };
    std::vector<Group> groups;  // in the order in which their first pieces came
    int pieces = 0;

    static constexpr IVec2 WHOLE_MAP{INT32_MAX, INT32_MAX};  // for pieces that are wider than a cell
    IVec2 cell_of(Vec3 point, bool narrow = false) const {
        return {floor_i(point.x / wide(narrow)), floor_i(point.z / wide(narrow))};
    }
    Vec3 middle_of(IVec2 cell, bool narrow = false) const;
    float wide(bool narrow) const { return narrow ? cell / 2 : cell; }

    // The mesh and the material must not change until everything is joined. The colour counts for materials that
    // take it from the vertices.
    void add(const MeshPtr& mesh, size_t surface, const Transform& at, Key key, Color color = {});
    void join();  // on all workers

private:
    struct Hash {
        size_t operator()(const Key& key) const;
    };
    std::unordered_map<Key, size_t, Hash> number_of_;
    std::unordered_set<MeshPtr> held_;
};

}  // namespace game
