// First-person arms: holding a gun as the player sees them, and a row of test poses that bend every joint.
// ARMS=name takes another soldier's, GUN=name another gun, TEAM=0 to 3 a team's colour.
#include <cstdlib>

#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;

// --- a hand where it is wanted: the middle of the palm, x from the index to the little finger on the right
// hand and the other way on the left, y along the fingers
struct Grip {
    bool right;
    Vec3 x, y, at;
    std::array<Vec3, 4> curl;  // degrees at the three joints of each finger
    std::array<float, 4> spread{};
    Vec4 thumb{0, 0, 0, 0};  // about y, then about x at each joint
};
std::array<Vec3, 4> all(Vec3 curl) { return {curl, curl, curl, curl}; }
Vec4 loose_thumb(Vec3 curl) { return {0, 0, curl.y * 0.35f, curl.z * 0.35f}; }

class HandPose : public Modifier {
public:
    Grip grip;
    Transform frame;  // in the world
    Mat3 turn{1};     // from the frame to the hand bone
    std::string side;
    void modify(Skeleton& skeleton, float) override {
        Mat3 f = orthonormalised(skeleton.drawn().inverse().basis * frame.basis);
        auto bone = [&](const std::string& name) { return skeleton.find_bone(side + "Hand" + name); };
        int hand = bone("");
        skeleton.set_in_skeleton(hand, {f * turn, skeleton.in_skeleton(hand).origin});
        auto bend = [&](int which, Vec3 axis, float angle) {
            if (which < 0 || std::abs(angle) < 0.01f) return;
            Transform it = skeleton.in_skeleton(which);
            it.basis = about_axis(axis, radians(angle)) * it.basis;
            skeleton.set_in_skeleton(which, it);
        };
        const char* names[] = {"Index", "Middle", "Ring", "Pinky"};
        for (size_t i = 0; i < 4; ++i) {
            bend(bone(names[i] + std::string("1")), f[2], grip.spread[i]);
            for (int k = 0; k < 3; ++k) bend(bone(names[i] + std::to_string(k + 1)), f[0], grip.curl[i][k]);
        }
        bend(bone("Thumb1"), f[1], grip.thumb[0]);
        for (int k = 0; k < 3; ++k) bend(bone("Thumb" + std::to_string(k + 1)), f[0], grip.thumb[k + 1]);
    }
};

void tint(Placed& body, Color team) {
    for (MeshObject* part : body.find_all<MeshObject>()) {
        auto& look = part->change();
        look.shadow = Shadow::off;
        look.never_culled = true;
        const Material* own = part->mesh()->surfaces[0].material.get();
        auto cloth = std::make_shared<Material>();
        cloth->program = "team_swap";
        cloth->set("target_color", team);
        cloth->set("albedo_tex", own->texture("albedo_tex"));
        cloth->set("normal_tex", own->texture("normal_tex")), cloth->set("use_normal", 1);
        look.surface_materials = {cloth};
    }
}

Color team_color() {
    const char* team = std::getenv("TEAM");
    const Color colors[] = {{0.25f, 0.5f, 1}, {1, 0.3f, 0.25f}, {0.35f, 0.85f, 0.35f}, {1, 0.85f, 0.3f}};
    return team ? colors[std::atoi(team) & 3] : Color{1, 0.55f, 0.15f};
}

// Shoulders midway at a point, elbows outward and down, each hand in its grip.
void hold(Placed& root, Vec3 shoulders, float yaw, const std::vector<Grip>& grips) {
    const char* name = std::getenv("ARMS");
    ModelPtr model = load_model(std::string("assets/custom/bracos/") + (name ? name : "swat") + ".glb");
    if (!model) return;
    Placed& arms = root.add(build_model(*model));
    tint(arms, team_color());
    Skeleton& skeleton = *arms.find<Skeleton>();
    std::vector<Transform> rest = skeleton.data().rest_in_skeleton();
    auto at = [&](const std::string& bone) { return rest[size_t(skeleton.find_bone(bone))].origin; };
    Mat3 turn = from_yaw(kPi + yaw);
    arms.set_local({turn, shoulders - turn * ((at("RightArm") + at("LeftArm")) * 0.5f)});

    for (const Grip& grip : grips) {
        std::string side = grip.right ? "Right" : "Left";
        auto pose = make<HandPose>();
        pose->grip = grip, pose->side = side;
        Vec3 y = normalise(grip.y), x = normalise(grip.x - y * glm::dot(grip.x, y));
        pose->frame = {Mat3(x, y, glm::cross(x, y)), grip.at};

        Vec3 wrist = at(side + "Hand"), up = normalise(at(side + "HandMiddle1") - wrist);
        Vec3 across = at(side + "HandPinky1") - at(side + "HandIndex1");
        if (!grip.right) across = -across;
        across = normalise(across - up * glm::dot(across, up));
        Mat3 frame(across, up, glm::cross(across, up));
        pose->turn = glm::transpose(frame) * rest[size_t(skeleton.find_bone(side + "Hand"))].basis;

        Vec3 goal = pose->frame(Vec3(0, -0.044f, 0)), shoulder = arms.local()(at(side + "Arm"));
        Vec3 pole =
            (shoulder + goal) * 0.5f + (grip.right ? Vec3(0.4f, -0.45f, 0.1f) : Vec3(-0.4f, -0.6f, 0.05f));
        if (float over = glm::distance(shoulder, goal) - 0.96f * 0.54f; over > 0)
            arms.set_position(arms.position() + normalise(goal - shoulder) * over);

        auto reach = make<TwoBoneReach>();
        reach->root = skeleton.find_bone(side + "Arm"), reach->middle = skeleton.find_bone(side + "ForeArm");
        reach->end = skeleton.find_bone(side + "Hand");
        reach->turn_end = false;
        Placed& target = root.add<Placed>();
        target.set_position(goal);
        Placed& toward = root.add<Placed>();
        toward.set_position(pole);
        reach->target = &target, reach->pole = &toward;
        skeleton.add(std::move(reach));
        skeleton.add(std::move(pose));
    }
    for (std::string side : {"Right", "Left"}) {
        bool used = false;
        for (const Grip& grip : grips) used |= grip.right == (side == "Right");
        if (used) continue;
        int arm = skeleton.find_bone(side + "Arm");
        Transform gone = skeleton.rest(arm);
        gone.basis *= 0.001f;
        skeleton.set_pose(arm, gone);
    }
}

void gun(Placed& root, const char* other, Vec3 grip, float length) {
    const char* name = std::getenv("GUN");
    ModelPtr model = load_model(std::string("assets/guns/") + (name ? name : other) + ".glb");
    if (!model) return;
    Placed& it = root.add(build_model(*model));
    Aabb box = model->bounds();
    Vec3 hand{lerp(box.min.x, box.max.x, 0.66f), lerp(box.min.y, box.max.y, 0.45f), 0};
    Mat3 turn = from_yaw(-kPi / 2) * (length / box.size().x);
    it.set_local({turn, grip - turn * hand});
}

constexpr float kPlayersFov = 64;

}  // namespace

GALLERY("arms_pistol", "First-person arms on a pistol, as the player sees them") {
    look_from(root, {0, 0, 0}, {0, 0, -1}, kPlayersFov);
    sunshine(root, {-0.5f, 0.8f, 0.35f});
    Vec3 hip{0.11f, -0.135f, -0.33f};
    gun(root, "r_glock", hip + Vec3(0, -0.02f, -0.02f), 0.2f * 1.15f);
    Vec3 curl{-72, -78, -45}, support{-75, -70, -40};
    hold(root, {0, -0.34f, 0.06f}, -0.12f,
         {{true,
           {0, -0.94f, 0.34f},
           {0, -0.34f, -0.94f},
           hip + Vec3(0.026f, -0.02f, 0.009f),
           all(curl),
           {},
           loose_thumb(curl)},
          {false,
           {0, 0.94f, -0.34f},
           {0, -0.34f, -0.94f},
           hip + Vec3(-0.065f, -0.054f, -0.016f),
           all(support),
           {},
           loose_thumb(support)}});
}

GALLERY("arms", "First-person arms on a rifle, as the player sees them") {
    look_from(root, {0, 0, 0}, {0, 0, -1}, kPlayersFov);
    sunshine(root, {-0.5f, 0.8f, 0.35f});
    Vec3 hip{0.12f, -0.155f, -0.34f};
    gun(root, "r_ak47", hip + Vec3(0, -0.03f, 0.06f), 0.87f * 1.3f);
    Vec3 curl{-72, -78, -45}, guard{-62, -70, -40};
    hold(root, {0, -0.34f, 0.06f}, -0.4f,
         {{true,
           {0, -0.94f, 0.34f},
           {0, -0.34f, -0.94f},
           hip + Vec3(0.026f, -0.05f, 0.101f),
           all(curl),
           {},
           loose_thumb(curl)},
          {false,
           {0, 0, -1},
           {1, 0, 0},
           hip + Vec3(0.018f, 0.014f, -0.3f),
           all(guard),
           {},
           loose_thumb(guard)}});
}

namespace {

const Vec3 kOpen{-6, -8, -5}, kGrip{-72, -78, -45}, kFist{-82, -88, -52}, kGuard{-62, -70, -40};

// A hand of its own, its arm coming up from below.
void show(Placed& root, float x, bool right, Vec3 across, Vec3 along, std::array<Vec3, 4> curl, Vec4 thumb,
          std::array<float, 4> spread = {}) {
    Vec3 palm{x, 0.03f, -0.45f};
    hold(root, palm + Vec3(right ? 0.02f : -0.02f, -0.36f, 0.10f), 0,
         {{right, across, along, palm, curl, spread, thumb}});
}

std::array<Vec3, 4> pointing() {
    std::array<Vec3, 4> curl = all(kFist);
    curl[0] = {-20, -15, -10};
    return curl;
}

void stand(Placed& root) {
    look_from(root, {0, 0, 0.45f}, {0, 0, -1}, 18);
    sunshine(root, {-0.4f, 0.8f, 0.6f});
}

}  // namespace

GALLERY("arms_open", "Hands in test poses: the back, the palm, flat, pointing") {
    stand(root);
    show(root, -0.20f, true, {1, 0, 0}, kUp, all(kOpen), {});
    show(root, -0.07f, true, {-1, 0, 0}, kUp, all(kOpen), {}, {-8, -2, 4, 10});
    show(root, 0.06f, true, {0.2f, 0, 1}, {-0.3f, 1, 0}, all(kOpen), {});
    show(root, 0.20f, true, {0.7f, 0, 0.7f}, {0.1f, 1, 0}, pointing(), {-35, -20, -30, -25});
}

GALLERY("arms_closed", "Hands in test poses: round a grip, a fist, below a guard, with bent wrists") {
    stand(root);
    show(root, -0.21f, true, {1, 0, 0}, kUp, all(kGrip), loose_thumb(kGrip));
    show(root, -0.09f, true, {-1, 0, 0.3f}, kUp, all(kFist), loose_thumb(kFist));
    show(root, 0.03f, false, {0, 0, -1}, {1, 0, 0}, all(kGuard), loose_thumb(kGuard));
    show(root, 0.18f, true, {0, -0.94f, 0.34f}, {-0.6f, -0.34f, -0.7f},
         {Vec3{-28, -40, -22}, {-76, -82, -48}, {-80, -84, -50}, {-84, -86, -52}}, {-35, -20, -30, -25},
         {-4, 0, 3, 7});
}
