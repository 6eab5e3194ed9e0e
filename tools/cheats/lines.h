#pragma once
// Those who play no match, but take the places or the memory of a server by many lines. These are real ones, from this
// machine to itself.

namespace game::cheats {

bool holds_against_lines();
int be_crowd(const char* kind, int port);  // in a process of its own: "silent" or "filling"

}  // namespace game::cheats
