/*
 * Takes the light of a view through post-processing, and keeps what must last between pictures:
 * the blended past, the exposure, and the camera's last matrix and place. shift() changes the
 * view's matrices, so it has to run before the view is drawn with them, and blend() afterwards.
 * develop() updates the exposure, adds glow, then runs a chain of steps, of which the last draws
 * into the caller's frame. The past and the exposure each have two targets that swap roles, since
 * a texture can't be read while it is drawn to.
 */
#include "engine/render/film.h"

#include <functional>
#include <utility>

namespace engine {

// The size of blended pictures: `grown` if the view sets it, or else the size it is drawn at.
static IVec2 grown(const ViewFrame& view) { return view.grown.x > 0 ? view.grown : view.size; }

// Light that has one sample already is handed back as it is; otherwise the result stays in single_
// until the next call.
Target& Film::resolve(GraphicsCard& card, Target& scene) {
    if (scene.samples() <= 1) return scene;
    single_.shape(scene.size(), GL_RGBA16F, 0);
    single_.begin();
    card.sheet("resolve")
        .picture("source", scene.color(), GL_TEXTURE_2D_MULTISAMPLE)
        .set("form", {float(scene.samples()), 0, 0, 0})
        .draw();
    return single_;
}

void Film::shift(ViewFrame& view) {
    ViewBlock& b = view.block;
    // The matrix of the picture before, for places relative to the present eye.
    Mat4 back(1);
    // A place 5 m ahead of an eye that has moved 1 m ahead was 6 m ahead of the last eye.
    back[3] = Vec4(view.place.origin - last_eye_, 1);
    b.last_to_clip = last_to_clip_ * back;
    // Kept before the shift below is added, so that last_to_clip never contains a shift.
    last_to_clip_ = b.to_clip;
    last_eye_ = view.place.origin;
    if (view.antialiasing != Antialiasing::temporal) {
        // Otherwise a later return to temporal antialiasing would blend with a stale picture.
        has_past_ = false;
        return;
    }
    // Mirrors the digits of i behind the point: 3 in base 2 is 11, which gives 0.5 + 0.25 = 0.75,
    // and 0.25 once centred.
    auto spread = [](int i, int base) {  // evenly over the pixel, in any number of pictures
        float at = 0, share = 1;
        for (; i > 0; i /= base) share /= float(base), at += share * float(i % base);
        return at - 0.5f;
    };
    // Each pixel that is made of them gets as many samples.
    constexpr float kSamples = 8;
    const float made = float(grown(view).x) / float(view.size.x);
    // Counts from 1, since 0 would shift to the very corner of the pixel. At twice the width, made
    // is 2 and the round has 8 * 4 = 32 shifts.
    shifts_ = shifts_ % round_i(kSamples * made * made) + 1;
    shift_ = {spread(shifts_, 2), spread(shifts_, 3)};
    const Vec2 by(shift_.x * 2 * b.picture.z, shift_.y * 2 * b.picture.w);
    // Adds a share of w, so that after the division by w the shift is the same at every depth. The
    // inverse has to be made anew to match.
    for (int c = 0; c < 4; ++c)
        b.to_clip[c].x += by.x * b.to_clip[c].w, b.to_clip[c].y += by.y * b.to_clip[c].w;
    b.from_clip = glm::inverse(b.to_clip);
    b.sky_form.w = -std::log2(made);
}

Target& Film::blend(GraphicsCard& card, const ViewFrame& view, Target& light, GLuint depth) {
    if (view.antialiasing != Antialiasing::temporal || !depth) return light;
    const IVec2 size = grown(view);
    past_now_ = 1 - past_now_;
    Target &to = past_[past_now_], &before = past_[1 - past_now_];
    // Has to be checked before shape() below gives the old picture the new size and hides the
    // change.
    if (before.size() != size) has_past_ = false;
    to.shape(size, GL_RGBA16F, 0);
    before.shape(size, GL_RGBA16F, 0);
    to.begin();
    card.sheet("temporal")
        .picture("source", light.color())
        .picture("before", before.color())
        .picture("depths", depth)
        .set("form", {!has_past_, float(size.x) / float(light.size().x), shift_.x, shift_.y})
        .set("slopes", {1 / view.projection[0][0], 1 / view.projection[1][1], 0, 0})
        .draw();
    has_past_ = true;
    return to;
}

void Film::keep_light(GraphicsCard& card, Target& light) {
    // Half the size, rounded up: 1921 x 1081 becomes 961 x 541.
    mirrored_.shape((light.size() + 1) / 2, GL_R11F_G11F_B10F, 0, 1, true);
    mirrored_.begin();
    // 0 and 1 stand where make_glow() passes its threshold and bloom.
    card.sheet("glow_down").picture("source", light.color()).set("form", {0, 1, 0, 0}).draw();
    glBindTexture(GL_TEXTURE_2D, mirrored_.color());
    glGenerateMipmap(GL_TEXTURE_2D);
}

void Film::make_glow(GraphicsCard& card, const ViewFrame& view, Target& light) {
    const Environment& air = view.air;
    IVec2 size = light.size();
    GLuint from = light.color();
    int levels = 0;
    float sun = view.suns.empty() ? 0 : view.suns[0]->energy;
    // A white wall in the sun does not glow yet.
    float threshold = air.glow_threshold * std::max(1.0f, sun * 0.8f);
    // From 1920 x 1080 the six levels go from 960 x 540 to 30 x 17. Small pictures stop early, and
    // with a side of 8 or less no level is made at all.
    for (; levels < kGlowLevels && std::min(size.x, size.y) > 8; ++levels) {
        size = (size + 1) / 2;
        glow_[levels].shape(size, GL_R11F_G11F_B10F, 0);
        glow_[levels].begin();
        card.sheet("glow_down")
            .picture("source", from)
            .set("form", {threshold, air.glow_bloom, levels == 0, 0})
            .draw();
        from = glow_[levels].color();
    }
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE);
    // Adds each level onto the next larger one, smallest first, so that glow_[0] ends up with the
    // sum that develop() reads.
    for (int i = levels - 1; i > 0; --i) {
        glow_[i - 1].bind();
        card.sheet("glow_up").picture("wide", glow_[i].color()).set("form", {0.9f, 0, 0, 0}).draw();
    }
    glDisable(GL_BLEND);
}

void Film::get_used_to(GraphicsCard& card, const ViewFrame& view, Target& light, GLuint depth,
                       double seconds) {
    const Environment& air = view.air;
    // A long pause counts as one second, and a clock that runs backwards as no time.
    float dt = float(std::clamp(seconds - last_, 0.0, 1.0));
    last_ = seconds;
    // After a cut, such as to the killer's view, the eye is used to the new light at once. A camera that only moves, be it
    // as fast as a plane, comes to where its speed leads.
    constexpr float kJump = 3;  // [m]
    const Vec3 moved = view.place.origin - std::exchange(from_, view.place.origin);
    // At 250 m/s and 0.02 s the camera is expected 5 m further on; only a miss of more than 3 m
    // counts as a cut.
    if (glm::distance(moved, speed_ * dt) > kJump) first_ = true;
    speed_ = moved / std::max(dt, 0.001f);
    // Place and speed are tracked even without automatic exposure, and a cut seen meanwhile stays
    // noted in first_ until the next metering.
    if (!air.auto_exposure) return;
    constexpr int kParts = 64;  // across and down
    metered_.shape(IVec2(kParts), GL_RG16F, 0, 1, true);
    metered_.begin();
    card.sheet("meter")
        .picture("source", light.color())
        .picture("depths", depth ? depth : card.textures.get(nullptr, "white"))
        .set("form", Vec4(1.0f / kParts))
        .draw();
    glBindTexture(GL_TEXTURE_2D, metered_.color());
    // Averages the 64 x 64 parts level by level down to a single texel.
    glGenerateMipmap(GL_TEXTURE_2D);

    now_ = 1 - now_;
    used_to_[now_].shape({1, 1}, GL_R16F, 0);
    used_to_[1 - now_].shape({1, 1}, GL_R16F, 0);
    used_to_[now_].begin();
    card.sheet("exposure")
        .picture("metered", metered_.color())
        .picture("before", used_to_[1 - now_].color())
        .set("form",
             {air.auto_exposure_min, air.auto_exposure_max, ease(air.auto_exposure_speed * 3, dt), first_})
        .set("mean", Vec4(air.auto_exposure_mean))
        .draw();
    first_ = false;
}

void Film::develop(GraphicsCard& card, const ViewFrame& view, Target& light, GLuint depth, GLuint to,
                   IVec2 size, double seconds) {
    const Environment& air = view.air;
    // Has to come before the steps, since "finish" reads used_to_[now_].
    get_used_to(card, view, light, depth, seconds);
    if (air.glow) make_glow(card, view, light);
    bool sharpen = depth && view.main && view.graphics.options.sharpen_weapon;

    struct Step {  // each draws from the picture of the one before
        IVec2 size;
        std::function<void(GLuint)> draw;
    };
    const MaterialPtr lens = view.main ? view.graphics.lens.material : nullptr;
    const ProgramText* lens_text = lens ? program_text(lens->program) : nullptr;
    bool blurs = lens_text && lens_text->modes.blurs, enlarge = light.size() != size;
    // Asked for ahead: the first to ask makes them, which would unbind what the sheet already holds.
    const GLuint black = card.textures.get(nullptr, "black"), white = card.textures.get(nullptr, "white");
    // At most four steps are added, as many as steps_ has targets. They capture locals by
    // reference, so they must run before this method returns.
    std::vector<Step> steps;
    steps.push_back(
        {light.size(), [&](GLuint) {
             card.sheet("finish")
                 .picture("source", light.color())
                 .picture("glow", air.glow ? glow_[0].color() : black)
                 .picture("used_to", air.auto_exposure ? used_to_[now_].color() : white)
                 .picture("depths", depth ? depth : white)
                 .set("film", {air.exposure, air.contrast, air.saturation, view.unlit ? 0 : air.white})
                 .set("form",
                      {air.glow_strength * 0.12f, air.brightness, view.transparent, sharpen ? 0.8f : 0})
                 .draw();
         }});
    if (view.antialiasing == Antialiasing::fxaa)
        steps.push_back(
            {light.size(), [&](GLuint from) { card.sheet("edges").picture("source", from).draw(); }});
    if (enlarge)
        steps.push_back({size, [&](GLuint from) {
                             card.sheet("enlarge")
                                 .picture("source", from)
                                 .set("form", {light.size().y < size.y ? 0.6f : 0, 0, 0, 0})
                                 .draw();
                         }});
    if (lens) steps.push_back({size, [&](GLuint from) { look_through(card, lens, from, blurs); }});

    GLuint from = 0;
    for (size_t i = 0; i < steps.size(); ++i) {
        if (i + 1 < steps.size()) {
            // The picture before the last feeds the lens, so it alone gets mipmaps, and only if
            // the lens blurs: with three steps, that is i = 1.
            steps_[i].shape(steps[i].size, GL_RGBA8, 0, 1, blurs && i + 2 == steps.size());
            steps_[i].begin();
        } else {
            glBindFramebuffer(GL_FRAMEBUFFER, to);
            glViewport(0, 0, size.x, size.y);
            // Set for the last step alone, and taken back after the loop, so that the steps
            // between and later sheets aren't turned over.
            card.upside_down = !view.main;
        }
        // The first step ignores `from`, which is still 0 then, and reads the light itself.
        steps[i].draw(from);
        from = steps_[i].color();
    }
    card.upside_down = false;
}

void Film::look_through(GraphicsCard& card, const MaterialPtr& lens, GLuint from, bool blurs) {
    glActiveTexture(GL_TEXTURE0 + unit::last_picture);
    glBindTexture(GL_TEXTURE_2D, from);
    // Works on the texture bound just above, so nothing else may be bound to this unit in between.
    if (blurs) glGenerateMipmap(GL_TEXTURE_2D);
    const Program& program = card.programs.picture(lens->program);
    if (program.text) card.materials.bind_alone(lens, *program.text, lens_);
    card.cover(program);
}

}  // namespace engine
