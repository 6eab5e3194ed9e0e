/*
 * Checks that one fields() function can write, read and describe a value, and that limits hold in
 * both directions. A sample with one field of each kind is written to bytes and read into another
 * sample, which must come out equal. The other tests push single fields past their limits, or
 * damage good bytes at random and demand that whatever is still accepted writes back identically.
 */
#include "engine/net/fields.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/base/rng.h"

using namespace engine;

namespace {

// Mood::wild is 2 and is given as the limit below; the underlying uint8_t can still hold 3, which
// a test uses as a value out of range.
enum class Mood : uint8_t { calm, merry, wild };

struct Dog {
    std::string name;
    int age = 0;
    void fields(Fields& f) {
        f(name, 12);
        f(age, 0, 30);
    }
    bool operator==(const Dog&) const = default;
};

// One of each kind.
struct All {
    bool flag = true;
    Mood mood = Mood::wild;
    int small = -3;
    int64_t large = 1ll << 40;
    float real = 2.5f;
    double fine = 0.1;
    Vec3 place{1, -2, 3};
    Quat turn{1, 0, 0, 0};
    Transform where;
    Color color;
    std::string text = "até já", key = "0123";
    std::vector<Vec3> ends{Vec3(1), Vec3(2)};
    std::vector<Dog> dogs{{"Rex", 3}, {"Bidu", 30}};
    std::map<int, std::string> names{{1, "Ana"}, {77, "Rui"}};
    Bytes bytes = Bytes(5);

    void fields(Fields& f) {
        f(flag);
        f(mood, Mood::wild);
        f(small, -10, 10);
        f(large, 0, 1ll << 50);
        f(real, 100);
        f(fine, 1);
        f(place, 1000);
        f(turn);
        f(where, 1000);
        f(color);
        f(text, 20);
        // Written and read like other text, but the description shows it as "..." instead of 0123.
        f.secret(key, 4);
        f(ends, 3, 100);
        f(dogs, 4);
        f(names, 20, 16);
        f(bytes, 100);
    }
    bool operator==(const All&) const = default;
};

// Takes a copy because fields() is not const: the same function also fills the object when
// reading. A value beyond its limits leaves the writer not ok, which is turned into empty bytes
// here.
Bytes written(All it) {
    Bytes bytes;
    Fields writer = Fields::writer(bytes);
    it.fields(writer);
    return writer.ok() ? bytes : Bytes();
}

}  // namespace

TEST(Fields, ComeBackAsTheyWere) {
    All it, again;
    Bytes bytes = written(it);
    // Reading must replace what a map held before; if it merged, the key 5 would survive and the
    // comparison fail.
    again.names = {{5, "outro"}};
    Fields reader = Fields::reader(bytes);
    again.fields(reader);
    EXPECT_TRUE(reader.ok() && reader.left().empty());
    EXPECT_EQ(again, it);

    std::string line;
    Fields describer = Fields::describer(line);
    it.fields(describer);
    EXPECT_TRUE(line.starts_with("1, 2, -3, 1099511627776, 2.50, 0.10, 1.00, -2.00, 3.00, ")) << line;
    EXPECT_TRUE(line.ends_with(
        "\"até já\", ..., [1.00, 1.00, 1.00, 2.00, 2.00, 2.00], [(\"Rex\", 3), (\"Bidu\", 30)], "
        "{1, \"Ana\", 77, \"Rui\"}, 5 bytes"))
        << line;
}

TEST(Fields, NothingBeyondItsLimitsIsSent) {
    const float nan = std::numeric_limits<float>::quiet_NaN(), inf = std::numeric_limits<float>::infinity();
    const std::vector<std::function<void(All&)>> wrong = {
        [](All& a) { a.mood = Mood(3); },
        [](All& a) { a.small = 11; },
        [](All& a) { a.small = -11; },
        [](All& a) { a.large = -1; },
        [&](All& a) { a.real = nan; },
        [&](All& a) { a.fine = -double(inf); },
        [&](All& a) { a.place.y = nan; },
        [](All& a) { a.place.z = 1001; },
        [](All& a) { a.turn = Quat(0.5f, 0, 0, 0); },
        [&](All& a) { a.where.basis[1][2] = inf; },
        [](All& a) { a.text = "mais de vinte letras aqui"; },
        [](All& a) { a.text = "\xff"; },
        [](All& a) { a.ends.resize(4); },
        [](All& a) { a.ends[1].x = 101; },
        [](All& a) { a.dogs[1].age = 31; },
        [](All& a) { a.names[-4] = "x"; },
        [](All& a) { a.bytes.resize(101); },
    };
    for (size_t i = 0; i < wrong.size(); ++i) {
        All it;
        wrong[i](it);
        // The printed index counts the list from 0, so 8 means the quaternion that is not of unit
        // length.
        EXPECT_TRUE(written(it).empty()) << i;
    }
}

// Whatever is read is what somebody could have written: it writes back as the same bytes.
TEST(Fields, DamageIsNeverTakenForSomethingElse) {
    Rng rng(5);
    const Bytes good = written({});
    int accepted = 0;
    for (int i = 0; i < 200000; ++i) {
        Bytes bytes = good;
        // A hit may happen to write the value that was already there, so some rounds stay
        // undamaged.
        for (int hits = rng.whole(1, 4); hits > 0; --hits)
            bytes[size_t(rng.whole(0, int(bytes.size()) - 1))] = std::byte(rng.whole(0, 255));
        if (rng.whole(0, 3) == 0) bytes.resize(size_t(rng.whole(0, int(bytes.size()))));
        All it;
        Fields reader = Fields::reader(bytes);
        it.fields(reader);
        if (!reader.ok()) continue;
        ++accepted;
        Bytes again = written(it);
        // A damaged count can make the reader finish early. What it left over is put back behind
        // the rewritten bytes, so the comparison covers the whole input.
        again.insert(again.end(), reader.left().begin(), reader.left().end());
        ASSERT_EQ(again, bytes);
    }
    // Without this the test would also pass if the reader refused everything.
    EXPECT_GT(accepted, 1000);
}
