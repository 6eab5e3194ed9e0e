#include "game/bots/bot_brain.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/bots/bot_pace.h"
#include "game/shared/mode.h"

namespace game {
namespace {

Sensed packed(const Fighter& it) {
    Sensed out;
    if (!it.alive) return out;
    auto mark = [&](bool on, int flag) { out.flags = uint8_t(out.flags | (on ? flag : 0)); };
    mark(true, Sensed::ALIVE);
    mark(it.is_skydiving(), Sensed::SKYDIVING);
    mark(it.is_shielded(), Sensed::SHIELDED);
    mark(it.silenced, Sensed::SILENCED);
    mark(it.flashlight_on, Sensed::LIGHT);
    mark(it.underwater, Sensed::UNDERWATER);
    mark(it.is_crouching || it.is_prone, Sensed::CROUCHING);
    const auto* bot = dynamic_cast<const Bot*>(&it);
    mark(bot ? bot->treads() : it.is_on_floor(), Sensed::ON_FLOOR);
    out.pos = it.world_position();
    out.team = it.team;
    out.hspd = glm::length(flat(it.velocity));
    out.shot_age = it.time - it.last_shot_time;
    return out;
}

}  // namespace

BotBrain& BotBrain::of(Object& match) {
    struct Held {
        Ref<BotBrain> brain;
    };
    Ref<BotBrain>& brain = match.game().scene_state<Held>().brain;
    if (!brain) {
        brain = &match.add<BotBrain>();
        brain->name = "CerebroBots";
    }
    return *brain;
}

void BotBrain::queue_think(Bot& bot) { of(*bot.parent()).push(bot); }

void BotBrain::push(Bot& bot) {
    bot._think_queued = true;
    (bot.update_divisor() <= 1 ? _near : _far).emplace_back(&bot);
}

void BotBrain::frame(float) {
    if (_near.empty() && _far.empty()) return;
    const int64_t started = Clock::microseconds();
    const bool steady = BotPace::of_current().steady;
    take_batch(steady ? STEADY_PER_FRAME : MAX_PER_FRAME);
    if (count_ == 0) return;
    _sense_batch();
    for (size_t i = 0; i < count_; ++i) {
        if (!steady && i >= MIN_PER_FRAME && Clock::microseconds() - started > BUDGET_US) return put_back(i);
        ProfScope prof("bots_pensar");
        if (Bot* bot = batch_[i].who.get()) bot->think_now(batch_[i].sense);
    }
}

void BotBrain::take_batch(size_t at_most) {
    count_ = 0;
    while (count_ < at_most && !(_near.empty() && _far.empty())) {
        auto& queue = _near.empty() ? _far : _near;
        if (queue.front()) batch_[count_++].who = queue.front();
        queue.pop_front();
    }
}

void BotBrain::_sense_batch() {
    ProfScope prof("bots_visao_paralela");
    all_.clear();
    for (const Ref<Fighter>& it : Mode::current().combatants) all_.push_back(it ? packed(*it) : Sensed{});
    const auto living = std::ranges::count_if(all_, [](const Sensed& it) { return it.flags != 0; });
    BotPace::of_current().adapt_to(int(living));
    for (size_t i = 0; i < count_; ++i) batch_[i].input = batch_[i].who->sense_input();
    auto sense_one = [this](size_t i) { sense(batch_[i].input, all_, batch_[i].sense); };
    constexpr size_t kWorthWaking = 400;  // pairs of fighters; a few are looked at before a worker is awake
    if (count_ * all_.size() >= kWorthWaking) return Jobs::each(count_, sense_one);
    for (size_t i = 0; i < count_; ++i) sense_one(i);
}

// Those that are left stay marked as queued and come first in the next frame.
void BotBrain::put_back(size_t from) {
    for (size_t i = count_; i-- > from;)
        if (Bot* bot = batch_[i].who.get()) (bot->update_divisor() <= 1 ? _near : _far).emplace_front(bot);
}

}  // namespace game
