#include "tools/frame_costs.h"

#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

namespace tools {

using namespace engine;

void FrameCosts::add(const DrawnShares& frame) {
    constexpr size_t kFrames = 2;  // far shadows are drawn in every other one
    last_.push_back(frame.shares);
    if (last_.size() > kFrames) last_.pop_front();
}

// Thousands of triangles, by pass; the heaviest things first.
void FrameCosts::print() const {
    constexpr size_t kLines = 40;
    struct Row {
        std::string thing;
        DrawnShares::Share all;
        std::map<std::string, int> triangles;
    };
    std::map<std::string, Row> things;
    Row sum{"all", {}, {}};
    for (const auto& shares : last_)
        for (const auto& [key, share] : shares)
            for (Row* row : {&things[key.second], &sum}) {
                row->all.draw_calls += share.draw_calls;
                row->all.objects += share.objects;
                row->all.triangles += share.triangles;
                row->triangles[key.first] += share.triangles;
            }
    std::vector<Row> rows{sum};
    for (auto& [name, row] : things) rows.push_back(row), rows.back().thing = name;
    std::ranges::sort(rows, std::greater(), [](const Row& row) { return row.all.triangles; });
    if (rows.size() > kLines) rows.resize(kLines);

    std::printf("%-36s %6s %6s %6s", "", "drawn", "calls", "all");
    for (const auto& [pass, triangles] : sum.triangles) std::printf(" %11s", pass.c_str());
    const float frames = float(std::max(last_.size(), size_t(1))), thousands = 1000 * frames;
    for (Row& row : rows) {
        std::printf("\n%-36s %6.0f %6.0f %6.0f", row.thing.substr(0, 36).c_str(),
                    float(row.all.objects) / frames, float(row.all.draw_calls) / frames,
                    float(row.all.triangles) / thousands);
        for (const auto& [pass, triangles] : sum.triangles)
            std::printf(" %11.0f", float(row.triangles[pass]) / thousands);
    }
    std::printf("\n");
}

}  // namespace tools
