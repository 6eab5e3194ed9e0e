// The sounds that the game computes, to be heard and seen, each at several places round the listener.
#include "tools/gallery/sounds.h"

#include "engine/base/printf_text.h"
#include "game/core/input_setup.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/sound/fire_sound.h"
#include "game/core/sound/sfx.h"
#include "game/core/sound/zona_sons.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/ui.h"
#include "game/shared/bodies.h"
#include "game/shared/screens.h"
#include "game/weapons/hit_effects.h"
#include "tools/gallery/gallery.h"

namespace gallery {

using namespace game;

// Fixed entries come first, then the knife sounds and the gun shots are appended by the two loops.
// The names end up as button labels and in the line over the waveform.
std::vector<NamedSound> sounds_made_in_code() {
    std::vector<NamedSound> all{{"hover", GameInputSounds::hover_tone()},
                                {"click", GameInputSounds::click_tone()},
                                {"tick", CombatSounds::tick_sound()},
                                {"killmark", CombatSounds::killmark_sound(false)},
                                {"killmark_head", CombatSounds::killmark_sound(true)},
                                {"boom", CombatSounds::boom_sound()},
                                {"crack", Sfx::crack()},
                                {"ear_ring", Sfx::ear_ring()},
                                {"heartbeat", Sfx::heartbeat()},
                                {"engine_carga", Sfx::engine("carga")},
                                {"engine_drop", Sfx::engine("drop")},
                                {"chute_open", Sfx::chute_open()},
                                {"chute_flutter", Sfx::chute_flutter()},
                                {"splash", Sfx::splash()},
                                {"choque", zona_sons::choque()},
                                {"respiracao", zona_sons::respiracao()},
                                {"fire", fire_sound()},
                                {"step", HitEffects::step_sound()}};
    for (const char* kind : {"swing", "flesh", "wall"})
        all.push_back({std::string("knife_") + kind, HitEffects::knife_sound(kind)});
    // A weapon without a magazine gets no entry. The id is copied into a std::string to be joined
    // to the prefix, so the id "x" gives "shot_x".
    for (const WeaponDef& gun : WeaponData::DEFS)
        if (gun.mag > 0) all.push_back({"shot_" + std::string(gun.id), HitEffects::shot_sound(gun.id)});
    return all;
}

namespace {

// The listener looks along -z; a wall stands at the left.
struct Place {
    const char* name;
    // In metres, in the world. The listener's camera stands at (0, 1.7, 0), so a negative z is in
    // front and a negative x is at the left.
    Vec3 at;
};
const Place kPlaces[] = {{"À frente", {0, 1.6f, -4}},
                         {"À direita", {4, 1.6f, 0}},
                         {"Atrás", {0, 1.6f, 4}},
                         {"Atrás da parede", {-4, 1.6f, 0}},
                         {"Longe", {0, 1.6f, -40}}};

// Keeps one chosen sound and one chosen place. A button changes one of the two and calls play(),
// which uses both, so either can be varied while the other stays.
class SoundPage : public Control {
public:
    void enter() override {
        fill_parent();
        screen_.open();
        float k = ui()->menu_scale();
        add<Panel>(Box{.fill = {0.03f, 0.035f, 0.045f, 1}}).fill_parent();
        ScrollArea& area = add<ScrollArea>();
        area.place({0, 40 * k}, {0, 30 * k}, {0, 440 * k}, {1, -30 * k});
        Column& list = area.add<Column>(6 * k);
        list.grows_x = true;
        // The lambda copies the entry, sound pointer included, because the list is a temporary
        // that is gone once the loop ends. These labels are identifiers, hence translated is off,
        // while the place buttons below keep the default.
        for (const NamedSound& it : sounds_made_in_code())
            UI::button(
                list, it.name, [this, it] { sound_ = it, play(); }, 20)
                .translated = false;

        Row& places = add<Row>(8 * k);
        places.place({0, 490 * k}, {0, 30 * k}, {1, -40 * k}, {0, 80 * k});
        // Pressing a place before a sound is chosen just stores the place: play() returns early on
        // the null sound.
        for (const Place& place : kPlaces)
            UI::button(
                places, place.name, [this, place] { place_ = place.at, play(); }, 18);
        UI::button(
            places, "Parar", [this] { stop(); }, 18);

        Canvas& canvas = add<Canvas>([this](Painter& p, Vec2 size) { draw(p, size); });
        canvas.place({0, 490 * k}, {0, 110 * k}, {1, -40 * k}, {1, -30 * k});
        // The buttons above reach the canvas through this pointer when they are pressed, so it can
        // be set after them. stop() and play() use it unchecked and rely on enter() having run.
        canvas_ = &canvas;
        place_ = kPlaces[0].at;
    }
    // Repaints while a player is there, so that the playhead moves. Otherwise the picture changes
    // when stop() or play() asks for it.
    void animate(float) override {
        if (player_) canvas_->repaint();
    }

private:
    void stop() {
        if (player_) player_->stop();
        canvas_->repaint();
    }
    // Stops the previous player first, so that the new choice is heard in its place. This happens
    // even if no sound is chosen yet.
    void play() {
        stop();
        if (!sound_.sound) return;
        Sfx::play_at(&game().root(), place_, sound_.sound);
        // The new player is picked up as the root's last child, so this line must directly follow
        // play_at(). The unchecked cast holds as long as play_at() appends a SoundPlayer3D there.
        player_ = static_cast<SoundPlayer3D*>(game().root().children().back());
        canvas_->repaint();
    }
    // Draws the waveform with one bar for each pixel column, from the lowest to the highest sample
    // in that column, then the caption and the playhead.
    void draw(Painter& p, Vec2 size) const {
        p.rect({0, 0, size.x, size.y}, {1, 1, 1, 0.04f});
        if (!sound_.sound) return;
        const Sound& sound = *sound_.sound;
        size_t count = sound.samples.size();
        int columns = int(size.x), peak = 0;
        for (int x = 0; x < columns; ++x) {
            // Column x covers the samples from count * x / columns up to the start of the next
            // column: with 1000 samples on 400 columns, column 1 takes samples 2 to 4. If there
            // are fewer samples than columns the two bounds can coincide, so the end is moved on
            // by one. Without that, minmax_element would get an empty range and its result could
            // not be dereferenced.
            auto begin = sound.samples.begin() + ptrdiff_t(count * size_t(x) / size_t(columns));
            auto end = sound.samples.begin() + ptrdiff_t(std::max(count * size_t(x + 1) / size_t(columns),
                                                                  count * size_t(x) / size_t(columns) + 1));
            auto [low, high] = std::minmax_element(begin, end);
            // Widened to int before abs, since 32768, the magnitude of the lowest 16-bit value,
            // does not fit into 16 bits.
            peak = std::max({peak, std::abs(int(*low)), std::abs(int(*high))});
            // Dividing by 65536 maps the 16-bit range onto the canvas height, with zero in the
            // middle and y growing downward: a sample of 16384 lands at 0.25 of the height. The
            // bar is at least one pixel high, so silence still shows as a line.
            float top = size.y * (0.5f - float(*high) / 65536),
                  bottom = size.y * (0.5f - float(*low) / 65536);
            p.rect({float(x), top, 1, std::max(bottom - top, 1.0f)}, UI::BRASA);
        }
        std::string where = player_ ? player_->bus.empty() ? "  bus principal" : "  bus " + player_->bus : "";
        // 327.67 is a hundredth of 32767, so a peak of 32767 prints as 100 %.
        p.text({12, 28},
               printf_text("%s   %.2f s   %d/s   pico %.0f%%%s%s", sound_.name, sound.seconds(), sound.rate,
                           peak / 327.67, sound.loop ? "   repete" : "", where),
               {.size = 18, .color = {1, 1, 1, 0.9f}});
        if (!player_ || player_->voices().empty()) return;
        // The position is in seconds, and fmod wraps it for a sound that repeats: 2.5 s into a
        // sound of 2 s gives 1.25, hence a quarter of the width.
        double share = std::fmod(player_->voices()[0].position / double(sound.seconds()), 1.0);
        p.rect({float(share) * size.x, 0, 2, size.y}, {1, 1, 1, 0.8f});
    }

    OpenScreen screen_{Screen::main_menu};
    // Its sound is null until the first button is pressed; play() and draw() both check for that.
    NamedSound sound_;
    Vec3 place_{0};
    Ref<SoundPlayer3D> player_;
    Canvas* canvas_ = nullptr;
};

GALLERY("sounds", "The sounds made in code, round the listener and behind a wall") {
    look_from(root, {0, 1.7f, 0}, {0, 1.7f, -1});
    auto wall = make<StaticBody>();
    // Spans x from -2.1 to -1.9, z from -3 to 3 and y from 0 to 3, so the straight line from the
    // listener to the place at x = -4 goes through it. It is a body without a mesh.
    wall->add_shape(box_shape({0.2f, 3, 6}), {Mat3(1), {-2, 1.5f, 0}});
    root.add(std::move(wall));
    root.add<Layer>(1).add<SoundPage>();
}

}  // namespace
}  // namespace gallery
