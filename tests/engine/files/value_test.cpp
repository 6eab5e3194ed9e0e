/*
 * Checks values and records in their text forms: the engine's own notation, JSON and config files.
 * The tests mostly write, read and compare, since a form that loses a kind or the order of keys
 * shows up in the second text or value. Wrong input must come back as an error that can be told to
 * a person.
 */
#include "engine/files/value.h"

#include <gtest/gtest.h>

#include "engine/files/config_file.h"
#include "engine/files/json.h"
#include "engine/files/value_text.h"
#include "tests/engine/files/samples.h"

using namespace engine;

TEST(Values, KeepTheirKindThroughText) {
    Value all = one_of_each();
    Result<Value> again = read_value(write_value(all));
    ASSERT_TRUE(again) << again.why();
    EXPECT_EQ(*again, all) << write_value(all);
    // The ".0" is what keeps a real apart from a whole number when the text is read again.
    EXPECT_EQ(write_value(1.0), "1.0");
    EXPECT_EQ(write_value(1), "1");
}

TEST(Values, WrongTextGivesAReason) {
    for (const char* wrong : {"", "[1, 2", "{\"a\" 1}", "\"open", "vec3(1, 2)", "bytes(256)", "{1.5: 2}",
                              "1 2", "maybe", "[1 2]", "wholes(1,,2)"})
        EXPECT_FALSE(read_value(wrong)) << wrong;
    // Brackets nested this deep must end in an error before a reader that calls itself for each
    // one runs out of stack.
    EXPECT_FALSE(read_value(std::string(100000, '[')));
}

TEST(Values, NumbersAreReadAcrossKindsOnlyWhereNothingIsLost) {
    EXPECT_EQ(Value(3.0).whole(), 3);
    // The argument is what comes back if the value does not fit: 3.5 has a fraction, 1e300 is
    // beyond 64 bits, and a text is not taken for a number.
    EXPECT_EQ(Value(3.5).whole(-1), -1);
    EXPECT_EQ(Value(1e300).whole(-1), -1);
    EXPECT_EQ(Value(3).real(), 3.0);
    EXPECT_EQ(Value("3").whole(-1), -1);
}

TEST(Records, KeepTheOrderOfTheirKeysAndTheLastOfEqualOnes) {
    Result<Value> value = read_value("{\"b\": 1, \"a\": 2, \"b\": 3, 7: 4}");
    ASSERT_TRUE(value);
    // The second "b" replaces the first and also takes its own later place, so "a" now leads. The
    // key 7 stays a whole number, without quotes.
    EXPECT_EQ(write_value(*value), "{\"a\": 2, \"b\": 3, 7: 4}");
    EXPECT_EQ(value->record().find(7)->whole(), 4);
}

TEST(Json, ReadsWhatItWrote) {
    const char* text = R"({"b":[1,1.0,-2.5e-07,"é\u0001\"\\\n",true,null],"a":{}})";
    Result<Value> value = read_json(text);
    ASSERT_TRUE(value) << value.why();
    // Keys keep the order they were read in, "b" before "a". Letters such as é stay as they are,
    // while control characters are escaped.
    EXPECT_EQ(write_json(*value), text);
    // The last argument sorts the keys, so here "a" comes first.
    EXPECT_EQ(write_json(*value, JsonStyle::indented, true),
              "{\n  \"a\": {},\n  \"b\": [\n    1,\n    1.0,\n    -2.5e-07,\n    \"é\\u0001\\\"\\\\\\n\",\n  "
              "  true,\n    null\n  ]\n}");
}

TEST(Json, PointsAreTextsAndWholeKeysComeBackAsText) {
    Record record;
    record[5] = Vec3(1.5f, 0, -3.1f);
    std::string text = write_json(record);
    EXPECT_EQ(text, "{\"5\":\"(1.5, 0, -3.1)\"}");
    // JSON has only texts as keys, so 5 is written as "5", and yet find(5) must still reach it.
    EXPECT_EQ(read_json(text)->record().find(5)->text(), "(1.5, 0, -3.1)");
}

TEST(Json, WrongTextGivesAReason) {
    // "\xff" can never occur in UTF-8, and "[1]x" is whole but followed by something else.
    for (const char* wrong : {"", "{", "[1,]", "{\"a\":}", "nan", "\"\xff\"", "[1]x"})
        EXPECT_FALSE(read_json(wrong)) << wrong;
    EXPECT_FALSE(read_json(std::string(100000, '[')));
}

TEST(ConfigFiles, KeepSectionsKeysKindsAndOrder) {
    ConfigFile file;
    file.set("settings", "mouse_sensitivity", 1.0);
    file.set("settings", "quality", 3);
    file.set("settings", "binds", one_of_each());
    // Names with "]" or "=" would end too early if written bare, and an empty key would vanish.
    file.set("odd ] name", "a=b", "x");
    file.set("odd ] name", "", false);
    Result<ConfigFile> again = ConfigFile::parse(file.text());
    ASSERT_TRUE(again) << again.why() << file.text();
    EXPECT_EQ(again->text(), file.text());
    EXPECT_EQ(again->get("settings", "binds"), one_of_each());
    EXPECT_EQ(again->get("odd ] name", "a=b").text(), "x");
    EXPECT_TRUE(file.text().starts_with("[settings]\nmouse_sensitivity=1.0\nquality=3\n"));
}

TEST(ConfigFiles, TakeWhatAPersonWrites) {
    Result<ConfigFile> file = ConfigFile::parse(
        "\r\n; a remark\r\n[ settings ]\r\n  fov = 90 \r\nlist=[1,\n  2,\n]\n\n[settings]\nfov=95");
    ASSERT_TRUE(file) << file.why();
    // The second [settings] continues the first: its fov wins, while the list from the first
    // stays. Inside brackets a value may run over several lines and end in a comma.
    EXPECT_EQ(file->get("settings", "fov").whole(), 95);
    EXPECT_EQ(file->get("settings", "list").list().size(), 2u);
}

TEST(ConfigFiles, NameTheLineThatIsWrong) {
    for (auto [text, line] : {std::pair{"[a]\nb=1\nc=", "line 3"},
                              {"b=1", "line 1"},
                              {"[a\nb=1", "line 1"},
                              {"[a]\nb", "line 2"},
                              {"[a]\nb=1 2", "line 2"}}) {
        Result<ConfigFile> file = ConfigFile::parse(text);
        ASSERT_FALSE(file) << text;
        EXPECT_TRUE(file.why().starts_with(line)) << file.why();
    }
}
