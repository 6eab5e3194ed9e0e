#pragma once
// Makes slow things of a match while it loads: guns are put together, files are read by workers.
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct WeaponDef;

struct GunJob {  // one look of a gun
    const WeaponDef* def = nullptr;
    float length = 0;  // [m]
    std::string optic = {}, skin = {};
    std::string_view weapon = {};
    void run() const;  // costs nothing if the gun has been made before
};

// Every look of these weapons that a match is likely to show.
std::vector<GunJob> gun_jobs(std::span<const std::string_view> weapons);
// The same with the paint jobs that bots use, which are chosen once a run.
std::vector<GunJob> bot_skin_jobs();
const std::vector<std::string_view>& bot_skins();
// All of these at once, with the optics and the things that can be picked up.
void warm_guns(std::span<const std::string_view> weapons);
void warm_pickups();

// Reads ahead what the content of a match needs, while its map is built: "br", "tdm", "galpao", "deserto", ...
void load_ahead(std::string_view content);
void read_ahead(std::string path);                    // one file more, also on phones
bool all_ahead_loaded(std::string_view folder = {});  // of that folder, or all
void load_ahead_end();

}  // namespace game
