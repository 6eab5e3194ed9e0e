#pragma once
// Things of the scenery: props, furniture, plants, buildings. They are drawn in centimetres, y up, front
// toward +z, and come out standing on the ground in exactly the size that maps are planned with.
//
//     Thing it("caixote", {0.65f, 0.55f, 0.55f});
//     int wood = it.finish(planks(...));
//     it.add(block({0, 2, 0}, {60, 1.5f, 50}), wood);
//     it.copies({at({20, 0, 0}), at({-20, 0, 0})}, board, wood);  // two boards with the same texels
//     return it.file();
#include <optional>
#include <string>

#include "standin/kit/assets.h"
#include "standin/kit/dress.h"
#include "standin/scenery/parts.h"
#include "standin/scenery/weather.h"

namespace standin {

class Thing {
public:
    Thing(std::string name, Vec3 size)
        : name_(std::move(name)), size_(size) {}  // metres: width, height, depth

    int finish(Finish finish);
    // A finish below 0 leaves each face the one that it has.
    void add(const Solid& solid, int finish, float detail = 1);
    // Drawn once, painted at the first place and shown at all: what repeats gets more texels that way.
    void copies(const std::vector<Transform>& places, const Solid& solid, int finish, float detail = 1);
    // Without a picture: glass, lamps, leaves.
    void plain(const Solid& solid, MaterialPtr material, float crease = 40);
    void plain(Surface surface);  // in metres, with all that it needs

    // Where copies are painted from now on, apart from all other parts; otherwise at their first place.
    std::optional<Transform> studio;
    std::string node = "corpo";      // of what is added from now on; each becomes one mesh
    std::string material = "corpo";  // the game replaces some by their names

    int image = 1024;     // side of the colour picture; the others have half of it
    float reach = 0;      // [m] how far a wall darkens its surroundings; 0: by the size
    float wear = 0;       // [m] width of worn edges; 0: by the size
    float crease = 40;    // degrees
    bool hidden = false;  // keeps faces that nobody sees, where finding them would take long
    size_t most = 12000;  // triangles: more are simplified
    float drawn = 1;      // times as large as it comes out: the game shows some small things enlarged
    bool rooted = false;  // keeps its origin: each side is fitted by itself

    Model model();
    Bytes file() { return write_glb(model()); }
    std::vector<Bytes> text_file();  // the files of furniture()

private:
    struct Group {
        std::string node, material;
        std::vector<Transform> places;
        Transform painted;
        bool operator==(const Group&) const = default;
    };
    int group(Group wanted);
    std::string name_;
    Vec3 size_;
    std::vector<Group> groups_;
    std::vector<Part> parts_;
    std::vector<Finish> finishes_;
    std::vector<std::pair<std::string, Surface>> plain_;
};

inline std::string prop(std::string_view name) {
    return "assets/realistic/props/" + std::string(name) + ".glb";
}

// Furniture comes as a text with its numbers beside it, in a folder of its own name.
inline std::vector<std::string> furniture(std::string_view name) {
    std::string path = "assets/realistic/props/moveis/" + std::string(name) + "/" + std::string(name);
    return {path + ".gltf", path + ".bin"};
}

// Places for copies, in centimetres.
inline Transform at(Vec3 p) { return {Mat3(1), p}; }
Transform at(Vec3 p, float yaw_degrees);
Transform mirrored_at(Vec3 p, int axis = 0);  // a mirror image across this axis, then moved
std::vector<Transform> row(Vec3 from, Vec3 to, int count);
std::vector<Transform> corners(float x, float z, float y = 0);  // four, mirrored so that each looks outward

}  // namespace standin
