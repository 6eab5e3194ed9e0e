// Brick tenements: nobody enters them, so only what the street sees is there.
#include "standin/houses/kit/rooms.h"
#include "standin/kit/grain.h"

namespace standin {
namespace {

// The size is in metres, while the house is drawn in centimetres. It takes in what stands out from
// the walls and above the roof, so the brick body is smaller. The ground floor counts as a storey,
// and there must be at least two, because the height above the shops is divided by storeys - 1.
struct Tenement {
    const char* file;
    Vec3 size;
    int storeys, across, deep;  // windows of a storey at the front and at the side
    Vec3 brick;
    bool escape;  // iron stairs at the front, else bay windows
    uint32_t seed;
};

Bytes make_tenement(const Tenement& t) {
    Thing it(t.file, t.size);
    Rooms r(it);
    const MaterialPtr brick = r.look("tijolo", t.brick), pale = r.look("pedra", {0.66f, 0.62f, 0.54f}),
                      concrete = r.look("concreto", {0.52f, 0.5f, 0.47f}),
                      tar = r.look("asfalto", {0.3f, 0.3f, 0.3f}),
                      iron = r.look("pintura", {0.14f, 0.15f, 0.16f}),
                      frame = r.look("madeira", {0.72f, 0.7f, 0.64f}),
                      wood = r.look("madeira", {0.26f, 0.13f, 0.09f}),
                      blind = r.look("tecido", {0.68f, 0.62f, 0.5f}),
                      zinc = r.look("metal", {0.55f, 0.56f, 0.56f}),
                      glass = plain_material("vidraca", {0.035f, 0.045f, 0.055f}, 0.08f);
    // [cm] out of the front; out of the walls; the ground floor.
    constexpr float kStands = 110, kCornice = 30, kShop = 345;
    // Half the width, less the cornice: 13 m gives 650 - 30 = 620. The front draws back further
    // than the other walls, to leave room for stairs or bays within the size.
    const float x = t.size.x * 50 - kCornice, back = -t.size.z * 50 + kCornice,
                front = t.size.z * 50 - kStands;
    // The tank's profile ends 240 above the roof, so its tip just reaches the full height: 1558 -
    // 240 = 1318.
    const float top = t.size.y * 100 - 240;  // of the roof; a tank stands on it
    // From floor to floor above the shops, with 40 kept free under the roof. Five storeys get
    // (1318 - 40 - 345) / 4 = 233.25.
    const float each = (top - 40 - kShop) / float(t.storeys - 1);
    // The walls are not centred on z = 0. A house 11 m deep has its front at 440 and its back at
    // -520, so the middle is -40 and half the depth 480.
    const float middle = (front + back) / 2, z = (front - back) / 2;

    r.box({-x, 0, back}, {x, top, front}, brick, Rooms::below | Rooms::above);
    r.quad({-x, top, back}, {2 * x, 0, 0}, {0, 0, 2 * z}, kUp, tar);
    const Mat3 turns[] = {from_yaw(0), from_yaw(radians(90)), from_yaw(radians(180)), from_yaw(radians(270))};
    for (int side = 0; side < 4; ++side) {
        // Each side is drawn as if it faced +z, then turned about the middle of the walls. On odd
        // sides width and depth change places. For side 0, 480 out from the middle at -40 gives
        // 440, which is the front.
        const float wide = side % 2 ? z : x, away = side % 2 ? x : z;
        const int count = side % 2 ? t.deep : t.across;
        r.place = Transform{turns[side], {0, 0, middle}};
        // A plinth, a band over the shops, the cornice with its brackets, and a low wall round the roof.
        r.box({-wide - 6, 0, away}, {wide + 6, 70, away + 6}, concrete, Rooms::back | Rooms::below);
        r.box({-wide - 8, kShop - 22, away}, {wide + 8, kShop, away + 10}, pale, Rooms::back);
        r.box({-wide - kCornice, top - 26, away}, {wide + kCornice, top + 8, away + kCornice}, pale,
              Rooms::back);
        r.box({-wide, top, away - 26}, {wide, top + 62, away}, brick, Rooms::below);
        // One bracket over each window, one between neighbours and one at each corner. Five
        // windows on a wall of 1240 give eleven brackets, 124 apart.
        for (int i = 0; i <= 2 * count; ++i) {
            const float at = -wide + 2 * wide * float(i) / float(2 * count);
            r.box({at - 9, top - 62, away}, {at + 9, top - 26, away + 20}, pale, Rooms::back | Rooms::above);
        }
        for (int storey = 0; storey < t.storeys; ++storey) {
            const float foot = storey ? kShop + each * float(storey - 1) + 88 : 96, high = storey ? 150 : 170;
            for (int i = 0; i < count; ++i) {
                const float at = -wide + 2 * wide * (float(i) + 0.5f) / float(count);
                // The middle window of the front's ground floor gives way to the door. With an odd
                // number across it is centred; an even number puts it half a window to one side.
                const bool door = !storey && !side && i == count / 2;
                if (door) {
                    r.box({at - 66, 0, away}, {at + 66, 250, away + 9}, pale, Rooms::back | Rooms::below);
                    // The leaf lies half a centimetre before its stone surround, so that the two
                    // faces don't share a plane.
                    r.quad({at - 48, 0, away + 9.5f}, {96, 0, 0}, {0, 222, 0}, {0, 0, 1}, wood);
                    r.box({at - 80, 0, away + 6}, {at + 80, 16, away + 46}, concrete,
                          Rooms::back | Rooms::below);
                    continue;
                }
                const float half = storey ? 47 : 62;
                // One number decides all that is special about a window, and it hangs on place and
                // seed, so a new seed reshuffles the house. Above the shops, below 0.05 is walled
                // up, up to 0.45 has a blind and over 0.9 a zinc box, so no window gets two of
                // these.
                const float chance = unit(cell_bits(i, storey, side, t.seed));
                if (chance < 0.05f && storey) {  // walled up
                    r.quad({at - half, foot, away + 1}, {2 * half, 0, 0}, {0, high, 0}, {0, 0, 1}, concrete);
                } else {
                    r.quad({at - half, foot, away + 1}, {2 * half, 0, 0}, {0, high, 0}, {0, 0, 1}, glass);
                    // A blind behind the pane.
                    const float drawn = chance < 0.45f ? high * (0.25f + chance) : 0;
                    // The blind hangs from the top: a chance of 0.2 draws 0.45 of the height, 67.5
                    // of 150. Glass, blind and frame lie at 1, 1.5 and 3 from the wall, to keep
                    // their planes apart.
                    if (drawn > 0)
                        r.quad({at - half + 5, foot + high - drawn, away + 1.5f}, {2 * half - 10, 0, 0},
                               {0, drawn, 0}, {0, 0, 1}, blind);
                    for (float bar : {-half + 3, 0.0f, half - 3})
                        r.quad({at + bar - 3, foot, away + 3}, {6, 0, 0}, {0, high, 0}, {0, 0, 1}, frame);
                    for (float up : {3.0f, high * 0.52f, high - 3})
                        r.quad({at - half, foot + up - 3, away + 3}, {2 * half, 0, 0}, {0, 6, 0}, {0, 0, 1},
                               frame);
                }
                // Sill and lintel are also built round walled-up windows.
                r.box({at - half - 10, foot - 12, away}, {at + half + 10, foot, away + 13}, pale,
                      Rooms::back);
                r.box({at - half - 12, foot + high, away}, {at + half + 12, foot + high + 22, away + 7}, pale,
                      Rooms::back);
                if (storey && chance > 0.9f)
                    r.box({at - 32, foot, away}, {at + 32, foot + 44, away + 30}, zinc, Rooms::back);
            }
        }
    }
    // What follows is placed by front, back and middle of the house itself, so the turn of the
    // last side must be undone first.
    r.place = {};
    const float room = kStands - 8;  // before the front
    if (t.escape) {                  // a landing at each storey, steep stairs from one to the next
        const float left = -x * 0.62f, right = x * 0.62f;
        for (int storey = 1; storey < t.storeys; ++storey) {
            const float y = kShop + each * float(storey - 1) + 30;
            r.box({left, y, front}, {right, y + 6, front + room}, iron, Rooms::back);
            for (float up : {52.0f, 100.0f})
                r.box({left, y + up, front + room - 5}, {right, y + up + 5, front + room}, iron);
            // Posts rise from the top of the landing into the upper rail, set in by 2 so that the
            // end ones stay within its length.
            for (int i = 0; i <= 8; ++i) {
                const float at = lerp(left + 2, right - 2, float(i) / 8);
                r.box({at - 2, y + 6, front + room - 5}, {at + 2, y + 102, front + room}, iron, Rooms::below);
            }
            // The comma joins the side rail and the slanting brace into one statement, so both
            // belong to the loop.
            for (float side : {left, right})
                r.box({side - 3, y + 96, front}, {side + 3, y + 102, front + room}, iron),
                    r.beam({side, y, front + room - 4}, {side, y - 70, front}, {6, 6}, iron);
            // The top landing has its rails, but no stairs leave it.
            if (storey + 1 == t.storeys) continue;
            // Flights change direction from storey to storey: the first climbs from x = -150 to
            // 90, the next from 150 to -90.
            const float way = storey % 2 ? 1.0f : -1.0f;
            for (float off : {18.0f, 74.0f})
                r.beam({-way * 150, y, front + off}, {way * 90, y + each, front + off}, {5, 12}, iron);
            // Treads fill the gap between the two beams. The ends, 0 and 12, are left out, as the
            // landings are there.
            for (int i = 1; i < 12; ++i) {
                const float s = float(i) / 12;
                r.box({-way * lerp(150.0f, -90.0f, s) - 10, y + each * s, front + 18},
                      {-way * lerp(150.0f, -90.0f, s) + 10, y + each * s + 3, front + 74}, iron);
            }
        }
    } else {  // bays of stone and glass from the first floor up
        for (float at : {-x * 0.6f, x * 0.6f}) {
            const float wide = x * 0.24f;
            // A bay is one solid block over all upper storeys; its windows are sheets laid 1
            // before its face. It stops where the brackets begin, and its cap covers the joint.
            r.box({at - wide, kShop - 30, front}, {at + wide, top - 62, front + room - 22}, pale,
                  Rooms::back);
            r.box({at - wide - 12, top - 62, front}, {at + wide + 12, top - 36, front + room}, pale,
                  Rooms::back);
            for (int storey = 1; storey < t.storeys; ++storey) {
                const float y = kShop + each * float(storey - 1) + 88;
                r.quad({at - wide + 16, y, front + room - 21}, {2 * wide - 32, 0, 0}, {0, 150, 0}, {0, 0, 1},
                       glass);
                for (float bar : {-0.34f, 0.34f})
                    r.box({at + bar * wide - 4, y, front + room - 22},
                          {at + bar * wide + 4, y + 150, front + room - 17}, frame, Rooms::back);
                r.box({at - wide - 4, y - 14, front}, {at + wide + 4, y, front + room - 12}, pale,
                      Rooms::back);
                // Narrow panes on both flanks, a little off the stone; s both picks the flank and
                // turns the pane's normal outward.
                for (float s : {-1.0f, 1.0f})
                    r.quad({at + s * (wide + 0.6f), y, front + 14}, {0, 0, room - 50}, {0, 150, 0}, {s, 0, 0},
                           glass);
            }
        }
    }
    // On the roof: the stairs' hut, a tank on legs, vents.
    r.box({-x * 0.7f, top, back + 90}, {-x * 0.7f + 260, top + 215, back + 370}, brick, Rooms::below);
    r.box({-x * 0.7f - 14, top + 215, back + 76}, {-x * 0.7f + 274, top + 229, back + 384}, tar);
    r.quad({-x * 0.7f + 90, top, back + 371}, {90, 0, 0}, {0, 200, 0}, {0, 0, 1}, wood);
    const Vec3 tank{x * 0.5f, top, middle - 40};
    for (float i : {-62.0f, 62.0f})
        for (float k : {-62.0f, 62.0f})
            r.box(tank + Vec3(i - 6, 0, k - 6), tank + Vec3(i + 6, 60, k + 6), iron, Rooms::below);
    // The profile starts at 58, just under the top of the 60 high legs, so that no gap shows
    // between them.
    r.add(turned_up({{58, 0}, {58, 95}, {204, 95}, {238, 12}, {240, 0}}, 14, tank), wood);
    for (float i : {-0.2f, 0.1f})
        r.box({x * i, top, middle + 120}, {x * i + 40, top + 70, middle + 160}, zinc, Rooms::below);
    r.finish();
    return it.file();
}

const Asset five_storeys(prop("predio_tijolo_a"), [] {
    return make_tenement({"predio_tijolo_a", {13, 15.58f, 11}, 5, 5, 4, {0.56f, 0.27f, 0.2f}, true, 2901});
});
// With 18.61 m the roof lies at 1621, and the floors are (1621 - 385) / 5 = 247.2 apart.
const Asset six_storeys(prop("predio_tijolo_b"), [] {
    return make_tenement({"predio_tijolo_b", {13, 18.61f, 13}, 6, 5, 5, {0.62f, 0.42f, 0.3f}, false, 2911});
});

}  // namespace
}  // namespace standin
