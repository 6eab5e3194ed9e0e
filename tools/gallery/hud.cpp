// The HUD's panels with made-up values: no match is needed to look at them.
#include "engine/ui/controls.h"
#include "game/content/item_icon.h"
#include "game/core/inventory.h"
#include "game/hud/combat_feedback.h"
#include "game/hud/compass.h"
#include "game/hud/loading_view.h"
#include "game/hud/net_status.h"
#include "game/hud/training_panel.h"
#include "game/hud/vehicle_panel.h"
#include "game/hud/weapon_panel.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace game;

VitalsView some_vitals() {
    VitalsView it;
    it.health = 62, it.armor = 120, it.state_name = "Correndo", it.speed = 5.2f;
    it.since_hit = 0.4f, it.hit_bearing = 1.9f;
    return it;
}

WeaponView some_weapon() {
    WeaponView it;
    it.name = "AK-47", it.ammo = 7, it.magazine = 30, it.reserve = 90;
    it.automatic = it.can_be_automatic = true;
    it.other = {2, "Pistola", 12, 12};
    it.gadgets = {{"frag", "4", 2, false},
                  {"smoke", "4", 0, false},
                  {"faca", "3", 1, false},
                  {"bandage", "5", 3, true},
                  {"plate", "X", 2, false}};
    return it;
}

Canvas& page(engine::Placed& root, std::function<void(Painter&, Vec2)> painting) {
    gallery::look_from(root, {3, 2.6f, 4.5f}, {0, 0.5f, 0});
    gallery::sunshine(root);
    gallery::floor(root, 8);
    Canvas& canvas = root.add<Layer>(1).add<Canvas>(std::move(painting));
    canvas.fill_parent();
    return canvas;
}

}  // namespace

GALLERY("hud", "The fighter's panels") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        TrainingPanel training;
        training.vitals = some_vitals(), training.kills = 12, training.headshots = 5;
        draw_crosshair(hud, {.spread = 0.02f}, {0.2f, true, false});
        draw_weapon_panel(hud, some_weapon(), 1);
        CombatFeedback::draw_damage_direction(hud, training.vitals);
        draw_compass(hud, {.heading = 38, .objective = true, .bearing = 90}, 1);
        draw_net_status(hud, training.vitals, {.online = true, .ping = 42});
        KillMedal medal{0.9f, MedalKind::cabeca, 3, "Soldado 12", true, "AK-47", 48.2f};
        draw_kill_mark(hud, medal);
        training.draw(hud);
    });
}
GALLERY("hud_scope", "The closed scope of the strongest optic, half way through a held breath") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        const AimView aim{.ads = 1,
                          .scoped = true,
                          .optic_zoom = 8,
                          .adjustable = true,
                          .uses_breath = true,
                          .holding_breath = true,
                          .breath = 0.5f};
        draw_scope(hud, aim);
        draw_crosshair(hud, aim, {});
    });
}
GALLERY("hud_scope4", "The scope of the 4x optic") {
    page(root, [](Painter& p, Vec2 size) {
        draw_scope(HudPaint(p, size), {.ads = 1, .scoped = true, .optic_zoom = 4});
    });
}
GALLERY("hud_medals", "Every medal and every item") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        for (int i = 0; i < 4; ++i) {
            const Vec2 aside((float(i) - 1.5f) * 0.23f * size.x, 0);
            p.push_transform(aside);
            draw_medal(hud, {0.9f, MedalKind(i), i + 1, "Soldado", i == 1, i == 2 ? "Faca" : "M4A1", 20},
                       {size.x / 2, 0.215f * size.y});
            p.pop();
        }
        Rect cell{40, 0.6f * size.y, 64, 64};
        for (const ItemInfo& item : Inventory::ITEMS) {
            p.rect(cell, black(0.5f));
            ItemIcon::draw_icon(p, item.id, cell.grown(-6), item.color);
            cell.x += 72;
            if (cell.x > size.x - 80) cell.x = 40, cell.y += 72;
        }
    });
}
GALLERY("hud_danger", "What a soldier in trouble sees, at the wheel of a burning car") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        VitalsView vitals = some_vitals();
        vitals.health = 18, vitals.has_revida = vitals.downed = true, vitals.downed_wait = 13;
        CombatFeedback feedback;
        feedback.armor_break_left = 0.35f;
        feedback.draw_low_health(hud, vitals);
        draw_plaxens(hud, 3);
        draw_vehicle(hud, {true, 86, "Sedan", 0.2f, true});
        draw_healing(hud, {true, false, 0.6f, 30});
        feedback.draw_armor_break(hud);
        draw_net_status(hud, vitals,
                        {.online = true, .reconnecting = true, .retry_seconds = 12, .next_host = "Ana"});
    });
}
GALLERY("hud_underwater", "Diving, with little breath left") {
    page(root, [](Painter& p, Vec2 size) {
        VitalsView vitals;
        vitals.underwater = vitals.swimming = true, vitals.oxygen = 2;
        draw_underwater(HudPaint(p, size), vitals);
    });
}
GALLERY("hud_loading", "A mode prepares its map") {
    page(root, [](Painter& p, Vec2 size) {
        draw_loading(HudPaint(p, size), {.title = "ZONA DE CONTROLE",
                                         .tip = "Segure {M|map_big} para ver o mapa grande no Battle Royale.",
                                         .clock = 1.1});
    });
}
