#pragma once
// What can be opened: chests, and the crates that come down on parachutes. The mode decides what falls out of one.
#include <string>

#include "engine/physics/physics.h"
#include "game/shared/things.h"

namespace game {

struct ChestRecord {  // all that another machine needs to make the same chest
    Vec3 pos{0};
    float yaw = 0;
    std::string kind = "padrao";  // "raro", "medica", "municao"; "drop" is a crate from the air
    bool premium = false, is_open = false;
    float ground_y = 0;  // where a crate lands; it is in the air as long as it is above that
    bool operator==(const ChestRecord&) const = default;
};

class ChestBody : public StaticBody, public Thing {
public:
    std::string kind = "padrao";  // as in the record; set with `premium` before the chest enters
    bool premium = false;
    bool is_open = false;
    Signal<ChestBody&> opened;                              // announced each time that it is opened
    virtual void open() { is_open = true, opened(*this); }  // a crate that still falls opens as it lands
    virtual void reset() { is_open = false; }               // closed again, and full
    virtual bool falling() const { return false; }
    virtual ChestRecord record() const {
        return {world_position(), rotation().y, kind, premium, is_open, world_position().y};
    }
};

}  // namespace game
