#pragma once
// Soldiers that only stand there, for pictures.
#include "engine/anim/anim.h"
#include "tools/gallery/gallery.h"

namespace gallery {

struct Soldier {
    Placed* root = nullptr;
    Skeleton* skeleton = nullptr;
    ClipPlayer* player = nullptr;
};
Soldier stand(Placed& root, Vec3 at, float yaw, const char* name, Color cloth);
void arm(Placed& root, const Soldier& it, const char* gun);  // with the rifle "r_m4a1" or any other

}  // namespace gallery
