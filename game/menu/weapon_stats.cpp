#include "game/menu/weapon_stats.h"

#include <algorithm>

#include "engine/ui/font.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

constexpr float kRow = 31, kBarFrom = 130, kBar = 220, kFigures = 400;  // design units

std::string whole(float value) { return std::to_string(int(std::lround(value))); }

}  // namespace

WeaponFigures::WeaponFigures(const WeaponDef& def) {
    const float chest = def.dmg.peito * float(def.pellets), head = def.dmg.cabeca * float(def.pellets);
    bars = {chest / 50,
            def.rpm / 1000,
            def.range_far / 100,
            1 - def.ads_spread / 0.06f,
            1 - def.recoil / 0.18f,
            (def.speed_mult - 0.75f) / 0.32f};
    for (float& bar : bars) bar = std::clamp(bar, 0.05f, 1.0f);
    cabeca = def.head_kill || head >= 900 ? "MATA" : whole(head);
    peito = whole(chest);
    pente = std::to_string(def.mag);
}

WeaponStats::WeaponStats(const MenuKit& kit, const WeaponDef& def) : kit_(kit), of_(def) {
    pointer = Pointer::ignored;
    min_size = {kit._u(540), kit._u(16 + 6 * kRow)};
}

void WeaponStats::paint(Painter& p) {
    const Font& font = Font::standard();
    const int px = kit_._fs(18);
    for (size_t i = 0; i < of_.bars.size(); ++i) {
        const float y = 16 + kRow * float(i), value = of_.bars[i];
        p.text({0, font.baseline(kit_._u(y), kit_._u(kRow), px)}, WeaponFigures::NAMES[i], px, white(0.72f));
        const Rect track = kit_.rect(kBarFrom, y + kRow / 2 - 3, kBar, 7);
        p.rect(track, white(0.13f));
        p.rect({track.x, track.y, std::round(track.w * value), track.h},
               value >= 0.5f ? MenuKit::VERDE_OK : MenuKit::ACCENT);
    }
    struct Figure {
        std::string_view caption;
        const std::string& value;
        Color color;
    };
    const Figure figures[] = {{"CABEÇA", of_.cabeca, {1, 0.8f, 0.35f}},
                              {"PEITO", of_.peito, white(1)},
                              {"PENTE", of_.pente, white(1)}};
    const int large = kit_._fs(40), small = kit_._fs(14);
    for (int i = 0; i < 3; ++i) {
        const Figure& it = figures[i];
        const float y = 16 + 2 * kRow * float(i);
        p.text({kit_._u(kFigures), font.baseline(kit_._u(y), kit_._u(40), large)}, it.value,
               {.size = large, .color = it.color, .bold = true});
        p.text({kit_._u(kFigures), font.baseline(kit_._u(y + 38), kit_._u(18), small)}, it.caption,
               {.size = small, .color = white(0.5f), .bold = true});
    }
}

}  // namespace game
