#pragma once
// The state of a running match, as the host sends it to each machine that has loaded the map.
#include "engine/net/net.h"
#include "game/core/tables/weapon_data.h"
#include "game/net/sent_item.h"
#include "game/shared/chest.h"

namespace game {
using namespace engine;

inline constexpr double kFarthest = 10000;   // [m] from the middle of the map; nothing is farther away
inline constexpr float kPresses = 15;        // a second: nobody presses a key more often
inline constexpr int kMostThings = 1 << 20;  // numbers of items, chests and boxes stay below

struct WorldData {
    static constexpr Message message{"_init_client", Sender::host};
    static constexpr size_t MOST_LOOT = 5000;  // the rest is sent ahead (LootAhead)

    static constexpr size_t MOST_DOORS = 5000;

    struct Soldier {  // a bot of the host
        std::string name;
        int team = 0, weapon = 0;
        void fields(Fields& f) {
            f(name, 100);
            f(team, -1, 200);
            f(weapon, 0, int(WeaponData::DEFS.size()) - 1);
        }
    };
    struct Score {
        int who = 0, kills = 0, deaths = 0;
        void fields(Fields& f) {
            f(who, INT32_MIN, INT32_MAX);
            f(kills, 0, 100000);
            f(deaths, 0, 100000);
        }
    };
    struct Box {  // of ammunition
        int id = 0;
        Vec3 pos{0};
        bool dropped = false;
        void fields(Fields& f) {
            f(id, 1, kMostThings);
            f(pos, kFarthest);
            f(dropped);
        }
    };

    struct Item {
        int id = 0;
        SentItem item;
        Vec3 pos{0};
        void fields(Fields& f) {
            f(id, 1, kMostThings);
            f(item);
            f(pos, kFarthest);
        }
    };
    struct Chest {
        int id = 0;
        ChestRecord record;
        void fields(Fields& f) {
            f(id, 1, kMostThings);
            f(record.pos, kFarthest);
            f(record.yaw, 7);
            f(record.kind, 16);
            f(record.premium);
            f(record.is_open);
            f(record.ground_y, kFarthest);
        }
    };
    struct Door {  // that is open
        Vec3 hinge{0}, from{0};
        void fields(Fields& f) {
            f(hinge, kFarthest);
            f(from, kFarthest);
        }
    };
    struct Flight {  // where a transport plane begins, and its direction
        Vec3 start{0}, dir{0}, end{0};
        void fields(Fields& f) {
            f(start, kFarthest);
            f(dir, 1.1);
            f(end, kFarthest);
        }
    };
    struct Vehicle {       // its number is its place in the list
        std::string kind;  // empty: it is gone
        Transform place;
        Color paint{-1, 0, 0};
        int owner = kHost, driver = 0;
        bool alive = true;
        float health = 0;
        void fields(Fields& f) {
            f(kind, 16);
            f(place, kFarthest);
            f(paint);
            f(owner, kHost, INT32_MAX);
            f(driver, INT32_MIN, INT32_MAX);
            f(alive);
            f(health, 1000);
        }
    };

    int64_t seed = 0;  // of the match
    std::vector<Soldier> bots = {};
    std::vector<Score> scores = {};
    std::vector<int> away = {};     // people who have a seat but are not there, or had one
    float time = 0, time_left = 0;  // [s]
    std::vector<Box> boxes = {};
    std::vector<Item> loot = {};
    std::vector<Chest> chests = {};
    std::vector<Door> doors = {};
    std::vector<Vehicle> vehicles = {};
    std::vector<Flight> planes = {};
    int my_plane = 0;
    float plane_travel = 0;  // [m]
    Vec3 loot_zone{0};
    float loot_zone_r = 0;  // [m]; 0: there is none

    void fields(Fields& f) {
        f(seed, 0, UINT32_MAX);
        f(bots, 100);
        f(scores, 200);
        f(away, 200, kHost, INT32_MAX);
        f(time, 1e6);
        f(time_left, 1e6);
        f(boxes, 500);
        f(loot, MOST_LOOT);
        f(chests, 2000);
        f(doors, MOST_DOORS);
        f(vehicles, 200);
        f(planes, 4);
        f(my_plane, 0, 3);
        f(plane_travel, kFarthest);
        f(loot_zone, kFarthest);
        f(loot_zone_r, kFarthest);
    }
};

struct LootAhead {  // items that do not fit into the WorldData after it
    static constexpr Message message{"_init_loot", Sender::host};
    int64_t seed = 0;     // of the match
    bool begins = false;  // forget the items sent ahead of an earlier table
    std::vector<WorldData::Item> loot;
    void fields(Fields& f) {
        f(seed, 0, UINT32_MAX);
        f(begins);
        f(loot, WorldData::MOST_LOOT);
    }
};

}  // namespace game
