#pragma once
// Slow things of a match are made while it loads: guns are put together, files are read by workers.
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct WeaponDef;

struct GunJob {  // one variant of a gun
    const WeaponDef* def = nullptr;
    float length = 0;  // [m]
    std::string optic = {}, skin = {};
    std::string_view weapon = {};
    void run() const;  // costs nothing where it has been made before
};

// Every look of these weapons that a match is likely to show.
std::vector<GunJob> gun_jobs(std::span<const std::string_view> weapons);
// The same with the paint jobs that bots wear. They are drawn once a run.
std::vector<GunJob> bot_skin_jobs();
const std::vector<std::string_view>& bot_skins();
// All of that at once, with the optics and what lies about to be picked up.
void warm_guns(std::span<const std::string_view> weapons);
void warm_pickups();

// What a match's content needs is read ahead while its map is built: "br", "tdm", "galpao", "deserto", ...
void load_ahead(std::string_view content);
void read_ahead(std::string path);                    // one file more, on phones too
bool all_ahead_loaded(std::string_view folder = {});  // of that folder, or all
void load_ahead_end();

}  // namespace game
