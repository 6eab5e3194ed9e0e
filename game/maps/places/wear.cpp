/*
 * Strews patches, skids and stains over a rectangle of pavement. wear() steps through a grid of
 * spots, shifts each by chance and lets one drawn number choose the marks for it. The three
 * drawing functions share one Rng, so an extra draw in one of them changes the marks that follow.
 * Their marks lie one, two and three times kOver above the pavement, which keeps overlapping kinds
 * from flickering.
 */
#include "game/maps/places/wear.h"

#include "engine/base/exact.h"

namespace game {
namespace {

constexpr double kOver = 0.012;  // [m] over the pavement, or it would flicker

// In concrete with tar, between stones with concrete.
void mend(MapBuilder& b, const PavedField& field, Vec3 at, Rng& rng) {
    const bool tar = field.pattern == Pattern::CONCRETE;
    const double wide = rng.real(1.6, 4.5);
    const double deep = rng.real(1.2, 3.2);
    const Color color = (tar ? MapBuilder::ASPHALT : MapBuilder::CONCRETE).lightened(float(rng.real(0, 0.3)));
    b.plane(at, Vec2(wide, deep), color, 0, field.lift + kOver, tar ? Pattern::ASPHALT : Pattern::CONCRETE);
}

// Two wheels went round a bend, in short straight pieces, and stayed on the pavement.
void skid(MapBuilder& b, const PavedField& field, Vec3 at, Rng& rng) {
    constexpr double kPiece = 1.5, kTrack = 0.75, kTyre = 0.24, kReach = 1.2;  // [m]
    const Color rubber = MapBuilder::ASPHALT.lightened(0.35f);
    const double begin = rng.real() * kTurn;
    const double bend = rng.real(-0.12, 0.12);
    const int pieces = rng.whole(4, 9);
    double yaw = begin;
    for (int i = 0; i < pieces; ++i, yaw += bend) {
        const Vec3 ahead(exact::sin(yaw), 0, exact::cos(yaw)), aside(ahead.z, 0, -ahead.x);
        at += ahead * float(kPiece);
        const Vec3 off = glm::abs(at - field.middle);
        // The far corner of a wheel mark lies 0.87 m aside and 0.78 m ahead of the middle of its
        // piece, 1.17 m in all, so a reach of 1.2 m keeps the track on the pavement at any yaw.
        if (off.x > field.size.x / 2 - kReach || off.z > field.size.y / 2 - kReach) return;
        for (double wheel : {-kTrack, kTrack})
            b.plane(at + aside * float(wheel), Vec2(kTyre, kPiece * 1.04), rubber, yaw,
                    field.lift + 2 * kOver, Pattern::ASPHALT);
    }
}

void drip(MapBuilder& b, const PavedField& field, Vec3 at, Rng& rng) {
    constexpr int kStain = 2;  // of the wall atlas
    const double yaw = rng.real() * kTurn;
    const double wide = rng.real(0.5, 1.3);
    const double deep = rng.real(0.4, 0.9);
    const Vec3 right(exact::cos(yaw), 0, exact::sin(yaw)), up(-right.z, 0, right.x);
    const Vec3 there = at + Vec3(0, field.lift + 3 * kOver, 0);
    b.decals.push_back({there, right * float(wide), -up * float(deep), kUp, kStain});
}

}  // namespace

void wear(MapBuilder& b, const PavedField& field) {
    constexpr double kEvery = 10, kRim = 5;  // [m]
    // Middle (10, 0, -20) and width 40 give the seed 70 + 2620 + 40 = 2730. Without abs a negative
    // sum could not be converted to uint64_t.
    Rng rng(uint64_t(std::abs(field.middle.x) * 7 + std::abs(field.middle.z) * 131 + field.size.x));
    // A width of 40 m gives x = -15, -5 and 5; a side of 10 m or less gets no marks.
    for (double x = kRim - field.size.x / 2; x < field.size.x / 2 - kRim; x += kEvery)
        for (double z = kRim - field.size.y / 2; z < field.size.y / 2 - kRim; z += kEvery) {
            const double east = rng.real(0, 6);
            const double south = rng.real(0, 6);
            const Vec3 at = field.middle + Vec3(std::min(x + east, field.size.x / 2 - kRim), 0,
                                                std::min(z + south, field.size.y / 2 - kRim));
            // The ranges overlap: 0.3 gives a patch and a skid, 0.55 a skid and a stain, 0.95
            // nothing.
            const double kind = rng.real();
            if (kind < 0.36) mend(b, field, at, rng);
            if (kind > 0.25 && kind < 0.6) skid(b, field, at, rng);
            if (kind > 0.5 && kind < 0.9) drip(b, field, at, rng);
        }
}

}  // namespace game
