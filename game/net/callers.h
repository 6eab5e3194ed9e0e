#pragma once
// How often each address comes to a server. Honest players come once, and again when their line falls.
#include <map>
#include <string>

namespace game {

class Callers {
public:
    // False: it has come more often in a minute, and has to wait for some seconds. That is not counted.
    bool may_come(const std::string& address, double often, double now);  // times a minute, [s]

private:
    struct Calls {
        double number = 0, often = 0, at = 0;  // less those that the time since allows; [s] when last
        double left(double now) const;
    };
    std::map<std::string, Calls> calls_;
};

}  // namespace game
