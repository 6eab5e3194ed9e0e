/*
 * Gives the tests of text, JSON, config and binary coding one record to send there and back, with
 * values chosen to show a loss of kind, precision or range.
 */
#pragma once
// A value with one of each kind, for all that writes and reads values.
#include "engine/files/value.h"

inline engine::Value one_of_each() {
    using namespace engine;
    Record inner;
    inner["k"] = 87;
    // Whole and text keys live side by side in one record.
    inner[7] = "seven";
    inner["odd \"name\""] = List{};
    Record all;
    all["none"] = Value();
    all["flag"] = true;
    // This is -(2^53 + 1), which a double cannot hold, so a detour through one would change it.
    all["whole"] = int64_t{-9007199254740993};
    // Must stay a real and not come back as the whole number 1.
    all["real"] = 1.0;
    all["third"] = 1.0 / 3;
    all["far"] = kInfinity;
    all["text"] = "Faça \"já\"\n\\ \t[x]=1;";
    all["pair"] = IVec2(-3, 4);
    all["v2"] = Vec2(0.1f, -2);
    all["v3"] = Vec3(0.1f, 1e-9f, 3e20f);
    all["turn"] = Quat(0.5f, 0.1f, 0.2f, 0.3f);
    all["place"] = Transform{from_euler({1, 2, 3}), {4, 5, 6}};
    all["tint"] = Color{1.5f, 0, 0.25f, 1};
    all["list"] = List{1, 1.0, "1", inner, List{List{}}};
    all["bytes"] = Bytes{std::byte{0}, std::byte{255}};
    all["floats"] = std::vector<float>{0.1f, 2};
    all["wholes"] = std::vector<int32_t>{INT32_MIN, INT32_MAX};
    all["points"] = std::vector<Vec3>{{1, 2, 3}, {0.1f, 0.2f, 0.3f}};
    all["colors"] = std::vector<Color>{{0, 0.5f, 1, 0.1f}};
    return all;
}
