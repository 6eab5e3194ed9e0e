#include "engine/render/programs.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>
#include <set>

#include "engine/base/log.h"
#include "engine/scene/light.h"
#include "tests/support/offscreen.h"
#include "tests/support/temp_folder.h"

using namespace engine;

namespace {

class Programs_ : public testing::TestWithParam<RenderKind> {};

// What the reference compiler has against the texts of all programs that the card holds now. Drivers differ in what they
// let pass; this one keeps to the letter.
std::string refused(const TempFolder& folder) {
    std::set<std::string> texts;
    constexpr GLuint kMany = 20000;  // more names than any card here has given
    for (GLuint name = 1; name < kMany; ++name) {
        if (!glIsProgram(name)) continue;
        GLuint shaders[2];
        GLsizei count = 0;
        glGetAttachedShaders(name, 2, &count, shaders);
        for (GLsizei i = 0; i < count; ++i) {
            GLint size = 0, stage = 0;
            glGetShaderiv(shaders[i], GL_SHADER_SOURCE_LENGTH, &size);
            glGetShaderiv(shaders[i], GL_SHADER_TYPE, &stage);
            std::string text(size_t(std::max(size, 1)), ' ');
            glGetShaderSource(shaders[i], size, nullptr, text.data());
            text.pop_back();  // its end
            if (!texts.insert(text).second) continue;
            const char* ending = stage == GL_VERTEX_SHADER    ? "vert"
                                 : stage == GL_COMPUTE_SHADER ? "comp"
                                                              : "frag";
            std::ofstream(folder.path + "/" + std::to_string(texts.size()) + "." + ending) << text;
        }
    }
    EXPECT_GT(texts.size(), 100u);
    const std::string call =
        "cd '" + folder.path + "' && ls | xargs -P 8 -n 24 glslangValidator | grep -m 20 ERROR";
    std::string said;
    if (std::FILE* told = popen(call.c_str(), "r")) {
        for (char line[400]; std::fgets(line, sizeof line, told);) said += line;
        pclose(told);
    }
    return said;
}

// A program that links here may still need more than a phone grants; linking reports that too.
TEST_P(Programs_, AllLinkWithinWhatEveryPhoneGrants) {
    Offscreen screen(GetParam());
    ASSERT_TRUE(screen.app->has_display());
    ErrorCatcher errors;
    Programs programs(GetParam());
    programs.build_all(true, [](const Program&, float) { return true; });
    for (const std::string& line : errors.lines) ADD_FAILURE() << line;
    if (std::system("command -v glslangValidator >/dev/null") != 0)
        GTEST_SKIP() << "glslang-tools is missing";

    Camera& eye = screen.game.root().add<Camera>();  // a picture takes the engine's own programs
    eye.make_current();
    screen.game.root().add<SunLight>().shadows = true;
    screen.picture();
    EXPECT_EQ(refused(TempFolder()), "");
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
