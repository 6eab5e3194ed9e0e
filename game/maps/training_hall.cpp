#include "game/maps/training_hall.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {
namespace {

using P = MapBuilder::P;
using Hall = TrainingHall;

constexpr Color kCeiling{0.26f, 0.27f, 0.29f}, kDivider{0.24f, 0.25f, 0.27f}, kLine{0.75f, 0.75f, 0.72f},
    kPaper{0.82f, 0.82f, 0.8f}, kRed{0.8f, 0.15f, 0.1f}, kLamp{0.95f, 0.95f, 0.9f};

void solid(MapBuilder& b, Vec3 center, Vec3 size, Color color, P pattern = P::CONCRETE) {
    b.box(center, size, color, Vec3(0), pattern);
}

void build_shell(MapBuilder& b) {
    solid(b, {0, -0.5f, -26.5f}, {86, 1, 81}, Hall::FLOOR_COLOR);
    solid(b, {0, 7.25f, -26.5f}, {45, 0.5f, 80}, kCeiling);
    solid(b, {-22.25f, 3.5f, -26.5f}, {0.5f, 7, 79}, Hall::WALL_COLOR);
    solid(b, {0, 3.5f, 13.25f}, {44, 7, 0.5f}, Hall::WALL_COLOR);
    // Round the doorway to the annex.
    solid(b, {22.25f, 3.5f, 10.25f}, {0.5f, 7, 5.5f}, Hall::WALL_COLOR);
    solid(b, {22.25f, 3.5f, -30.75f}, {0.5f, 7, 70.5f}, Hall::WALL_COLOR);
    solid(b, {22.25f, 5, 6}, {0.5f, 4, 3}, Hall::WALL_COLOR);
    // What stops the bullets.
    solid(b, {0, 3.5f, -66.5f}, {44, 7, 1}, MapBuilder::SAND);
    solid(b, {0, 0.6f, -65.2f}, {44, 1.2f, 1.6f}, MapBuilder::SAND.darkened(0.15f));
}

float spacing(int stands) { return std::min(40.0f / float(std::max(stands, 1)), 3.2f); }

void build_lobby(MapBuilder& b, int stands) {
    b.sign("ESTANDE DE TIRO", {0, 5.2f, 12.9f}, 1.2);
    solid(b, {0, 0.02f, -0.9f}, {44, 0.04f, 0.12f}, Hall::ACCENT, P::by_color);
    for (int i = 0; i < stands; ++i) {
        Vec3 at = Hall::stand(i, stands);
        solid(b, {at.x, 0.45f, at.z}, {spacing(stands) - 0.2f, 0.9f, 1.3f}, Hall::COUNTER, P::PLAIN);
    }
    b.sign("Encoste na arma para pegar  -  4: granada", {0, 3.6f, 12.9f}, 0.5);
}

void build_lanes(MapBuilder& b) {
    for (float x : Hall::LANE_XS) solid(b, {x, 0.5f, -2.2f}, {5.8f, 1, 0.6f}, Hall::COUNTER, P::PLAIN);
    for (float x : {-20, -12, -4, 4, 12, 20})
        solid(b, {x, 1.2f, -3.5f}, {0.14f, 2.4f, 3}, kDivider, P::PLAIN);
    for (int distance : Hall::DISTANCES) {
        float z = float(Hall::LINE_Z) - float(distance);
        solid(b, {0, 0.02f, z}, {44, 0.04f, 0.1f}, kLine, P::by_color);
        for (float x : {-21.4f, 21.4f}) b.sign(fmt::format("{} m", distance), {x, 2.6f, z}, 0.9);
    }
    constexpr const char* signs[] = {"PARADOS", "MOVENDO", "RECUO", "MOVENDO", "PARADOS"};
    for (int i = 0; i < 5; ++i) b.sign(signs[i], {Hall::LANE_XS[i], 3.3f, -2.5f}, 0.8);

    // A wall on which the bullets' marks show how a gun climbs.
    solid(b, {0, 2.4f, -17}, {6, 4.8f, 0.3f}, kPaper, P::by_color);
    solid(b, {0, 1.5f, -16.83f}, {0.05f, 0.5f, 0.02f}, kRed, P::by_color);
    solid(b, {0, 1.5f, -16.83f}, {0.5f, 0.05f, 0.02f}, kRed, P::by_color);
}

void build_obstacles(MapBuilder& b) {
    constexpr float z = -3;
    solid(b, {26, 0.6f, z}, {4, 1.2f, 0.25f}, MapBuilder::BRICK, P::BRICK);
    b.sign("MURO", {26, 0.6f, z + 0.2f}, 0.3);

    for (float x : {30.5f, 31.25f, 32.0f, 32.75f, 33.5f})
        solid(b, {x, 0.5f, z}, {0.1f, 1, 0.1f}, MapBuilder::WOOD, P::WOOD);
    for (float y : {0.45f, 0.9f}) solid(b, {32, y, z}, {3.4f, 0.1f, 0.08f}, MapBuilder::WOOD, P::WOOD);
    b.sign("CERCA", {32, 1.3f, z + 0.2f}, 0.3);

    solid(b, {37, 0.5f, z}, {3, 1, 0.3f}, Hall::WALL_COLOR);
    solid(b, {37, 2.8f, z}, {3, 1.2f, 0.3f}, Hall::WALL_COLOR);
    for (float x : {35.8f, 38.2f}) solid(b, {x, 1.6f, z}, {0.6f, 1.2f, 0.3f}, Hall::WALL_COLOR);
    b.sign("JANELA", {37, 2.6f, z + 0.2f}, 0.3);
}

void build_annex(MapBuilder& b) {
    solid(b, {31, 7.25f, -4.5f}, {19, 0.5f, 36}, kCeiling);
    solid(b, {40.25f, 3.5f, -4.5f}, {0.5f, 7, 35}, Hall::WALL_COLOR);
    for (float z : {13.25f, -22.25f}) solid(b, {31, 3.5f, z}, {18, 7, 0.5f}, Hall::WALL_COLOR);
    b.sign("CIRCUITO", {31, 5.2f, 12.9f}, 1.6);

    float x = 25;
    for (float height : {0.8f, 1.2f, 1.6f, 2.0f}) {
        solid(b, {x, height / 2, 6}, {3, height, 2}, MapBuilder::SAND);
        b.sign(fmt::format("{:.1f} m", height), {x, height / 2, 7.08f}, 0.3);
        x += 4;
    }
    build_obstacles(b);
    for (float z : {-11, -15, -19}) solid(b, {31, 1.5f, z}, {17, 0.3f, 0.3f}, MapBuilder::RED, P::by_color);
    b.sign("DESLIZE: corra + C", {31, 2.6f, -8.5f}, 0.8);
}

void hang_lamp(MapBuilder& b, float x, float z) {
    constexpr float height = 6.8f;
    constexpr float kBright = 5;  // brighter than anything that it lights, or it would look like paper
    b.glowing_box({x, height, z}, {2.4f, 0.08f, 0.3f},
                  {kLamp.r * kBright, kLamp.g * kBright, kLamp.b * kBright, 1});
    b.light({x, height - 0.3f, z}, kLamp, 2.6, 22, 0.8).shadows = true;
}

}  // namespace

Vec3 TrainingHall::stand(int number, int stands) {
    return {(float(number) - float(stands - 1) / 2) * spacing(stands), 0, 10.8f};
}

void TrainingHall::build(MapBuilder& b, int stands) {
    build_shell(b);
    build_lobby(b, stands);
    build_lanes(b);
    build_annex(b);
    for (float x : {-13, 0, 13})
        for (float z : {8, -6, -20, -34, -48, -60}) hang_lamp(b, x, z);
    for (float z : {6, -8, -18}) hang_lamp(b, 31, z);
}

}  // namespace game
