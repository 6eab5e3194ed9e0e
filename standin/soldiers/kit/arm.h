#pragma once
// Builds a pair of first-person arms from solids. One arm is modelled as a left one with the wrist at the
// origin (see soldier_hand.h), its forearm along -y and the elbow half bent; the other is its mirror image.
#include "standin/kit/dress.h"
#include "standin/soldiers/kit/hand.h"

namespace standin {

class ArmBuilder {
public:
    explicit ArmBuilder(const HandStyle& hand = {});
    const Hand& hand() const { return hand_; }

    static constexpr float kForearm = 0.255f, kUpperArm = 0.285f;  // metres; 0.54 in all
    Vec3 elbow() const { return {0, -kForearm, 0}; }
    Vec3 up_the_arm() const { return up_; }  // from the elbow to the shoulder
    Vec3 shoulder() const { return elbow() + up_ * kUpperArm; }
    // Turns round the sleeve, and metres up it from the wrist. Turn 0 is the side of the thumb, a quarter the
    // back.
    Vec2 on_sleeve(Vec3 p) const;
    static constexpr float kGirth = 0.28f;  // metres round the sleeve, for patterns

    // back_of_hand, forearm and watch don't bend; a watch is worn on the left side only.
    enum class Follow { hand, back_of_hand, sleeve, forearm, watch };
    int finish(Finish finish);
    // relief: the same shape with its finest folds, which go into the normal image.
    void add(Follow follow, const Field& shape, int finish, float cell, size_t triangles = 0,
             float detail = 1, const Field& relief = {});
    void add(Follow follow, const Solid& solid, int finish, float detail = 1);
    Model build(const std::string& name);

private:
    Hand hand_;
    Vec3 up_;
    std::vector<Part> parts_, worn_left_;
    std::vector<Finish> finishes_;
};

}  // namespace standin
