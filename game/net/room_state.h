#pragma once
#include <string>

#include "engine/net/net.h"

namespace game {
using namespace engine;

// The state of a server's room, sent to each of its people once a second.
struct RoomState {
    static constexpr Message message{"_room_state", Sender::host, Delivery::ordered};
    std::string estado;  // "espera", "contagem", "jogando", "fim"
    int segundos = 0;    // until the match starts, or until the next one can
    int jogadores = 0;
    std::string modo;         // the id of a row in matches.h
    int tempo = 0;            // [s] that the match has run
    bool na_partida = false;  // the receiver plays in that match
    void fields(Fields& f) {
        f(estado, 20);
        f(segundos, 0, 3600);
        f(jogadores, 0, 100);
        f(modo, 20);
        f(tempo, 0, 360000);
        f(na_partida);
    }
};

}  // namespace game
