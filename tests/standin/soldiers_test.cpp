// The soldiers, their clips and the first-person arms: bones by name, axes on which the game turns them,
// sizes.
#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <set>

#include "engine/base/text.h"
#include "engine/data/model.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;

// Each entry becomes one run of the StandinSoldier tests, with the entry as both GetParam() and
// the file's name under skins.
const char* const kSoldiers[] = {"swat", "swat_guy", "gas_mask", "swat_feminina", "supersoldado"};
// The same five names, but the StandinArms tests look them up under bracos.
const char* const kArms[] = {"swat", "swat_guy", "gas_mask", "swat_feminina", "supersoldado"};

// A failed read is recorded without stopping the test, and an empty model goes back. Callers
// therefore assert the number of skeletons before they touch the first one.
Model read(const std::string& folder, const std::string& name) {
    std::string path = "assets/custom/" + folder + "/" + name + ".glb";
    GltfOptions plain;
    plain.pictures = false;
    Result<Model> model = read_gltf(read_made(path), path, plain);
    EXPECT_TRUE(model) << path << ": " << model.why();
    return model ? *model : Model{};
}

// Places of the bones at rest, in the skeleton's space. It keeps a reference, so the model must
// outlive it, and `skeleton` must stay declared before `rest`, which is built from it. Ask has()
// before at() or axis(): they index with what find() returns, and that is negative for an unknown
// name.
struct Bones {
    const SkeletonData& skeleton;
    std::vector<Transform> rest = skeleton.rest_in_skeleton();
    bool has(const std::string& name) const { return skeleton.find(name) >= 0; }
    Vec3 at(const std::string& name) const { return rest[size_t(skeleton.find(name))].origin; }
    Vec3 axis(const std::string& name, int k) const {
        return normalise(rest[size_t(skeleton.find(name))].basis[k]);
    }
};

// Lists the whole left side first: {"Arm", "Hand"} gives LeftArm, LeftHand, RightArm, RightHand.
std::vector<std::string> both_sides(const std::vector<std::string>& names) {
    std::vector<std::string> out;
    for (const char* side : {"Left", "Right"})
        for (const std::string& name : names) out.push_back(side + name);
    return out;
}

// The ASSERTs in here leave only this function; the test that called it runs on, already marked as
// failed.
void expect_skinned(const Model& model) {
    for (const ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        EXPECT_TRUE(node.skin) << node.name;
        // A skinned mesh in glTF is placed by its joints and not by its own node, so a transform
        // left on the node would be lost or applied twice, depending on the reader.
        EXPECT_EQ(node.local, Transform{}) << node.name;
        for (const Surface& s : node.mesh->surfaces) {
            ASSERT_TRUE(s.bones_per_vertex == 4 || s.bones_per_vertex == 8);
            size_t n = size_t(s.bones_per_vertex);
            // Looks at one vertex in 17 to stay quick. Weights lie flat, n to a vertex: with four
            // bones, vertex 34 owns weights 136 to 139. They must add up to 1, or the skin shrinks
            // or swells as the bones move.
            for (size_t v = 0; v < s.positions.size(); v += 17) {
                float sum = 0;
                for (size_t k = 0; k < n; ++k) sum += s.weights[v * n + k];
                ASSERT_NEAR(sum, 1, 0.01);
            }
            ASSERT_TRUE(s.material);
            for (const char* image : {"albedo_tex", "normal_tex"})
                EXPECT_TRUE(s.material->texture(image)) << image;
        }
    }
}

class StandinSoldier : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(All, StandinSoldier, testing::ValuesIn(kSoldiers));
class StandinArms : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(All, StandinArms, testing::ValuesIn(kArms));

TEST_P(StandinSoldier, HasTheBonesThatTheGameTurns) {
    Model model = read("skins", GetParam());
    ASSERT_EQ(model.skeletons.size(), 1u);
    Bones bones{*model.skeletons[0]};
    std::vector<std::string> names{"Hips", "Spine", "Spine1", "Spine2", "Neck", "Head", "HeadTop_End"};
    for (const std::string& name :
         both_sides({"Arm", "ForeArm", "Hand", "HandMiddle1", "UpLeg", "Leg", "Foot"}))
        names.push_back(name);
    // Stops at the first missing bone, because the measurements below index by name without a
    // check.
    for (const std::string& name : names) ASSERT_TRUE(bones.has(name)) << name;

    EXPECT_NEAR(model.bounds().size().y, 1.84f, 0.04);  // a cap is lower than a helmet
    EXPECT_NEAR(model.bounds().min.y, 0, 0.02);
    EXPECT_NEAR(bones.at("Hips").y, 0.95f, 0.05);
    // With y up, somebody who faces +z has his left on +x, so the order of the arms tells which
    // way the model looks.
    EXPECT_GT(bones.at("LeftArm").x, bones.at("RightArm").x) << "faces +z";
    // Each bone's y axis points to its child; those that make a crouch turn about the model's x.
    std::vector<std::pair<std::string, std::string>> chain{
        {"Spine", "Spine1"}, {"Spine1", "Spine2"}, {"Neck", "Head"}, {"Head", "HeadTop_End"}};
    for (const char* side : {"Left", "Right"})
        for (auto [from, to] : {std::pair{"Arm", "ForeArm"},
                                {"ForeArm", "Hand"},
                                {"Hand", "HandMiddle1"},
                                {"UpLeg", "Leg"},
                                {"Leg", "Foot"}})
            chain.push_back({std::string(side) + from, std::string(side) + to});
    // A dot product over 0.99 lets a bone lean about 8 degrees from the line to its child.
    for (const auto& [from, to] : chain)
        EXPECT_GT(glm::dot(bones.axis(from, 1), normalise(bones.at(to) - bones.at(from))), 0.99f) << from;
    // Over 0.98 keeps the bone's x axis within about 11 degrees of the model's +x. The sign counts
    // too: an axis that points to -x would bend the joint the wrong way.
    for (const char* name : {"Spine", "Spine1", "Spine2", "LeftUpLeg", "RightUpLeg", "LeftLeg", "RightLeg",
                             "LeftFoot", "RightFoot"})
        EXPECT_GT(bones.axis(name, 0).x, 0.98f) << name;
    expect_skinned(model);
}

TEST_P(StandinSoldier, PlaysItsClips) {
    Model model = read("skins", GetParam());
    std::ifstream rows("standin/assets.tsv");
    int clips = 0;
    for (std::string line; std::getline(rows, line);) {
        std::vector<std::string> fields = split(line, "\t");
        size_t mark = fields[0].find('#');
        // Keeps the rows about clips of skins: a path under that folder, clip names after '#', and
        // 1 or 2 in the sixth field.
        if (fields.size() < 6 || (fields[5] != "1" && fields[5] != "2") ||
            !fields[0].starts_with("assets/custom/skins/") || mark == std::string::npos)
            continue;
        std::smatch length;
        // Takes 1.2 out of "about 1.2 s". Without such a text the group stays empty and std::stod
        // throws, which fails the test.
        std::regex_search(fields[2], length, std::regex("about ([0-9.]+) s"));
        for (const std::string& name : spread(fields[0].substr(mark + 1))) {
            ++clips;
            ClipPtr clip = model.clip(name);
            ASSERT_TRUE(clip) << name;
            // A quarter either way: a row that asks for 1.2 s accepts 0.9 to 1.5 s.
            EXPECT_NEAR(clip->length, std::stod(length[1]), std::stod(length[1]) * 0.25) << name;
            if (fields[2].find("loop") == std::string::npos) continue;
            for (const Track& track : clip->tracks)
                if (!track.rotation.empty()) {
                    // A loop must end in the pose it began with, or it jumps at the seam. The sign
                    // is dropped because q and -q are the same rotation; 0.999 allows about 5
                    // degrees.
                    EXPECT_GT(std::abs(glm::dot(track.rotation.values.front(), track.rotation.values.back())),
                              0.999f)
                        << name << ' ' << track.node;
                }
        }
    }
    // Without a lower bound, a table that could not be opened would pass with nothing checked.
    EXPECT_GE(clips, 36);
}

// Where a bone is at one key of a clip, in the model's space.
Transform place_at(const SkeletonData& skeleton, const Clip& clip, const std::string& bone, size_t key) {
    Transform at;
    // Climbs from the bone to the root, whose parent is negative, and puts each parent's transform
    // in front of what has been gathered so far.
    for (int i = skeleton.find(bone); i >= 0; i = skeleton.bones[size_t(i)].parent) {
        // A bone that the clip does not move, or only turns, keeps its rest values for the
        // remainder.
        Transform local = skeleton.bones[size_t(i)].rest;
        for (const Track& track : clip.tracks)
            if (track.node == skeleton.bones[size_t(i)].name) {
                // The key is used as a plain index, without interpolation, so every track that is
                // not empty needs a value at that index.
                if (!track.rotation.empty()) local.basis = glm::mat3_cast(track.rotation.values[key]);
                if (!track.position.empty()) local.origin = track.position.values[key];
            }
        at = local * at;
    }
    return at;
}

// The clips run on the spot while the game moves the soldier. A foot on the ground must therefore
// slide backwards in the clip exactly as fast as the body travels, or it skates.
TEST(StandinSoldiers, FeetStayWhereTheyStandAndStrikeWhenTheyAreHeard) {
    Model model = read("skins", "swat");
    ASSERT_EQ(model.skeletons.size(), 1u);
    const SkeletonData& skeleton = *model.skeletons[0];
    struct Case {
        const char* clip;
        float speed, toward;  // [m/s, degrees to the left]
        float strike;         // share of the clip; the other foot half a clip later
    };
    // A strike below zero, as for Run_Gun, checks the slipping alone and leaves the landings out.
    for (const Case& c : {Case{"Run_Gun", 5.5f, 0, -1},
                          {"Walk_F", 1.6f, 0, 0.38f},
                          {"Walk_L", 1.6f, 90, 0.48f},
                          {"Walk_B", 1.6f, 180, 0.2f},
                          {"Walk_R", 1.6f, -90, 0.25f},
                          {"Run_F", 3.9f, 0, 0.15f},
                          {"Run_FL", 3.9f, 45, 0.47f},
                          {"Run_B", 3.9f, 180, 0.13f},
                          {"Crouch_F", 1.6f, 0, 0.4f},
                          {"Crouch_R", 1.6f, -90, 0.45f},
                          {"Sprint_F", 6.2f, 0, 0.45f}}) {
        ClipPtr clip = model.clip(c.clip);
        ASSERT_TRUE(clip) << c.clip;
        Vec3 way = from_yaw(radians(c.toward))[2];
        size_t keys = clip->tracks[0].rotation.times.size();
        // Keys are taken as evenly spaced, and n of them bound n - 1 steps: 31 keys over one
        // second are 1/30 s apart.
        float frame = clip->length / float(keys - 1);
        int standing = 0;
        std::vector<float> landings;
        std::vector<Transform> rest = skeleton.rest_in_skeleton();
        for (std::string side : {"Left", "Right"}) {
            const Transform &ankle = rest[size_t(skeleton.find(side + "Foot"))],
                            &toe = rest[size_t(skeleton.find(side + "ToeBase"))];
            // A point on the ground 5 cm behind the ankle at rest, expressed in the foot's own
            // space so that it can be carried along with the foot at each key.
            Vec3 heel = ankle.inverse()(Vec3(ankle.origin.x, 0, ankle.origin.z - 0.05f));
            std::vector<Vec3> path, heels;
            for (size_t k = 0; k < keys; ++k) {
                path.push_back(place_at(skeleton, *clip, side + "ToeBase", k).origin);
                heels.push_back(place_at(skeleton, *clip, side + "Foot", k)(heel));
            }
            // The toe stands while it is within 6 mm above its rest height.
            auto stands = [&](size_t k) { return path[k].y < toe.origin.y + 0.006f; };
            // The heel counts for landing as well, since a step may come down on it before the toe
            // is flat.
            auto touches = [&](size_t k) { return stands(k) || heels[k].y < 0.012f; };
            for (size_t k = 0; k + 1 < keys; ++k) {
                // Only a change from air to ground is a landing, so a foot already down at key 0
                // adds none. Touching first at key 12 of 31 gives 12 / 30 = 0.4.
                if (!touches(k) && touches(k + 1)) landings.push_back(float(k + 1) / float(keys - 1));
                if (!stands(k) || !stands(k + 1)) continue;
                ++standing;
                // Movement in the clip plus the body's own travel, which cancel out for a planted
                // foot. At 1.6 m/s and 30 keys a second the body covers 53 mm per key, and the
                // foot may slip 6.4 mm of it.
                Vec3 slip = flat(path[k + 1] - path[k]) + way * (c.speed * frame);
                EXPECT_LT(glm::length(slip), c.speed * frame * 0.12f)
                    << c.clip << ' ' << side << " key " << k;
            }
        }
        // Makes sure that the slip was really measured: a clip whose feet never stand would pass
        // otherwise.
        EXPECT_GE(standing, 4) << c.clip;
        if (c.strike < 0) continue;
        EXPECT_EQ(landings.size(), 2u) << c.clip;
        for (float at : landings) {
            // Doubling makes half a clip a whole number, so either foot may strike first and the
            // seam does not matter. For a strike at 0.38, a landing at 0.88 gives 1 and is off by
            // 0; one at 0.43 gives 0.1 and is off by 0.05.
            float off = std::abs(at - c.strike) * 2;
            EXPECT_LT(std::abs(off - std::round(off)) / 2, 0.07f) << c.clip << " lands at " << at;
        }
    }
}

TEST_P(StandinArms, HaveFiveFingersInTheRightProportion) {
    Model model = read("bracos", GetParam());
    ASSERT_EQ(model.skeletons.size(), 1u);
    Bones bones{*model.skeletons[0]};
    std::vector<std::string> names{"Arm", "ForeArm", "Hand"};
    for (const char* finger : {"Index", "Middle", "Ring", "Pinky", "Thumb"})
        for (int i = 1; i <= 3; ++i) names.push_back("Hand" + std::string(finger) + std::to_string(i));
    for (const std::string& name : both_sides(names)) ASSERT_TRUE(bones.has(name)) << name;
    for (std::string side : {"Left", "Right"}) {
        float arm = glm::distance(bones.at(side + "Arm"), bones.at(side + "ForeArm")) +
                    glm::distance(bones.at(side + "ForeArm"), bones.at(side + "Hand"));
        // Compares the palm with the arm from shoulder to wrist, so overall size drops out. It
        // comes to a palm of about 12.6 to 20 percent of the arm: 6.9 to 11 cm for an arm of 55
        // cm.
        EXPECT_NEAR(glm::distance(bones.at(side + "Hand"), bones.at(side + "HandMiddle1")) * 0.54f / arm,
                    0.088f, 0.02);
        // The knuckles stand in a row: the fingers bend about it.
        Vec3 index = bones.at(side + "HandIndex1"), little = bones.at(side + "HandPinky1");
        for (const char* finger : {"Middle1", "Ring1"})
            EXPECT_LT(distance_to_segment(bones.at(side + "Hand" + finger), index, little), 0.015f);
    }
    expect_skinned(model);
}

}  // namespace
