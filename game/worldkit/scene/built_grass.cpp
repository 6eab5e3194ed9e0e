// Grass: tufts of three crossed cards, sixteen bytes each, which their program places, moves and lets sink into the
// ground far away (shaders/grass.glsl).
#include <fmt/format.h>

#include <algorithm>

#include "engine/base/jobs.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/scattered.h"
#include "game/core/settings.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

using Kind = MapGrass::Kind;

struct Look {
    Vec2 size;       // [m] of a card
    float drawn_to;  // [m]
    const char* picture;
    Color tint;
};
Look look_of(Kind kind) {
    switch (kind) {
        case Kind::tall: return {{1.4f, 1}, 140, "grama_mistura", {0.84f, 1.12f, 0.64f}};
        case Kind::london: return {{0.8f, 0.4f}, 70, "grama_londres", {0.5f, 0.68f, 0.42f}};
        default: return {{0.8f, 0.4f}, 60, "grama_mistura", {0.84f, 1.12f, 0.64f}};
    }
}

std::string path_of(const Look& look) { return fmt::format("assets/realistic/foliage/{}.png", look.picture); }

MeshPtr tuft(Vec2 size) {
    Surface it;
    for (int k = 0; k < 3; ++k) {
        const float angle = float(k) * kPi / 3;
        const Vec3 side = Vec3(std::cos(angle), 0, std::sin(angle)) * (size.x / 2),
                   out = normalise(Vec3(-side.z, 0, side.x));
        const Vec3 foot(0, -0.03f, 0), top = Vec3(0, size.y, 0) + out * (0.08f * size.y);
        const uint32_t a = uint32_t(it.positions.size());
        it.positions.insert(it.positions.end(), {foot - side, foot + side, top + side, top - side});
        it.normals.insert(it.normals.end(), 4, normalise(Vec3(0, 2, 0) + out * 0.6f));
        it.uv.insert(it.uv.end(), {Vec2(0, 1), Vec2(1, 1), Vec2(1, 0), Vec2(0, 0)});
        it.add_triangle(a, a + 1, a + 2);
        it.add_triangle(a, a + 2, a + 3);
    }
    return make_mesh(std::move(it));
}

MaterialPtr material(const Look& look, float drawn_to) {
    auto it = std::make_shared<Material>();
    it->program = "grass";
    it->cut_at = 0.45f;
    const TexturePtr picture = GameSettings::tex(path_of(look));
    picture->repeat = false;  // or roots would show over the tips
    it->set("atlas", picture);
    it->set("tint", look.tint);
    it->set("ends", Vec2(drawn_to * 0.75f, drawn_to));
    return it;
}

struct Kept {  // as long as the match
    MeshPtr mesh;
    MaterialPtr far, near;
};
struct AllKept {
    std::map<Kind, Kept> kinds;
};

// Turn, width and height in 24 bits, which a float holds exactly; grass.glsl takes them apart.
float packed(const MapTuft& tuft) {
    auto byte = [](float share) { return std::round(clamp01(share) * 255); };
    const float wide = (float(tuft.size) / 1000 - 0.5f) / 1.25f,
                high = (float(tuft.height) / 1000 - 0.6f) / 0.8f;
    return float(tuft.yaw / 256) + 256 * byte(wide) + 65536 * byte(high);
}

// How the ground rises along an axis goes into the place on it: 32 m are more than a cell has.
float with_rise(float at, int8_t rise) { return at + 32 * float(rise + 128); }

constexpr float kNear = 34;                                 // [m]
constexpr float kAcross = MapTuft::kCell * 0.7072f + 1.5f;  // [m] from a cell's middle to a tip in its corner

// Every second tuft goes near the player only: there are too many of them to draw, and to see.
std::vector<std::unique_ptr<ScatteredMesh>> shown(const MapGrass& from, bool thins_out) {
    std::vector<std::unique_ptr<ScatteredMesh>> all;
    const Look look = look_of(from.kind);
    if (from.tufts.empty() || !Files::exists(path_of(look))) return all;
    Kept& kind = Game::current().scene_state<AllKept>().kinds[from.kind];
    if (!kind.mesh) kind = {tuft(look.size), material(look, look.drawn_to), material(look, kNear)};
    for (size_t half = 0; half < (thins_out ? 2u : 1u); ++half) {
        auto it = make<ScatteredMesh>();
        it->mesh = kind.mesh;
        it->places.reserve(from.tufts.size() / (thins_out ? 2 : 1) + 1);
        for (size_t i = half; i < from.tufts.size(); i += thins_out ? 2 : 1) {
            const MapTuft& t = from.tufts[i];
            const Vec3 foot(float(t.x) * MapTuft::kCell / 65535, t.y, float(t.z) * MapTuft::kCell / 65535);
            it->places.emplace_back(with_rise(foot.x, t.rise_x), foot.y, with_rise(foot.z, t.rise_z),
                                    packed(t));
            it->bounds.add(foot);
        }
        if (it->places.empty()) continue;
        it->bounds = it->bounds.grown(1.5f);
        Drawable::Look& wears = it->change();
        wears.material = half ? kind.near : kind.far;
        wears.shadow = Shadow::off;
        wears.range.end = (half ? kNear : look.drawn_to) + kAcross;
        it->set_position(Vec3(from.cell.x, 0, from.cell.y) * MapTuft::kCell);
        all.push_back(std::move(it));
    }
    return all;
}

// Short grass grows round the camera, and goes again behind it.
class GrowingGrass : public Placed {
public:
    GrowingGrass(std::shared_ptr<const GrassField> field, std::weak_ptr<const bool> stands, bool thins_out)
        : field_(std::move(field)), stands_(std::move(stands)), thins_out_(thins_out) {}

    void frame(float) override {
        const Ref<Camera>& camera = Graphics::of_current().camera;
        if (!camera || stands_.expired()) return;
        const Vec3 eye = camera->world_position();
        const IVec2 here(floor_i(eye.x / MapTuft::kCell), floor_i(eye.z / MapTuft::kCell));
        if (here == grown_round_) return;
        constexpr float kTooHigh = 80, kLow = 25;  // [m] from a plane none of it is seen
        const float high = field_->height_over(eye);
        if (high > kTooHigh) return;
        forget_far(here);
        std::vector<MapGrass> fresh = bare_round(here);
        // Who walks or drives sees none of it yet, and feels a frame that takes long; who is suddenly elsewhere
        // would stand on bare ground.
        constexpr size_t kInAFrame = 3, kAtOnce = 12;
        constexpr int kNear = 2;  // cells
        const bool sudden = high < kLow && !fresh.empty() && away(fresh[0].cell, here) <= kNear * kNear;
        const size_t most = sudden ? kAtOnce : kInAFrame;
        if (fresh.size() > most)
            fresh.resize(most);
        else
            grown_round_ = here;
        Jobs::each(fresh.size(), [&](size_t i) { fresh[i] = field_->grow(fresh[i].cell); });
        for (const MapGrass& it : fresh) {
            auto& here_now = cells_[{it.cell.x, it.cell.y}];
            for (auto& mesh : shown(it, thins_out_)) here_now.emplace_back(&add(std::move(mesh)));
        }
    }

private:
    static int away(IVec2 cell, IVec2 from) {  // squared
        const IVec2 off = cell - from;
        return off.x * off.x + off.y * off.y;
    }
    void forget_far(IVec2 here) {
        std::erase_if(cells_, [&](auto& cell) {
            const IVec2 off = glm::abs(IVec2(cell.first.first, cell.first.second) - here);
            if (std::max(off.x, off.y) <= kCells + 2) return false;
            for (const Ref<ScatteredMesh>& it : cell.second)
                if (it) it->free();
            return true;
        });
    }
    std::vector<MapGrass> bare_round(IVec2 here) const {  // the nearest first
        std::vector<MapGrass> all;
        for (int x = -kCells; x <= kCells; ++x)
            for (int z = -kCells; z <= kCells; ++z)
                if (const IVec2 cell = here + IVec2(x, z);
                    away(cell, here) <= (kCells + 1) * (kCells + 1) && !cells_.contains({cell.x, cell.y}))
                    all.push_back({.cell = cell});
        std::ranges::sort(all, {}, [&](const MapGrass& it) { return away(it.cell, here); });
        return all;
    }

    static constexpr int kCells = 4;  // to each side: farther than any of it is drawn
    std::shared_ptr<const GrassField> field_;
    std::weak_ptr<const bool> stands_;  // the world whose ground it asks
    bool thins_out_;
    IVec2 grown_round_{INT32_MIN};
    std::map<std::pair<int, int>, std::vector<Ref<ScatteredMesh>>> cells_;
};

}  // namespace

void BuiltMap::make_grass() {
    const bool thins_out = b.grass_setting >= 2;
    made_->each_in_turn(made_->grass, b.grass, [&](const MapGrass& from) {
        for (auto& it : shown(from, thins_out)) made_->still->add(std::move(it));
        b.grass[made_->grass].tufts = std::vector<MapTuft>();  // they are many
    });
    if (Graphics::has_display())
        each_new(made_->grass_fields, b.grass_fields,
                 [&](const auto& field) { root.add<GrowingGrass>(field, made_->stands, thins_out); });
}

}  // namespace game
