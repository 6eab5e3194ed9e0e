#pragma once
// The body that carries every soldier's gear: its bones, how they hold a point, its bare shape. The
// model's space: metres, facing +z, feet on the ground, the left side at +x.
#include "standin/kit/dress.h"
#include "standin/soldiers/kit/hand.h"
#include "standin/soldiers/kit/rig.h"

namespace standin {

class Figure {
public:
    explicit Figure(float slender = 0);  // 0 a strong man to 1 a slim woman
    // Joints of the left side.
    Vec3 hip{0.093f, 0.925f, 0.000f}, knee{0.098f, 0.500f, 0.014f}, ankle{0.104f, 0.092f, -0.026f},
        toe{0.112f, 0.030f, 0.110f};
    Vec3 shoulder{0.178f, 1.440f, -0.016f}, elbow, wrist;
    Vec3 down_the_arm;  // the direction of both its parts at rest
    Vec3 head{0, 1.590f, 0.006f}, neck{0, 1.510f, -0.014f};
    static constexpr float kUpperArm = 0.285f, kForearm = 0.262f;

    const std::vector<BoneAt>& bones() const { return bones_; }
    size_t bone(std::string_view name) const;

    // What holds a point of the clothes, of the vest and so on.
    enum class Follow {
        shirt,
        trousers,
        vest,
        neck,
        boot,
        glove,  // bend with the body
        head,
        hips,
        knee,
        thigh,
        elbow  // stiff
    };
    void hold(Follow follow, Vec3 p, Holds& holds) const;

    // --- shapes of the bare body, a little generous
    Field torso() const;
    Field skull() const;
    Field left_leg(float more = 0) const;
    Field left_arm(float more = 0) const;
    Transform left_hand() const;  // from the space of Hand

private:
    float slender_;
    std::vector<BoneAt> bones_;
};

class BodyBuilder {
public:
    explicit BodyBuilder(float slender = 0) : figure(slender) {}
    const Figure figure;
    int finish(Finish finish);
    // both: the solid is the left one of a pair.
    void add(Figure::Follow follow, const Field& shape, int finish, float cell, size_t triangles,
             bool both = false, float detail = 1, const Field& relief = {});
    Model build(const std::string& name, int image);

private:
    std::vector<Part> parts_;
    std::vector<Finish> finishes_;
};

}  // namespace standin
