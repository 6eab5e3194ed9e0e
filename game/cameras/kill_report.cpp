#include "game/cameras/kill_report.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/files/json.h"

namespace game {
namespace {

double rounded(float value, int parts) { return std::floor(double(value) * parts + 0.5) / parts; }

Value point(const Moment& it, float death_t) {
    const Vec3 feet(float(rounded(it.feet.x, 10)), float(rounded(it.feet.y, 10)),
                    float(rounded(it.feet.z, 10)));
    return List{rounded(it.at - death_t, 100), feet, rounded(it.yaw, 100), rounded(it.pitch, 100)};
}

// A file that is none of ours is kept beside the new one.
bool set_aside() {
    int64_t stamp = Clock::unix_time();
    auto aside = [&] { return "denuncias_quebrado_" + std::to_string(stamp) + ".json"; };
    while (UserFiles::exists(aside())) ++stamp;
    complain("Arquivo de denuncias com problema, guardado como {}", aside());
    return UserFiles::rename(KillReport::FILE, aside());
}

}  // namespace

bool KillReport::save() const {
    List reports;
    if (UserFiles::exists(FILE)) {
        const Result<std::string> text = UserFiles::read_text(FILE);
        const Result<Value> kept = text ? read_json(*text) : Result<Value>(Value());
        if (kept && kept->as<List>())
            reports = kept->list();
        else if (!set_aside())
            return false;
    }
    List way;
    for (const Moment& it : path) way.push_back(point(it, death_t));
    Record report;
    report["quando"] = Clock::local_date().iso();
    report["quem"] = who;
    report["arma"] = weapon;
    report["cabeca"] = headshot;
    report["modo"] = mode;
    report["trajeto"] = std::move(way);
    reports.push_back(std::move(report));
    return UserFiles::write_text(FILE, write_json(std::move(reports), JsonStyle::compact, true));
}

}  // namespace game
