// The lighthouse, with a ladder up to its gallery, and the keeper's house.
#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr Vec3 FAROL_POS{-748, 0, 754};
constexpr double FAROL_H = 30, kBase = 1.2, kGallery = 4.2;  // [m]
constexpr Color kWhite{0.93f, 0.93f, 0.9f}, kRed{0.72f, 0.18f, 0.14f}, kIron{0.2f, 0.2f, 0.22f};

void tower(const Site& s) {
    constexpr int kBands = 6;
    constexpr double kBand = (FAROL_H - kBase) / kBands;
    s.cylinder(Vec3(0), kGallery, kBase, {0.55f, 0.53f, 0.5f}, 20, P::STONE);
    for (int i = 0; i < kBands; ++i)
        s.places._solid_cone(s(Vec3(0, kBase + kBand * (i + 0.5), 0)), 3.6 - (i + 1) / 6.0, 3.6 - i / 6.0,
                             kBand, i % 2 ? kRed : kWhite, Vec3(0), P::PAINT, 20);
    s.footprint(-6, -6, 6, 6);

    // It stands clear of the gallery's edge, or nobody would get past that.
    constexpr double kLadder = kGallery + 0.1;
    s.ladder(Vec3(0, 0, kLadder), FAROL_H + 0.5);
    for (double y = 4; y < FAROL_H; y += 5)
        for (double x : {-0.25, 0.25})
            s.seen(Vec3(x, y, kLadder - 0.9), {0.06f, 0.06f, 1.8f}, kIron, P::METAL);
}

void gallery(const Site& top) {
    top.cylinder(Vec3(0), kGallery, 0.4, {0.25f, 0.25f, 0.27f}, 20, P::METAL);
    for (int i = 0; i < 12; ++i) {
        if (i == 3) continue;  // where the ladder arrives
        const double angle = kTurn * i / 12;
        top.seen(Vec3(4 * exact::cos(angle), 0.9, 4 * exact::sin(angle)), {0.08f, 1, 2.1f}, kIron, P::METAL,
                 Vec3(0, -angle, 0));
    }
    top.cylinder({0, 0.4f, 0}, 1.9, 3, {0.75f, 0.85f, 0.9f}, 16, P::PLAIN);
    top.places._solid_cone(top({0, 4, 0}), 0.3, 2.2, 1.6, kRed, Vec3(0), P::PAINT);
    top.lamp({0, 2, 0}, "farol");
    top.chest({-2.6f, 0.45f, -2.6f}, 0, true);
    top.chest({2.6f, 0.45f, -2.6f}, kTurn / 2, true);
}

}  // namespace

void Places::farol(Vec3, double) {
    const Site s = Site(*this, FAROL_POS).on(0, 0);
    tower(s);
    gallery(s.within({0, FAROL_H, 0}));
    s.chest({5, 0.1f, -3});
    const SiteHouse keeper = s.on(20, -14, 0.4 * kTurn)
                                 .house(Vec3(0), {10, 6, 8}, kWhite, 0, P::PLASTER,
                                        {.pitched = true, .doors = 2, .roof_color = kRed.darkened(0.2f)});
    s.on(-6, -26, 0.4)
        .house(Vec3(0), {8, 3.4f, 6}, {0.6f, 0.6f, 0.58f}, 0, P::WOOD,
               {.pitched = true, .doors = 1, .sem_moveis = true})
        .stock(2, {"arma", "cura", "suporte"});
    struct Loot {
        double x, z;
        std::string_view kind;
    };
    for (const Loot& it : {Loot{8, 6, "cura"}, Loot{-7, 5, "suporte"}, Loot{12, -4, "arma"},
                           Loot{-10, -8, "suporte"}, Loot{30, -2, "arma"}, Loot{26, -24, "cura"}})
        s.on(it.x, it.z).loot({0, 0.14f, 0}, it.kind);
    keeper.in.sign("FAROL", {0, 8, 0});
}

}  // namespace game
