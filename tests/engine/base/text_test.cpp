/*
 * Checks the text helpers on what plain byte handling gets wrong: accented letters, broken UTF-8,
 * and numbers that must survive being written and read. Bad input has a set outcome in each case,
 * be it a replacement letter, the format given back unchanged or an empty result.
 */
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/printf_text.h"

using namespace engine;

TEST(Text, CasesKeepAccents) {
    EXPECT_EQ(to_upper("tática nº 5 ação ÿ ž"), "TÁTICA Nº 5 AÇÃO Ÿ Ž");
    // The sign × sits among the accented capitals in Unicode but has no small form, and Ÿ lies far
    // from ÿ, so one fixed offset cannot serve them all.
    EXPECT_EQ(to_lower("TÁTICA × AÇÃO Ÿ"), "tática × ação ÿ");
    EXPECT_EQ(capitalised("área"), "Área");
    EXPECT_EQ(to_upper(to_lower("ŁÓDŹ")), "ŁÓDŹ");
}

TEST(Text, CutsBetweenLettersAndSurvivesBrokenBytes) {
    EXPECT_EQ(letters("ação"), 4u);
    EXPECT_EQ(first_letters("ação", 3), "açã");
    EXPECT_EQ(letters("\xc3"), 1u);
    // Sequences cut short, a stray continuation byte, an overlong form, a surrogate and a value
    // past U+10FFFF. Each yields U+FFFD and moves on by one byte, so reading cannot stall and can
    // pick up again at the next byte.
    for (const char* broken : {"\xc3", "\xc3(", "\xe2\x82", "\xf0\x9f\x98", "\x80", "\xc0\xaf",
                               "\xed\xa0\x80", "\xf5\x80\x80\x80"}) {
        size_t at = 0;
        EXPECT_EQ(next_letter(broken, at), char32_t{0xfffd}) << broken;
        EXPECT_EQ(at, 1u);
    }
    std::string smile;
    append_letter(smile, 0x1f600);
    size_t at = 0;
    EXPECT_EQ(next_letter(smile, at), char32_t{0x1f600});
}

TEST(Text, SplitsAndJoins) {
    EXPECT_EQ(split("a|b||", "|"), (std::vector<std::string>{"a", "b", "", ""}));
    EXPECT_EQ(split("a, b", ", ", false), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(split("", ","), std::vector<std::string>{""});
    EXPECT_EQ(join({"a", "b"}, " - "), "a - b");
    // What was put in is not searched again, or this would not end.
    EXPECT_EQ(replaced("aaa", "a", "ab"), "ababab");
    EXPECT_EQ(trimmed("\r\n a b\t"), "a b");
}

TEST(Text, FormatsTextsHeldAsData) {
    EXPECT_EQ(printf_text("%d%% de %s, %.1f", 50, "vida", 2.25), "50% de vida, 2.2");
    EXPECT_EQ(printf_text("[%-6s]", std::string("ab")), "[ab    ]");
    // With too few arguments the format comes back as it was.
    EXPECT_EQ(printf_text("%d %d", 1), "%d %d");
    EXPECT_EQ(printf_text("%q", 1), "%q");
}

TEST(Text, NumbersReadBackTheSame) {
    for (double x : {0.0, -1.0, 0.1, 1.0 / 3, 1e300, 5e-324, HUGE_VAL}) EXPECT_EQ(read_real(real_text(x)), x);
    EXPECT_EQ(real_text(3.0), "3.0");
    // The float's own shortest text; widened to double first, it would read 0.10000000149011612.
    EXPECT_EQ(real_text(0.1f), "0.1");
    // The last one does not fit in 64 bits and is refused, not clipped.
    for (const char* wrong : {"", " 1", "1x", "0x10", "1,5", "99999999999999999999"})
        EXPECT_FALSE(read_whole(wrong)) << wrong;
    for (const char* wrong : {"", "1,5", "1.5 ", "1e999"}) EXPECT_FALSE(read_real(wrong)) << wrong;
}
