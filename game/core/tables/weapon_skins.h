#pragma once
// The paint jobs of guns: the values that the material program "skin_arma" takes.
#include <span>
#include <string_view>

#include "game/core/tables/weapon_data.h"

namespace game {

// How a skin looks on one gun model for which there are mask images.
struct RealSkin {
    std::string_view model;  // the weapon's mesh
    int padrao = 14;         // pattern; 15 is driven by mascara_skin
    Color c1, c2, c3, c4{0, 0, 0};
    float rough = 0.5f;
    std::string_view mascara_skin = {};  // image that says where each colour goes; the next ones need it
    Vec3 canal{0};                       // weights of its channels
    int estilo = 0;
    float desgaste = 0;                // wear, 0 to 1
    Vec3 cortes{0.42f, 0.53f, 0.74f};  // thresholds between the bands of colour
    Vec3 escala{5.5f, 8, 8};           // of the blotches
    float riscos = 0;                  // scratches
    Color riscado_cor{0.2f, 0.13f, 0.08f};
    float grade = 0;                // grid overlay
    std::string_view mascara = {};  // image that says where the model has bare metal to paint
};

struct SkinDef {
    std::string_view id, name;
    int pattern = 0;
    Color c1, c2, c3;
    float metal = 0, rough = 0.5f;
    Color glow{0, 0, 0}, glow2{0, 0, 0};
    float glow_energy = 0;
    float flow = 0;      // speed of the glow; above 0 the skin counts as animated
    bool heat = false;   // in first person the barrel glows as it fires
    bool react = false;  // in first person the glow follows the kill streak
    bool rank = false;   // earned by rank: bots never use it
    std::span<const RealSkin> real = {};

    const RealSkin* real_on(std::string_view model) const {
        for (const RealSkin& r : real) {
            if (r.model == model) return &r;
        }
        return nullptr;
    }
    float vein_width() const { return rank ? 0.02f : 0.035f; }
};

}  // namespace game
