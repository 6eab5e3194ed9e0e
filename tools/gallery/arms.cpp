// Hands of the first-person arms in test poses that bend every joint; the scene `viewmodel` has them at work.
// ARMS=name takes another soldier's, TEAM=0 to 3 a team's colour.
#include "game/weapons/arms.h"

#include <cstdlib>

#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using namespace game;

std::array<Vec3, 4> all(Vec3 curl) { return {curl, curl, curl, curl}; }
Vec4 loose_thumb(Vec3 curl) { return FingerBend::all(curl).t; }

Color team_color() {
    const char* team = std::getenv("TEAM");
    const Color colors[] = {{0.25f, 0.5f, 1}, {1, 0.3f, 0.25f}, {0.35f, 0.85f, 0.35f}, {1, 0.85f, 0.3f}};
    return team ? colors[std::atoi(team) & 3] : FPArms::NO_TEAM;
}

const Vec3 kOpen{-6, -8, -5}, kGrip{-72, -78, -45}, kFist{-82, -88, -52}, kGuard{-62, -70, -40};

// A hand of its own, its arm coming up from below.
void show(Placed& root, float x, bool right, Vec3 across, Vec3 along, std::array<Vec3, 4> curl, Vec4 thumb,
          std::array<float, 4> spread = {}) {
    Vec3 palm{x, 0.03f, -0.45f};
    const char* name = std::getenv("ARMS");
    const HandFrame hand{right,
                         &Arms::hand_frame(root, right, across, along, palm),
                         {curl, {spread[0], spread[1], spread[2], spread[3]}, thumb}};
    FPArms::build(root, std::string("skins/") + (name ? name : "swat"), {&hand, 1},
                  palm + Vec3(right ? 0.02f : -0.02f, -0.36f, 0.10f), 0, team_color());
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
