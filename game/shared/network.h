#pragma once
// The connection to the other machines. It outlives matches; offline there are no peers, and this machine owns
// everything. replication.h has what a match asks of it; what happens in a match it hears by events.h.
#include <string>
#include <string_view>

#include "game/shared/match_options.h"
#include "game/shared/seam.h"

namespace game {

class Network : public Seam<Network, Lasts::game> {
public:
    virtual ~Network() = default;
    virtual bool is_online() const { return false; }
    virtual bool is_host() const { return false; }
    bool is_client() const { return is_online() && !is_host(); }
    virtual int my_id() const { return 1; }           // 1 is the host
    virtual bool dedicated() const { return false; }  // this process serves and does not play
    // Whether this machine decides what happens to that body.
    virtual bool owns(const Object&) const { return true; }

    // --- the room ------------------------------------------------------------------------------------------
    std::string my_name;
    MatchSettings match_settings;
    virtual int room_size() const { return 1; }  // number of people
    virtual bool can_rematch() const { return false; }
    virtual void rematch() {}
    virtual void leave() {}
    // The map is built, and this number stands for it. A machine whose number differs from the host's cannot play
    // (world_fingerprint.h).
    virtual void world_built(int64_t /*fingerprint*/) {}

    // --- how the line is -----------------------------------------------------------------------------------
    virtual int ping_ms() const { return -1; }  // -1: unknown
    virtual bool reconnecting() const { return false; }
    virtual int retry_seconds() const { return 0; }  // [s] until the next try
    virtual std::string next_host_name() const { return {}; }
    virtual bool follows_host() const { return false; }  // this machine goes on first if the host is lost
};

}  // namespace game
