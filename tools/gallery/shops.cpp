// The screens on which a player buys and sorts belongings, with a shop that gives for the asking.
#include "engine/ui/controls.h"
#include "game/core/input_setup.h"
#include "game/hud/bomb_buy_menu.h"
#include "game/hud/buy_menu.h"
#include "game/hud/chat_box.h"
#include "game/hud/hud.h"
#include "game/hud/inventory_menu.h"
#include "game/hud/tdm_buy_menu.h"
#include "game/loot/ground_items.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace game;

// Sells straight into the player's weapon slots. The menus are handed only the player, so this
// shop has to announce itself with make_current() when it enters the scene. It keeps a reference
// to the player, who must outlive it.
class OpenShop : public Object, public Shop {
public:
    explicit OpenShop(Player& player) : player_(player) { money = 4300; }
    void enter() override { Shop::make_current(); }
    bool near_own_base() const override { return true; }
    // Money is taken only after the price check, and a purse that matches the price exactly is
    // enough. With 4300, a gun at 2700 leaves 1600, and a second one is refused with nothing
    // deducted.
    bool buy_weapon(std::string_view id) override {
        const int price = WeaponData::get_def(id).price;
        if (money < price) return false;
        money -= price;
        player_.weapon->give_weapon(id);
        return true;
    }
    // Costs nothing; the answer is whatever add_grenade reports.
    bool buy_grenade(std::string_view kind) override { return player_.weapon->add_grenade(kind); }
    // Falls back to slot 1 without looking whether a gun is there, so callers must test the slot
    // themselves.
    int accessory_slot() const override { return player_.weapon->slots[0] ? 0 : 1; }
    // The gun is tested first because the slot may be empty and the later terms read through it.
    // An optic that is already mounted is refused.
    bool can_buy_optic(std::string_view id) const override {
        const auto& gun = player_.weapon->slots[size_t(accessory_slot())];
        return gun && WeaponData::optic_fits(gun->id, id) && gun->optic != id;
    }
    bool buy_optic(std::string_view id) override {
        if (!can_buy_optic(id)) return false;
        player_.weapon->attach_optic(id, accessory_slot());
        return true;
    }

private:
    Player& player_;
};

// Gives the scenes below their common start. The weapon comes before its optic, which is attached
// by slot, and the shop comes last since it needs the player. The physical ground is 1 m thick and
// sunk by half of that, so its top is at y 0.
Player& soldier(engine::Placed& root) {
    gallery::sunshine(root);
    gallery::floor(root, 30);
    StaticBody& ground = root.add<StaticBody>();
    ground.add_shape(box_shape({60, 1, 60}));
    ground.set_position({0, -0.5f, 0});
    Player& me = root.add<Player>();
    me.weapon->give_weapon("ak47");
    me.weapon->attach_optic("2x", 0);
    me.armor = 80;
    root.add<OpenShop>(me);
    return me;
}

}  // namespace

GALLERY("shop_zone", "The shop of zone control") {
    Player& me = soldier(root);
    root.add<Layer>(1).add<BuyMenu>(me).open();
}
GALLERY("shop_bomb", "The shop of bomb rounds") {
    Player& me = soldier(root);
    root.add<Layer>(1).add<BombBuyMenu>(me).open();
}
GALLERY("shop_duel", "The free weapons of a deathmatch") {
    Player& me = soldier(root);
    root.add<Layer>(1).add<TdmBuyMenu>(me).open();
}
GALLERY("backpack", "The backpack screen") {
    Player& me = soldier(root);
    Inventory& bag = me.weapon->inv;
    for (std::string_view id : {"optic_4x", "mag_fuzil", "bandage", "plate", "smoke", "seringa"})
        bag.add(id, 2);
    bag.add("ammo_fuzil", 150);
    root.add<Layer>(1).add<InventoryMenu>(me).open();
}
GALLERY("chat", "Lines of an online match, and the one being typed") {
    Player& me = soldier(root);
    Layer& screen = root.add<Layer>(1);
    screen.add<Hud>(me);
    Canvas& hud = screen.add<Canvas>();
    hud.fill_parent();
    ChatBox& chat = screen.add<ChatBox>(me);
    // The chat is drawn through this canvas, so the canvas has to be repainted whenever the chat
    // changes. The captured reference holds as long as both live in the same layer.
    hud.painting = [&chat](Painter& p, Vec2 size) { chat.draw(HudPaint(p, size)); };
    chat.add_line("Ana Luísa", "Alguém no telhado da igreja?");
    chat.add_line("Você", "Vou pela esquerda", true);
    chat.add_line("Trovão", "Cuidado com a AWM, ele acerta de muito longe e já derrubou dois de nós");
    // Opening waits a tenth of a second, after the scene is set up; the repaint then brings the
    // open line into the picture.
    after(chat, 0.1f, [&chat, &hud] {
        chat.open();
        hud.repaint();
    });
}
GALLERY("dropped", "All that a backpack can drop, on the ground") {
    gallery::look_from(root, {0, 2.2f, 3.2f}, {0, 0, 0.2f}, 55);
    gallery::sunshine(root);
    gallery::floor(root, 12);
    StaticBody& ground = root.add<StaticBody>();
    ground.add_shape(box_shape({12, 1, 12}));
    ground.set_position({0, -0.5f, 0});
    // Gives the items an owner in the scene; as a local variable they would be gone when this
    // setup ends.
    struct Heap : Object {
        GroundItems items;
    };
    GroundItems& items = root.add<Heap>().items;
    int i = 0;
    for (const ItemInfo& it : Inventory::ITEMS) {
        // Nine to a row, half a metre apart, from x -2 to 2. Item 10 falls in column 1 of row 1: x
        // -1.5, z 0.
        const float x = -2 + 0.5f * float(i % 9), z = -1 + float(i / 9);
        items.spawn(root, {x, 0.1f, z}, from_inv(it.id, 1));
        ++i;
    }
}
