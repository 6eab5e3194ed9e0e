/*
 * Builds what is seen of an animal and moves it. A model from file comes first; where none loads,
 * farm animals are put together from coloured boxes and a cat stays an empty look. Models with
 * clips are driven by clip, and the others swing their separate legs and bob. The stride is told
 * the speed each time and chooses the motion from it, so the look keeps just its phase and its
 * idle clip.
 */
#include "game/wildlife/animal_look.h"

#include <fmt/format.h>

#include "engine/base/cache.h"
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/core/tables/props.h"
#include "game/shared/luck.h"

namespace game {
namespace {

// The real speed is divided by these, so that the feet keep pace with the ground.
constexpr float kRunSpeed = 4.5f, kWalkSpeed = 0.9f;                // [m/s] at which the clips were made
constexpr float kCatSeen = 50, kBoxesSeen = 120, kModelSeen = 140;  // [m]

struct Real {
    std::string_view kind, path;
    // The length for a model with clips, the height for one without.
    float size;  // [m]
};
constexpr Real REAL[] = {{"vaca", "assets/custom/bichos/vaca.glb", 1.45f},
                         {"porco", "assets/custom/bichos/porco.glb", 0.78f},
                         {"galinha", "assets/custom/bichos/galinha_a.glb", 0.52f},
                         {"galinha marrom", "assets/custom/bichos/galinha_b.glb", 0.52f}};

void seen_until(Placed& model, float range, bool shadow = true) {
    for (MeshObject* part : model.find_all<MeshObject>()) {
        part->change().range.end = range;
        if (!shadow) part->change().shadow = Shadow::off;
    }
}

// --- boxes -------------------------------------------------------------------------------------------------

struct Box {
    Vec3 size, at;  // [m], z forward
    Color color;
};
struct Boxes {
    std::vector<Box> body;
    Box leg;  // at the left hind one; the others mirror it
};

const Boxes& boxes_of(std::string_view kind, bool white_hen) {
    constexpr Color white{0.92f, 0.9f, 0.86f}, black{0.08f, 0.07f, 0.07f}, horn{0.9f, 0.88f, 0.8f},
        pink{0.93f, 0.68f, 0.66f}, yellow{0.95f, 0.7f, 0.2f};
    static const Boxes cow{{{{0.75f, 0.75f, 1.7f}, {0, 1.05f, 0}, white},
                            {{0.6f, 0.35f, 0.7f}, {0.1f, 1.18f, -0.3f}, black},
                            {{0.36f, 0.42f, 0.55f}, {0, 1.3f, 1}, white},
                            {{0.3f, 0.2f, 0.22f}, {0, 1.16f, 1.3f}, {0.85f, 0.65f, 0.6f}},
                            {{0.08f, 0.1f, 0.08f}, {-0.14f, 1.55f, 0.95f}, horn},
                            {{0.08f, 0.1f, 0.08f}, {0.14f, 1.55f, 0.95f}, horn}},
                           {{0.16f, 0.7f, 0.16f}, {0.25f, 0.35f, 0.6f}, white}};
    static const Boxes pig{{{{0.55f, 0.5f, 1}, {0, 0.55f, 0}, pink},
                            {{0.38f, 0.36f, 0.34f}, {0, 0.62f, 0.62f}, pink},
                            {{0.2f, 0.14f, 0.08f}, {0, 0.56f, 0.82f}, {0.85f, 0.5f, 0.5f}}},
                           {{0.11f, 0.32f, 0.11f}, {0.18f, 0.16f, 0.32f}, pink}};
    auto hen = [&](Color plumage) {
        return Boxes{{{{0.22f, 0.22f, 0.3f}, {0, 0.3f, 0}, plumage},
                      {{0.12f, 0.14f, 0.12f}, {0, 0.48f, 0.14f}, plumage},
                      {{0.04f, 0.06f, 0.06f}, {0, 0.58f, 0.14f}, {0.85f, 0.1f, 0.1f}},
                      {{0.05f, 0.04f, 0.07f}, {0, 0.47f, 0.22f}, yellow}},
                     {{0.03f, 0.2f, 0.03f}, {0.05f, 0.1f, 0}, yellow}};
    };
    static const Boxes white_one = hen({0.95f, 0.93f, 0.88f}), brown_one = hen({0.6f, 0.35f, 0.18f});
    // Whatever is neither cow nor pig is drawn as a hen.
    return kind == "vaca" ? cow : kind == "porco" ? pig : white_hen ? white_one : brown_one;
}

Surface box_of(const Box& it) {
    Surface surface = box_surface(it.size);
    surface.material = Assets::material(it.color, Pattern::PAINT);
    return surface;
}

// All of a kind share two meshes: the body, with a surface a colour, and a leg.
struct BoxMeshes {
    MeshPtr body, leg;
};
const BoxMeshes& meshes_of(std::string_view kind, bool white_hen) {
    static Cache<std::string, BoxMeshes> known{Lifetime::run};
    // The key holds the hen's colour for every kind, so a cow or a pig may be built twice, with
    // the same shape.
    return known.get(fmt::format("{} {}", kind, white_hen), [&] {
        const Boxes& boxes = boxes_of(kind, white_hen);
        auto body = std::make_shared<Mesh>();
        body->name = kind;
        for (const Box& it : boxes.body) {
            Surface one = box_of(it);
            // Boxes of one material go into one surface, which saves draws: the cow's white trunk
            // and head are joined. The search compares materials, so it relies on equal colours
            // giving equal ones.
            auto to = std::ranges::find(body->surfaces, one.material, &Surface::material);
            if (to == body->surfaces.end()) {
                // Takes the iterator that emplace returns, as growing the vector makes the old one
                // invalid.
                to = body->surfaces.emplace(to);
                to->material = one.material;
            }
            append(*to, one, {Mat3(1), it.at});
        }
        // Only after the last box, so that the bounds hold them all.
        body->update_bounds();
        return BoxMeshes{body, make_mesh(box_of(boxes.leg), "leg")};
    });
}

}  // namespace

std::unique_ptr<AnimalLook> AnimalLook::of(std::string_view kind) {
    if (kind == "gato") {
        constexpr float kLong = 0.45f;  // [m]
        auto cat = _real_model(Prop::find(kind)->path(), kLong);
        // An empty look instead of null, so the caller gets an object to move in either case.
        if (!cat) cat = make<AnimalLook>();
        seen_until(*cat, kCatSeen, false);
        return cat;
    }
    const bool white_hen = luck(0, 1) < 0.6f;
    // The brown hen has a row of its own in the table; the boxes get the same draw through
    // white_hen, so the colour holds whichever is built.
    const std::string_view wanted = kind == "galinha" && !white_hen ? "galinha marrom" : kind;
    for (const Real& it : REAL)
        if (it.kind == wanted)
            if (auto model = _real_model(it.path, it.size)) return model;
    // Reached when the kind has no row or its file would not load.
    return _box_model(kind, white_hen);
}

std::unique_ptr<AnimalLook> AnimalLook::_box_model(std::string_view kind, bool white_hen) {
    const BoxMeshes& meshes = meshes_of(kind, white_hen);
    const Vec3 leg = boxes_of(kind, white_hen).leg.at;
    auto it = make<AnimalLook>();
    it->add<MeshObject>(meshes.body);
    for (const float x : {-leg.x, leg.x})
        for (const float z : {-leg.z, leg.z}) {
            // The hen's leg has z 0, so both turns of the inner loop mean the same place. On the
            // left the second is skipped because one leg is there already; on the right the first
            // is added, as 1 > 1 is false, and the second is skipped.
            if (z == 0 && it->legs_.size() > size_t(x > 0)) continue;  // a hen has two
            it->legs_.push_back(&it->add<MeshObject>(meshes.leg));
            it->legs_.back()->set_position({x, leg.y, z});
        }
    seen_until(*it, kBoxesSeen);
    return it;
}

// --- models ------------------------------------------------------------------------------------------------

std::unique_ptr<AnimalLook> AnimalLook::_real_model(std::string_view path, float size) {
    // Asks for the file first, so a missing one simply gives null and the caller takes its next
    // choice.
    const ModelPtr file = Files::exists(std::string(path)) ? load_model(path) : nullptr;
    if (!file) return nullptr;
    auto it = make<AnimalLook>();
    Placed& model = it->add(build_model(*file));
    it->anim = model.find<ClipPlayer>();
    if (it->anim) {
        const float length = Assets::bounds(model).size().z;
        // Scaled by length along z; the floor of 0.01 keeps an empty model from dividing by zero.
        model.set_scale(size / std::max(length, 0.01f));
        for (const ClipPtr& clip : it->anim->clips) clip->loop = true;
        // The clips move only when stride() advances them.
        it->anim->manual = true;  // far animals stand still
        it->anim->play(luck(0, 1) < 0.5f ? "Pastar" : "Parado");
        // A random start, so that a herd does not graze in step.
        it->anim->seek(luck(0, 2));
    } else {
        it->_fit_static(model, size);
        it->legs_ = model.find_all<MeshObject>("Perna_*");
        // How far the foot is below the hip, taken from the first leg and used for all. It needs
        // the scale that _fit_static has just set. Left unset, swing_legs uses the plain rhythm of
        // the boxes.
        if (!it->legs_.empty()) it->leg_ = -it->legs_[0]->mesh()->bounds.min.y * model.scale().y;
    }
    seen_until(*it, kModelSeen);
    return it;
}

// However its author laid it: upright, its length along z, its feet under the middle.
void AnimalLook::_fit_static(Placed& model, float size) {
    Aabb box = Assets::bounds(model);
    // Much taller than long means it was modelled standing on end, so it is tipped forward. The
    // box is measured again after each turn, because the next test and the scale depend on it.
    if (box.size().y > 1.3f * box.size().z && box.size().y > box.size().x) {
        model.set_rotation({-kPi / 2, 0, 0});
        box = Assets::bounds(model);
    }
    if (box.size().x > 1.3f * box.size().z) {
        model.set_local({from_yaw(kPi / 2) * model.local().basis, model.position()});
        box = Assets::bounds(model);
    }
    const float scale = size / std::max(box.size().y, 0.01f);
    const Vec3 foot(box.center().x, box.min.y, box.center().z);
    // The offset is scaled along with the basis, or the feet would miss the origin. At height 2.9
    // and size 1.45 the scale is 0.5, so feet 1 m below the model's origin need a lift of 0.5 m.
    model.set_local({model.local().basis * scale, (model.position() - foot) * scale});
}

// --- moving ------------------------------------------------------------------------------------------------

void AnimalLook::stride(float speed, float dt) {
    if (!anim) return swing_legs(speed, dt);
    constexpr std::string_view kStands[] = {"Pastar", "Parado", "ParadoOlha"};
    const bool went = anim->current() == "Andar" || anim->current() == "Correr";
    // Held between 0.6 and 1.6, so a clip neither crawls nor races. A hen in flight at 3.2 m/s
    // plays at 0.71.
    if (speed > 2) return play("Correr", dt, std::clamp(speed / kRunSpeed, 0.6f, 1.6f));
    if (speed > 0) return play("Andar", dt, std::clamp(speed / kWalkSpeed, 0.6f, 1.6f));
    // Chosen once, on coming to a stop, and kept until it has walked again; a draw every frame
    // would make it flicker between poses.
    if (went) idle_anim_ = kStands[Game::current().fx_rng.whole(0, 2)];
    play(idle_anim_, dt);
}

void AnimalLook::play(std::string_view clip, float dt, float speed) {
    anim->play(clip, 0.25f, speed);
    anim->advance(dt);
}

void AnimalLook::swing_legs(float speed, float dt) {
    // The fastest swing of a foot is kSwing * leg_ * the rate of the phase. Setting that equal to
    // the speed gives the rate: a leg of 0.4 m at 1 m/s needs 5 rad/s.
    constexpr float kSwing = 0.5f;  // [rad]
    // A foot below the hip goes back as fast as the ground; boxes only hint at it.
    phase_ += dt * (leg_ > 0 ? speed / (kSwing * leg_) : 2 + 3 * speed);
    const float swing = speed > 0 ? kSwing * std::sin(phase_) : 0;
    // Neighbours in the list swing against each other. For boxes that sets the front pair against
    // the hind pair, and a hen's left leg against its right.
    for (size_t i = 0; i < legs_.size(); ++i) legs_[i]->set_pitch(i % 2 ? -swing : swing);
    // The speed factor makes the bob vanish at a stand and stops growing at 2 m/s: at most 2 cm
    // for a model with measured legs, 8 cm for boxes.
    set_position({0, std::abs(std::sin(phase_)) * (leg_ > 0 ? 0.01f : 0.04f) * std::min(speed, 2.0f), 0});
}

void AnimalLook::rest() {
    // Without clips there is nothing to pause, and the legs stay as the last stride left them.
    if (anim) anim->pause(true);
}

}  // namespace game
