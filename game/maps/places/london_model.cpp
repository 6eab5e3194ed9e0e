// The models of London's quarter and of its great wheel. What their surfaces are, and what of them is solid, follows
// from the names of their materials.
#include "game/maps/places/london_paving.h"
#include "game/maps/places/places.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr const char *LONDRES_GLB = "assets/realistic/props/mapas/londres.glb",
                     *RODA = "assets/realistic/props/pacote2/roda_brisbane.glb";

// Hedges are brighter than the shade that they stand in, by day.
MapMaterial londres_folha() {
    constexpr Color kLeaf{0.22f, 0.36f, 0.15f};
    MapMaterial it{.color = kLeaf, .program = "standard"};
    it.parameters = {{"roughness", 1.0f},
                     {"specular", 0.1f},
                     {"emission_color", kLeaf},
                     {"emission_energy", 0.3f},
                     {"by_night", -1.0f}};
    it.two_sided = true;
    return it;
}

// A branch, a lamp's arm, a sign: without what held it up it would hang in the air.
bool is_loose(const ModelPiece& piece) {
    constexpr float kHigh = 1.35f, kSmall = 12;  // [m]
    const Aabb in_model = piece.in_model();
    return in_model.min.y > kHigh && glm::length(in_model.size()) < kSmall;
}

bool has(const ModelPiece& piece, std::string_view key) {
    return piece.material.find(key) != std::string::npos;
}

MapBody& body_of_model(MapBuilder& b) {
    MapBody& it = b.group_body();
    it.layer = Map::SOLID_LAYER | Map::BULLET_LAYER;
    return it;
}

}  // namespace

void LondonPaving::_london_paved_bake() {
    for (size_t i = 0; i + 2 < london_paved_src.size(); i += 3)
        over_triangle(london_paved_src[i], london_paved_src[i + 1], london_paved_src[i + 2],
                      [&](Vec3 p) { london_paved.insert(cell_of(p)); });
    london_paved_src.clear();
}

bool Places::londres_sem_colisao(const ModelPiece& piece) {
    return has(piece, "__nocol") || piece.see_through;
}

// Nothing: it is not shown.
std::optional<int> Places::_londres_textura(const ModelPiece& piece) {
    constexpr float kTallest = 1.6f;  // [m] of hedges
    const struct {
        std::string_view key;
        Color color;
        P pattern;
    } surfaces[] = {{"__tijolo", {0.62f, 0.45f, 0.38f}, P::BRICK},
                    {"__grama", {0.5f, 0.6f, 0.4f}, P::GRASS},
                    {"__asfalto", Map::ASPHALT, P::ASPHALT},
                    {"__concreto", {0.66f, 0.63f, 0.57f}, P::CONCRETE}};
    if (has(piece, "M_Mobl1_Cutout")) return {};
    if (has(piece, "M_Mobl1_Road01")) return b.material_of(Map::ASPHALT, P::ASPHALT);
    if (has(piece, "__grama__nocol")) {
        if (piece.box.size().y > kTallest) return {};
        return b.material_of(londres_folha());
    }
    for (const auto& it : surfaces)
        if (has(piece, it.key)) return b.material_of(it.color, it.pattern);
    return SceneryDress::kOwn;
}

// Grass, trees and whatever is strewn about keep off what stands there.
void Places::_londres_pegada(const ModelPiece& piece, const Transform& model) {
    constexpr float kLow = 0.4f, kHigh = 2.2f;  // [m] over its ground
    const Transform at = model * piece.at;
    for (size_t i = 0; i + 2 < piece.corners.size(); i += 3)
        over_triangle(at(piece.corners[i]), at(piece.corners[i + 1]), at(piece.corners[i + 2]), [&](Vec3 p) {
            const float high = p.y - model.origin.y;
            if (high > kLow && high < kHigh) b._mark_footprint(p, Mat3(1), Vec3(0), Vec3(0));
        });
}

void Places::_londres_modelo(Vec3 at, double yaw) {
    constexpr float kSeen = 520, kThrowsShadow = 3;  // [m] away; high
    constexpr std::string_view kPaved[] = {"M_Mobl1_Road01", "__asfalto", "__concreto"};
    const Transform model{from_yaw(float(yaw)), at};
    const std::vector<ModelPiece> pieces = b.pieces_of(LONDRES_GLB);
    if (pieces.empty()) return;
    auto dress = std::make_shared<SceneryDress>();
    MapBody& solid = body_of_model(b);
    for (const ModelPiece& it : pieces) {
        const std::optional<int> look = is_loose(it) ? std::nullopt : _londres_textura(it);
        dress->parts.push_back({.node = it.node,
                                .hidden = !look,
                                .shadow = it.box.size().y > kThrowsShadow,
                                .material = look.value_or(SceneryDress::kOwn),
                                .until = kSeen});
        if (!look) continue;
        if (std::ranges::any_of(kPaved, [&](std::string_view key) { return has(it, key); }))
            for (Vec3 corner : it.corners) paving.london_paved_src.push_back(model(it.at(corner)));
        if (londres_sem_colisao(it)) continue;
        add_solid(b, solid, it, model);
        _londres_pegada(it, model);
    }
    b.scenery.push_back({LONDRES_GLB, model, kSeen, std::move(dress)});
}

// --- the great wheel ---------------------------------------------------------------------------------------

// It stands on its lowest point. What turns is in nobody's way; one that has no clip stands still, and is solid.
void Places::_london_eye(Vec3 at, double yaw) {
    constexpr float kRuns = 450, kSeen = 1400, kCabinsSeen = 320;  // [m] from the camera
    const std::vector<ModelPiece> pieces = b.pieces_of(RODA);
    if (pieces.empty()) return;
    Aabb all;
    for (const ModelPiece& it : pieces) all.add(it.in_model());
    const Transform model{from_yaw(float(yaw)), at - Vec3(0, all.min.y, 0)};
    auto dress = std::make_shared<SceneryDress>();
    dress->runs = kRuns;
    MapBody& solid = body_of_model(b);
    for (const ModelPiece& it : pieces) {
        const bool cabin = it.name.starts_with("Pla_") || it.above.starts_with("Pla_");
        dress->parts.push_back({.node = it.node, .shadow = !cabin, .until = cabin ? kCabinsSeen : kSeen});
        if (!it.turns) add_solid(b, solid, it, model);
    }
    b.scenery.push_back({RODA, model, kSeen, std::move(dress)});
}

}  // namespace game
