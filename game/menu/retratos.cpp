/*
 * Describes to the portrait studio how each picture of a soldier, vehicle or knife is taken.
 * get_tex() joins kind and names into a key and offers an order for it: the files, the number of
 * frames and a set_up that lights the view, stands the thing in it and aims the camera. Faces need
 * one more step, since the camera can find the eyes only after the pose has been applied.
 */
#include "game/menu/retratos.h"

#include <algorithm>

#include "game/content/assets.h"
#include "game/content/portrait_studio.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/teams.h"
#include "game/menu/painted_vehicle.h"
#include "game/player/body/skin_model.h"

namespace game {
namespace {

constexpr int kFrames = 5;      // until all that a picture needs is on the graphics card
// This has to stay below kFrames, so that there are still frames to draw after the camera has
// moved to the face.
constexpr int kFaceFrame = 2;   // the pose is there
constexpr float kEyes = 1.56f;  // [m] for soldiers without a head bone

void shine(View& view, Vec3 from, float energy, Color color) {
    SunLight& sun = view.add<SunLight>();
    // The light looks from the origin along -from, so `from` is the direction that it comes from.
    sun.look_at(-from);
    sun.energy = energy;
    sun.color = color;
}

void set_light(View& view) {
    Environment& air = *view.environment;
    air.ambient = {0.62f, 0.66f, 0.74f};
    air.ambient_energy = 0.75f;
    air.exposure = 1.9f;
    shine(view, {0.5f, 0.5f, 0.8f}, 1.9f, {1, 0.95f, 0.88f});
    shine(view, {-0.8f, 0.2f, 0.3f}, 0.7f, {0.6f, 0.78f, 1});
    shine(view, {0.2f, 0.6f, -0.8f}, 0.9f, {1, 0.6f, 0.35f});
}

void look(View& view, float fov, Vec3 from, Vec3 at) {
    // A camera that is there already is used again: for a face the view is aimed twice, first at
    // the whole body and then at the eyes.
    Camera* camera = view.find<Camera>();
    if (!camera) camera = &view.add<Camera>();
    camera->fov = fov;
    camera->set_position(from);
    camera->look_at(at);
}

void stand_soldier(View& view, std::string_view skin, std::string_view outfit) {
    SkinModel& soldier = view.add(SkinModel::create(skin, Teams::color(2), outfit));
    // Half a turn faces the camera at positive z, and the extra 0.25 rad, about 14 degrees, shows
    // the body slightly from the side.
    soldier.set_yaw(kPi + 0.25f);
    soldier.play("Idle", 0);
    look(view, 29, {0, 0.92f, 4}, {0, 0.92f, 0});
}

void look_into_face(View& view) {  // to be called once the soldier has its pose
    // A head bone at 1.55 puts the camera at 1.62, aimed slightly down at 1.59. Without such a
    // bone the fixed height stands.
    float eyes = kEyes;
    if (const auto* skeleton = view.find<Skeleton>())
        if (const int head = skeleton->find_bone("Head"); head >= 0)
            eyes = skeleton->in_world(head).origin.y + 0.07f;
    look(view, 22, {0, eyes, 1.3f}, {0, eyes - 0.03f, 0});
}

void stand_thing(View& view, std::unique_ptr<Placed> thing, float scale_to, bool by_height, Vec3 rotation) {
    Placed& holder = view.add<Placed>();
    Placed& it = holder.add(std::move(thing));
    const Aabb box = Assets::bounds(it);
    // Without bounds there is nothing to center or to scale by, so the thing stays as it was
    // added.
    if (box.empty()) return;
    const Vec3 size = box.size();
    // The middle of the thing moves to the holder's origin, so that the holder turns and scales it
    // about its center.
    it.set_position(it.position() - box.center());
    holder.set_rotation(rotation);
    // Scaled by height or by the longer side on the ground: a car 4.8 long with scale_to 2.4 gets
    // 0.5.
    holder.set_scale(scale_to / std::max(by_height ? size.y : std::max(size.x, size.z), 0.01f));
}

void stand_knife(View& view, std::string_view model, std::string_view strokes) {
    stand_thing(view, Assets::instance(model), 1.6f, true, {0, 0, -0.75f});
    look(view, 28, {0, 0, 3.8f}, Vec3(0));
    // Strokes that the table doesn't know leave the knife in the common light alone.
    if (const KnifeLook* look = RankRewards::FACAS.find(strokes)) {
        PointLight& sparks = view.add<PointLight>();
        sparks.color = look->sparks, sparks.energy = 5, sparks.range = 3;
        sparks.set_position({0, 0.4f, 0.6f});
    }
}

PortraitStudio::Order order_of(std::string kind, std::string a, std::string b) {
    PortraitStudio::Order order;
    order.frames = kFrames;
    if (kind == "veiculo") {
        order.files = {vehicle_file(a)};
        // The callbacks outlive this function, so they hold their own copies of the strings.
        order.set_up = [a, b](View& view) {
            view.size = {400, 300};
            set_light(view);
            stand_thing(view, vehicle_model(a, b), 2.4f, false, {0, 2.45f, 0});
            look(view, 24, {0, 0.75f, 5.6f}, Vec3(0));
        };
        return order;
    }
    order.files = {Assets::file(a)};
    order.set_up = [kind, a, b](View& view) {
        view.size = {320, 400};
        set_light(view);
        // Whatever is neither a vehicle nor a knife is a soldier, so "rosto" and "corpo" begin
        // with the same scene.
        kind == "faca" ? stand_knife(view, a, b) : stand_soldier(view, a, b);
    };
    if (kind == "rosto")
        order.each_frame = [](View& view, int frame) {
            if (frame == kFaceFrame) look_into_face(view);
        };
    return order;
}

}  // namespace

TexturePtr Retratos::get_tex(std::string_view kind, std::string_view a, std::string_view b) {
    // The bars keep the parts apart: "ab" with "c" and "a" with "bc" get different keys.
    const std::string key = std::string(kind) + '|' + std::string(a) + '|' + std::string(b);
    return PortraitStudio::get(key,
                               [&] { return order_of(std::string(kind), std::string(a), std::string(b)); });
}

}  // namespace game
