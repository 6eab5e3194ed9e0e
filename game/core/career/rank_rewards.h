#pragma once
// What the ranks of the career unlock. An item is owned as soon as its rank is reached. Kind and id together name
// it, since "general" is a skin, an outfit, a paint, a tracer and a knife.
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "game/core/tables/catalogue.h"

namespace engine {
class Emitter;
}

namespace game {
using namespace engine;

struct RankItem {
    int rank;
    std::string_view kind;  // arma, roupa, carro, operador, tiro, faca or granada
    std::string_view id, name;
};

struct TracerLook {
    std::string_view id;
    Color color, flash;
    float thick = 1;     // times 0.012 m
    bool burst = false;  // sparks where it ends
};

struct KnifeLook {
    std::string_view id;
    Color sparks;
    Color flame{0, 0, 0, 0};  // while it is inspected; transparent: none
};

struct TrailLook {
    std::string_view id;
    Color color;
    int amount = 0;  // sparks
};

class RankRewards {
public:
    static constexpr std::string_view INSIGNIA = "Insignia da patente";  // for ranks that unlock nothing
    static const std::span<const RankItem> LIST;
    static const Catalogue<TracerLook> TIROS;  // bots pick by position
    static const Catalogue<KnifeLook> FACAS;
    static const Catalogue<TrailLook> GRANADAS;

    static const RankItem* _entry(std::string_view kind, std::string_view id);
    static bool is_rank_item(std::string_view kind, std::string_view id) { return _entry(kind, id); }
    static bool reached(std::string_view kind, std::string_view id);
    static std::vector<std::string_view> unlocked(std::string_view kind);
    static std::string_view name_of(std::string_view kind, std::string_view id);
    static std::string text_of(int rank);
    static std::vector<std::string_view> rank_skins();  // operators that bots never wear

    // Glowing sparks that rise and cool: seconds, metres, m/s, m/s². Not yet placed, not yet emitting.
    static std::unique_ptr<Emitter> plaxens(Color color, int amount, float life, float size, float speed,
                                            float gravity = -2);
};

}  // namespace game
