/*
 * Builds furniture from plain boxes, each given in the piece's own frame: x and z from its middle,
 * y from the floor or, for a picture, from its middle, with the back towards -z. Pieces that take
 * a yaw first make a Turn, which moves the place of the shared Rooms for as long as the method
 * runs, so that the boxes land where the piece stands. box and panel pass them on to Rooms, which
 * gathers them by material. Nothing reaches the Thing until finish is called on those Rooms.
 */
#include "standin/houses/kit/furnishings.h"

namespace standin {

// Holds the place of the Rooms at one piece for the length of a scope. The destructor puts the old
// one back, so a piece leaves no shift behind for the next.
class Furnishings::Turn {
public:
    Turn(Rooms& rooms, Vec3 p, float yaw) : r_(rooms), before_(rooms.place) {
        // The old place stands on the left, so p and yaw count within it: furniture in a house
        // that is itself placed moves with the house.
        r_.place = before_ * at(p, yaw);
    }
    ~Turn() { r_.place = before_; }

private:
    Rooms& r_;
    Transform before_;
};

void Furnishings::bed(Vec3 at, float yaw, float wide, Vec3 blanket) {
    Turn turn(r, at, yaw);
    box({0, 50, -98}, {wide + 8, 100, 6}, wood), box({0, 30, 98}, {wide + 8, 60, 5}, wood);
    box({0, 22, 0}, {wide, 20, 192}, wood), box({0, 42, 0}, {wide - 4, 20, 190}, white);
    // The blanket reaches 3 beyond the mattress at each side and lies 3 higher. It starts at z =
    // -39, clear of the pillow, which ends at -57.
    box({0, 45, 28}, {wide + 2, 20, 134}, r.look("tecido", blanket));
    box({0, 56, -74}, {wide * 0.7f, 10, 34}, white);
}

void Furnishings::bunk(Vec3 at, float yaw) {
    Turn turn(r, at, yaw);
    for (float x : {-44.0f, 44.0f})
        for (float z : {-97.0f, 97.0f}) box({x, 82, z}, {5, 164, 5}, olive);
    const MaterialPtr blanket = r.look("tecido", {0.33f, 0.36f, 0.25f});
    for (float y : {38.0f, 126.0f}) {
        box({0, y, 0}, {88, 6, 194}, olive), box({0, y + 9, 0}, {84, 13, 188}, blanket);
        box({0, y + 18, -76}, {56, 9, 30}, white);
    }
}

void Furnishings::table(Vec3 at, float yaw, Vec3 size) {
    Turn turn(r, at, yaw);
    box({0, size.y - 2, 0}, {size.x, 4, size.z}, wood);
    for (float x : {-1.0f, 1.0f})
        for (float z : {-1.0f, 1.0f})
            box({x * (size.x / 2 - 6), (size.y - 4) / 2, z * (size.z / 2 - 6)}, {6, size.y - 4, 6}, wood);
}

void Furnishings::chair(Vec3 at, float yaw) {
    Turn turn(r, at, yaw);
    box({0, 44, 0}, {42, 4, 42}, wood), box({0, 72, -19}, {42, 46, 4}, wood);
    for (float x : {-18.0f, 18.0f}) box({x, 21, 0}, {4, 42, 38}, wood);
}

void Furnishings::sofa(Vec3 at, float yaw, float wide, Vec3 color) {
    Turn turn(r, at, yaw);
    const MaterialPtr cloth = r.look("tecido", color), pad = r.look("tecido", color * 1.18f);
    box({0, 20, 0}, {wide, 28, 84}, cloth), box({0, 50, -34}, {wide, 64, 18}, cloth);
    for (float s : {-1.0f, 1.0f}) box({s * (wide / 2 - 8), 34, 2}, {16, 52, 82}, cloth);
    // One seat for about 80 of width, and at least one. The arms take 17 at either end: a width of
    // 160 gives 2 seats of 63, with pads 60 wide at x = -31.5 and 31.5.
    const int seats = std::max(1, round_i(wide / 80));
    const float each = (wide - 34) / float(seats);
    for (int i = 0; i < seats; ++i)
        box({-wide / 2 + 17 + each * (float(i) + 0.5f), 41, 8}, {each - 3, 14, 62}, pad);
}

void Furnishings::shelf(Vec3 at, float yaw, float wide, float high) {
    Turn turn(r, at, yaw);
    box({0, high / 2, -14}, {wide, high, 2}, wood);
    for (float s : {-1.0f, 1.0f}) box({s * (wide / 2 - 1.5f), high / 2, 0}, {3, high, 28}, wood);
    // rows counts the spaces, so there is one board more. A height of 200 gives 4 rows, with
    // boards at 4, 52.5, 101, 149.5 and 198.
    const int rows = std::max(2, round_i(high / 48));
    for (int i = 0; i <= rows; ++i) {
        const float y = 4 + (high - 6) * float(i) / float(rows);
        box({0, y, 0}, {wide - 6, 3, 27}, wood);
        if (i == rows) break;
        // Rows of books, each of one colour.
        const MaterialPtr backs[] = {red, blue, carton, white};
        float x = -wide / 2 + 5;
        for (int k = 0; x < wide / 2 - 24 && k < 2; ++k) {
            const float run = 24 + float((i * 7 + k * 11) % 5) * 7;
            // Where i + k leaves 3 the place stays empty, though x still moves on. Both book
            // heights, 23 and 27, are centred so that they stand on the board's upper face at y +
            // 1.5.
            if ((i + k) % 4 != 3)
                panel({x + run / 2, y + 13 + float((i + k) % 2) * 2, 1},
                      {run, 23 + float((i + k) % 2) * 4, 18}, backs[size_t(i * 2 + k) % 4]);
            x += run + 5;
        }
    }
}

void Furnishings::wardrobe(Vec3 at, float yaw, float wide, float high) {
    Turn turn(r, at, yaw);
    box({0, high / 2, 0}, {wide, high, 56}, wood);
    for (float s : {-1.0f, 1.0f}) {
        panel({s * wide / 4, high / 2 + 3, 29}, {wide / 2 - 5, high - 16, 2}, wood);
        panel({s * 6, high / 2, 31}, {2, 16, 3}, dark);
    }
}

void Furnishings::kitchen(Vec3 at, float yaw, float wide) {
    Turn turn(r, at, yaw);
    box({0, 42, 2}, {wide, 84, 56}, white), box({0, 87, 2}, {wide + 2, 5, 60}, steel);
    const int doors = std::max(2, round_i(wide / 50));
    for (int i = 0; i < doors; ++i)
        box({-wide / 2 + wide * (float(i) + 0.5f) / float(doors), 43, 31}, {wide / float(doors) - 4, 70, 2},
            wood);
    box({-wide / 4, 90.5f, 2}, {50, 2, 38}, dark), box({-wide / 4, 104, -18}, {3, 28, 3}, steel);
    box({wide / 4, 91, 2}, {56, 3, 48}, dark);
    box({0, 178, -12}, {wide, 66, 32}, wood);
    for (int i = 1; i < doors; ++i)
        box({-wide / 2 + wide * float(i) / float(doors), 178, 4.5f}, {1.5f, 62, 1.5f}, dark);
}

void Furnishings::lockers(Vec3 at, float yaw, int count) {
    constexpr float kWide = 42;
    Turn turn(r, at, yaw);
    box({0, 92, 0}, {kWide * float(count), 184, 46}, olive);
    for (int i = 0; i < count; ++i) {
        // Centres the row on x = 0: three lockers stand at -42, 0 and 42.
        const float x = (float(i) - float(count - 1) / 2) * kWide;
        panel({x, 94, 24}, {kWide - 3, 174, 2}, olive), panel({x, 160, 25.5f}, {22, 12, 1.5f}, dark);
        panel({x + 14, 96, 26}, {2.5f, 12, 2.5f}, steel);
    }
}

void Furnishings::desk(Vec3 at, float yaw, float wide, int screens) {
    Turn turn(r, at, yaw);
    box({0, 73, 0}, {wide, 4, 72}, wood);
    for (float s : {-1.0f, 1.0f}) box({s * (wide / 2 - 18), 35, 0}, {32, 70, 62}, steel);
    for (int i = 0; i < screens; ++i) {
        // Screens stand 58 apart whatever the desk's width; three of them take 168, so wide has to
        // allow for that.
        const float x = (float(i) - float(screens - 1) / 2) * 58;
        box({x, 100, -16}, {52, 34, 5}, dark), panel({x, 100, -13}, {47, 29, 1.5f}, blue);
        box({x, 79, -16}, {12, 9, 12}, dark), box({x, 76, 12}, {40, 2.5f, 15}, dark);
    }
}

void Furnishings::rack(Vec3 at, float yaw) {
    Turn turn(r, at, yaw);
    box({0, 95, 0}, {62, 190, 60}, dark);
    for (int i = 0; i < 6; ++i) {
        panel({0, 26 + 28.0f * float(i), 31}, {54, 23, 2}, i % 3 == 1 ? olive : steel);
        panel({i % 2 ? 12.0f : -14.0f, 28 + 28.0f * float(i), 32.5f}, {14, 7, 1.5f}, i % 2 ? red : blue);
    }
}

void Furnishings::rug(Vec3 at, Vec2 size, Vec3 color) {
    box(at + Vec3(0, 0.8f, 0), {size.x, 1.6f, size.y}, r.look("tecido", color));
    // The inner field ends 0.3 above the border, as two tops at one height would flicker.
    box(at + Vec3(0, 1.1f, 0), {size.x - 24, 1.6f, size.y - 24}, r.look("tecido", color * 0.62f));
}

void Furnishings::lamp(Vec3 ceiling, float down) {
    box(ceiling - Vec3(0, down / 2, 0), {2, down, 2}, dark);
    box(ceiling - Vec3(0, down, 0), {30, 12, 30}, white);
}

void Furnishings::picture(Vec3 at, float yaw, Vec2 size, Vec3 color) {
    Turn turn(r, at, yaw);
    box({0, 0, 1}, {size.x, size.y, 3}, wood),
        box({0, 0, 2.4f}, {size.x - 8, size.y - 8, 2}, r.look("liso", color));
}

}  // namespace standin
