// Nearly all that an arena is built of is read ahead. What is missing in carga_lista.cpp is only read later.
#include "game/content/carga_lista.h"

#include <gtest/gtest.h>

#include <set>

#include "game/core/tables/props.h"
#include "game/maps/arena.h"
#include "game/maps/bomb/bomb_arena.h"

namespace game {
namespace {

void expect_listed(std::string_view content, const MapBuilder& b) {
    const std::vector<std::string> paths = CargaLista::of(content);
    std::set<std::string> all, missing;
    auto look_for = [&](std::string_view id) {
        const Prop* prop = Prop::find(id);
        if (!prop || prop->path().empty()) return;
        all.insert(prop->path());
        if (std::ranges::find(paths, prop->path()) == paths.end()) missing.insert(std::string(id));
    };
    for (const MapProp& prop : b.props) look_for(prop.id);
    for (const MapShell& shell : b.shells) look_for(shell.id);
    for (const std::string& model : b.models) look_for(model);
    std::string names;
    for (const std::string& id : missing) names += "\"" + id + "\", ";
    EXPECT_LE(missing.size(), all.size() / 4) << content << " misses " << names;
}

TEST(CargaLista, HoldsWhatEachArenaIsBuiltOf) {
    for (auto [content, steps] : {std::pair{"tdm", VILLAGE}, std::pair{"galpao", WAREHOUSE}}) {
        MapBuilder b(4242);
        Arena arena(b);
        for (const ArenaStep& step : steps) step.build(arena);
        expect_listed(content, b);
    }
    for (const char* id : {"deserto", "colonia"}) {
        MapBuilder b(5151);
        const BombLayout layout(id, BombLayout::built_in());
        BombArena arena(b, layout, [](std::string_view) { return true; });
        for (const BombStep& step : BOMB_STEPS) step.build(arena);
        expect_listed(id, b);
    }
}

}  // namespace
}  // namespace game
