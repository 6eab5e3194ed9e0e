// The HUD's panels with made-up values: no match is needed to look at them.
#include "engine/ui/controls.h"
#include "game/content/item_icon.h"
#include "game/core/inventory.h"
#include "game/hud/combat_feedback.h"
#include "game/hud/hud_panels.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace game;

HudView some_view() {
    HudView view;
    view.vitals.health = 62, view.vitals.armor = 120, view.vitals.state_name = "Correndo",
    view.vitals.speed = 5.2f;
    view.vitals.heading = 38, view.vitals.since_hit = 0.4f, view.vitals.hit_bearing = 1.9f;
    view.weapon.name = "AK-47", view.weapon.ammo = 7, view.weapon.magazine = 30, view.weapon.reserve = 90;
    view.weapon.automatic = view.weapon.can_be_automatic = true, view.weapon.spread = 0.02f;
    view.weapon.other = {2, "Pistola", 12, 12};
    view.weapon.gadgets = {{"frag", "4", 2, false},
                           {"smoke", "4", 0, false},
                           {"faca", "3", 1, false},
                           {"bandage", "5", 3, true},
                           {"plate", "X", 2, false}};
    view.objective = {true, 90, {1, 0.85f, 0.3f, 1}};
    view.net.online = true, view.net.ping = 42;
    return view;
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
        HudView view = some_view();
        draw_crosshair(hud, view.weapon, {0.2f, true, false});
        draw_weapon_panel(hud, view.weapon, 1);
        CombatFeedback::draw_damage_direction(hud, view.vitals);
        draw_compass(hud, view.vitals.heading, view.objective, 1);
        draw_net_status(hud, view.vitals, view.net);
        KillMedal medal{0.9f, MedalKind::cabeca, 3, "Soldado 12", true, "AK-47", 48.2f};
        draw_kill_mark(hud, medal);
        draw_training(hud, view.vitals, 12, 5);
    });
}
GALLERY("hud_scope", "The closed scope of the strongest optic, half way through a held breath") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        HudView view = some_view();
        view.weapon.ads = 1, view.weapon.scoped = view.weapon.adjustable = true, view.weapon.optic_zoom = 8;
        view.weapon.uses_breath = view.weapon.holding_breath = true, view.weapon.breath = 0.5f;
        draw_scope(hud, view.weapon);
        draw_crosshair(hud, view.weapon, {});
    });
}
GALLERY("hud_scope4", "The scope of the 4x optic") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        HudView view = some_view();
        view.weapon.ads = 1, view.weapon.scoped = true, view.weapon.optic_zoom = 4;
        draw_scope(hud, view.weapon);
    });
}
GALLERY("hud_medals", "Every medal and every item") {
    page(root, [](Painter& p, Vec2 size) {
        HudPaint hud(p, size);
        for (int i = 0; i < 4; ++i) {
            p.push_transform({(float(i) - 1.5f) * 0.23f * size.x, 0});
            draw_kill_mark(hud, {0.9f, MedalKind(i), i + 1, "Soldado", i == 1, i == 2 ? "Faca" : "M4A1", 20});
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
        HudView view = some_view();
        view.vitals.health = 18, view.vitals.has_revida = true, view.vitals.downed = true,
        view.vitals.downed_wait = 13;
        CombatFeedback feedback;
        feedback.armor_break_left = 0.35f;
        feedback.draw_low_health(hud, view.vitals);
        draw_plaxens(hud, 3);
        draw_vehicle(hud, {true, 86, "Sedan", 0.2f, true});
        draw_healing(hud, {true, false, 0.6f, 30});
        feedback.draw_armor_break(hud);
        view.net.reconnecting = true, view.net.retry_seconds = 12, view.net.next_host = "Ana";
        draw_net_status(hud, view.vitals, view.net);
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
