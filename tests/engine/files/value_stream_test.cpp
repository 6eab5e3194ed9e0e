/*
 * Checks the binary form of values, first as a stamped file and then as bare bytes. ValueWriter
 * packs values in the order they were added, and ValueReader gives them back one by one after open
 * has accepted stamp and checksum. The last test goes past that guard and hands made-up bytes
 * straight to decode.
 */
#include "engine/files/value_stream.h"

#include <gtest/gtest.h>

#include "tests/engine/files/samples.h"

using namespace engine;

namespace {

Bytes sample_file() {
    ValueWriter writer("build 200000, pack 3");
    writer.add(one_of_each());
    // Alone 1.2 million bytes, so the file is large as well as rich in small values.
    writer.add(std::vector<float>(300000, 0.5f));
    for (int i = 0; i < 5000; ++i) writer.add(List{i, "tufo", Vec3(i)});
    return writer.finish();
}

}  // namespace

TEST(ValueStreams, GiveBackSeveralValuesInARow) {
    Result<ValueReader> reader = ValueReader::open(sample_file(), "build 200000, pack 3");
    ASSERT_TRUE(reader) << reader.why();
    EXPECT_EQ(*reader->next(), one_of_each());
    EXPECT_EQ(reader->next()->as<std::vector<float>>()->size(), 300000u);
    for (int i = 0; i < 5000; ++i) {
        ASSERT_TRUE(reader->more());
        EXPECT_EQ(*reader->next(), Value(List{i, "tufo", Vec3(i)}));
    }
    // At the end more() turns false, and one more next() is an error, not a crash.
    EXPECT_FALSE(reader->more());
    EXPECT_FALSE(reader->next());
}

TEST(ValueStreams, RefuseAnotherStampAndAnyDamage) {
    const Bytes file = sample_file();
    EXPECT_FALSE(ValueReader::open(file, "build 200001, pack 3"));
    // The step grows with the file, so at most 500 places are tried whatever its size. Each is
    // tried twice: with one bit flipped there, and with the file cut off there. At 0 the cut
    // leaves an empty file.
    for (size_t at = 0; at < file.size(); at += 1 + file.size() / 500) {
        Bytes damaged = file;
        damaged[at] ^= std::byte{4};
        EXPECT_FALSE(ValueReader::open(damaged, "build 200000, pack 3")) << at;
        EXPECT_FALSE(ValueReader::open(Bytes(file.begin(), file.begin() + static_cast<std::ptrdiff_t>(at)),
                                       "build 200000, pack 3"))
            << at;
    }
}

TEST(ValueCoding, RefusesLengthsDepthsAndKindsThatCannotBe) {
    auto refused = [](std::initializer_list<int> bytes) {
        Bytes from;
        for (int b : bytes) from.push_back(static_cast<std::byte>(b));
        std::span<const std::byte> span(from);
        return !decode(span);
    };
    EXPECT_TRUE(refused({}));
    EXPECT_TRUE(refused({200}));                                     // no such kind
    EXPECT_TRUE(refused({1, 2}));                                    // a flag is 0 or 1
    EXPECT_TRUE(refused({4, 0xff, 0xff, 0xff, 0xff, 0x7f}));         // a text of gigabytes
    EXPECT_TRUE(refused({11, 0xff, 0xff, 0xff, 0xff, 0x7f, 0, 0}));  // a list of billions
    EXPECT_TRUE(refused({12, 1, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0}));     // a real as a key
    // The counterpart: a list of one empty value is accepted, so the refusals above are not for
    // lists as such.
    EXPECT_FALSE(refused({11, 1, 0}));
    Bytes deep(1000, std::byte{11});
    // Each pair 11, 1 opens a list with one item, which is the next pair: 500 lists inside each
    // other.
    for (size_t i = 1; i < deep.size(); i += 2) deep[i] = std::byte{1};
    std::span<const std::byte> span(deep);
    EXPECT_FALSE(decode(span));
}
