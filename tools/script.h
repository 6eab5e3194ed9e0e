#pragma once
// A small text file of timed input. Lines are taken one after another; "#" begins a remark.
//
//     wait 1.5              seconds
//     until dead            or alive, landed: the local player; playing, ended: the match; menu: there is none
//     pilot 1               a pilot plays from here on: in battle royale it jumps over the second town on its way
//     hardy 1               the player heals at once from here on, to see all of the match
//     strike 80             the nearest enemy takes so much damage from the player; "suffer 80": the player from them
//     take medkit 1         puts so many of a thing into the player's backpack
//     finger 0 200 500      puts a finger there, or drags it there; "lift 0" takes it away
//     press W               a key or button, down and up again in the next frame
//     down W / up W         letters, digits, "space", "shift", "enter", "escape", "f1", mouse "left", "right"
//     look 120 -10          moves the mouse by so many pixels, spread over the frame
//     point 640 360         puts the pointer there
//     pad y                 a button of a gamepad: from then on texts name its buttons
//     do fire 1 / do fire 0 an action by its name
//     picture name.png      writes what a player would see now
//     from 10,+1.7,-5 0,2,0 sees from there towards there, "+1.7" above the ground; a third word of 4 shows it as a
//                           scope of four times does; "from player" ends it
//     measure favela        tells what frames cost there this side of the card, as --stats does at the end
//     film name.jpg 10      from here on a picture every ten seconds: name_001.jpg and so on; "film off" ends it
//     scene backpack        goes to another scene
//     bots 5                so many in the battle royale that begins next
//     weather chuva         that it begins with; "event eclipse" and "season natal" likewise
//     seed 7                of all that is drawn by lot from here on
//     size 1366 768         makes the window smaller than it began
//     sky chuva             changes the weather over a world of the gallery that was begun with WEATHER=...
//     soldier 3,+0,5 1.2    lets one stand there, turned so far, to see whether one notices
//     smoke 3,+0.2,5        drops a smoke grenade there
//     shaders 1             reads shaders/ anew: so one sees at once what one has written there
//     memory menu           says what the program and the graphics card hold now, after the word "menu"
// The file "-" is the standard input, whose lines are taken as they come: so one looks round a map that takes minutes to
// build. The game stands still until the next line is there; the end of the input ends it.
#include <map>
#include <string>
#include <vector>

#include "engine/input/input.h"
#include "engine/scene/view.h"

namespace tools {

class Script {
public:
    std::string read(const std::string& path);  // what is wrong with the file, or nothing
    // Feeds the input of one frame; names of pictures to take after it are added to `pictures`.
    void frame(engine::Game& game, double time, std::vector<std::string>& pictures);
    std::string measured;  // what "measure" has called the view whose frames are to be measured now
    bool settles() const { return time_ < settled_at_; }  // somebody looks from a new place
    bool done() const {
        return !live_ && next_ >= lines_.size() && ups_.empty() && time_ + 1e-6 >= wait_until_;
    }

private:
    struct Line {
        std::string verb;
        std::vector<std::string> words;
        int number;
    };
    struct Now {  // what a line works on
        engine::Game& game;
        engine::Input& input;
        const std::vector<std::string>& words;
        std::vector<std::string>& pictures;
        int whole(size_t word) const { return std::stoi(words[word]); }
        float real(size_t word) const { return std::stof(words[word]); }
    };
    struct Verb {
        size_t words;  // that follow it at least
        void (*act)(Script&, const Now&);
    };
    static const std::map<std::string, Verb>& verbs();
    std::string parse(const std::string& text);  // as read()
    void ask();                                  // waits for the next line
    void film(std::vector<std::string>& pictures);
    void look_from(const Now& now);
    void key(const Now& now, bool down, bool up);
    void move_mouse(const Now& now, engine::Vec2 by);
    void put_finger(const Now& now);
    void lift_finger(const Now& now);

    bool live_ = false;
    std::vector<Line> lines_;
    size_t next_ = 0;
    double wait_until_ = 0, time_ = 0, settled_at_ = 0;
    bool hardy_ = false;
    engine::Ref<engine::Camera> eye_;      // of "from"
    std::vector<engine::InputEvent> ups_;  // of presses: a frame later
    engine::Vec2 pointer_{0};
    std::map<int, engine::Vec2> fingers_;
    struct Film {
        std::string name;            // empty: none is made
        double every = 0, next = 0;  // [s]
        int taken = 0;
    } film_;
};

}  // namespace tools
