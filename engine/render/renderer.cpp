/*
 * Draws a frame: first the extra views into textures of their own, then one side of a mirrored
 * room, then the main view to the window, and the interface on top. Each view goes through
 * draw_view(), which collects what is seen, plans the effects, draws lights and shadows, then
 * solid, sky and blended things, and develops the result. The draw list, skins, surfaces and view
 * block are shared by all views, so one view must be finished before the next begins. What has to
 * last from picture to picture, such as the film with its last light, lies in Pictures, one for
 * the main view and one for each other view.
 */
#include "engine/render/renderer.h"

#include <algorithm>
#include <map>

#include "engine/base/clock.h"
#include "engine/render/film.h"
#include "engine/render/gpu_clock.h"
#include "engine/render/haze.h"
#include "engine/render/interface.h"
#include "engine/render/lamps.h"
#include "engine/render/occlusion.h"
#include "engine/render/probes.h"
#include "engine/render/roofs.h"
#include "engine/render/shader_edits.h"
#include "engine/render/shadows.h"
#include "engine/render/sky_light.h"
#include "engine/render/surfaces.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"
#include "engine/ui/painter.h"
#include "engine/ui/shades.h"

namespace engine {

namespace {
// Temporal antialiasing gets one sample like none at all; film.blend() deals with it instead.
int samples_of(const ViewFrame& view) {
    return view.antialiasing == Antialiasing::msaa4 ? 4 : view.antialiasing == Antialiasing::msaa2 ? 2 : 1;
}

// Waits until the card has drawn the frame. GL counts from the lower left, so the bottom row comes
// first. The frame stays bound afterwards.
Image read_pixels(GLuint frame, IVec2 size) {
    Image image(size.x, size.y);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    return image;
}
}  // namespace

// The card must stay the first member: those after it are built with a reference to it and must be
// destroyed before it.
struct Renderer::Inside {
    GraphicsCard card;
    Surfaces surfaces{card};
    Shadows shadows{card};
    Decals decals{card};
    Lamps lamps{card};
    Roofs roofs{card};
    Occlusion occlusion{card};
    Haze haze{card};
    Probes probes{card};
    Interface interface { card };
    DepthForm depth;
    IVec2 window{0};
    Ref<Object> last_scene;        // whose world was drawn
    int drawn = 0;                 // pictures of it
    int edits = 0;                 // of the shaders, as the programs know them
    int64_t began = 0, swept = 0;  // [µs] that scene, and the last sweep
    size_t next_ahead = 0;         // of the world's meshes
    int64_t went_ahead = 0;        // [µs] when all of them were there
    struct Pictures {              // of one view
        explicit Pictures(GraphicsCard& card) : sky(card) {}
        Target scene, finished;
        Film film;
        SkyLight sky;
        GpuClock clock;
    };
    Pictures main{card};
    // An entry is made when a view is first drawn and removed in Renderer::draw() once the view is
    // gone.
    std::map<uint64_t, Pictures> others;  // by the number of the view
    DrawList list;
    PosedSkins skins;
    gl::Stream view_buffer{GL_UNIFORM_BUFFER};
    GpuClock gpu_clock;

    // Reversed depth puts 1 near and 0 far, which suits a float buffer: its fine steps near 0 make
    // up for the crowding of distant depths. That needs a clip space from 0 to 1, hence
    // glClipControl. zero_to_one must be set before a program is built, as the shader texts take
    // it from there. ES filters across cube edges anyway and lacks the switch.
    explicit Inside(RenderKind kind) : card(kind), depth{can_reverse()} {
        card.programs.zero_to_one = depth.reversed;
        if (depth.reversed) glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
        glFrontFace(GL_CW);
        if (kind == RenderKind::desktop) glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    }
    static bool can_reverse() {
        return epoxy_has_gl_extension("GL_ARB_clip_control") || epoxy_has_gl_extension("GL_EXT_clip_control");
    }

    // What the settings, the air and the card ask of one picture.
    struct Plan {
        bool occluded = false, mirrors = false, bounces = false, hazy = false;
        GLuint last_light = 0;  // the picture before; 0 in the first
        // Both effects read depths while surfaces are being lit, so the depths must be complete
        // before that.
        bool depth_first() const { return occluded || mirrors; }
    };
    Plan plan_of(const ViewFrame& view, Pictures& pictures) const;
    void draw_view(ViewFrame& view, Pictures& pictures, GLuint to, IVec2 to_size, double seconds);
    void describe(ViewFrame& view, const Plan& plan);
    void draw_lights(ViewFrame& view, const Plan& plan, SkyLight& sky);
    void draw_depths(const ViewFrame& view, const Plan& plan, size_t seen, Target& scene);
    GLuint soft_depths(const ViewFrame& view, const Plan& plan, size_t seen, Target& scene);
    void draw_other(Graphics& graphics, View& view, double seconds);
    void look_into_room(const ViewFrame& from, double seconds);
    void put_ahead(const Graphics& graphics);
    size_t look(ViewFrame& view, double seconds);
    void write_block(ViewFrame& view);
    void begin_scene(const ViewFrame& view, Target& scene);
    // Setting drawn to 0 makes starts() count anew and holds back the strict texture sweep in the
    // meantime.
    void notice_scene(const Game& game) {  // also while a screen covers its world
        if (last_scene.get() == game.scene()) return;
        last_scene = Ref<Object>(game.scene());
        drawn = 0;
        card.textures.begin_scene();
    }
    // The first pictures of a scene's world; its interface is there with the second.
    bool starts() {
        // True for the pictures 1, 2 and 3, false from the fourth on. The first one also sets the
        // time from which sweep() reckons.
        constexpr int kFirst = 3;
        if (drawn == 0) began = Clock::microseconds();
        return ++drawn <= kFirst;
    }
    void sweep() {                               // copies of what is gone
        constexpr int64_t kSettled = 8'000'000;  // [µs] by then a scene has drawn most of what it needs
        // Passes true once 8 seconds have gone by since the first picture of the scene, and false
        // before any was drawn.
        card.textures.sweep(drawn > 0 && Clock::microseconds() - began > kSettled);
        card.meshes.sweep();
        card.materials.sweep();
        surfaces.sweep();
    }
};

// What is seen, what lights it and what throws shadows; returns the number of the list to draw.
size_t Renderer::Inside::look(ViewFrame& view, double seconds) {
    // The order matters: placing the view gives the origin and sight that the list is filled by,
    // and lamps.prepare() takes the lamps that shadows.look() has chosen. The upload waits until
    // shadows and roofs have had their turn with surfaces and skins.
    int64_t began = Clock::microseconds();
    place_view(view, depth, seconds);
    view.world.take_in();
    collect_suns(view);
    skins.clear();
    surfaces.begin(view.place.origin, view.detail.parallel ? 0 : view.detail.pixels);
    list.fill(view.world, view.sight, view.place.origin, view.detail, skins);
    size_t seen = surfaces.add(list, view.unlit ? Surfaces::For::plain : Surfaces::For::picture);
    shadows.look(view, surfaces, skins);
    if (view.main) roofs.look(view, surfaces, skins);
    if (view.main) probes.describe(view);
    surfaces.upload(skins);
    lamps.prepare(view, shadows.lamps(), decals.collect(view));
    card.textures.read_asked(view.whole);
    card.stats.setup_microseconds += Clock::microseconds() - began;
    return seen;
}

// The block is sent as it stands; later changes to view.block reach the programs only after
// another call.
void Renderer::Inside::write_block(ViewFrame& view) {
    view_buffer.write(&view.block, sizeof view.block);
    glBindBufferBase(GL_UNIFORM_BUFFER, block::view, view_buffer.get());
}

void Renderer::Inside::begin_scene(const ViewFrame& view, Target& scene) {
    // The small format has no alpha, so a transparent picture needs the larger one even on a
    // phone.
    bool small = card.kind == RenderKind::phone && !view.transparent;  // half the memory traffic
    scene.shape(view.size, small ? GL_R11F_G11F_B10F : GL_RGBA16F,
                depth.reversed ? GL_DEPTH_COMPONENT32F : GL_DEPTH_COMPONENT24, samples_of(view));
    scene.bind();
    Vec4 back(light_of(view.air.background_color), 1);
    if (view.transparent) back = Vec4(0);
    glClearColor(back.r, back.g, back.b, back.a);
    // The far end is 0 when depth is reversed and 1 otherwise, and the comparison turns with it.
    // Equal depths must pass, since after a depth pass the solid surfaces are drawn again at the
    // same depths.
    glClearDepthf(depth.reversed ? 0 : 1);
    glDepthFunc(depth.reversed ? GL_GEQUAL : GL_LEQUAL);
    // glClear obeys the depth mask; with the mask off, the old depths would stay.
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

// An unlit view keeps the plan with everything off.
Renderer::Inside::Plan Renderer::Inside::plan_of(const ViewFrame& view, Pictures& pictures) const {
    const Environment& air = view.air;
    Plan plan;
    if (view.unlit) return plan;
    bool desktop = card.kind == RenderKind::desktop;
    plan.mirrors = air.reflections && desktop;
    plan.bounces = (air.indirect || air.global_illumination) && desktop;
    // 0 for the first picture, as keep_light() has not run yet; draw_view() keeps the light under
    // this same condition.
    plan.last_light = plan.mirrors || plan.bounces ? pictures.film.last_light() : 0;
    // Light bounces are worked out in the occlusion pass from the last picture. With bounces on
    // and occlusion off, the first picture therefore skips that pass and the second has it.
    plan.occluded = air.occlusion || (plan.bounces && plan.last_light);
    plan.hazy = Haze::wanted(air);
    return plan;
}

// What all programs are told of the view.
void Renderer::Inside::describe(ViewFrame& view, const Plan& plan) {
    const Environment& air = view.air;
    ViewBlock& b = view.block;
    // Takes off the share that comes from the sky: at ambient_from_sky 0.25, three quarters of the
    // ambient light remain here.
    b.ambient = Vec4(light_of(air.ambient) * air.ambient_energy * (1 - air.ambient_from_sky), 0);
    b.fog = Vec4(light_of(air.fog_color), air.fog_density);
    // Keeps w as it was, since the whole vector is assigned.
    b.fog_form = {air.fog_sun_scatter, air.fog_from_sky, view.unlit, b.fog_form.w};
    // 2 means occlusion with bounces, 1 occlusion alone, 0 neither.
    b.switches.x = plan.bounces && plan.last_light ? 2 : float(plan.occluded);
    b.switches.z = float(samples_of(view));
    b.switches.w = plan.mirrors && plan.last_light;
    card.map_values.bind(view.graphics, card.programs.map_values(), card.textures);
    write_block(view);
}

// Shadows and roofs are drawn before they are bound for reading. This changes the bound frame, so
// begin_scene() has to follow it.
void Renderer::Inside::draw_lights(ViewFrame& view, const Plan& plan, SkyLight& sky) {
    sky.prepare(view, !view.main);
    shadows.draw(surfaces);
    roofs.draw(surfaces);
    roofs.bind();
    shadows.bind();
    probes.bind();
    sky.bind();
    decals.bind();
    // Haze::describe() must come before the block is written and haze.fill() after it, because
    // filling reads the block.
    if (plan.hazy) Haze::describe(view);
    write_block(view);  // the steps above have added to it
    if (plan.hazy) haze.fill(view);
    haze.bind();
}

// The depths of all that is solid, and what they tell of corners; then only what is in front is lit.
void Renderer::Inside::draw_depths(const ViewFrame& view, const Plan& plan, size_t seen, Target& scene) {
    // The scene's own depth is copied out by take_depth(), as a target cannot be read while it is
    // drawn to. Binding the scene at the end undoes the change of target made by the occlusion
    // pass.
    surfaces.draw_depth(seen);
    occlusion.take_depth(scene);
    if (plan.occluded) occlusion.draw(view, plan.bounces ? plan.last_light : 0);
    card.bind(unit::scene_occlusion, GL_TEXTURE_2D, occlusion.result());
    card.bind(unit::scene_depth, GL_TEXTURE_2D, occlusion.depth());
    // In the first picture this binds 0, and switches.w is 0 too.
    if (plan.mirrors) card.bind(unit::last_picture, GL_TEXTURE_2D, plan.last_light);
    scene.bind();
}

// The depths that soft things fade by. Returns them, if anything needs them.
GLuint Renderer::Inside::soft_depths(const ViewFrame& view, const Plan& plan, size_t seen, Target& scene) {
    // Three outcomes: depths taken in draw_depths() are used again, they are taken now from the
    // solid things just drawn, or 0 is returned when nobody needs them. To be called between solid
    // and blended drawing.
    bool wanted = surfaces.needs_depth(seen) || view.antialiasing == Antialiasing::temporal;
    if (!wanted) return plan.depth_first() ? occlusion.depth() : 0;
    if (!plan.depth_first()) occlusion.take_depth(scene);
    card.bind(unit::scene_depth, GL_TEXTURE_2D, occlusion.depth());
    scene.bind();
    return occlusion.depth();
}

void Renderer::Inside::draw_view(ViewFrame& view, Pictures& pictures, GLuint to, IVec2 to_size,
                                 double seconds) {
    Target& scene = pictures.scene;
    Film& film = pictures.film;
    size_t seen = look(view, seconds);
    // Comes after look() has placed the view and before describe() writes the block, so whatever
    // it changes in the view still reaches the card.
    film.shift(view);
    Plan plan = plan_of(view, pictures);
    describe(view, plan);
    draw_lights(view, plan, pictures.sky);

    begin_scene(view, scene);
    card.begin_pass(view.main ? "depths" : "other views");
    if (plan.depth_first())
        draw_depths(view, plan, seen, scene);
    else if (view.unlit)
        surfaces.draw_depth(seen);  // from above a world lies in many layers
    if (view.main) card.begin_pass("picture");
    // The second argument tells that the depths are already there, from either of the two branches
    // above.
    surfaces.draw_solid(seen, plan.depth_first() || view.unlit);
    // Blended things must find the sky already behind them.
    pictures.sky.draw_behind(view);
    GLuint depth = soft_depths(view, plan, seen, scene);
    surfaces.draw_blended(seen, view.transparent);
    // Nothing is drawn into the scene after this. Temporal antialiasing still needs its depth, in
    // film.blend().
    if (view.antialiasing != Antialiasing::temporal) scene.drop_depth();

    Target& light = film.blend(card, view, film.resolve(card, scene), scene.depth());
    // Keeps the light before it is developed for display; plan_of() picks it up for the next
    // picture of this view.
    if (plan.mirrors || plan.bounces) film.keep_light(card, light);
    film.develop(card, view, light, depth, to, to_size, seconds);
}

// A side of the picture that the surfaces of a room mirror.
void Renderer::Inside::look_into_room(const ViewFrame& from, double seconds) {
    probes.find_rooms(from);
    // At most one side is drawn per frame. While the main sky gives no light yet, probes.next() is
    // not even asked, so no side is used up.
    if (!main.sky.lights(from.air) || !probes.next(from)) return;
    ViewFrame view{from.graphics, from.world, probes.eye(), probes.air(), probes.size(), Antialiasing::none};
    place_view(view, depth, seconds);
    view.world.take_in();
    skins.clear();
    surfaces.begin(view.place.origin, view.detail.pixels);
    // It ends for all, also for what is seen from across the map: the room is what counts.
    const Vec3 back = view.place.basis[2];
    // The plane gives far minus the distance ahead. With far at 20, a point 5 ahead gives 15 and
    // one 25 ahead gives -5, which is beyond the end.
    const Vec4 end(back, view.camera.far - glm::dot(back, view.place.origin));
    list.fill(view.world, view.sight, view.place.origin, view.detail, skins, {&end, 1});
    const size_t seen = surfaces.add(list, Surfaces::For::picture);
    surfaces.upload(skins);
    lamps.prepare(view, {}, {});
    card.textures.read_asked(false);
    main.sky.shine(view);
    roofs.tell(view);
    // An empty plan: no occlusion, no haze, and no mirrors within mirrors.
    describe(view, {});
    roofs.bind();
    // No shadows are looked up or drawn for this view; it makes do with those left by the view
    // drawn before.
    shadows.bind();
    probes.bind();
    main.sky.bind();
    decals.bind();
    begin_scene(view, probes.shot());
    card.begin_pass("mirrors");
    surfaces.draw_solid(seen, false);
    probes.keep();
}

// Meshes go to the card before anybody sees them, a few a frame, or a whole town would hold up the one in which it
// appears. While a screen covers the world nobody minds longer frames.
void Renderer::Inside::put_ahead(const Graphics& graphics) {
    constexpr int64_t kTime = 1000, kCoveredTime = 6000, kRest = 1'000'000;  // [µs]
    constexpr int kLooks = 4000;
    const int64_t began = Clock::microseconds(), time = graphics.covered > 0 ? kCoveredTime : kTime;
    // After a full round it rests for a second, then starts over to find meshes that have come
    // since.
    if (began - went_ahead < kRest) return;
    // The clock is read before each mesh, so a single large one can overrun the time. The limit on
    // looks ends a frame's walk through meshes that are quickly dealt with; next_ahead keeps the
    // place for the next frame.
    for (int looks = 0; looks < kLooks && Clock::microseconds() - began < time; ++looks) {
        const MeshPtr mesh = graphics.world.next_mesh(next_ahead);
        if (!mesh) {
            next_ahead = 0, went_ahead = began;
            return;
        }
        card.meshes.get(mesh, 0);
    }
}

// A portrait, a stage of the menu, a tile of the map picture.
void Renderer::Inside::draw_other(Graphics& graphics, View& it, double seconds) {
    if (!it.camera || it.draws == View::Draws::never) return;
    const bool kept = it.draws == View::Draws::once || !it.read_backs.empty();
    // Set before drawing, so a receiver that asks for another picture below is not overruled.
    if (it.draws == View::Draws::once) it.draws = View::Draws::never;
    Pictures& pictures = others.try_emplace(it.id(), card).first->second;
    pictures.finished.shape(it.size, GL_RGBA8, 0);
    ViewFrame view{graphics,   it.visual_world(),
                   *it.camera, it.camera->environment ? *it.camera->environment : *it.environment,
                   it.size,    it.antialiasing};
    view.transparent = it.transparent, view.unlit = it.unlit, view.full_detail = it.full_detail;
    // A picture that is kept or read back is not improved by a later one, so it asks for its
    // textures whole.
    view.whole = kept;
    pictures.clock.begin(it.measured);
    draw_view(view, pictures, pictures.finished.frame(), it.size, seconds);
    pictures.clock.end();
    it.gpu_microseconds = pictures.clock.microseconds();
    card.textures.put(it.texture, pictures.finished.color());

    for (size_t i = 0; i < it.read_backs.size();) {
        // With frames_left at 2, the first drawing leaves 1 and waits, and the second reaches 0
        // and reads.
        if (--it.read_backs[i].frames_left > 0) {
            ++i;
            continue;
        }
        // Moved out and erased before the call, because the receiver may change the list. The
        // index stays, as the next entry has slid into this place.
        auto done = std::move(it.read_backs[i].done);
        it.read_backs.erase(it.read_backs.begin() + std::ptrdiff_t(i));
        done(read_pixels(pictures.finished.frame(), it.size));
    }
}

Renderer::Renderer(RenderKind kind, bool patient) : inside_(std::make_unique<Inside>(kind)) {
    inside_->card.textures.patient = patient;
}
// Stands here because the unique_ptr can delete Inside only where that type is complete.
Renderer::~Renderer() = default;

void Renderer::draw(Game& game, IVec2 window) {
    Game::Use use(game);
    Graphics& graphics = game.state<Graphics>();
    inside_->window = window;
    ++gl::Stream::frame;
    // Done before anything is drawn, since forget() destroys the programs that references point
    // to.
    if (const int edits = game.state<ShaderEdits>().times; inside_->edits != edits) {
        inside_->edits = edits;
        inside_->card.programs.forget();
    }
    int64_t began = Clock::microseconds();
    inside_->card.stats = {};
    DrawnShares& shares = game.state<DrawnShares>();
    shares.shares.clear();
    inside_->card.shares = shares.watchers > 0 ? &shares : nullptr;
    inside_->card.textures.exchange_packed(2);
    inside_->card.textures.take_read();
    inside_->gpu_clock.begin(graphics.gpu_watchers > 0);
    inside_->notice_scene(game);
    // A copy: a picture's receiver may end its view.
    std::vector<Ref<View>> views(graphics.views.begin(), graphics.views.end());
    for (const Ref<View>& view : views)
        if (view) inside_->draw_other(graphics, *view, game.frame_time());
    // Runs after the views were drawn, because a receiver may have ended one. It frees the targets
    // and film of that view.
    std::erase_if(inside_->others, [&](const auto& it) {
        return std::none_of(graphics.views.begin(), graphics.views.end(),
                            [&](View* v) { return v->id() == it.first; });
    });
    bool first = false;  // of a scene: it waits for its pictures
    if (graphics.camera && graphics.covered == 0) {
        // Rounds to the nearest pixel: 1920 by 1080 at a scale of 0.75 gives 1440 by 810. A window
        // without extent still gets one pixel.
        IVec2 size = glm::max(IVec2(Vec2(window) * graphics.options.render_scale + 0.5f), IVec2(1));
        ViewFrame view{graphics,
                       graphics.world,
                       *graphics.camera,
                       graphics.camera->environment ? *graphics.camera->environment : *graphics.environment,
                       size,
                       graphics.options.antialiasing};
        view.main = true;
        if (size.x < window.x && inside_->card.kind == RenderKind::desktop) view.grown = window;
        view.whole = first = inside_->starts();
        // Must be finished before the main view, which fills the same list and view block again.
        inside_->look_into_room(view, game.frame_time());
        inside_->draw_view(view, inside_->main, 0, window, game.frame_time());
    } else {
        // This colour goes straight to the window without film.develop(), so it is not passed
        // through light_of() as in begin_scene().
        Color back = graphics.environment->background_color;
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, window.x, window.y);
        glClearColor(back.r, back.g, back.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    inside_->put_ahead(graphics);
    inside_->interface.draw(game.state<Controls>().painted(), window, first);
    inside_->gpu_clock.end();

    // The reference is to graphics.stats, so the lines below complete the copy and not the card's
    // own counts.
    FrameStats& stats = graphics.stats = inside_->card.stats;
    stats.cpu_microseconds = Clock::microseconds() - began;
    stats.gpu_microseconds = inside_->gpu_clock.microseconds();
    stats.texture_bytes = inside_->card.textures.bytes();
    stats.mesh_bytes = inside_->card.meshes.bytes();
    stats.target_bytes = Target::all_bytes();
    constexpr int64_t kSweeps = 10'000'000;  // [µs] between them
    // At most once in ten seconds, reckoned from the start of the frame.
    if (began - inside_->swept > kSweeps) inside_->swept = began, inside_->sweep();
}

// Call it after draw() and before the buffers are swapped, as the back buffer is undefined after
// that. Rows are exchanged from the outside in: of five, 0 with 4 and 1 with 3, while row 2 stays.
Image Renderer::picture() {
    Image image = read_pixels(0, inside_->window);
    for (int y = 0; y < image.height / 2; ++y)
        std::swap_ranges(image.at(0, y), image.at(0, y) + image.width * 4, image.at(0, image.height - 1 - y));
    return image;
}

void Renderer::prepare_programs(const std::function<bool(float)>& progress) {
    GraphicsCard& card = inside_->card;
    Target small;
    // Uses the scene's usual formats, because drivers may finish a program differently for each
    // target format.
    small.shape({8, 8}, GL_RGBA16F, inside_->depth.reversed ? GL_DEPTH_COMPONENT32F : GL_DEPTH_COMPONENT24);
    small.bind();
    card.programs.build_all(false, [&](const Program& program, float done) {
        // Bound again each time, since `progress` may have bound another frame, as draw_bar()
        // does.
        small.bind();
        card.cover(program);  // drivers finish them at the first use
        return progress(done);
    });
}

void Renderer::draw_bar(IVec2 window, const std::string& word, float done) {
    constexpr Color kGround{0.02f, 0.025f, 0.03f}, kTrack{0.1f, 0.11f, 0.12f}, kBar{0.96f, 0.76f, 0.2f};
    // In a window of 1920 by 1080 the bar is 640 wide and 6 high, at 640 from the left and 900
    // from the top. The lower limits keep bar and text visible in small windows.
    const float width = float(window.x) / 3, height = float(std::max(window.y / 180, 2)), left = width,
                top = float(window.y) * 5 / 6;
    // The painter records into these strokes; they are drawn by interface.draw() below and must
    // live until then.
    Strokes strokes;
    Painter painter(strokes);
    painter.rect({0, 0, float(window.x), float(window.y)}, kGround);
    painter.rect({left, top, width, height}, kTrack);
    painter.rect({left, top, width * done, height}, kBar);
    painter.text(
        {left, top - 2 * height}, word,
        {.size = std::max(window.y / 36, 14), .color = white(0.85f), .align = Align::center, .width = width});
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, window.x, window.y);
    inside_->interface.draw({{&strokes, Vec2(0), 1, {}}}, window, true);
}
std::string Renderer::adapter() const { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

}  // namespace engine
