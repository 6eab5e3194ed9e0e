#pragma once
// The transport and the supply plane, built in code, and the parachute. A plane only turns its propellers: its owner
// moves it. Nose toward -z, the right wing toward +x, metres.
#include <span>
#include <string_view>
#include <vector>

#include "engine/scene/drawable.h"
#include "engine/scene/light.h"

namespace game {
using namespace engine;

class Aircraft : public Placed {
public:
    static std::unique_ptr<Aircraft> make(std::string_view kind);  // "drop", or any other for the transport

    static MaterialPtr paint(Color color, float roughness = 0.55f, float metallic = 0.35f);
    static MaterialPtr glass();

    // --- shapes --------------------------------------------------------------------------------------------
    struct Section {  // a ring round the length: half its width and height, the height of its middle
        float z, a, b, c;
        float e = 2;  // 2 is round, more is squarer
    };
    struct Arc {
        int segments = 24;
        float from = 0, to = 2 * kPi;  // [rad] from the right side upward
        float growth = 1;              // glass and stripes lie just over the skin
    };
    static Surface loft(std::span<const Section> sections, const Arc& arc);
    struct Edge {
        Vec3 at;  // of the leading edge
        float chord, thickness;
    };
    static Surface wing(const Edge& root, const Edge& tip, Vec3 up = kUp, Vec3 along = {0, 0, 1});

    // --- parachutes ----------------------------------------------------------------------------------------
    static constexpr float CHUTE_CORDS_RANGE = 70;  // [m]
    static std::unique_ptr<Placed> parachute();
    static void inflate(Placed& parachute, float seconds = 0.75f);

    void frame(float dt) override;

private:
    void build_transport();
    void build_supply_plane();
    struct Engine {
        Vec3 at;  // where its housing begins
        float length, radius;
        int blades;
        float propeller;  // [m] from its middle to the tips
    };
    void _engine(const Engine& it, const MaterialPtr& body, const MaterialPtr& dark);
    PointLight& _light(Vec3 at, Color color);
    MeshObject& _mesh(Surface shape, const MaterialPtr& look, Placed* on = nullptr);

    std::vector<Placed*> _props;
};

}  // namespace game
