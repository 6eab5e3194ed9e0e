// How animals walk: the game moves them at the speed of their clips, and a foot that stands must not slide over the ground.
#include <gtest/gtest.h>

#include "engine/data/model.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;

// Where the bones are at one of the clip's moments.
std::vector<Transform> pose(const SkeletonData& skeleton, const Clip& clip, size_t moment) {
    std::vector<Transform> all;
    // Parents must stand before their children in the list, because a child is multiplied with the
    // entry its parent already has in all.
    for (const Bone& bone : skeleton.bones) {
        Transform local = bone.rest;
        for (const Track& track : clip.tracks) {
            if (track.node != bone.name) continue;
            // A track replaces the rest value instead of adding to it, and moment picks a key
            // directly, without blending. Each filled track of the clip therefore needs a key at
            // that index.
            if (!track.rotation.values.empty()) local.basis = glm::mat3_cast(track.rotation.values[moment]);
            if (!track.position.values.empty()) local.origin = track.position.values[moment];
        }
        all.push_back(bone.parent < 0 ? local : all[size_t(bone.parent)] * local);
    }
    return all;
}

TEST(StandinAnimals, FeetThatStandDoNotSlide) {
    struct Case {
        const char* file;
        float shown;  // [m] what the game makes of its length along z
    };
    for (const Case& c : {Case{"assets/custom/bichos/vaca.glb", 1.45f},
                          {"assets/custom/bichos/porco.glb", 0.78f},
                          {"assets/custom/bichos/urso.glb", 1.55f},
                          {"assets/realistic/props/sf/gato.glb", 0.45f}}) {
        SCOPED_TRACE(c.file);
        GltfOptions plain;
        plain.pictures = false;
        const Result<Model> model = read_gltf(read_made(c.file), c.file, plain);
        ASSERT_TRUE(model);
        const SkeletonData& skeleton = *model->skeletons.at(0);
        // Turns the file's units into metres as shown, so that the speeds below can be compared
        // with them.
        const float scale = c.shown / model->bounds().size().z;
        for (const auto& [name, speed] : {std::pair{"Andar", 0.9f}, {"Correr", 4.5f}}) {
            SCOPED_TRACE(name);
            const auto clip = std::ranges::find(model->clips, name, &Clip::name);
            ASSERT_NE(clip, model->clips.end());
            // The first track's times stand for those of all tracks.
            const std::vector<float>& times = (*clip)->tracks.at(0).rotation.times;
            for (const char* paw : {"PeE", "PataE", "PeD", "PataD"}) {
                const int bone = skeleton.find(paw);
                ASSERT_GE(bone, 0) << paw;
                std::vector<Vec3> way;
                // The lowest height this paw reaches in the clip; paws may differ in it.
                float ground = kInfinity;
                for (size_t i = 0; i < times.size(); ++i) {
                    way.push_back(pose(skeleton, **clip, i)[size_t(bone)].origin * scale);
                    ground = std::min(ground, way.back().y);
                }
                int stood = 0;
                for (size_t i = 1; i < way.size(); ++i) {
                    // A paw stands only if both ends of the interval are near its ground: for a
                    // length of 1.45 m, within 2.9 mm.
                    if (std::max(way[i].y, way[i - 1].y) > ground + 0.002f * c.shown) continue;
                    ++stood;
                    const float went = speed * (times[i] - times[i - 1]);
                    // The clip walks on the spot, so a standing paw must run back along z as fast
                    // as the body would go forward. At 0.9 m/s and keys 1/30 s apart that is 30
                    // mm, give or take 2.8 mm.
                    EXPECT_NEAR(way[i - 1].z - way[i].z, went, 0.06f * went + 0.001f) << paw << " " << i;
                }
                // Without this, a paw that never stands would pass with nothing compared.
                EXPECT_GE(stood, 3) << paw;
            }
        }
    }
}

}  // namespace
