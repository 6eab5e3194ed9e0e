// Damaged files give an error or other values, never a crash. Most worth under the sanitizers.
#include <gtest/gtest.h>

#include <cstring>

#include "engine/base/hash.h"
#include "engine/files/config_file.h"
#include "engine/files/json.h"
#include "engine/files/value_stream.h"
#include "tests/engine/files/samples.h"
#include "tests/support/damage.h"

using namespace engine;

namespace {

// What was read must also be fit to be written and read again.
void expect_sound(const Value& value) {
    Bytes bytes;
    encode(value, bytes);
    std::span<const std::byte> span(bytes);
    Result<Value> again = decode(span);
    ASSERT_TRUE(again);
    Bytes same;
    encode(*again, same);
    EXPECT_EQ(same, bytes);
}

}  // namespace

TEST(DamagedFiles, Settings) {
    ConfigFile file;
    file.set("settings", "everything", one_of_each());
    file.set("settings", "quality", 3);
    file.set("odd \"name\"", "list", List{1, "a"});
    int read = 0;
    with_damage(file.text(), 3000, [&](const std::string& text) {
        Result<ConfigFile> got = ConfigFile::parse(text);
        if (!got) return;
        ++read;
        Result<ConfigFile> again = ConfigFile::parse(got->text());
        ASSERT_TRUE(again) << again.why() << "\n" << text;
        EXPECT_EQ(again->text(), got->text());
    });
    EXPECT_GT(read, 100);  // much damage only changes a value: the test reaches beyond the first complaint
}

TEST(DamagedFiles, Json) {
    int read = 0;
    with_damage(write_json(one_of_each()), 3000, [&](const std::string& text) {
        Result<Value> got = read_json(text);
        if (got) ++read, expect_sound(*got);
    });
    EXPECT_GT(read, 100);
}

TEST(DamagedFiles, Values) {
    Bytes bytes;
    encode(one_of_each(), bytes);
    int read = 0;
    with_damage(bytes, 10000, [&](const Bytes& damaged) {
        std::span<const std::byte> span(damaged);
        Result<Value> got = decode(span);
        if (got) ++read, expect_sound(*got);
    });
    EXPECT_GT(read, 100);
}

// The checksum refuses a damaged cache. What lies behind it must hold too, should a checksum fit by evil
// will.
TEST(DamagedFiles, Caches) {
    ValueWriter writer("stamp");
    writer.add(one_of_each());
    writer.add(std::vector<float>(1000, 0.5f));
    int read = 0;
    with_damage(writer.finish(), 3000, [&](Bytes damaged) {
        EXPECT_FALSE(ValueReader::open(damaged, "stamp"));
        if (damaged.size() < 16) return;
        int64_t checksum = StableHash().add_bytes(std::span(damaged).subspan(16)).value();
        std::memcpy(damaged.data() + 8, &checksum, sizeof checksum);
        Result<ValueReader> reader = ValueReader::open(std::move(damaged), "stamp");
        while (reader && reader->more())
            if (Result<Value> value = reader->next()) ++read, expect_sound(*value);
    });
    EXPECT_GT(read, 100);
}
