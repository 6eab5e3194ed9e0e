// The guns' files against the rows that ask for them; how the game holds and aims them is tested with the
// game.
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/base/text.h"
#include "engine/data/model.h"
#include "standin/kit/rays.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;
using standin::RayTree;

// One gun with the words of its row, from which the tests read their numbers. The box is that of
// the model after guns() has turned it.
struct Gun {
    std::string file, text;
    Model model;
    Aabb box;
};

// Gives the groups of the first match as numbers, or an empty list when nothing matches, which
// callers test for. Every group in the pattern must take part in the match, since stod throws on
// an empty text.
std::vector<double> numbers(const std::string& text, const std::string& pattern) {
    std::smatch found;
    std::vector<double> out;
    if (std::regex_search(text, found, std::regex(pattern)))
        for (size_t i = 1; i < found.size(); ++i) out.push_back(std::stod(found[i]));
    return out;
}

// Multiplies the local places from the root down to this node. Nothing is kept, so each call
// climbs the whole chain again.
Transform place_of(const Model& model, const ModelNode& node) {
    return node.parent < 0 ? node.local : place_of(model, model.nodes[size_t(node.parent)]) * node.local;
}

// Calls use(a, b, c) for each triangle of the nodes that the filter lets through, in the model's space.
template <class Filter, class Use>
void each_triangle(const Model& model, Filter filter, Use use) {
    for (const ModelNode& node : model.nodes) {
        if (!node.mesh || !filter(node.name)) continue;
        Transform at = place_of(model, node);
        for (const Surface& s : node.mesh->surfaces)
            for (size_t i = 0; i + 2 < s.indices.size(); i += 3)
                use(at(s.positions[s.indices[i]]), at(s.positions[s.indices[i + 1]]),
                    at(s.positions[s.indices[i + 2]]));
    }
}

// Reads the guns once, at the first call, and shares them among the tests. Only rows of stage 1
// that tell a hand point count as guns. A file that can't be read is reported in whichever test
// asked first and then left out, which also makes the count of guns wrong.
const std::vector<Gun>& guns() {
    static const std::vector<Gun> all = [] {
        std::vector<Gun> list;
        for (const Row& row : manifest()) {
            if (row.first != 1 || row.expected.find("Hand point at") == std::string::npos) continue;
            Gun gun{row.files[0], row.expected, {}, {}};
            Result<Model> model = read_gltf(read_made(gun.file), gun.file);
            EXPECT_TRUE(model) << gun.file;
            if (!model) continue;
            gun.model = std::move(*model);
            // Half a turn about x: y and z change their signs, x stays. Only the roots are turned,
            // since their children follow through place_of(). It must happen before the box is
            // taken.
            if (row.expected.find("UPSIDE DOWN") != std::string::npos)
                for (ModelNode& node : gun.model.nodes)
                    if (node.parent < 0)
                        node.local = Transform{Mat3(1, 0, 0, 0, -1, 0, 0, 0, -1), Vec3(0)} * node.local;
            gun.box = gun.model.bounds();
            list.push_back(std::move(gun));
        }
        return list;
    }();
    return all;
}

bool everything(const std::string&) { return true; }

// The filter is a plain function pointer, so a lambda given here can't capture anything.
RayTree rays(const Model& model, bool (*filter)(const std::string&)) {
    std::vector<RayTree::Triangle> triangles;
    each_triangle(model, filter, [&](Vec3 a, Vec3 b, Vec3 c) { triangles.push_back({a, b, c}); });
    return RayTree(std::move(triangles));
}

TEST(StandinGuns, AreThereInTheirSize) {
    EXPECT_EQ(guns().size(), 16u);
    for (const Gun& gun : guns()) {
        SCOPED_TRACE(gun.file);
        std::vector<double> size = numbers(gun.text, "About ([0-9.]+) x ([0-9.]+) x ([0-9.]+) m \\(length");
        ASSERT_EQ(size.size(), 3u);
        // The slack differs by axis: 3 % of the length, 20 % of the height and a fixed 45 mm
        // across. A gun 0.9 m long may be 27 mm off in x.
        EXPECT_NEAR(gun.box.size().x, size[0], size[0] * 0.03);
        EXPECT_NEAR(gun.box.size().y, size[1], size[1] * 0.2);
        EXPECT_NEAR(gun.box.size().z, size[2], 0.045);
        // Only some rows tell where the box begins and ends; the others skip this.
        if (std::vector<double> ends = numbers(gun.text, "box from x (-?[0-9.]+) to ([0-9.]+)");
            !ends.empty()) {
            EXPECT_NEAR(gun.box.min.x, ends[0], 0.005);
            EXPECT_NEAR(gun.box.max.x, ends[1], 0.005);
        }
        // The muzzle is at the low end, on the middle line.
        Aabb tip;
        // Gathers the corners in the first hundredth of the length, 9 mm for a gun of 0.9 m. Their
        // box has to be centred on z and less than 45 mm high.
        each_triangle(gun.model, everything, [&](Vec3 a, Vec3 b, Vec3 c) {
            for (Vec3 p : {a, b, c})
                if (p.x < gun.box.min.x + gun.box.size().x * 0.01f) tip.add(p);
        });
        EXPECT_NEAR(tip.center().z, 0, 0.001);
        EXPECT_LT(tip.size().y, 0.045f);
    }
}

TEST(StandinGuns, NameTheirPartsSoThatTheGameFindsEachOnce) {
    for (const Gun& gun : guns()) {
        SCOPED_TRACE(gun.file);
        std::multiset<std::string> names;
        int magazines = 0, actions = 0, bodies = 0;
        size_t triangles = 0;
        for (const ModelNode& node : gun.model.nodes) {
            names.insert(node.name);
            std::string lower = to_lower(node.name);
            auto holds = [&](const char* word) { return lower.find(word) != std::string::npos; };
            // Words are looked for anywhere in the lower-case name, so any part whose name merely
            // contains "mag" counts as a magazine too. A name that holds both words counts once.
            magazines += holds("pente") || holds("mag");
            actions +=
                holds("ferrolho") || holds("bolt") || holds("slide") || holds("bomba") || holds("pump");
            bodies += node.name.starts_with("Body");
            if (!node.mesh) continue;
            triangles += node.mesh->triangles();
            for (const Surface& s : node.mesh->surfaces) {
                EXPECT_EQ(s.uv.size(), s.positions.size());
                for (const char* image : {"albedo_tex", "normal_tex", "metallic_tex", "roughness_tex"})
                    EXPECT_TRUE(s.material && s.material->texture(image)) << image;
            }
        }
        EXPECT_LE(magazines, 1);
        EXPECT_LE(actions, 1);
        EXPECT_GE(bodies, 1);
        EXPECT_LT(triangles, 20000u);
        // Takes quoted names of a capital and further letters; a name with a digit, a space or an
        // underscore isn't checked. The multiset keeps duplicates, so a part that is there twice
        // fails as well as one that is missing.
        std::regex quoted("\"([A-Z][A-Za-z]+)\"");
        for (std::sregex_iterator it(gun.text.begin(), gun.text.end(), quoted), end; it != end; ++it)
            EXPECT_EQ(names.count((*it)[1]), 1u) << (*it)[1];
        // A magazine hangs from its origin.
        for (const ModelNode& node : gun.model.nodes)
            if (node.name == "Pente" && node.local.origin != Vec3(0)) {
                // The mesh's bounds are in the node's own space, where 0 is the node's origin. A
                // magazine whose node sits at zero is passed over.
                EXPECT_LT(node.mesh->bounds.center().y, -0.02f);
            }
    }
}

TEST(StandinGuns, OnlySightsReachWhereAnOpticCutsAway) {
    // The rows tell these boxes in millimetres, the models are in metres. "x -50 to 120 mm (rear
    // part) above y 60 mm" becomes from -0.05, to 0.12 and above 0.06.
    std::regex cut("x (-?\\d+) to (-?\\d+) mm(?: \\([a-z ]+\\))? above y ([0-9.]+) mm");
    int boxes = 0;
    for (const Gun& gun : guns())
        for (std::sregex_iterator it(gun.text.begin(), gun.text.end(), cut), end; it != end; ++it, ++boxes) {
            float from = std::stof((*it)[1]) / 1000, to = std::stof((*it)[2]) / 1000,
                  above = std::stof((*it)[3]) / 1000;
            int lost = 0;
            each_triangle(
                gun.model, [](const std::string& name) { return name.starts_with("Body"); },
                [&](Vec3 a, Vec3 b, Vec3 c) {
                    auto in = [&](Vec3 p) { return p.x >= from && p.x <= to && p.y >= above; };
                    // A triangle is lost only when all three corners lie in the box; one that
                    // crosses its border isn't counted.
                    lost += in(a) && in(b) && in(c);
                });
            EXPECT_EQ(lost, 0) << gun.file << ' ' << it->str();
        }
    // Guards the pattern itself: if the wording of the rows changed and nothing matched, the loop
    // would pass without a check.
    EXPECT_GE(boxes, 8);
}

TEST(StandinGuns, SightsToMountHaveAFreeWindow) {
    struct Case {
        const char* file;
        float scale;
        Vec3 window;   // in the file
        float radius;  // that must be free, metres as shown
        float eye;     // metres behind
    };
    for (const Case& c : {Case{"mira_1x", 1, {0, 0.049f, -0.038f}, 0.012f, 0.2f},
                          Case{"mira_2x", 1, {-0.0026f, 0.0318f, -0.02f}, 0.011f, 0.135f},
                          Case{"mira_holo", 0.56f, {0, 0.0404f, -0.0035f}, 0.009f, 0.2f}}) {
        SCOPED_TRACE(c.file);
        Result<Model> model = read_gltf(read_made(std::string("assets/guns/") + c.file + ".glb"));
        ASSERT_TRUE(model);
        EXPECT_NEAR(model->bounds().min.y, 0, 0.001);
        // The lens is left out, as its glass would stop every ray through the window.
        RayTree tree = rays(*model, [](const std::string& name) { return name != "Lente"; });
        // The distances are metres as shown, so dividing by the scale brings them into the file's
        // units: 0.2 m behind the sight at scale 0.56 is about 0.357.
        Vec3 eye = c.window + Vec3(0, 0, c.eye / c.scale);
        // The middle, four points on the rim and two on a diagonal; 0.7 in both directions is a
        // length of 0.99, just inside the rim.
        for (Vec2 way : {Vec2(0, 0), Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1), Vec2(0.7f, 0.7f),
                         Vec2(-0.7f, -0.7f)}) {
            Vec3 to = c.window + Vec3(way * (c.radius / c.scale), 0);
            EXPECT_FALSE(tree.blocked(eye, normalise(to - eye), 2)) << way.x << ' ' << way.y;
        }
    }
}

TEST(StandinGuns, KnifeAndGrenadesStandUpright) {
    struct Case {
        const char* file;
        float height, across;
    };
    for (const Case& c : {Case{"guns/r_faca2", 0.3f, 0.045f}, Case{"guns/r_granada", 0.11f, 0.06f},
                          Case{"guns/r_fumaca", 0.15f, 0.06f}, Case{"guns/r_flash", 0.13f, 0.045f},
                          Case{"guns/r_molotov", 0.27f, 0.07f}}) {
        Result<Model> model = read_gltf(read_made(std::string("assets/") + c.file + ".glb"));
        ASSERT_TRUE(model) << c.file;
        Vec3 size = model->bounds().size();
        float scale = c.height / size.y;  // the game scales by height
        // The files should be close to life size already: a grenade shown 0.11 m high may be about
        // 0.092 to 0.1375 m high in its file.
        EXPECT_NEAR(scale, 1, 0.2) << c.file;
        EXPECT_NEAR(size.x * scale, c.across, 0.012) << c.file;
    }
    Result<Model> knife = read_gltf(read_made("assets/guns/r_faca2.glb"));
    // The origin lies 6 cm above the knife's lowest point. The loop has already asserted that this
    // file can be read, so the result is used without asking again.
    EXPECT_NEAR(knife->bounds().min.y, -0.06f, 0.003);
    EXPECT_FALSE(read_made("assets/toon_shooter/grenade.glb").empty());
}

}  // namespace
