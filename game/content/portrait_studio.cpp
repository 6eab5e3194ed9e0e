/*
 * Draws small pictures of things in views of their own and keeps them as textures by key. get()
 * hands out a finished picture or queues a job and returns null, so callers ask again until it is
 * there. The studio is an object in the tree, made at the first job; its frame() drops unwanted
 * jobs and begins at most one new view. The image read back goes through take() onto the shelf,
 * where later calls find it.
 */
#include "game/content/portrait_studio.h"

#include <algorithm>
#include <map>

#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/content/read_first.h"

namespace game {

struct PortraitStudio::Shelf {
    struct Picture {
        TexturePtr texture;  // null: it can't be drawn
        // The studio's turn of the last request; the entry with the lowest one is thrown out
        // first.
        int64_t asked = 0;
    };
    std::map<std::string, Picture, std::less<>> done;
    Ref<PortraitStudio> studio;
};

namespace {

// Views have a clear background, so a single pixel with alpha above 0 proves that something was
// drawn.
bool shows_something(const Image& picture) {
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (picture.at(x, y)[3]) return true;
    return false;
}

}  // namespace

// Null means either "not yet" or "can't be drawn". The order is called just for a new job, so the
// key must name everything that changes the picture.
TexturePtr PortraitStudio::get(const std::string& key, const std::function<Order()>& order) {
    Game& game = Game::current();
    Shelf& shelf = game.state<Shelf>();
    const int64_t turn = shelf.studio ? shelf.studio->turn_ : 0;
    if (const auto found = shelf.done.find(key); found != shelf.done.end()) {
        found->second.asked = turn;
        return found->second.texture;
    }
    if (!Graphics::has_display()) return nullptr;
    if (!shelf.studio) {
        auto studio = make<PortraitStudio>();
        studio->name = "PortraitStudio";
        studio->set_runs_when_paused(true);
        shelf.studio = &game.root().add(std::move(studio));
    }
    auto& jobs = shelf.studio->jobs_;
    const auto before = std::ranges::find_if(jobs, [&](const auto& job) { return job->key == key; });
    if (before != jobs.end()) {
        (*before)->asked = turn;
        return nullptr;
    }
    jobs.push_back(std::make_unique<Job>(Job{.key = key, .order = order(), .asked = turn}));
    return nullptr;
}

size_t PortraitStudio::left() {
    const Ref<PortraitStudio>& studio = Game::current().state<Shelf>().studio;
    return studio ? studio->jobs_.size() : 0;
}

void PortraitStudio::frame(float) {
    ++turn_;
    // A job not yet begun goes if it was not asked for lately: one asked for in turn 10 is still
    // kept in turn 13 and dropped in turn 14. Jobs with a view are always finished.
    std::erase_if(jobs_, [this](const auto& job) {
        return !job->view && job->order.while_wanted && job->asked < turn_ - 3;
    });
    int drawn = 0;
    for (const auto& job : jobs_) {
        if (!job->view) continue;
        ++drawn;
        ++job->frame;
        if (job->order.each_frame) job->order.each_frame(*job->view, job->frame);
    }
    if (drawn >= MOST_AT_ONCE) return;
    Job* next = nullptr;  // the last one asked for, of those the first
    for (const auto& job : jobs_)
        if (can_begin(*job) && (!next || job->asked > next->asked)) next = job.get();
    if (next) begin(*next);
}

bool PortraitStudio::can_begin(const Job& job) const {
    // All files must be read beforehand, so that set_up() need not wait for them in the middle of
    // a frame.
    return !job.view && std::ranges::all_of(job.order.files, read_first);
}

void PortraitStudio::begin(Job& job) {
    View& view = add<View>();
    view.transparent = true;
    view.environment->background = Environment::Background::clear;
    view.environment->occlusion = false;
    job.order.set_up(view);
    job.view = &view, job.frame = 0;
    // Captures a Ref and the key, not the job: studio or job may be gone when the image arrives.
    view.read_back(job.order.frames, [me = Ref<PortraitStudio>(this), key = job.key](Image picture) {
        if (me) me->take(key, std::move(picture));
    });
}

void PortraitStudio::take(const std::string& key, Image picture) {
    const auto job = std::ranges::find_if(jobs_, [&](const auto& it) { return it->key == key; });
    if (job == jobs_.end()) return;
    if ((*job)->view) (*job)->view->free();
    (*job)->view = nullptr;
    auto& done = game().state<Shelf>().done;
    // A blank image sends the job back to the queue without a view. With two tries left, the first
    // blank leaves one and the job is begun again; the second leaves none, and null is stored so
    // that nobody tries any more.
    if (shows_something(picture))
        done[key] = {make_texture(key, std::move(picture), true, false), turn_};
    else if (--(*job)->tries_left > 0)
        return;
    else
        done[key] = {nullptr, turn_};
    jobs_.erase(job);
    // One entry is added at a time, so removing one is enough. A picture thrown out is drawn anew
    // when it is next asked for.
    if (done.size() > MOST_KEPT)
        done.erase(std::ranges::min_element(done, {}, [](const auto& it) { return it.second.asked; }));
}

}  // namespace game
