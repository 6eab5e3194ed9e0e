// Damaged model files give an error or a model that holds together; they never crash, hang or eat the memory.
#include <gtest/gtest.h>

#include <chrono>

#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/data/gltf_outline.h"
#include "tests/engine/data/glb.h"
#include "tests/engine/data/soldier.h"

namespace engine {
namespace {

// Every index and size within what a reader handed out can be trusted without another look.
void expect_whole(const Model& model) {
    for (size_t i = 0; i < model.nodes.size(); ++i) {
        const ModelNode& n = model.nodes[i];
        // A parent stands before its children, so one pass forward can place a whole tree and no
        // loop can hide in it. A negative parent passes, and node 0 can have no other.
        ASSERT_LT(n.parent, int(i));
        ASSERT_LT(n.skeleton, int(model.skeletons.size()));
        // A bone number belongs to the skeleton of the parent, so a node that has one must hang
        // directly below a skeleton node.
        ASSERT_TRUE(n.bone < 0 || (n.parent >= 0 && model.nodes[size_t(n.parent)].is_skeleton));
        for (const Surface& s : n.mesh ? n.mesh->surfaces : std::vector<Surface>()) {
            // With zero bones per vertex both lists must be empty, and then the loop over s.bones
            // does not touch n.skin, which may be null.
            size_t count = s.positions.size(), bones = count * size_t(s.bones_per_vertex);
            for (uint32_t v : s.indices) ASSERT_LT(v, count);
            ASSERT_TRUE(s.material);
            ASSERT_EQ(s.normals.size(), count);
            ASSERT_TRUE(s.uv.empty() || s.uv.size() == count);
            ASSERT_TRUE(s.tangents.empty() || s.tangents.size() == count);
            ASSERT_EQ(s.bones.size(), bones);
            ASSERT_EQ(s.weights.size(), bones);
            // Vertices name an entry in the skin's binds, not a bone of the skeleton.
            for (uint16_t bone : s.bones) ASSERT_LT(bone, n.skin->binds.size());
        }
    }
    for (const SkeletonDataPtr& skeleton : model.skeletons) {
        for (size_t b = 0; b < skeleton->bones.size(); ++b) ASSERT_LT(skeleton->bones[b].parent, int(b));
    }
    for (const ClipPtr& clip : model.clips) {
        for (const Track& t : clip->tracks) {
            ASSERT_EQ(t.position.times.size(), t.position.values.size());
            ASSERT_EQ(t.rotation.times.size(), t.rotation.values.size());
            ASSERT_EQ(t.scale.times.size(), t.scale.values.size());
        }
    }
    // The result is dropped; the call just has to get through the model.
    model.bounds();
}

TEST(DamagedGltf, RandomDamage) {
    ErrorCatcher quiet;
    const Glb whole(write_glb(soldier()));
    // These go in where a number stood: negative, past 32 bits, past 64 bits, too big for a float,
    // or no number at all.
    const char* odd[] = {
        "-1",    "0",    "1",    "3",  "7",  "255",  "65536", "4294967295", "99999999999999999999",
        "1e300", "-0.5", "null", "[]", "{}", "\"x\""};
    Rng rng(7);
    int errors = 0, models = 0;
    for (int round = 0; round < 6000; ++round) {
        Glb glb = whole;
        for (int k = rng.whole(1, 3); k > 0; --k) {
            // Of ten kinds, six hit a number, one a letter, one takes a piece out, and two hit a
            // byte of the binary part.
            int kind = rng.whole(0, 9);
            size_t at = size_t(rng.whole(0, int(glb.text.size()) - 1));
            if (kind < 6) {  // another number, somewhere
                size_t begin = glb.text.find_first_of("0123456789", at);
                if (begin == std::string::npos) continue;
                // The hit may land inside a number and then replaces just its tail: 1520 entered
                // at the 2 becomes 15 followed by the odd text. If the digits run to the end of
                // the text, end is npos and replace stops at the end by itself.
                size_t end = glb.text.find_first_not_of("0123456789.", begin);
                glb.text.replace(begin, end - begin, odd[rng.whole(0, int(std::size(odd)) - 1)]);
            } else if (kind < 7) {  // another letter
                glb.text[at] = char(rng.whole(32, 126));
            } else if (kind < 8) {  // a piece gone
                glb.text.erase(at, size_t(rng.whole(1, 40)));
            } else {
                glb.numbers[size_t(rng.whole(0, int(glb.numbers.size()) - 1))] = char(rng.u32());
            }
        }
        std::vector<std::byte> file = glb.join();
        if (rng.whole(0, 9) == 0) file.resize(size_t(rng.whole(0, int(file.size()))));
        // These bytes take in the 12-byte header of the file and the 8-byte head of its first
        // chunk. The size check comes after the cut above, which may have left fewer bytes or
        // none.
        if (rng.whole(0, 9) == 0 && file.size() > 28) file[size_t(rng.whole(0, 27))] = std::byte(rng.u32());
        gltf_outline(file);
        Result<Model> model = read_gltf(file);
        if (model) {
            expect_whole(*model);
            // A failed ASSERT in expect_whole leaves that function alone, so the test has to stop
            // itself here.
            if (HasFatalFailure()) return;
        }
        ++(model ? models : errors);
    }
    EXPECT_GT(errors, 1000);  // the damage reaches what matters, and not only the first check
    EXPECT_GT(models, 1000);
}

TEST(DamagedGltf, SaysWhatIsWrong) {
    struct Case {
        const char *what, *from, *to, *says;
    };
    // The texts to replace must stand in the file exactly as write_glb puts them, order of keys
    // included. The giant numbers sit near 2^64 so that careless sums wrap: an offset of 2^64 - 16
    // plus a length of 20 would come out as 4. An accessor without a view means zeros by the
    // format, so no bytes in the file limit its count.
    const Case cases[] = {
        {"a node below itself", R"({"children":[1],"name":"Body"})", R"({"children":[0],"name":"Body"})",
         "loop"},
        {"a longer loop", R"("name":"Lamp")", R"("name":"Lamp","children":[1])", "two parents"},
        {"no such child", R"("children":[1])", R"("children":[99])", "wrong child"},
        {"no such mesh", R"("mesh":1)", R"("mesh":1000)", "wrong mesh"},
        {"no such bone", R"("joints":[2,3,4])", R"("joints":[2,3,400])", "wrong bone"},
        {"no such accessor", R"("POSITION":5)", R"("POSITION":500)", "wrong accessor"},
        {"more rows than bytes", R"("count":24,"max")", R"("count":25,"max")", "outside its view"},
        {"billions of rows", R"("count":24,"max")", R"("count":18446744073709551615,"max")",
         "outside its view"},
        {"billions of zeros", R"({"bufferView":3,"componentType":5126,"count":4,)",
         R"({"componentType":5126,"count":4000000000,)", "absurd"},
        {"a view behind its buffer", R"("byteOffset":1520)", R"("byteOffset":18446744073709551600)",
         "outside its buffer"},
        {"an older format", R"("version":"2.0")", R"("version":"1.0")", "unknown version"},
        {"a form that we don't know", R"("asset":{)",
         R"("extensionsRequired":["KHR_draco_mesh_compression"],"asset":{)", "KHR_draco"},
    };
    const Glb whole(write_glb(soldier()));
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Glb glb = whole;
        ASSERT_TRUE(glb.change(c.from, c.to));
        Result<Model> model = read_gltf(glb.join());
        ASSERT_FALSE(model);
        EXPECT_NE(model.why().find(c.says), std::string::npos) << model.why();
    }
}

TEST(DamagedGltf, EndsSoon) {
    // About a million lists inside each other; a parser that calls itself for each of them would
    // run out of stack.
    std::string deep = R"({"asset":{"version":"2.0","extras":)";
    deep += std::string(1 << 20, '[') + std::string(1 << 20, ']') + "}}";

    Model ball;  // one long list of triangles, named over and over
    ball.nodes.emplace_back().mesh = make_mesh(sphere_surface(1, 128, 64));
    Glb often(write_glb(ball));
    // The 14 is the length of the searched text, so at points just behind the bracket. Each copy
    // ends in a comma because the first primitive still follows.
    size_t at = often.text.find(R"("primitives":[)") + 14;
    std::string primitive = often.text.substr(at, often.text.find("]}", at) - at), many;
    for (int i = 0; i < 5000; ++i) many += primitive + ",";
    often.text.insert(at, many);

    std::vector<std::byte> chain;  // a spine of 60,000 bones
    {
        std::string text = R"({"asset":{"version":"2.0"},"nodes":[)";
        // Node i names i + 1 as its child, with doubled braces for fmt to print single ones. The
        // last child, node 60,000, is the empty object added below.
        for (int i = 0; i < 60'000; ++i) text += fmt::format(R"({{"children":[{}]}},)", i + 1);
        text += R"({}],"skins":[)";
        // Each skin names both ends of the chain. One walk along it per skin makes 18 million
        // steps in all; comparing bones pairwise would take billions.
        for (int i = 0; i < 300; ++i) text += R"({"joints":[0,60000]},)";
        text += R"({"joints":[60000]}]})";
        for (char c : text) chain.push_back(std::byte(c));
    }
    // Building the files stays outside the measured time.
    auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE(read_gltf(std::as_bytes(std::span(deep))));
    EXPECT_FALSE(gltf_outline(std::as_bytes(std::span(deep))));
    EXPECT_FALSE(read_gltf(often.join()));
    // Either answer will do for the chain. The model is freed at the end of this statement, so
    // that time counts too.
    read_gltf(chain).value_or({});
    double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    EXPECT_LT(seconds, 20);
}

}  // namespace
}  // namespace engine
