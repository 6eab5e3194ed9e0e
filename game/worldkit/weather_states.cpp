/*
 * Holds the fixed tables of weathers and place tones, finds rows by key and blends two looks field
 * by field. A match draws its first weather by weight from weather_states() and its next one from
 * that row's list of keys; both are then looked up through weather_state(). The tables last as
 * long as the program, so references, spans and keys taken from them stay valid.
 */
#include "game/worldkit/weather_states.h"

#include <algorithm>

#include "engine/base/fields.h"

namespace game {
namespace {

// What may follow a weather, each entry with the same chance. The keys must match those in kStates
// exactly: a misspelt one would quietly turn into "sol" when looked up.
constexpr std::string_view kAfterSun[] = {"nublado", "neblina"}, kAfterClouds[] = {"chuva", "sol", "neve"},
                           kAfterMist[] = {"sol", "nublado"}, kClouds[] = {"nublado"},
                           kDawn[] = {"amanhecer"}, kNight[] = {"noite"};
constexpr float kHigh = BuiltMap::SUN_ELEVATION;

// The sun: energy, colour, shadow, height. The sky: energy, disc, overcast, mist, night, stars. The air: ambient,
// exposure, fog. What falls: wet, snow, rain, flakes, wind. The grade: warmth, saturation, contrast, darks, lights.
constexpr WeatherState kStates[] = {
    {"sol",
     "Ensolarado",
     {{3.4f, {1, 0.95f, 0.87f}, 1, kHigh},
      {1, 1},
      {1.45f, 0.85f, 0.8f, {0.72f, 0.8f, 0.9f}},
      {0, 0, 0, 0, 0.15f}},
     {0.3f, 1.1f, 1.08f, {0, 0.012f, 0.025f}, {1.04f, 1, 0.93f}},
     34,
     kAfterSun},
    {"tarde",
     "Fim de tarde",
     {{2.3f, {1, 0.7f, 0.45f}, 0.95f, 13},
      {0.9f, 1, 0.15f, 0.1f},
      {0.95f, 0.95f, 1.3f, {0.82f, 0.66f, 0.52f}},
      {0, 0, 0, 0, 0.2f}},
     {0.7f, 1.15f, 1.1f, {0.03f, 0.01f, 0.035f}, {1.08f, 0.97f, 0.84f}},
     12},
    {"nublado",
     "Nublado",
     {{0.5f, {0.86f, 0.9f, 0.98f}, 0.6f, kHigh},
      {1, 0, 1},
      {1.3f, 1, 1.6f, {0.68f, 0.7f, 0.74f}},
      {0, 0, 0, 0, 0.45f}},
     {-0.05f, 0.9f, 1.03f, {0.005f, 0.01f, 0.015f}, {0.99f, 1, 1.01f}},
     16,
     kAfterClouds},
    {"chuva",
     "Chuva",
     {{0.15f, {0.75f, 0.8f, 0.9f}, 0.3f, kHigh},
      {0.55f, 0, 1},
      {1.2f, 1.15f, 2.8f, {0.45f, 0.48f, 0.52f}},
      {1, 0, 1, 0, 1}},
     {-0.35f, 0.78f, 1.06f, {0, 0.015f, 0.03f}, {0.95f, 0.99f, 1.04f}},
     16,
     kClouds},
    {"neblina",
     "Neblina",
     {{1, {1, 0.93f, 0.82f}, 0.5f, kHigh},
      {1, 0.2f, 0, 1},
      {1.3f, 0.92f, 7.5f, {0.8f, 0.8f, 0.8f}},
      {0.3f, 0, 0, 0, 0.05f}},
     {0, 0.85f, 0.96f, {0.02f, 0.02f, 0.02f}, {1, 1, 1}},
     11,
     kAfterMist},
    {"neve",
     "Neve",
     {{0.6f, {0.9f, 0.93f, 1}, 0.55f, kHigh},
      {1.15f, 0, 1},
      {1.35f, 0.88f, 2.2f, {0.82f, 0.85f, 0.9f}},
      {0, 1, 0, 1, 0.35f}},
     {-0.25f, 0.85f, 1.05f, {0, 0.01f, 0.03f}, {0.98f, 1, 1.04f}},
     11,
     kClouds},
    {"noite",
     "Madrugada",
     {{0.85f, {0.74f, 0.74f, 1}, 0.85f, 26},
      {0.95f, 1, 0.1f, 0.1f, 0.75f, 0.65f},
      {0.34f, 1.05f, 1.4f, {0.2f, 0.2f, 0.3f}},
      {0, 0, 0, 0, 0.15f}},
     {-0.2f, 0.88f, 1.04f, {0.012f, 0.012f, 0.035f}, {0.98f, 1, 1.05f}},
     0,
     kDawn},
    {"noite_chuva",
     "Noite chuvosa",
     {{0.12f, {0.5f, 0.58f, 0.8f}, 0.3f, 40},
      {1, 0, 1, 0, 1},
      {0.1f, 1, 3, {0.03f, 0.035f, 0.045f}},
      {1, 0, 1, 0, 1}},
     {-0.5f, 0.7f, 1.08f, {0, 0.01f, 0.025f}, {0.94f, 1, 1.06f}},
     0,
     kNight},
    {"noite_nevoa",
     "Noite com nevoa",
     {{0.18f, {0.6f, 0.68f, 0.9f}, 0.5f, 40},
      {1, 0.35f, 0, 1, 1, 0.3f},
      {0.12f, 1, 8, {0.05f, 0.055f, 0.07f}},
      {0.3f, 0, 0, 0, 0.05f}},
     {-0.4f, 0.72f, 1.02f, {0.005f, 0.01f, 0.02f}, {0.96f, 1, 1.04f}},
     0,
     kNight},
    {"amanhecer",
     "Amanhecer",
     {{1.7f, {1, 0.62f, 0.36f}, 0.9f, 7},
      {0.85f, 1, 0.25f, 0.35f, 0.3f},
      {0.45f, 1, 2, {0.62f, 0.48f, 0.42f}},
      {0.15f, 0, 0, 0, 0.1f}},
     {0.55f, 1.1f, 1.06f, {0.03f, 0.01f, 0.04f}, {1.06f, 0.97f, 0.88f}}},
};

// In the order warmth, saturation, contrast, green. The first three are added to the grade; green
// scales its middle gain, so 0.03 means 3 % more.
constexpr std::pair<std::string_view, PlaceTone> kTones[] = {
    {"favela", {0.35f, 0.1f, 0.03f, 0}},
    {"londres", {-0.4f, -0.1f, 0.02f, 0}},
    {"destruida", {-0.05f, -0.25f, 0.06f, 0}},
    {"cemiterio", {-0.25f, -0.22f, 0.03f, 0.01f}},
    {"praia", {0.2f, 0.14f, 0, 0}},
    {"castelo", {-0.1f, -0.08f, 0.04f, 0}},
    {"deserto", {0.35f, 0.05f, 0.03f, 0}},
    {"industrial", {-0.15f, -0.1f, 0.04f, 0.03f}},
    {"galpao", {0.1f, -0.1f, 0.04f, 0}},
};

// These two end the recursion below and must stand before it. A colour is mixed whole, not taken
// apart into its fields.
float mixed(float a, float b, float t) { return lerp(a, b, t); }
Color mixed(Color a, Color b, float t) { return lerp(a, b, t); }

template <class T>
T mixed(const T& a, const T& b, float t) {
    // Opens both structs into their fields and mixes them in pairs; a nested struct such as Sun
    // comes back here. T is filled by position, so fields_of must give the fields in the order of
    // their declaration.
    return std::apply(
        [&](const auto&... of_a) {
            return std::apply([&](const auto&... of_b) { return T{mixed(of_a, of_b, t)...}; }, fields_of(b));
        },
        fields_of(a));
}

}  // namespace

// t = 0 gives a and 1 gives b. It is used as it comes, so a soft start and end are up to the
// caller.
WeatherLook blend(const WeatherLook& a, const WeatherLook& b, float t) { return mixed(a, b, t); }

// The order counts: draw_course() takes off one weight after another until it falls below zero.
// The weights add up to 100, so a draw of 40 leaves 6 after "sol" and ends at "tarde". A weight of
// 0 can't be drawn, and a new order or weight changes what a seed gives.
std::span<const WeatherState> weather_states() { return kStates; }

const WeatherState& weather_state(std::string_view key) {
    auto found = std::ranges::find(kStates, key, &WeatherState::key);
    // The first row serves for unknown keys, so "sol" has to stay on top.
    return found == std::end(kStates) ? kStates[0] : *found;
}

PlaceTone place_tone(std::string_view kind) {
    auto found = std::ranges::find(kTones, kind, &std::pair<std::string_view, PlaceTone>::first);
    // An unknown kind changes no colours, just like an empty one.
    return found == std::end(kTones) ? PlaceTone{} : found->second;
}

}  // namespace game
