// What the game names must be there: otherwise there is a grey block in the world, or silence, and nobody is told.
#include <regex>
#include <set>

#include "game/content/loading_screen.h"
#include "game/content/real_textures.h"
#include "game/core/tables/knives.h"
#include "game/core/tables/props.h"
#include "tests/game/content/pack.h"

namespace game {
namespace {

namespace fs = std::filesystem;

// The first part of whatever matches in the sources of the game.
std::set<std::string> written(const std::string& pattern) {
    // A set, so a name used in many places is checked once. The folder is relative, so the tests
    // have to be started from the directory that holds the sources.
    std::set<std::string> found;
    const std::regex wanted(pattern);
    for (const fs::directory_entry& file : fs::recursive_directory_iterator("game")) {
        const fs::path ending = file.path().extension();
        if (ending != ".cpp" && ending != ".h") continue;
        std::ifstream in(file.path());
        const std::string text{std::istreambuf_iterator<char>(in), {}};
        for (std::sregex_iterator it(text.begin(), text.end(), wanted), end; it != end; ++it)
            found.insert((*it)[1]);
    }
    return found;
}

bool is_made(const std::string& path) { return fs::exists(fs::path(pack_folder()) / path); }

TEST(NamedFiles, AreInTheGameData) {
    // Braces are excluded, so format strings whose names are completed at run time are not taken
    // for files.
    const std::set<std::string> files = written("\"(assets/[^\"{}]+\\.[a-z0-9]+)\"");
    // Without a lower bound, a pattern or folder that no longer matches would leave an empty loop
    // and a passing test. The other counts guard the same way.
    EXPECT_GT(files.size(), 20u);
    for (const std::string& file : files) EXPECT_TRUE(is_made(file)) << file;

    // Exempt from the check below, so this name may be written in the sources without a file for
    // it.
    const std::set<std::string> second_choices{"ambiente/chuva"};
    // Sounds are recognised by their first folder. One in a folder that is not listed here goes
    // unchecked.
    const std::set<std::string> sounds =
        written("\"((?:abate|ambiente|armas|curas|eventos|impactos|musica|passos|recarga)/[a-z0-9_]+)\"");
    EXPECT_GT(sounds.size(), 30u);
    for (const std::string& sound : sounds) {
        // Three forms will do: one .wav, one .mp3, or a numbered series, of which the first,
        // _0.wav, is looked for.
        const std::string path = "assets/sounds/" + sound;
        EXPECT_TRUE(second_choices.contains(sound) || is_made(path + ".wav") || is_made(path + ".mp3") ||
                    is_made(path + "_0.wav"))
            << sound;
    }
    for (const KnifeModel& knife : kKnives)
        EXPECT_TRUE(is_made("assets/guns/" + std::string(knife.id) + ".glb")) << knife.id;
    for (const auto& arts : {LoadingScreen::ARTS, LoadingScreen::NIGHT_ARTS})
        for (const LoadingArt& art : arts)
            EXPECT_TRUE(is_made("assets/ui/" + std::string(art.picture) + ".png")) << art.picture;
    // A set consists of three pictures and is incomplete if one is missing, so each is checked by
    // itself.
    for (const RealTextures::PatternSet& it : RealTextures::SETS)
        for (const char* kind : {"_diff.jpg", "_nor.jpg", "_arm.jpg"})
            EXPECT_TRUE(is_made(std::string(RealTextures::DIR) + std::string(it.set) + kind)) << it.set;
}

TEST(NamedFiles, PropsOfMapsAreInTheCatalogueAndHaveModels) {
    // These may lack a model file. So may props whose file is empty; the others need theirs in the
    // pack.
    const std::set<std::string> never_shown{"shipping_container_structure", "ind_conteiner", "ind_cacamba"};
    for (const Prop& prop : Prop::all)
        EXPECT_TRUE(prop.file.empty() || is_made(prop.path()) || never_shown.contains(std::string(prop.id)))
            << prop.id << " has no " << prop.path();
    // Matches a call with the name first or after one plain argument, as in prop("x") or
    // prop(world, "x"). Names that are put together or come from variables are not seen.
    const std::set<std::string> placed = written("\\b(?:prop|prop_centered)\\((?:\\w+, )?\"(\\w+)\"");
    EXPECT_GT(placed.size(), 50u);
    for (const std::string& id : placed) EXPECT_TRUE(Prop::find(id)) << id;
}

}  // namespace
}  // namespace game
