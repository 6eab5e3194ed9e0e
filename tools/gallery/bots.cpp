// Bots from the side and from above: who goes where, sees what and has decided what.
#include <cstdlib>

#include "engine/base/text.h"
#include "game/core/teams.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/match/zone/zone_mode.h"
#include "game/shared/bodies.h"
#include "game/shared/makers.h"
#include "game/shared/network.h"
#include "tools/gallery/bot_maze.h"
#include "tools/worlds/played/place_fight.h"

namespace {

using namespace gallery;

// Laid over any match: white ways, a yellow wedge of what each bot has before it, a red line to whom it fights,
// and a word with its state and its health.
class BotChart : public Placed {
public:
    void enter() override {
        static const MeshPtr cube = make_mesh(box_surface(Vec3(1)));
        const Color colors[] = {{1, 1, 1, 1}, {1, 0.85f, 0.2f, 1}, {1, 0.15f, 0.1f, 1}};
        for (int i = 0; i < 3; ++i) {
            lines_[i] = &add<InstancedMesh>();
            lines_[i]->mesh = cube;
            lines_[i]->change().never_culled = true;
            lines_[i]->change().shadow = Shadow::off;
            MaterialPtr flat = make_material(colors[i]);
            flat->unshaded = true;
            lines_[i]->change().material = flat;
        }
    }
    void frame(float) override {
        for (InstancedMesh* it : lines_) it->instances.clear();
        for (const Ref<Fighter>& one : Mode::current().combatants)
            if (auto* bot = dynamic_cast<Bot*>(one.get())) show(*bot);
        for (InstancedMesh* it : lines_) it->changed();
    }

private:
    void line(int which, Vec3 a, Vec3 b, float wide) {
        if (glm::distance(a, b) < 0.01f) return;
        Mat3 along = looking_along(b - a);
        along[0] *= wide, along[1] *= wide, along[2] *= glm::distance(a, b);
        lines_[which]->instances.push_back(InstancedMesh::instance({along, (a + b) * 0.5f}));
    }
    void show(Bot& bot) {
        constexpr std::string_view kStates[] = {"anda", "luta", "cobre", "espia", "caça"};
        constexpr float kHigh = 3.2f;  // [m], above the walls
        WorldText*& word = words_[&bot];
        if (!word) {
            word = &add<WorldText>();
            word->set_rotation({-kPi / 2, 0, 0});
            word->over_everything = true;
            word->pixel_size = 0.03f;
            word->outline = 6;
            word->color = Teams::color(bot.team).lightened(0.3f);
        }
        word->set_visible(bot.alive);
        if (!bot.alive) return;
        const Vec3 up{0, kHigh, 0}, here = bot.drawn_position() + up;
        word->set_position(here + Vec3(0, 0.3f, 1.1f));
        word->text = std::string(kStates[int(bot.tactic())]) + " " + std::to_string(int(bot.health));
        word->change();
        Vec3 from = here;
        for (size_t i = bot.next_point(); i < bot.path().size(); ++i) {
            line(0, from, bot.path()[i] + up, 0.07f);
            from = bot.path()[i] + up;
        }
        for (float side : {-0.6f, 0.6f}) line(1, here, here + from_yaw(side) * bot.forward() * 3.0f, 0.06f);
        if (bot.target()) line(2, here, bot.target()->drawn_position() + up, 0.08f);
    }
    InstancedMesh* lines_[3] = {};
    std::map<Ref<Bot>, WorldText*> words_;
};

Camera& from_above(Placed& root, float metres) {
    Camera& camera = look_from(root, {0, 80, 0.01f}, Vec3(0));
    camera.ortho_height = metres;
    return camera;
}

// Goes behind one of the fighters, and to the next when that one falls.
class ChaseCamera : public Camera {
public:
    size_t who = 0;
    void frame(float dt) override {
        const auto& all = Mode::current().combatants;
        if (all.empty()) return;
        if (!is_current()) make_current();  // a match has a camera of its own
        Fighter* it = all[who % all.size()].get();
        if (!dynamic_cast<Bot*>(it)) return void(++who);
        dead_ = it->alive ? 0 : dead_ + dt;
        if (dead_ > 1.5f) ++who;
        it->spectated = true;
        const Vec3 at = it->drawn_position() + Vec3(0, 1.3f, 0);
        const Vec3 wished = at + from_yaw(it->rotation().y) * Vec3(1.1f, 0.5f, 2.6f);
        eye_ = somewhere(eye_) ? lerp(eye_, wished, ease(5, dt)) : wished;
        PhysicsWorld& world = PhysicsWorld::of_current();
        if (const Hit wall = world.ray(at, eye_, {.mask = collision::world, .self = it}))
            eye_ = lerp(at, wall.point, 0.85f);
        set_position(eye_);
        look_at(at + it->forward() * 1.5f);
    }

private:
    Vec3 eye_ = kNowhere;
    float dead_ = 0;
};

struct Server : Object, Network {  // nobody plays here
    bool dedicated() const override { return true; }
    void enter() override { make_current(); }
};

// Leads a fight from place to place, each for so long.
class NextPlace : public Object {
public:
    NextPlace(PlaceFight& fight, std::vector<std::string> names) : fight_(fight), names_(std::move(names)) {}
    void step(float dt) override {
        constexpr float kStay = 20;  // [s]
        if (fight_.state != Mode::State::PLAYING || now_ + 1 >= names_.size() || (time_ += dt) < kStay)
            return;
        time_ = 0;
        if (const PlaceFight::Place* place = fight_.find(names_[++now_])) fight_.go_to(*place);
    }

private:
    PlaceFight& fight_;
    std::vector<std::string> names_;
    size_t now_ = 0;
    float time_ = 0;
};

void chase(Placed& root) {
    const char* who = std::getenv("BOT");
    auto camera = make<ChaseCamera>();
    camera->who = who ? size_t(std::atoi(who)) : 0;
    root.add(std::move(camera)).make_current();
}

void play_alone(Placed& root) {
    root.game().state<Makers>().bot = [] { return make<Bot>(); };
    root.add<Server>();
    const char* named = std::getenv("MODE");
    const std::string_view mode = named ? named : "";
    if (mode == "zona")
        root.add<ZoneMode>();
    else if (mode == "bomba")
        root.add<BombMode>();
    else
        root.add<TdmMode>();
}

}  // namespace

GALLERY("bots", "Bots fight in a maze") {
    look_from(root, {4, 17, 27}, {0, 0, 2}, 60);
    sunshine(root);
    root.add<BotMaze>();
}

GALLERY("bot_near", "Behind the shoulder of one of them: BOT=3 takes another") {
    sunshine(root);
    root.add<BotMaze>();
    chase(root);
}

GALLERY("bots_above", "The same from above, with their ways, views and states") {
    from_above(root, BotMaze::CELL * BotMaze::SIDE + 3);
    sunshine(root, {0.2f, 1, 0.1f});
    root.add<BotMaze>();
    root.add<BotChart>();
}

GALLERY("mates", "Mates in one line: of names that would lie over each other the nearest is read") {
    look_from(root, {0, 1.6f, 0}, {0, 1.6f, -10}, 75);
    sunshine(root);
    floor(root, 80);
    root.add<StaticBody>().add_shape(box_shape({80, 1, 80}), {Mat3(1), {0, -0.5f, 0}});
    const char* names[] = {"Carcará", "Sombra", "Urso", "Pitbull", "Gavião Real", "Onça"};
    int i = 0;
    for (const Vec3 at : {Vec3(-0.6f, 0, -5), Vec3(-0.4f, 0, -9), Vec3(0.2f, 0, -14), Vec3(1.5f, 0, -20),
                          Vec3(5, 0, -15), Vec3(-7, 0, -30)}) {
        auto made = make<Bot>();
        made->display_name = names[i++];
        made->set_position(at);
        root.add(std::move(made)).show_ally_mark();
    }
}

GALLERY("match_above", "A whole match of bots from above; MODE=zona or bomba takes another") {
    from_above(root, 72);
    play_alone(root);
    root.add<BotChart>();
}

GALLERY("match_near", "The same over the shoulder of one of them; BOT=3 takes another") {
    play_alone(root);
    chase(root);
}

GALLERY("place_fight",
        "Bots fight at PLACE on the great island, seen over the shoulder of one of them; PLACE=Porto,Castelo "
        "goes "
        "on to the next after 20 s") {
    root.game().state<Makers>().bot = [] { return make<Bot>(); };
    root.game().state<MatchOptions>().tdm_players = 9;
    root.add<Server>();
    const char* place = std::getenv("PLACE");
    const std::vector<std::string> names = split(place ? place : "", ",");
    PlaceFight& fight = root.add<PlaceFight>(names.empty() ? "" : names.front());
    root.add<NextPlace>(fight, names);
    root.add<ChaseCamera>().make_current();
}
