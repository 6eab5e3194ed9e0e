// An open parachute of nine cells that fill with air through their open fronts. It flies toward -z; its lines meet at
// the shoulders of whoever hangs on it.
#include "standin/kit/assets.h"
#include "standin/kit/dress.h"

namespace standin {
namespace {

constexpr int kCells = 9, kAcross = 8, kAround = 22;  // steps in a cell; along the cloth, from mouth to mouth
constexpr float kHalfSpan = 3.5f, kChord = 2.8f;      // [m]
constexpr float kLowest = 4.3f, kBent = radians(31);  // of the tips, over the origin; how far they hang
constexpr float kThick = 0.2f;                        // of the chord
const float kRadius = kHalfSpan / std::sin(kBent);

// Half the thickness of a wing at a share of its chord.
float profile(float x) {
    return 5 * kThick * kChord *
           (0.2969f * std::sqrt(x) - 0.126f * x - 0.3516f * x * x + 0.2843f * x * x * x -
            0.1036f * x * x * x * x);
}

// `across` from tip to tip and `round` from the lower lip of the mouth over the tail to the upper one, 0 to 1.
Vec3 cloth(float across, float round) {
    const float angle = lerp(-kBent, kBent, across), cell = across * kCells - std::floor(across * kCells);
    const float full = std::pow(std::sin(kPi * cell), 0.7f);
    const bool above = round > 0.5f;
    const float x = above ? 2 - 2 * round : 2 * round;
    const float share = above ? x * x : lerp(0.035f, 1.0f, x);
    const float swells =
        (above ? 0.085f : 0.05f) * full * std::sin(kPi * std::clamp(share * 0.9f + 0.1f, 0.0f, 1.0f));
    const float height = above ? profile(share) * 1.25f + swells : -0.35f * profile(share) - swells;
    const float taper = 1 - 0.16f * std::pow(std::abs(2 * across - 1), 3);  // the tips are shorter
    const Vec3 out{std::sin(angle), std::cos(angle), 0};
    const Vec3 at = out * (kRadius + height) - Vec3(0, kRadius * std::cos(kBent), 0);
    return {at.x, at.y + kLowest + 0.12f, (share - 0.5f) * kChord * taper};
}

bool white(int cell) { return cell == 1 || cell == 4 || cell == 7; }

MaterialPtr nylon(const char* name, Vec3 color) {
    MaterialPtr it = plain_material(name, color, 0.62f);
    it->two_sided = true;
    return it;
}

Surface cells(bool of_white) {
    Surface it;
    for (int cell = 0; cell < kCells; ++cell) {
        if (white(cell) != of_white) continue;
        const auto first = uint32_t(it.positions.size());
        for (int i = 0; i <= kAcross; ++i)
            for (int j = 0; j <= kAround; ++j) {
                const float in_cell = std::clamp(float(i) / kAcross, 0.0005f, 0.9995f);
                it.positions.push_back(cloth((float(cell) + in_cell) / kCells, float(j) / kAround));
            }
        for (uint32_t i = 0; i < kAcross; ++i)
            for (uint32_t j = 0; j < kAround; ++j) {
                const uint32_t a = first + i * (kAround + 1) + j, b = a + kAround + 1;
                it.add_triangle(a, b, a + 1);
                it.add_triangle(a + 1, b, b + 1);
            }
    }
    make_normals(it, radians(70));
    it.material = of_white ? nylon("branco", {0.72f, 0.72f, 0.69f}) : nylon("laranja", {0.83f, 0.2f, 0.025f});
    return it;
}

// The walls between the cells hold the shape; they are seen through the mouths.
Surface ribs() {
    Surface it;
    for (int rib = 0; rib <= kCells; ++rib) {
        const float across = float(rib) / kCells;
        const auto first = uint32_t(it.positions.size());
        constexpr uint32_t kHalf = kAround / 2;
        for (uint32_t j = 0; j <= kHalf; ++j) {
            it.positions.push_back(cloth(across, float(j) / kAround));
            it.positions.push_back(cloth(across, 1 - float(j) / kAround));
        }
        for (uint32_t j = 0; j < kHalf; ++j) {
            const uint32_t a = first + 2 * j;
            it.add_triangle(a, a + 1, a + 2);
            it.add_triangle(a + 2, a + 1, a + 3);
        }
    }
    make_normals(it, 0);
    it.material = nylon("costelas", {0.25f, 0.07f, 0.02f});
    return it;
}

// Four rows of lines run down to a slider and on to two straps; the hindmost steer.
Solid lines() {
    Solid it;
    for (int side : {-1, 1}) {
        const Vec3 strap{0.25f * float(side), 0.1f, 0}, slider{0.33f * float(side), 1.15f, 0};
        for (int row = 0; row < 4; ++row) {
            const float z = 0.05f - 0.035f * float(row);
            it.add(rod(strap, slider + Vec3(0, 0, -z), 0.009f, 4));
            for (int rib = 0; rib <= kCells / 2; ++rib) {
                const float across = side < 0 ? float(rib) / kCells : 1 - float(rib) / kCells;
                const float share = 0.1f + 0.27f * float(row);
                it.add(rod(slider + Vec3(0, 0, -z), cloth(across, 0.5f * (share - 0.035f) / 0.965f), 0.0035f,
                           3));
            }
        }
    }
    it.add(block({0, 1.15f, 0}, {0.7f, 0.012f, 0.34f}));
    return it;
}

Bytes make_parachute() {
    Model model;
    model.name = "paraquedas";
    auto add = [&](const char* name, std::vector<Surface> surfaces) {
        ModelNode node;
        node.name = name;
        node.mesh = std::make_shared<Mesh>();
        node.mesh->name = name;
        node.mesh->surfaces = std::move(surfaces);
        node.mesh->update_bounds();
        model.nodes.push_back(std::move(node));
    };
    add("Velame", {cells(false), cells(true), ribs()});
    add("Cordas", {plain_surface(lines(), plain_material("cordas", Vec3(0.62f), 0.8f))});
    return write_glb(model);
}
const Asset parachute("assets/custom/paraquedas.glb", make_parachute);

}  // namespace
}  // namespace standin
