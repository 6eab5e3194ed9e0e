#include "game/content/pre_carga.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/printf_text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "engine/scene/window.h"
#include "engine/ui/shades.h"
#include "game/content/carga_lista.h"
#include "game/content/map_cache.h"
#include "game/content/warm_up.h"
#include "game/core/accents.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/ui.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/world_items.h"

namespace game {
namespace {

constexpr std::string_view kWorld = "vale_br";
constexpr float kReadyShown = 4;  // [s]
constexpr size_t kLooksAFrame = 8;
constexpr int64_t kJobTime = 4000;  // [µs] of a frame
// At the fifth part of the machine's memory the match reads the rest itself.
constexpr int64_t kShare = 5;

struct Running {  // of the game
    Ref<PreCarga> now;
};

// The newest picture of the island from above; its older states are gone with it.
void read_files_ahead() {
    MapCache::read_ahead(MapCache::nav_path(kWorld));
    const std::string begins = fmt::format("mapa_cima_{}_", kWorld),
                      version = fmt::format("_v{}_", MapCache::CACHE_VERSION);
    for (const std::string& name : UserFiles::list(MapCache::CACHE_DIR))
        if (name.starts_with(begins) && name.ends_with(".png") && name.find(version) != std::string::npos)
            return MapCache::read_ahead(std::string(MapCache::CACHE_DIR) + name);
}

}  // namespace

void PreCargaCard::paint(Painter& p) {
    const PreCarga* of = PreCarga::running();
    if (!of || !of->worth_showing()) return;
    const float s = ui()->menu_scale(), done = of->progress(), w = size().x;
    p.rect({0, 0, w, size().y}, {0.02f, 0.025f, 0.03f, 0.72f});
    p.rect({0, 0, 3 * s, size().y}, UI::BRASA);
    const std::string text = done < 1 ? printf_text("Preparando o Battle Royale: %d%%", int(100 * done))
                                      : std::string("Battle Royale pronto para jogar");
    p.text({16 * s, 26 * s}, Accents::fix(text), {.size = std::max(int(17 * s), 11), .color = white(0.92f)});
    const Rect bar{16 * s, 38 * s, w - 32 * s, 8 * s};
    p.rect(bar, white(0.12f));
    p.rect({bar.x, bar.y, bar.w * done, bar.h}, UI::BRASA);
}

PreCarga* PreCarga::running() { return Game::current().state<Running>().now.get(); }

void PreCarga::start() {
    Game& game = Game::current();
    const std::vector<std::string> scenes = game.scenes();
    const bool playable = std::ranges::find(scenes, "br") != scenes.end();
    if (!playable || Network::current().dedicated() || Machine::android || !Graphics::has_display() ||
        Graphics::render_kind() != RenderKind::desktop)
        return;
    read_files_ahead();
    Ref<PreCarga>& now = game.state<Running>().now;
    if (now) return;
    auto made = make<PreCarga>();
    made->name = "PreCarga";
    made->set_runs_when_paused(true);
    now = made.get();
    game.root().add(std::move(made));
}

void PreCarga::release() { MapCache::release(); }

void PreCarga::enter() {
    requests_ = CargaLista::of("br");
    std::erase_if(requests_, [](const std::string& path) { return engine::ready(path); });
    for (const WeaponDef& def : WeaponData::DEFS)
        for (GunJob& job : gun_jobs(std::span(&def.id, 1)))
            jobs_.emplace_back([job = std::move(job)] { job.run(); });
    jobs_.emplace_back(warm_pickups);
    for (LootItem& item : WorldItems::current().common_items())
        jobs_.emplace_back([item = std::move(item)] { WorldItems::current().warm_one(item); });
    for (GunJob& job : bot_skin_jobs())
        jobs_.emplace_back([job = std::move(job)] {
            job.run();
            WorldItems::current().warm_one(
                {.type = "weapon", .id = std::string(job.weapon), .optic = job.optic, .skin = job.skin});
        });
    job_total_ = jobs_.size(), request_total_ = requests_.size();
}

float PreCarga::progress() const {
    const size_t reads = size_t(MapCache::reads_started()), all = reads + request_total_ + job_total_;
    const size_t left = size_t(MapCache::reads_left()) + requests_.size() + jobs_.size();
    return all ? clamp01(1 - float(left) / float(all)) : 1;
}

bool PreCarga::worth_showing() const { return !gave_up_ && done_t_ < kReadyShown; }

bool PreCarga::in_menu() const { return game().scene_name() == "menu"; }

// All of it takes some hundred megabytes.
void PreCarga::leave_room() {
    const int64_t all = Machine::physical_memory();
    if (requests_.empty() || all == 0 || Machine::own_memory() * kShare < all) return;
    request_total_ -= requests_.size(), job_total_ -= jobs_.size();
    requests_.clear(), jobs_.clear();  // guns would wait for their files here
    gave_up_ = true;
}

void PreCarga::frame(float dt) {
    leave_room();
    collect_loaded();
    do_jobs();
    if (progress() >= 1) done_t_ = done_t_ < 0 ? 0 : done_t_ + dt;
    if (jobs_.empty() && requests_.empty() && done_t_ >= 0 && (!in_menu() || !worth_showing())) free();
}

// A few a frame, in turn: those that nobody has asked for yet are asked for.
void PreCarga::collect_loaded() {
    const size_t most = std::min(requests_.size(), kLooksAFrame);
    for (size_t looks = 0; looks < most && !requests_.empty();) {
        if (looked_at_ >= requests_.size()) looked_at_ = 0;
        std::string& path = requests_[looked_at_];
        const bool there = engine::ready(path);
        if (!there && request(path)) {
            ++looked_at_, ++looks;
            continue;
        }
        looks += there, request_total_ -= !there;  // a missing one costs nothing, and counts for nothing
        std::swap(path, requests_.back());
        requests_.pop_back();
    }
}

// A fight is no time to put guns together, and before their files are read this thread would wait for them.
void PreCarga::do_jobs() {
    if (!requests_.empty()) return;
    if (Mode::present() && Mode::current().state == Mode::State::PLAYING) return;
    const int64_t began = Clock::microseconds();
    while (!jobs_.empty() && Clock::microseconds() - began < kJobTime) {
        const std::function<void()> job = std::move(jobs_.front());
        jobs_.pop_front();
        job();
    }
}

}  // namespace game
