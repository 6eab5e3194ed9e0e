#include "game/distribution/perf_report.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"

namespace game {
using namespace engine;

namespace {

constexpr size_t kNamed = 6, kHeaviest = 16, kSpikesTold = 60;

using Part = std::pair<std::string, int64_t>;
std::vector<Part> heaviest(const std::map<std::string, int64_t>& parts, size_t count) {
    std::vector<Part> all(parts.begin(), parts.end());
    std::ranges::stable_sort(all, std::greater(), &Part::second);
    if (all.size() > count) all.resize(count);
    return all;
}

}  // namespace

void PerfMeasures::Work::add(const Work& o) {
    cpu_ms += o.cpu_ms, gpu_ms += o.gpu_ms, draws += o.draws, objects += o.objects;
    scripts_ms += o.scripts_ms, physics_ms += o.physics_ms, triangles += o.triangles;
}
PerfMeasures::Work PerfMeasures::Work::divided(double by) const {
    return {cpu_ms / by,     gpu_ms / by,     draws / by,    objects / by,
            scripts_ms / by, physics_ms / by, triangles / by};
}

void PerfMeasures::frame(double ms, const std::map<std::string, int64_t>& parts, const std::string& place,
                         int near, int alive, int64_t step) {
    for (const auto& [key, microseconds] : parts) prof[key] += microseconds;
    ++prof_frames;
    if (ms >= LONGEST_MS) return;
    frames.push_back(float(ms));
    Place& here = places[place];
    ++here.frames;
    here.ms += ms;
    here.worst_ms = std::max(here.worst_ms, ms);
    if (ms <= SPIKE_MS || spikes.size() >= MAX_SPIKES) return;
    std::string text;
    for (const auto& [key, microseconds] : heaviest(parts, kNamed))
        text += printf_text("%s %.1f  ", key, double(microseconds) / 1000);
    spikes.push_back({float(ms), time, place, near, alive, std::move(text), step});
}

void PerfMeasures::second(const Second& it) {
    seconds.push_back(it);
    work.add(it.work);
    Place& here = places[it.place];
    ++here.seconds;
    here.work.add(it.work);
}

std::string perf_report(const PerfHead& head, const PerfMeasures& it) {
    std::vector<std::string> lines;
    auto line = [&]<class... A>(const char* format, const A&... values) {
        lines.push_back(printf_text(format, values...));
    };
    std::vector<float> sorted = it.frames;
    std::ranges::sort(sorted);
    const size_t n = sorted.size();
    auto at = [&](double share) { return double(sorted[std::min(size_t(share * double(n)), n - 1)]); };
    double sum = 0;
    for (float ms : sorted) sum += ms;
    const double average = sum / double(n);
    auto over = [&](float ms) {
        return int(std::ranges::count_if(sorted, [=](float one) { return one > ms; }));
    };
    const PerfMeasures::Work mean = it.work.divided(double(std::max<size_t>(it.seconds.size(), 1)));

    line("PLAXENTOR %s - gravacao de desempenho (%s %s)", head.version, head.mode, head.map);
    line("data %s   motivo do fim: %s", head.date, head.reason);
    line("aparelho: %s", head.device);
    line("tela %s", head.screen);
    line("graficos: %s", head.graphics);
    line("bots na partida: %d", head.bots);
    line("");
    line("RESUMO: %.0f s gravados, %d quadros", it.time, int(n));
    line("  FPS medio %.0f   |   pior 5%% %.0f fps   |   pior 1%% %.0f fps   |   pior quadro %.0f ms",
         1000 / average, 1000 / at(0.95), 1000 / at(0.99), double(sorted.back()));
    line("  quadros acima de 33 ms (abaixo de 30 fps): %d   |   acima de 50 ms: %d", over(33.3f), over(50));
    line(
        "  PROCESSADOR montando o desenho: %.1f ms   |   PLACA desenhando: %.1f ms   |   desenhos por "
        "quadro: %.0f"
        "   |   objetos: %.0f",
        mean.cpu_ms, mean.gpu_ms, mean.draws, mean.objects);
    line("  SCRIPTS (frame): %.1f ms   |   FISICA: %.1f ms   |   triangulos desenhados: %.0f mil",
         mean.scripts_ms, mean.physics_ms, mean.triangles);
    line("  (scripts do jogo - bots, fisica, HUD - na lista abaixo; o quadro inteiro leva %.1f ms)", average);
    line("");
    line("O QUE MAIS PESA (ms por quadro, media de todos os quadros):");
    for (const auto& [key, microseconds] : heaviest(it.prof, kHeaviest))
        line("  %-22s %.2f", key, double(microseconds) / 1000 / double(std::max<int64_t>(it.prof_frames, 1)));
    line("");
    line("FPS POR LUGAR:");
    std::vector<std::pair<std::string, PerfMeasures::Place>> places(it.places.begin(), it.places.end());
    std::ranges::stable_sort(places, std::greater(), [](const auto& place) { return place.second.frames; });
    for (const auto& [name, place] : places) {
        const PerfMeasures::Work work = place.work.divided(std::max(place.seconds, 1));
        line(
            "  %-22s fps medio %4.0f   pior quadro %5.0f ms   (%d quadros)   cpu desenho %4.1f ms  placa "
            "%4.1f ms"
            "  desenhos %5.0f",
            name, place.frames ? 1000 * place.frames / place.ms : 0.0, place.worst_ms, place.frames,
            work.cpu_ms, work.gpu_ms, work.draws);
    }
    line("");
    line("TRAVADAS (quadros acima de %d ms), da pior para a menor:", int(PerfMeasures::SPIKE_MS));
    std::vector<PerfMeasures::Spike> spikes = it.spikes;
    std::ranges::stable_sort(spikes, std::greater(), &PerfMeasures::Spike::ms);
    if (spikes.size() > kSpikesTold) spikes.resize(kSpikesTold);
    for (const PerfMeasures::Spike& one : spikes)
        line("  %6.1f ms  t=%5.1fs  %-18s bots perto %2d  vivos %3d  |  %s", one.ms, one.time, one.place,
             one.near, one.alive, one.prof);
    line("");
    line(
        "SEGUNDO A SEGUNDO (t, fps, pior quadro ms, lugar, bots perto, vivos, cpu desenho ms, placa ms, "
        "desenhos,"
        " objetos, scripts ms, fisica ms, mil triangulos):");
    for (const PerfMeasures::Second& s : it.seconds)
        line("  %4d  %4.0f  %6.1f  %-18s %2d  %3d   %5.1f  %5.1f  %5.0f  %5.0f  %5.1f  %5.1f  %6.0f", s.time,
             s.fps, s.worst_ms, s.place, s.near, s.alive, s.work.cpu_ms, s.work.gpu_ms, s.work.draws,
             s.work.objects, s.work.scripts_ms, s.work.physics_ms, s.work.triangles);
    return join(lines, "\n");
}

}  // namespace game
