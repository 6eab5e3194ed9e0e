#include <cstdlib>

#include "tools/gallery/fall_yard.h"

namespace {

using namespace gallery;

class Shooter : public Object {
public:
    explicit Shooter(FallYard& yard) : yard_(yard) {}
    void step(float dt) override {
        wait_ -= dt;
        if (wait_ > 0) return;
        wait_ = 0.9f;
        yard_.shoot();
    }

private:
    FallYard& yard_;
    float wait_ = 0;
};

}  // namespace

GALLERY("ragdolls",
        "Soldiers are shot one after another on stairs, slopes and a ledge; EYE=\"x y z x y z\" looks from "
        "there to there") {
    Vec3 eye{3, 5.5f, 13}, at{2.5f, 0.8f, -1};
    if (const char* words = std::getenv("EYE"))
        std::sscanf(words, "%f %f %f %f %f %f", &eye.x, &eye.y, &eye.z, &at.x, &at.y, &at.z);
    look_from(root, eye, at, 55);
    sunshine(root);
    root.add<Shooter>(root.add<FallYard>());
}
