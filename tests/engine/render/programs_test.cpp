#include "engine/render/programs.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "tests/support/offscreen.h"

using namespace engine;

namespace {

class Programs_ : public testing::TestWithParam<RenderKind> {};

// A program that links here may still need more than a phone grants; linking reports that too.
TEST_P(Programs_, AllLinkWithinWhatEveryPhoneGrants) {
    Offscreen screen(GetParam());
    ASSERT_TRUE(screen.app->has_display());
    ErrorCatcher errors;
    Programs programs(GetParam());
    programs.build_all(true, [](const Program&, float) { return true; });
    for (const std::string& line : errors.lines) ADD_FAILURE() << line;
}
INSTANTIATE_TEST_SUITE_P(Both, Programs_, testing::Values(RenderKind::desktop, RenderKind::phone));

TEST(ProgramText, ParametersLieWhereTheCardLooksForThem) {
    auto program = parse_program(
        "@parameters\nfloat a 1\nvec3 b 1 2 3\nfloat c\nvec2 d 4 5\nimage e flat\n@sky\nvec3 sky(vec3 way) { "
        "return b; }\n");
    ASSERT_TRUE(program);
    std::vector<size_t> offsets;
    for (const auto& value : program->values) offsets.push_back(value.offset);
    EXPECT_EQ(offsets, (std::vector<size_t>{0, 4, 7, 8}));
    EXPECT_EQ(program->value("b")->otherwise, Vec4(1, 2, 3, 0));
    EXPECT_EQ(program->pictures.at(0).otherwise, "flat");
    EXPECT_FALSE(parse_program("@parameters\nmatrix m\n"));
    EXPECT_FALSE(parse_program("@parameters\nimages no_layers white\n"));
}

}  // namespace
