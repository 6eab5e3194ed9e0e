#include "game/loot/chest.h"

#include "engine/base/prof.h"
#include "engine/scene/graphics.h"
#include "game/content/outline.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/loot/chest_look.h"
#include "game/shared/luck.h"

namespace game {
namespace {

constexpr Color kGold{1, 0.74f, 0.12f};
constexpr float kFarRim = Chest::NEAR_RANGE + 10;  // [m] of premium chests

void enlist(std::vector<Chest*>& list, Chest& chest) {
    if (std::ranges::find(list, &chest) == list.end()) list.push_back(&chest);
}

const MaterialPtr& premium_glow() {
    static const MaterialPtr made = [] {
        auto it = std::make_shared<Material>();
        it->program = "premium_brilho";
        return it;
    }();
    return made;
}

}  // namespace

// --- who is near -------------------------------------------------------------------------------------------

class ChestWatch : public Object {
public:
    static constexpr size_t POR_QUADRO = 24;
    void frame(float) override {
        Chest::Lists& it = Chest::lists();
        const Camera* camera = Graphics::of_current().camera.get();
        if (!camera) return;
        constexpr float kReach = Chest::NEAR_RANGE + 8;
        const Vec3 eye = camera->world_position();
        for (size_t n = std::min(POR_QUADRO, it.all.size()); n > 0; --n) {
            it.cursor = (it.cursor + 1) % it.all.size();
            Chest& chest = *it.all[it.cursor];
            chest.set_near(glm::distance(eye, chest.world_position()) < kReach);
        }
    }
};

const std::vector<Chest*>& Chest::perto() { return lists().perto; }
const std::vector<Chest*>& Chest::premiums() { return lists().premiums; }
const std::vector<Chest*>& Chest::closed() { return lists().closed; }

std::vector<Chest*> Chest::closed_near(Vec3 point, float radius) {
    const Lists& it = lists();
    std::vector<Chest*> found;
    for (size_t i = 0; i < it.closed.size(); ++i)
        if (std::abs(it.places[i].x - point.x) <= radius && glm::distance(it.places[i], point) <= radius)
            found.push_back(it.closed[i]);
    return found;
}

void Chest::list_closed(Vec3 place) {
    Lists& it = lists();
    it.closed.push_back(this);
    it.places.push_back(place);
}

void Chest::join_closed() {
    Lists& it = lists();
    enlist(it.all, *this);
    list_closed(world_position());
    if (premium) enlist(it.premiums, *this);
    if (!it.watcher) it.watcher = &parent()->add<ChestWatch>();
}

void Chest::leave_closed() {
    Lists& it = lists();
    for (auto* list : {&it.all, &it.perto, &it.premiums}) std::erase(*list, this);
    const auto here = std::ranges::find(it.closed, this);
    if (here == it.closed.end()) return;
    it.places.erase(it.places.begin() + (here - it.closed.begin()));
    it.closed.erase(here);
}

void Chest::set_near(bool near) {
    if (near == near_ || is_open) return;
    near_ = near;
    set_frames(near);
    if (near)
        enlist(lists().perto, *this);
    else
        std::erase(lists().perto, this);
    for (Drawable* part : find_all<Drawable>()) part->change().shadow = near ? Shadow::on : Shadow::off;
    if (near) return add_rims();
    hum(false);
    clear_rims();
}

// --- its life ----------------------------------------------------------------------------------------------

ChestBody& Chest::place(Object& parent, const ChestRecord& record) {
    const bool from_air = record.kind == "drop";
    auto made = from_air ? make<SupplyDrop>() : make<Chest>();
    made->kind = record.kind;
    made->premium = record.premium;
    made->is_open = record.is_open;
    made->set_position(record.pos);
    made->set_yaw(record.yaw);
    if (from_air) static_cast<SupplyDrop&>(*made).ground_y = record.ground_y;
    return parent.add(std::move(made));
}

void Chest::enter() {
    ChestBody::enter();
    join(Group::chest);
    set_frames(false);
    settle_in();
    if (Graphics::has_display()) game().later(*this, [this] { build_look(); });
}

void Chest::settle_in() {
    const Vec3 size = premium ? PREMIUM_SIZE : CRATE_SIZE;
    add_shape(box_shape(size), {Mat3(1), {0, size.y / 2, 0}});
    hum_check_ = luck(0, 0.5f);
    if (!is_open) join_closed();
}

void Chest::leave() {
    leave_closed();
    ChestBody::leave();
}

void Chest::build_look() {
    const ChestLook look = build_chest_look(*this, kind, premium);
    lid_ = look.lid;
    lid_open_ = look.open;
    if (is_open && lid_) lid_->set_pitch(lid_open_);
    if (near_) add_rims();
}

void Chest::open() {
    if (is_open) return;
    leave_closed();
    set_frames(false);
    hum(false);
    clear_rims();
    near_ = false;
    swing_lid(true);
    sound_here(premium ? "eventos/bau_premium" : "eventos/bau_abrir", 1, 5, 45);
    ChestBody::open();
}

void Chest::reset() {
    if (!is_open || !inside()) return;
    is_open = near_ = false;
    join_closed();
    swing_lid(false);
    sound_here("eventos/bau_abrir", 1.4f, 4, 35);
    if (!Graphics::has_display()) return;
    auto made = make<PointLight>();
    made->color = {0.45f, 0.75f, 1};
    made->energy = 3;
    made->range = 4;
    made->set_position({0, 0.8f, 0});
    PointLight& flash = add(std::move(made));
    Tween(flash).run(1.2f, Curve::linear, [&flash](float t) { flash.energy = 3 * (1 - t); }).then([&flash] {
        flash.free();
    });
}

void Chest::swing_lid(bool open) {
    if (!lid_) return;
    lid_moves_.stop();
    const float time = !open ? 0.4f : lid_->name == "Tampa" ? 0.35f : 0.5f;
    lid_moves_ = Tween(*lid_)
                     .to<float>(
                         time, open ? Curve::back_out : Curve::quad_in, open ? lid_open_ : 0,
                         [lid = lid_.get()] { return lid->rotation().x; },
                         [lid = lid_.get()](float pitch) { lid->set_pitch(pitch); })
                     .running();
}

// --- what draws the eye and the ear to it ------------------------------------------------------------------

void Chest::add_rims() {
    if (!rims_.empty() || !Graphics::has_display()) return;
    for (MeshObject* part : find_all<MeshObject>()) {
        if (!part->mesh() || part->name.starts_with(OUTLINE_NAME)) continue;
        rims_.emplace_back(&add_outline(*part, {.seen = premium ? kFarRim : Rim{}.seen}));
        if (!premium) continue;
        rims_.emplace_back(&add_outline(*part, {.color = kGold, .width = 4.2f, .seen = kFarRim}));
        part->change().overlay = premium_glow();
    }
    if (!premium || rims_.empty()) return;
    auto light = make<PointLight>();
    light->color = {1, 0.75f, 0.25f};
    light->energy = 1.6f;
    light->range = 5;
    light->set_position({0, 1.1f, 0});
    rims_.emplace_back(&add(std::move(light)));
}

void Chest::clear_rims() {
    for (const Ref<Object>& it : rims_)
        if (it) it->free();
    rims_.clear();
    if (!premium) return;
    for (MeshObject* part : find_all<MeshObject>()) part->change().overlay = nullptr;
}

void Chest::frame(float dt) {
    constexpr float kHeard = 22, kEvery = 0.5f;  // [m], [s]
    ProfScope prof("baus");
    if ((hum_check_ -= dt) > 0) return;
    hum_check_ = kEvery;
    const Camera* camera = Graphics::of_current().camera.get();
    hum(camera && glm::distance(camera->world_position(), world_position()) < kHeard);
}

void Chest::hum(bool on) {
    if (!on) {
        if (hum_) hum_->free();
        hum_ = nullptr;
        return;
    }
    if (hum_) return;
    auto made = make<SoundPlayer3D>();
    made->sound = _hum_sound();
    made->reference_distance = hum_sounds_.reference;
    made->largest_distance = hum_sounds_.largest;
    made->volume_db = hum_sounds_.volume_db;
    hum_ = &add(std::move(made));
    hum_->play();
}

SoundPtr Chest::_hum_sound() {
    return made_sound("chest hum", [] {
        return closed_loop(samples_of(
            2, 12000,
            [](double t) {
                const double chord = 0.3 * wave(220, t) + 0.2 * wave(330, t) +
                                     0.15 * std::sin(2 * M_PI * 440 * t + std::sin(3 * t));
                return chord * (0.7 + 0.3 * std::sin(M_PI * t));
            },
            kSoundRate, kSeam));
    });
}

void Chest::sound_here(std::string_view id, float pitch, float reference, float largest) {
    auto made = make<SoundPlayer3D>();
    made->sound = Sfx::stream(id);
    if (!made->sound) return;
    made->pitch = pitch;
    made->reference_distance = reference;
    made->largest_distance = largest;
    made->frees_itself = true;
    add(std::move(made)).play();
}

}  // namespace game
