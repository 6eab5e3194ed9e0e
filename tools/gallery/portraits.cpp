// The pictures of guns that HUD and menus show.
#include "engine/ui/control.h"
#include "game/content/weapon_portrait.h"
#include "game/core/tables/weapon_data.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using game::WeaponData, game::WeaponPortrait;

struct Shelf : Control {
    // Paints anew on every frame, because a portrait that get_tex() doesn't have yet can then
    // appear as soon as it is there.
    void animate(float) override { repaint(); }
    void paint(Painter& p) override {
        const char* looks[][3] = {{"ak47", "holo", "tigre"},   {"m4a1", "4x", "selva"},
                                  {"awm", "", "dragao"},       {"mp5", "1x", "neon"},
                                  {"magnum", "", "cavaleiro"}, {"scar", "2x", "samurai"}};
        int i = 0;
        auto show = [&](std::string_view weapon, std::string_view optic, std::string_view skin) {
            // Five to a row: for i = 7 the column is 2 and the row 1, which gives x = 520 and y =
            // 135.
            Rect at{20.0f + 250 * float(i % 5), 20.0f + 115 * float(i / 5), 240, 105};
            p.rect(at, {0.05f, 0.06f, 0.07f, 0.55f});
            // Without a picture the panel and its caption are still drawn, so a gun that lacks one
            // can be told by name.
            if (TexturePtr picture = WeaponPortrait::get_tex(weapon, optic, skin))
                p.picture(picture, {at.x + 5, at.y + 5, 230, 86}, {}, Painter::Fit::fitted);
            p.text({at.x + 6, at.y + 100},
                   std::string(weapon) + " " + std::string(optic) + " " + std::string(skin), 12,
                   {1, 1, 1, 0.8f});
            ++i;
        };
        for (const auto& def : WeaponData::DEFS)
            if (!def.melee && !def.grenade) show(def.id, "", "");
        // The counter i runs on from the loop above, so the dressed guns follow the plain ones
        // without a gap.
        for (const auto& look : looks) show(look[0], look[1], look[2]);
    }
};

}  // namespace

GALLERY("portraits", "Guns as the HUD shows them: --after 3") {
    look_from(root, {0, 1.6f, 5}, {0, 1.3f, 0}, 55);
    sunshine(root);
    floor(root, 60);
    Layer& layer = root.add<Layer>(1);
    layer.fill_parent();
    layer.add<Shelf>().fill_parent();
}
