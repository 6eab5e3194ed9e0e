// Models of whole buildings: stretched over blocks, and standing behind the arena.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/bomb/bomb_arena.h"

namespace game {
namespace {

// Picks a catalogue model whose walls suit a block, and lays models into the world as stretched
// shells. _fit_building scores the table's models against width and depth and returns a Fit with
// id, quarter turn, flip and height; an empty id means that none suits. _put_building turns a Fit
// and a size into entries of b.shells. skyline skips the scoring and hands _put_building a Fit of
// its own for the rows outside the arena. _building_used carries over from one fitting to the
// next, so the order in which blocks are fitted changes the outcome.
struct BuildingModel {
    std::string_view id;
    double inset;  // [m] by which roof edges and balconies stand out from its walls on every side
    float gain;    // brightens its tint
    enum { old_town, works } quarter;
};
// Each candidate that reaches the score draws from rng, so adding or moving a row changes the
// buildings of existing maps.
constexpr BuildingModel BUILDING_MODELS[] = {
    {"ind_p_v1", 0, 1.6f, BuildingModel::old_town},    {"ind_p_v2o3", 0.79, 1.15f, BuildingModel::old_town},
    {"ind_p_v3", 0.16, 1.1f, BuildingModel::old_town}, {"ind_p_v4", 0.63, 1, BuildingModel::works},
    {"ind_p_v5", 0, 1.1f, BuildingModel::works},       {"ind_p_v6", 0, 1, BuildingModel::old_town},
    {"ind_p_v7", 0.77, 1, BuildingModel::old_town},    {"ind_p_p1", 0, 1, BuildingModel::old_town},
    {"ind_p_p2", 0, 1, BuildingModel::old_town},       {"ind_p_p3", 0, 1, BuildingModel::old_town},
    {"ind_p_i1", 0, 1, BuildingModel::works},          {"ind_p_i2", 0, 1, BuildingModel::works},
    {"ind_p_i3", 0, 1, BuildingModel::works},
};
constexpr std::string_view kWall = "ind_p_muro";  // stands end to end along blocks that are longer
constexpr double BUILDING_THIN = 3.5;             // [m]
// e^1.05 is about 2.86, so one side may be stretched up to that many times as much as the other.
constexpr double BUILDING_MAX_STRETCH = 1.05;     // of the logarithm of two proportions
constexpr double kLeastScale = 0.85;              // doors lower than that are no doors
// Five earlier uses alone add 0.22 * 5 = 1.1 to a score, so a model drops out after its fifth
// block.
constexpr double kWorstFit = 1.1;                 // beyond it the block gets a front of its own

constexpr std::string_view kFar[] = {"ind_p_v6", "ind_p_v5",     "ind_p_v7",    "ind_p_v2",
                                     "ind_p_v4", "ind_p_tijolo", "predio_ghost"};
constexpr std::string_view kTall[] = {"ind_tanque_grande", "ind_tanque", "ind_poste",
                                      "ind_tubulacao",     "ind_tubos",  "ind_poste"};

}  // namespace

BombArena::Fit BombArena::_fit_building(double width, double depth, Rng& rng) {
    if (std::min(width, depth) < BUILDING_THIN) {
        // The empty Fit tells the caller that no model suits. Walls are not counted in
        // _building_used, so they may repeat freely.
        if (!has_model_(kWall) || !old_town()) return {};  // factories have walls of their own
        return {kWall, depth > width, false, rng.real(6.2, 7.6)};
    }
    Fit best;
    double least = kWorstFit;
    for (const BuildingModel& model : BUILDING_MODELS) {
        if (!has_model_(model.id) || (model.quarter == BuildingModel::old_town) != old_town()) continue;
        const Vec3 own = b.prop_box(model.id).size();
        const double x = own.x - 2 * model.inset, z = own.z - 2 * model.inset;
        // A box without extent would put zero or a negative number into the divisions and the
        // logarithm below.
        if (std::min({x, z, double(own.y)}) <= 0) continue;
        for (const bool turned : {false, true}) {
            const double mx = turned ? z : x, mz = turned ? x : z;
            // Zero when both sides grow alike, and the same for too wide as for too deep. For a
            // block of 12 by 8 and walls of 6 by 8 it is log 2 = 0.69 as it stands, but turned it
            // is log 1.125 = 0.12, so the turned one wins.
            const double stretch = std::abs(exact::log(width / mx / (depth / mz)));
            if (stretch > BUILDING_MAX_STRETCH) continue;
            // The geometric mean of both side scales; the height follows it, so that doors and
            // storeys keep believable proportions.
            const double scale = std::sqrt(width * depth / (mx * mz));
            if (scale < kLeastScale) continue;
            // Lower is better: distortion weighs most, then size, then earlier uses, and up to
            // 0.15 of chance separates near equals.
            const double score = stretch + 0.4 * std::abs(exact::log(scale)) +
                                 0.22 * _building_used[model.id] + 0.15 * rng.real();
            if (score >= least) continue;
            least = score;
            best = {model.id, turned, false, own.y * scale};
        }
    }
    if (best.id.empty()) return best;
    ++_building_used[best.id];
    best.flipped = rng.real() < 0.5;
    return best;
}

// `size` is that of its walls in the world.
void BombArena::_put_building(const Fit& fit, Vec3 center, Vec3 size, Color tint, bool shadow) {
    // Ids outside the table, such as kWall, keep an inset of 0 and the tint as given.
    double inset = 0;
    for (const BuildingModel& model : BUILDING_MODELS)
        if (model.id == fit.id) inset = model.inset, tint = tint.scaled(model.gain);
    const Vec3 own = b.prop_box(fit.id).size();
    const double x = own.x - 2 * inset, z = own.z - 2 * inset;
    if (std::min({x, z, double(own.y)}) <= 0) return;
    // From here on size is along the model's own axes, which the quarter turn brings back to those
    // of the world.
    if (fit.turned) std::swap(size.x, size.z);
    const double yaw = (fit.turned ? kPi / 2 : 0) + (fit.flipped ? kPi : 0);
    const Mat3 turn = from_yaw(float(yaw));
    // A run of 20 m with a model of 6 m gives lround(3.33) = 3 pieces, each stretched to 6.67 m.
    const int pieces = fit.id == kWall ? std::max(1, int(std::lround(size.x / x))) : 1;
    size.x /= float(pieces);
    for (int i = 0; i < pieces; ++i) {
        // Centres the row: three pieces stand at -1, 0 and 1 times their length.
        const float along = size.x * (float(i) - float(pieces - 1) / 2);
        // A shell is sized with its eaves, so the wall size grows by own / walls: with 10 m over
        // all and 9 m of walls, a block of 18 m needs a shell of 20 m.
        b.shells.push_back({std::string(fit.id),
                            {turn, center + turn * Vec3(along, 0, 0)},
                            Vec3(size.x * own.x / x, size.y, size.z * own.z / z),
                            tint,
                            shadow});
    }
}

void BombArena::skyline() {
    Rng rng = generator(211);
    const double hw = l.W * l.cell / 2, hh = l.H * l.cell / 2;
    const Color tint = old_town() ? Color{1, 0.93f, 0.8f} : Color{};
    for (int side = 0; side < 4; ++side) {
        const bool along_x = side < 2;
        const double sign = side % 2 ? 1 : -1;
        const double run = along_x ? hw : hh, out = along_x ? hh : hw;
        auto place = [&](double along, double away) {
            return along_x ? Vec3(along, 0, sign * away) : Vec3(sign * away, 0, along);
        };
        bool first = side == 1;
        // t is the near edge of the next building and has no step in the loop head, so each path
        // through the body must advance it.
        for (double t = -(run + 10); t < run + 10;) {
            std::string_view id = draw_from(kFar, rng);
            double k = 1.3;
            // One fixed building opens the row on the +z side. It keeps k at 1.3 and draws no
            // number for it.
            if (first)
                id = "predio_comercial_novo";
            else
                k = rng.real(1.15, 1.5);
            first = false;
            const Vec3 own = b.prop_box(id).size();
            if (std::min({own.x, own.y, own.z}) <= 0 || !has_model_(id)) {
                t += 12;  // its place stays empty
                continue;
            }
            const double along = (along_x ? own.x : own.z) * k, depth = (along_x ? own.z : own.x) * k;
            // Half the depth is added so that the gap of 4 to 12 m lies before the front, not
            // before the middle.
            const double offset = out + rng.real(4, 12) + depth / 2;
            const bool flipped = rng.real() < 0.5;
            const Vec3 size = own * float(k);
            _put_building({id, false, flipped, 0}, place(t + along / 2, offset), size, tint, false);
            const double middle = t + along / 2;
            t += along + rng.real(2, 7);
            if (rng.real() >= 0.6) continue;
            // All three draws come before the test for the model, so a missing one leaves the rest
            // of the skyline as it was.
            const std::string_view tall = draw_from(kTall, rng);
            const double further = offset + depth / 2 + rng.real(4, 12);
            const double grown = rng.real(1, 1.3);
            if (has_model_(tall))
                _put_building({tall}, place(middle, further), b.prop_box(tall).size() * float(grown), tint,
                              false);
        }
    }
}

}  // namespace game
