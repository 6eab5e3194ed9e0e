// Polygons, lines and arcs. An edge is antialiased by a band of one pixel across it, over which the colour
// fades out.
#include "engine/data/triangulate.h"
#include "engine/ui/painter.h"

namespace engine {

namespace {

// Positive if b points to the right of a on the screen; the direction of an outline and the test
// of its corners rest on this.
float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
Vec2 right_of(Vec2 d) { return {-d.y, d.x}; }  // on the screen, where y grows downward

// Drops a point within a thousandth of the last one kept, as an edge without length has no
// direction. A closed outline also loses points at its end that repeat the first. Colours move
// forward in place with their points, but their vector keeps its length, so the entries behind the
// kept ones are left over.
std::vector<Vec2> without_doubles(std::span<const Vec2> points, bool closed,
                                  std::vector<Color>* colors = nullptr) {
    std::vector<Vec2> kept;
    kept.reserve(points.size());
    size_t color = 0;
    auto near = [](Vec2 a, Vec2 b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) < 1e-3f; };
    for (size_t i = 0; i < points.size(); ++i) {
        if (!kept.empty() && near(kept.back(), points[i])) continue;
        kept.push_back(points[i]);
        if (colors) (*colors)[color++] = (*colors)[i];
    }
    while (closed && kept.size() > 1 && near(kept.front(), kept.back())) kept.pop_back();
    return kept;
}

// At each corner the way to the right that moves both its edges by one pixel. Sharp corners are held back.
std::vector<Vec2> corner_ways(std::span<const Vec2> points, float most = 2.5f) {
    size_t n = points.size();
    std::vector<Vec2> ways(n);
    Vec2 before = right_of(normalise(points[0] - points[n - 1]));
    for (size_t i = 0; i < n; ++i) {
        Vec2 after = right_of(normalise(points[(i + 1) % n] - points[i])), way = (before + after) * 0.5f;
        float square = glm::dot(way, way);
        // The mean of two unit normals is as long as the cosine of half the turn; divided by its
        // square it moves both edges by one. A right angle gives (-0.5, 0.5) with square 0.5, so
        // (-1, 1). From a turn of about 133 degrees on the length stays at 2.5.
        if (square > 1e-6f) way *= std::min(1 / square, most / std::sqrt(square));
        ways[i] = way;
        before = after;
    }
    return ways;
}

// Expects a positive area, which fill has seen to: one corner that turns left is enough for false.
// The tolerance lets points on a straight edge pass.
bool is_convex(std::span<const Vec2> points) {
    size_t n = points.size();
    for (size_t i = 0; i < n; ++i)
        if (cross(points[(i + 1) % n] - points[i], points[(i + 2) % n] - points[(i + 1) % n]) < -1e-4f)
            return false;
    return true;
}

Vec2 on_circle(float angle) { return {std::cos(angle), std::sin(angle)}; }

// Pieces of a full circle, so that none strays more than a tenth of a pixel from it.
int pieces(float radius) {
    // A chord strays from the circle by radius * (1 - cos(pi / n)), which is solved here for n
    // with 0.1. A radius of 50 gives acos(0.998) = 0.0632 and so 50 pieces. The least radius of
    // 0.5 keeps acos within its range.
    return std::clamp(int(std::ceil(kPi / std::acos(1 - 0.1f / std::max(radius, 0.5f)))), 8, 200);
}

}  // namespace

// Takes screen pixels, and one colour or one for each point. Each corner becomes two vertices, the
// inner one at an even offset and the clear outer one right after it. Triangles fill the inner
// ring, quads between the rings make the soft edge.
void Painter::fill(std::span<const Vec2> all, std::span<const Color> all_colors) {
    std::vector<Color> colors(all_colors.begin(), all_colors.end());
    std::vector<Vec2> points = without_doubles(all, true, colors.size() > 1 ? &colors : nullptr);
    size_t n = points.size();
    if (n < 3) return;
    float area = 0;
    for (size_t i = 0; i < n; ++i) area += cross(points[i], points[(i + 1) % n]);
    // The right side of each edge has to be the inside, or the band would fade the wrong way. Only
    // the first n colours belong to points, so only these are turned round.
    if (area < 0) {
        std::reverse(points.begin(), points.end());
        if (colors.size() > 1) std::reverse(colors.begin(), colors.begin() + std::ptrdiff_t(n));
    }
    std::vector<Vec2> ways = corner_ways(points);
    // Slivers thinner than the band would turn inside out: they are drawn paler instead.
    float around = 0;
    for (size_t i = 0; i < n; ++i) around += glm::length(points[(i + 1) % n] - points[i]);
    // Twice the area over the outline, which for a long strip is its width. At 0.4 the inner ring
    // moves in by 0.2, so both sides meet in the middle, and pale is 0.8 / 1.4 = 0.57. The profile
    // then holds 0.7 * 0.57 = 0.4, the weight of the strip.
    float thickness = std::abs(area) / std::max(around, 1e-3f), inset = std::min(0.5f, thickness * 0.5f);
    float pale = std::min(2 * thickness / (thickness + 1), 1.0f);

    uint32_t first = uint32_t(out_.vertices.size());
    for (size_t i = 0; i < n; ++i) {
        Color color = colors[colors.size() > 1 ? i : 0];
        color.a *= pale;
        vertex(points[i] + ways[i] * inset, color);
        vertex(points[i] - ways[i] * 0.5f, color.with_alpha(0));
    }
    // A fan from the first corner fills a convex outline; for others the corner numbers from
    // triangulate are doubled to reach the inner vertices.
    if (is_convex(points)) {
        for (uint32_t i = 1; i + 1 < n; ++i) triangle(first, first + 2 * i, first + 2 * (i + 1));
    } else {
        for (auto [a, b, c] : triangulate(points)) triangle(first + 2 * a, first + 2 * b, first + 2 * c);
    }
    for (uint32_t i = 0; i < n; ++i) {
        uint32_t a = first + 2 * i, b = first + 2 * ((i + 1) % uint32_t(n));
        quad(a, a + 1, b + 1, b);
    }
}

void Painter::polygon(std::span<const Vec2> points, Color color) { polygon(points, std::span(&color, 1)); }

void Painter::polygon(std::span<const Vec2> points, std::span<const Color> colors) {
    if (unseen() || points.size() < 3 || (colors.size() != 1 && colors.size() < points.size())) return;
    std::vector<Vec2> mapped(points.begin(), points.end());
    // Mapped before fill, so that the band is one pixel wide on the screen at any scale.
    for (Vec2& p : mapped) p = map(p);
    std::vector<Color> seen(colors.begin(), colors.end());
    for (Color& c : seen) c = shown(c);
    use_plain();
    fill(mapped, seen);
}

// Points and width are in screen pixels. Rows of four vertices lie across the line, clear, full,
// full, clear, and three quads join each row to the one before.
void Painter::stroke(std::span<const Vec2> all, Color color, float width, bool closed) {
    std::vector<Vec2> points = without_doubles(all, closed);
    size_t n = points.size();
    if (n < 2) return;
    closed = closed && n > 2;
    // A thinner line stays one pixel wide and loses strength instead: 0.4 is drawn with 40 percent
    // of its alpha.
    if (width < 1) color.a *= std::max(width, 0.0f), width = 1;
    // A width of 3 is full up to 1 from the middle and clear at 2, so half strength falls on the
    // true edge at 1.5.
    float core = width / 2 - 0.5f, edge = width / 2 + 0.5f;
    Color clear = color.with_alpha(0);

    uint32_t last = 0, first = 0;
    bool any = false;
    auto across = [&](Vec2 at, Vec2 way, Color middle) {  // four vertices, joined to the four before
        uint32_t here = uint32_t(out_.vertices.size());
        vertex(at - way * edge, clear), vertex(at - way * core, middle);
        vertex(at + way * core, middle), vertex(at + way * edge, clear);
        if (any)
            for (uint32_t k = 0; k < 3; ++k) quad(last + k, here + k, here + k + 1, last + k + 1);
        else
            first = here;
        any = true, last = here;
    };
    for (size_t i = 0; i < n; ++i) {
        bool begins = !closed && i == 0, ends = !closed && i == n - 1;
        Vec2 in = begins ? Vec2(0) : normalise(points[i] - points[(i + n - 1) % n]);
        Vec2 out = ends ? Vec2(0) : normalise(points[(i + 1) % n] - points[i]);
        // An open end also fades along the line, from half a pixel outside the point to half a
        // pixel inside.
        if (begins) {
            across(points[i] - out * 0.5f, right_of(out), clear);
            across(points[i] + out * 0.5f, right_of(out), color);
            continue;
        }
        if (ends) {
            across(points[i] - in * 0.5f, right_of(in), color);
            across(points[i] + in * 0.5f, right_of(in), clear);
            continue;
        }
        Vec2 way = (right_of(in) + right_of(out)) * 0.5f;
        float square = glm::dot(way, way);
        if (square > 0.07f) {  // turns of up to 150 degrees are pointed
            across(points[i], way / square, color);
        } else {
            // Two rows at the same point, one for each edge, cut the corner off; a pointed one
            // would reach almost four times as far.
            across(points[i], right_of(in), color);
            across(points[i], right_of(out), color);
        }
    }
    if (closed)
        for (uint32_t k = 0; k < 3; ++k) quad(last + k, first + k, first + k + 1, last + k + 1);
}

// The rings are closed and their points pair up by index, so inside needs as many as outside.
void Painter::band(std::span<const Vec2> outside, std::span<const Vec2> inside, Color color) {
    uint32_t n = uint32_t(outside.size()), first = uint32_t(out_.vertices.size());
    for (uint32_t i = 0; i < n; ++i) {
        Vec2 way = inside[i] - outside[i];
        float thickness = glm::length(way);
        way = normalise(way);
        // Where the rings are closer than a pixel, both inner vertices meet in the middle and the
        // alpha falls: 0.5 apart, the inset is 0.25 and the strength half.
        Color core = color.with_alpha(color.a * std::min(thickness, 1.0f));
        float inset = std::min(0.5f, thickness / 2);
        vertex(outside[i] - way * 0.5f, color.with_alpha(0)), vertex(outside[i] + way * inset, core);
        vertex(inside[i] - way * inset, core), vertex(inside[i] + way * 0.5f, color.with_alpha(0));
    }
    for (uint32_t i = 0; i < n; ++i) {
        uint32_t a = first + 4 * i, b = first + 4 * ((i + 1) % n);
        if (out_.vertices[a + 1].color.a <= 0 && out_.vertices[b + 1].color.a <= 0) continue;
        for (uint32_t k = 0; k < 3; ++k) quad(a + k, b + k, b + k + 1, a + k + 1);
    }
}

void Painter::line(Vec2 a, Vec2 b, Color color, float width) {
    if (unseen()) return;
    if (upright() && (a.x == b.x || a.y == b.y)) {  // sharp
        float half = width / 2;
        Vec2 low = glm::min(a, b), high = glm::max(a, b);
        if (a.x == b.x)
            rect({a.x - half, low.y, width, high.y - low.y}, color);
        else
            rect({low.x, a.y - half, high.x - low.x, width}, color);
        return;
    }
    Vec2 points[] = {map(a), map(b)};
    use_plain();
    stroke(points, shown(color), width * scale(), false);
}

void Painter::polyline(std::span<const Vec2> points, Color color, float width, bool closed) {
    if (unseen()) return;
    std::vector<Vec2> mapped(points.begin(), points.end());
    for (Vec2& p : mapped) p = map(p);
    use_plain();
    stroke(mapped, shown(color), width * scale(), closed);
}

void Painter::arc(Vec2 center, float radius, float from, float to, Color color, float width) {
    if (unseen() || radius <= 0 || from == to) return;
    float turn = std::clamp(to - from, -2 * kPi, 2 * kPi);
    bool whole = std::abs(turn) > 2 * kPi - 1e-4f;
    // The share of a full circle's pieces, measured at the outer rim on the screen: a quarter of
    // 50 is 12.5 and becomes 13.
    int count = std::max(
        int(std::ceil(float(pieces((radius + width / 2) * scale())) * std::abs(turn) / (2 * kPi))), 2);
    std::vector<Vec2> points;
    // An open arc has one point more than it has pieces; a whole one leaves it out, as stroke
    // joins the last point to the first.
    for (int i = 0; i < count + !whole; ++i)
        points.push_back(map(center + on_circle(from + turn * float(i) / float(count)) * radius));
    use_plain();
    stroke(points, shown(color), width * scale(), whole);
}

void Painter::disc(Vec2 center, float radius, Color color) {
    ellipse_gradient({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, color, color);
}

void Painter::ellipse_gradient(Rect r, Color center, Color edge) {
    if (unseen() || !(r.w > 0 && r.h > 0)) return;
    float least = std::min(r.w, r.h) / 2 * scale(), most = std::max(r.w, r.h) / 2 * scale();
    float pale = std::min(least / 0.5f, 1.0f);  // a speck below a pixel keeps its weight
    center = shown(center), edge = shown(edge);
    // Squared because weight goes with the area: a radius of 0.25 has a quarter of the weight of
    // one of 0.5.
    center.a *= pale * pale, edge.a *= pale * pale;
    float core = std::max(1 - 0.5f / std::max(least, 0.5f), 0.0f), outer = 1 + 0.5f / std::max(least, 0.5f);
    // Keeps the rim of a speck one pixel from its centre: for a radius of 0.25, outer is 2 * 2 =
    // 4, and 4 * 0.25 = 1.
    if (least < 0.5f) outer *= 0.5f / least;
    int n = pieces(most);
    use_plain();
    uint32_t middle = vertex(map(r.center()), center);
    for (int i = 0; i < n; ++i) {
        Vec2 way = on_circle(2 * kPi * float(i) / float(n)) * Vec2(r.w / 2, r.h / 2);
        vertex(map(r.center() + way * core), lerp(center, edge, core));
        vertex(map(r.center() + way * outer), edge.with_alpha(0));
    }
    for (uint32_t i = 0; i < uint32_t(n); ++i) {
        uint32_t a = middle + 1 + 2 * i, b = middle + 1 + 2 * ((i + 1) % uint32_t(n));
        triangle(middle, a, b);
        quad(a, a + 1, b + 1, b);
    }
}

}  // namespace engine
