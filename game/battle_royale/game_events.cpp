/*
 * Picks a match's event and season, and shows them with particles, a darkened sky, props and
 * lamps. The choosing functions only return names; start() turns these into a child of the match
 * and builds the emitters and decorations once. From then on frame() keeps the emitters round the
 * camera, or runs the eclipse from the match time. The news goes through one shared flag, so it is
 * told a single time.
 */
#include "game/battle_royale/game_events.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/hash.h"
#include "engine/base/printf_text.h"
#include "engine/scene/graphics.h"
#include "engine/scene/light.h"
#include "engine/scene/particles.h"
#include "engine/scene/resources.h"
#include "game/core/soft_circle.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/match_options.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"
#include "game/shared/weather.h"

namespace game {
namespace {

constexpr Color kNews{1, 0.75f, 0.3f};

// The first of its kind, if the island has any.
std::optional<MapPlace> place_of(std::string_view kind) {
    for (const MapPlace& it : GameMap::current().all_places())
        if (it.kind == kind) return it;
    return {};
}

// Casts a ray from 30 m above the terrain to 30 m below it, so a prop stands on whatever solid
// thing is topmost there, even a roof. Where the ray meets nothing, the terrain height serves.
Vec3 ground_at(Vec3 p) {
    constexpr float kReach = 30;  // [m]
    p.y = GameMap::current().terrain_height(p);
    const Hit hit =
        PhysicsWorld::of_current().ray(p + kReach * kUp, p - kReach * kUp, {.mask = collision::world});
    return hit ? hit.point : p;
}

}  // namespace

// --- which -------------------------------------------------------------------------------------------------

std::string_view GameEvents::choose(int64_t seed) {
    // The seed is cut to an int before it is hashed, so seeds that differ only above the low 32
    // bits give the same event.
    Rng rng(uint64_t(stable_hash(printf_text("evento%d", int(seed)))));
    // One draw is used up chance by chance. A draw of 0.10 leaves 0.03 after the sparks and -0.03
    // after the eclipse, so it gives the eclipse; from 0.25 upwards there is no event.
    double left = rng.real();
    if ((left -= PLAXENS_CHANCE) < 0) return "brasas";
    if ((left -= ECLIPSE_CHANCE) < 0) return "eclipse";
    if ((left -= LONDON_SNOW_CHANCE) < 0) return "neve_londres";
    return "";
}

std::string_view GameEvents::season(const Date& day) {
    // Month and day become one sortable number: 24 October is 1024 and 5 November 1105. The
    // Christmas range runs over New Year, from 1215 to 102, so its two ends are joined by "or"
    // instead of "and".
    const int date = 100 * day.month + day.day;
    if (date >= 1024 && date <= 1105) return "halloween";
    return date >= 1215 || date <= 102 ? "natal" : "";
}

std::string GameEvents::choose(const MatchOptions& options, int64_t seed) {
    // Only the presence of the option counts, so one that holds an empty text also overrules the
    // seed.
    return options.event ? *options.event : std::string(choose(seed));
}
std::string GameEvents::season(const MatchOptions& options) {
    return options.season ? *options.season : std::string(season(Clock::local_date()));
}

bool GameEvents::christmas_snow(std::string_view season, double roll) {
    return season == "natal" && roll < 0.6;
}

GameEvents& GameEvents::start(Placed& match, MaterialPtr sky, std::string_view event,
                              std::string_view season) {
    // A match that begins at night has no eclipse after its dawn either.
    if (event == "eclipse" && WeatherView::current().is_night) event = "";
    // The event is a const member that frame() reads, so it has to be settled before the object is
    // made.
    GameEvents& it = match.add<GameEvents>(std::string(event), std::move(sky));
    if (event == "brasas")
        it.sparks_ = &it.rain({.amount = 320,
                               .size = 0.09f,
                               .from = {1, 0.45f, 0.1f},
                               .to = {1, 0.75f, 0.3f},
                               .drift = {0.3f, -1.4f, 0.2f},
                               .glows = true});
    if (event == "neve_londres") it.snow_on_london();
    if (season == "halloween") it.pumpkins();
    if (season == "natal") it.christmas_trees();
    return it;
}

// --- events ------------------------------------------------------------------------------------------------

Emitter& GameEvents::rain(const Sky& look) {
    constexpr float kLife = 8, kFrom = 0.6f, kTo = 2.2f;  // [s]; of the size
    auto material = std::make_shared<Material>();
    material->unshaded = true;
    material->blend = look.glows ? Blend::additive : Blend::alpha;
    material->facing = Facing::camera;
    material->set("vertex_color", 1.0);
    material->set("albedo_tex", soft_circle());
    Emitter& made = add<Emitter>();
    Emission& it = made.emission;
    it.amount = look.amount, it.life = it.pre_run = kLife;
    it.source = Emission::Source::box, it.source_size = {30, 1, 30};
    it.direction = -kUp, it.spread = 25, it.speed = {0.6f, 1.6f};
    it.acceleration = look.drift;
    it.size = look.size * Vec2(kFrom, kTo);
    it.color_over_life = {
        {0, look.from.with_alpha(0)}, {0.15f, look.from}, {0.8f, look.to}, {1, look.to.with_alpha(0)}};
    it.material = std::move(material);
    // The bounds have to hold the whole fall. In 8 s a drift of 1.5 m/s² brings a flake down 48 m
    // and its starting speed up to 13 m more, about 61 m against the 70 allowed here. A longer
    // life or a stronger drift needs larger bounds.
    it.bounds = {Vec3(-50, -70, -50), Vec3(50, 2, 50)};
    it.roof_depth = 1;
    made.change().shadow = Shadow::off;
    made.emission_changed();
    return made;
}

void GameEvents::snow_on_london() {
    constexpr float kBeyond = 20, kCover = 0.9f;  // [m]
    const GameMap& map = GameMap::current();
    // The circle is packed as centre x, centre z, radius and cover, in that order.
    Graphics::of_current().set_global("snow_zone",
                                      Vec4(map.island_c.x, map.island_c.z, map.island_r + kBeyond, kCover));
    const Color white{1, 1, 1, 0.9f};
    flakes_ =
        &rain({.amount = 500, .size = 0.05f, .from = white, .to = white, .drift = {0.25f, -1.5f, 0.1f}});
    flakes_->set_visible(false);
}

void GameEvents::frame(float dt) {
    constexpr float kAbove = 16, kNear = 30, kToldAfter = 12;  // [m], [m], [s]
    const Camera* camera = Graphics::of_current().camera.get();
    // Returning before time_ is advanced makes it count play alone, so the 12 s before the news do
    // not run out in another state.
    if (!camera || Mode::current().state != Mode::State::PLAYING) return;
    const Vec3 eye = camera->world_position();
    const bool above = !Water::in_water(eye);
    for (Emitter* it : {sparks_, flakes_})
        if (it) it->set_world_position(eye + kAbove * kUp), it->set_visible(above);
    const GameMap& map = GameMap::current();
    // This narrows what the loop above has just set for the flakes, so it must come after it.
    if (flakes_) flakes_->set_visible(above && map.island_dist(eye) < map.island_r + kNear);
    time_ += dt;
    // The eclipse has its own moment for the news, when the dark begins, and skips the wait below.
    if (event == "eclipse") return eclipse();
    if (time_ < kToldAfter) return;
    if (event == "brasas") announce("Evento: CHUVA DE BRASAS!");
    if (event == "neve_londres") announce("Evento: está nevando em LONDRES!");
}

void GameEvents::eclipse() {
    constexpr float kComes = 25;       // [s], and as long until it has gone
    constexpr float kNoticed = 0.01f;  // the renderer works out the light of a changed sky anew
    WeatherView& weather = WeatherView::current();
    // The darkness follows from the match time alone and is not added up from frame to frame. At
    // 252.5 s, s is 12.5 and the dark 0.5; from 265 to 325 s it is full; at 350 s it is back to 0.
    const float s = Mode::current().match_time - ECLIPSE_AT;
    const float dark = smoothstep(0, kComes, s) * (1 - smoothstep(ECLIPSE_LEN - kComes, ECLIPSE_LEN, s));
    if (dark > 0) announce("Evento: ECLIPSE! O céu está escurecendo.");
    weather.event_dark = dark;
    if (!sky_) return;
    const float shown = sky_->real("eclipse");
    // The sky is compared with the value it holds now, so small changes gather until they exceed
    // 0.01. The second test is for the end: a remainder below 0.01 would otherwise stay in the sky
    // for good.
    if (std::abs(dark - shown) > kNoticed || (dark == 0 && shown > 0)) sky_->set("eclipse", double(dark));
}

void GameEvents::announce(std::string_view news) {
    // The exchange sets the flag and hands back its old value, so callers may ask in every frame
    // and only the first call is heard.
    if (!std::exchange(told_, true)) Mode::current()._feed_message(news, kNews);
}

// --- seasons -----------------------------------------------------------------------------------------------

void GameEvents::decorate(std::string_view model, Vec3 place, float yaw, float scale) {
    constexpr float kSeen = 90;  // [m]
    // Without a display no model is loaded and nothing is added; a model that comes back null is
    // passed over in the same way.
    const ModelPtr look = Graphics::has_display() ? load_model(model) : nullptr;
    if (!look) return;
    Placed& it = add(build_model(*look));
    it.set_position(place);
    it.set_yaw(yaw);
    it.set_scale(scale);
    for (Drawable* part : it.find_all<Drawable>()) part->change().range.end = kSeen;
}

void GameEvents::light(Vec3 place, const Lamp& lamp) {
    PointLight& it = add<PointLight>();
    it.color = lamp.color;
    it.energy = lamp.energy, it.range = lamp.range;
    // The fade is over 20 m past `seen`: at 80 m for the pumpkins and 90 m for the trees, no
    // farther than decorate() lets the props be seen.
    it.fade_begin = lamp.seen, it.fade_length = 20;
    it.set_position(place + lamp.height * kUp);
}

void GameEvents::pumpkins() {
    constexpr int kRound = 14;
    constexpr Lamp kCandle{{1, 0.5f, 0.12f}, 1.6f, 5, 0.5f, 60};
    // The fixed seed holds only as long as the draws keep their number and order. One more draw in
    // the loop would move every pumpkin after it.
    Rng rng(31);  // they stand where they always stand
    for (const char* kind : {"castelo", "cemiterio"}) {
        const std::optional<MapPlace> place = place_of(kind);
        if (!place) continue;
        for (int i = 0; i < kRound; ++i) {
            // Neighbours are about 26 degrees apart and the jitter is at most 11.5, so the ring
            // stays in order without looking regular.
            const double angle = i * 2 * kPi / kRound + 0.2 * rng.real();
            const float away = place->r * float(rng.real(0.65, 1.15));
            const Vec3 at = ground_at(place->pos + away * Vec3(std::cos(angle), 0, std::sin(angle)));
            const auto yaw = float(rng.real(0, 2 * kPi));
            const auto scale = float(rng.real(0.8, 1.5));
            decorate("assets/realistic/props/mapas/ld_abobora.glb", at, yaw, scale);
            if (i % 3 == 0) light(at, kCandle);
        }
    }
}

void GameEvents::christmas_trees() {
    constexpr Lamp kLights{{1, 0.82f, 0.55f}, 2.2f, 11, 4, 70};
    constexpr Vec3 kBeside{6, 0, 6};  // [m] the middle
    std::vector<MapPlace> places;
    // Only the first of these gets a tree, and a kind that the map lacks adds none.
    if (const auto& classic = GameMap::current().pois; !classic.empty()) places.push_back(classic.front());
    for (const char* kind : {"cidade", "fazenda_grande", "londres"})
        if (std::optional<MapPlace> it = place_of(kind)) places.push_back(*std::move(it));
    for (const MapPlace& it : places) {
        const Vec3 at = ground_at(it.pos + kBeside);
        decorate("assets/realistic/props/mapas/ld_arvore_natal.glb", at, 0, 1.3f);
        light(at, kLights);
    }
}

}  // namespace game
