/*
 * Photographs a world from straight above, tile by tile, and joins the tiles into one picture that
 * is kept as a PNG in the cache folder. The sequence first looks for a kept picture on a job; when
 * there is none of the right size, it adds a camera to the host, moves it over the tiles and waits
 * for each image before the next. A second job writes the result and clears out pictures of the
 * world's other states. The texture is handed over at the very end.
 */
#include "game/worldkit/map_render.h"

#include <fmt/format.h>

#include <cstring>

#include "engine/base/hash.h"
#include "engine/base/printf_text.h"
#include "engine/files/file_tree.h"
#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "game/content/map_cache.h"
#include "game/core/settings.h"
#include "game/shared/loading.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// The far plane is set from this height, so the view reaches equally deep under tiles whose
// cameras stand at different heights.
constexpr float kLowest = -140;  // [m] what is seen
constexpr Color kNothing{0.16f, 0.22f, 0.13f};

// Assets change what a world looks like though it stands as it did.
std::string file_of(const std::string& key, int side) {
    // The name carries what decides the picture: world and state, a six-digit hash of the stamp,
    // the cache version and the side in pixels. When one of them changes, the old file is no
    // longer found and a new picture is taken.
    return fmt::format("{}mapa_cima_{}_{:06}_v{}_{}_r2.png", MapCache::CACHE_DIR, key,
                       stable_hash(MapCache::stamp()) % 1'000'000, MapCache::CACHE_VERSION, side);
}

void drop_other_states(const std::string& key, const std::string& kept) {
    // Cuts the state off the key: "town_12" gives "mapa_cima_town_". The digit test below then
    // passes over "mapa_cima_town_old_3", which belongs to another world.
    const std::string world = "mapa_cima_" + key.substr(0, key.rfind('_') + 1);
    auto of_world = [&](const std::string& name) {  // not of a world whose name only begins alike
        return name.starts_with(world) && name.size() > world.size() && name[world.size()] >= '0' &&
               name[world.size()] <= '9';
    };
    for (const std::string& name : UserFiles::list(MapCache::CACHE_DIR))
        if (of_world(name) && std::string(MapCache::CACHE_DIR) + name != kept)
            UserFiles::remove(std::string(MapCache::CACHE_DIR) + name);
}

// The highest of what rays find that go up or down all over a tile, or `least`.
float highest(Vec2 center, float tile, float from, float to, float least) {
    constexpr float kApart = 20;  // [m]
    // A tile of 120 m gets 7 rays a side, 49 in all. Tiles must measure at least 20 m, or the
    // single ray would divide by zero below; tiles_of gives 120 m or more.
    const int rays = int(tile / kApart) + 1;
    for (int i = 0; i < rays * rays; ++i) {
        // Runs from -0.5 to 0.5, so the outer rays stand on the tile's very edges.
        const Vec2 way = Vec2(float(i % rays), float(i / rays)) / float(rays - 1) - 0.5f;
        const Vec2 at = center + way * tile;
        const Hit hit = PhysicsWorld::of_current().ray({at.x, from, at.y}, {at.x, to, at.y},
                                                       {.mask = MapBuilder::SOLID_LAYER});
        if (hit) least = std::max(least, hit.point.y);
    }
    return least;
}

// Keeps the result between max_y and 70 m above it. With max_y at 60, a roof at 90 gives 90, and
// one at 200 gives 130.
float _top_in_tile(Vec2 center, float tile, float max_y) {
    constexpr float kRoom = 70;  // [m]
    return std::min(highest(center, tile, 600, -50, max_y), max_y + kRoom);
}

// Indoors the rays start at head height and go up: a ceiling at 3.2 puts the camera at 2.9, just
// under it. Where no ray hits, it stands at 1.5.
float eye_height(Vec2 center, float tile, const MapRender::Area& area) {
    constexpr float kAbove = 15, kUnderRoof = 0.3f, kHead = 1.8f;  // [m]
    if (area.indoor) return highest(center, tile, kHead, kHead + 60, kHead) - kUnderRoof;
    return _top_in_tile(center, tile, area.max_y) + kAbove;
}

int widest() {  // phones and weak cards have little memory
    const bool weak = Graphics::render_kind() == RenderKind::phone ||
                      GameSettings::v("quality").whole() == GameSettings::LEVE;
    return weak ? 2048 : MapRender::MOST_PIXELS;
}

TexturePtr _texture(Image picture) { return make_texture("mapa_cima", std::move(picture), true, false); }

// A camera that looks straight down, with north up, at plain colours.
class FromAbove : public Placed {
public:
    FromAbove(float metres, int pixels) : metres_(metres), pixels_(pixels) {}
    void ready() override {
        view_ = &add<View>();
        view_->own_world = false;
        view_->size = IVec2(pixels_);
        view_->unlit = true;
        camera_ = &view_->add<Camera>();
        // The view is square and exactly one tile high, so neighbouring tiles join without gap or
        // overlap.
        camera_->ortho_height = metres_;
        camera_->near = 0.5f;
        camera_->sees = draw_layers::world;
        camera_->environment = std::make_shared<Environment>();
        camera_->environment->background = Environment::Background::color;
        camera_->environment->background_color = kNothing;
        camera_->environment->fog_density = 0;
    }
    void look(Vec2 center, float height) {
        camera_->far = height - kLowest;
        // The quarter turn makes -z the top of the picture, which fits the rows in render, where z
        // grows downwards.
        camera_->set_world({about_axis({1, 0, 0}, -kPi / 2), {center.x, height, center.y}});
        // Must be cleared before the new image is asked for, or render would take the last tile's
        // picture for this one.
        has_come = false;
        // Holds a Ref and not a bare pointer, because the image may arrive after the camera has
        // been freed.
        view_->read_back(1, [me = Ref<FromAbove>(this)](Image image) {
            if (!me) return;
            me->picture = std::move(image);
            me->has_come = true;
        });
    }
    Image picture;
    bool has_come = false;

private:
    float metres_;
    int pixels_;
    View* view_ = nullptr;
    Camera* camera_ = nullptr;
};

// Rows are copied as raw bytes, so both images need the same pixel format and the tile must fit
// inside `onto`.
void lay(const Image& tile, Image& onto, int x, int y) {
    for (int row = 0; row < tile.height; ++row)
        std::memcpy(onto.at(x, y + row), tile.at(0, row), size_t(tile.width) * tile.pixel_size());
}

}  // namespace

// A half of 60 gives one tile of 512 pixels. A half of 500 would need 9 tiles and 4608 pixels, so
// it becomes 4 tiles of 250 m with 1024 pixels each.
MapRender::Tiles MapRender::tiles_of(float half, bool light) {
    constexpr int kLarge = 4;  // a side of a wide world
    Tiles it{int(std::ceil(2 * half / TILE_M)), TILE_M, TILE_PX};
    if (it.count * it.pixels > MOST_PIXELS) it = {kLarge, 2 * half / kLarge, MOST_PIXELS / kLarge};
    if (light) it.pixels /= 2;
    return it;
}

// Whole tiles reach further than was asked: a half of 100 takes 2 tiles and covers 120. Light mode
// changes only the pixels, so it makes no difference here.
float MapRender::covered_half(float half) {
    const Tiles it = tiles_of(half, false);
    return float(it.count) * it.metres / 2;
}

// `host` and `to` are references used after waits, so both must outlive the sequence.
Sequence MapRender::render(Placed& host, Area area, std::string key, TexturePtr& to) {
    auto [tiles, metres, pixels] = tiles_of(area.half, BuiltMap::leve());
    while (tiles * pixels > widest()) pixels /= 2;
    const int side = tiles * pixels;
    const std::string file = file_of(key, side);
    auto kept = std::make_shared<Image>();
    Wait looked = job([kept, file] {
        if (auto it = MapCache::take_image(file)) *kept = with_four_channels(std::move(*it));
    });
    co_await looked;
    if (kept->width == side && kept->height == side) {
        to = _texture(std::move(*kept));
        co_return;
    }
    FromAbove& eye = host.add<FromAbove>(metres, pixels);
    Image all(side, side);
    // Centre of the first tile. For a half of 100 around 0 it is -120 + 60 = -60, and the next
    // lies at 60.
    const Vec2 first = area.center - covered_half(area.half) + metres / 2;
    for (int j = 0; j < tiles; ++j) {
        Loading::current().passo(printf_text("minimapa: linha %d de %d", j + 1, tiles));
        for (int i = 0; i < tiles; ++i) {
            const Vec2 center = first + Vec2(float(i), float(j)) * metres;
            // Each tile gets its own height. The camera is orthographic, so that does not change
            // the scale.
            eye.look(center, eye_height(center, metres, area));
            co_await until([&eye] { return eye.has_come; });
            if (eye.picture.width == pixels) lay(eye.picture, all, i * pixels, j * pixels);
        }
    }
    eye.free();
    std::shared_ptr<Image> picture = std::make_shared<Image>(std::move(all));
    // The wait below matters, since the picture is moved into the texture afterwards while the job
    // reads it here. Older pictures go only once the new one is written.
    Wait written = job([picture, file, key] {
        const std::vector<std::byte> png = write_png(*picture);
        if (UserFiles::write(file, png)) drop_other_states(key, file);
    });
    co_await written;
    to = _texture(std::move(*picture));
}

}  // namespace game
