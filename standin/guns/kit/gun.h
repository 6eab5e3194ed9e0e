#pragma once
// What the guns share: small parts, and the way from parts to a file. Guns are drawn in millimetres
// with the bore on y 0, the muzzle toward -x and their left side toward +z.
#include "standin/kit/assets.h"
#include "standin/kit/finishes.h"

namespace standin {

// --- parts

// A cross-section square to x: a box with rounded corners.
struct Station {
    float x, y;  // middle
    float height, width;
    float round;
    float z = 0;
};
Solid body_along_x(const std::vector<Station>& stations, int corner_steps = 3);
// The same, hung from a point and leaning back by so many degrees from straight down: grips. Stations count x
// downward.
Solid hung(const std::vector<Station>& stations, Vec3 from, float lean, int corner_steps = 3);
Solid rail(float x0, float x1, float top, float width = 21.2f,
           float base = 6);                                      // slotted top rail, flat at `top`
Solid screw(Vec3 at, Vec3 out, float radius, bool hex = false);  // head with its slot
Solid pin(float x, float y, float half_width, float radius);     // through the body, domed ends
// Along x, upright, for grips and slides.
Solid ribs(float x0, float x1, int count, Vec3 size, Vec3 middle, float lean = 0);
Solid trigger(Vec3 pivot, float length);
Solid trigger_guard(float x0, float x1, float y_top, float depth, float width = 9, float thick = 2.6f);
Solid bore(float x, float radius);  // a dark end for the barrel
// A profile turned about x and open inside: what sits round a tube that can be looked through.
Solid hoop(std::vector<Vec2> profile, float inner, int sides = 28, Vec3 centre = {});
// A cartridge lying along x with its tip toward -x, its base at `at`; the case and the bullet apart.
Solid cartridge_case(Vec3 at, float length, float radius);
Solid bullet(Vec3 at, float length, float radius);
// A front post between ears that end below its tip, standing on y0.
Solid front_post(float x, float y0, float tip, float width = 2.2f);
Solid side_ears(float x, float y0, float tip, float gap, float depth = 12);
// A ring to look through, on a foot that stands on y0.
Solid peep(float x, float y0, float line, float opening = 4.6f, float ring = 1.7f);
// A box magazine hung from `top`: lean is how far its foot stands forward, bend how much of that comes as a
// curve.
struct Magazine {
    Vec3 top;
    float length, depth, width;
    float lean = 0, bend = 0;
    int ribs = 3;
    float plate = 5;  // thickness of the foot plate, 0 for none
    float round = 3;
};
Solid magazine(const Magazine& m);
// Shallow pockets of that outline in both sides of a body that is 2 * half_width wide.
Solid recessed(const Solid& body, const Outline& pocket, float half_width, float depth);
// Upright grooves in both sides of a slide that is 2 * half_width wide.
Solid serrated(Solid slide, float x0, float x1, int count, float y0, float y1, float half_width,
               float depth = 0.9f, float lean = 0);
Solid ar_grip(Vec3 from, float lean = 24, float length = 92);

// --- the whole gun

class Gun {
public:
    explicit Gun(std::string name) : name_(std::move(name)) {}
    // "Body" and what moves. Finishes are numbered in the order of their first use here.
    int finish(Finish finish);
    void add(const std::string& node, const Solid& solid, int finish, float detail = 1);
    void body(const Solid& solid, int finish, float detail = 1) { add("Body", solid, finish, detail); }
    void origin(const std::string& node, Vec3 at);  // of a moving part
    static DressSettings small(int image = 1024) {  // finer wear for pistols and what else is held near
        DressSettings set;
        set.image = image;
        set.bevel = 0.0005f, set.wear_width = 0.0013f, set.shade_reach = 0.03f;
        return set;
    }
    bool upside_down = false;                              // stored half a turn about x
    Model model(float lift, DressSettings settings = {});  // raises all by so many mm, then dresses
    // Of that model, once it was made: a picture over its texture coordinates, three numbers of 0 to 1 at each spot.
    Bytes mask(const std::function<Vec3(const Spot& spot, int finish)>& paint) const;

private:
    std::string name_;
    std::vector<Part> parts_;
    std::vector<Finish> finishes_;
    std::vector<std::pair<std::string, Vec3>> origins_;
    DressSettings dressed_;
};

}  // namespace standin
