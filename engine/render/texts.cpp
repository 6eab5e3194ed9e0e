/*
 * Paints the text of a WorldText with the interface's painter and turns the strokes into a mesh
 * with a material for each batch. get() keeps the result under the text's id and paints again when
 * its signature changes; sweep() lets go of the results whose owner is gone.
 */
#include "engine/render/texts.h"

#include <fmt/format.h>

#include "engine/render/materials.h"
#include "engine/ui/font.h"
#include "engine/ui/painter.h"

namespace engine {

namespace {

constexpr int kFiner = 2;  // letters are drawn larger than asked for, since the camera may come near

// The block of lines is centred on the origin, each line by its own width: three lines of height
// 20 start at -30. A font size of 32 is painted at 64, and 160 is the most.
Strokes paint(const WorldText& text) {
    const Font& font = Font::standard();
    int size = std::clamp(text.font_size * kFiner, 8, 160);
    std::vector<std::string> lines;
    if (text.wrap_width > 0) {
        lines = font.wrap(text.text, size, text.wrap_width * kFiner, text.bold);
    } else {
        // The comparison includes the end, so an empty text gives one empty line, and a line break
        // at the end gives an empty line after it.
        for (size_t at = 0; at <= text.text.size();) {
            size_t end = std::min(text.text.find('\n', at), text.text.size());
            lines.push_back(text.text.substr(at, end - at));
            at = end + 1;
        }
    }
    Strokes strokes;
    Painter painter(strokes);
    float top = -0.5f * float(lines.size()) * font.line_height(size);
    for (const std::string& line : lines) {
        Painter::TextStyle style;
        style.size = size, style.color = text.color, style.bold = text.bold;
        style.outline = text.outline * kFiner, style.outline_color = text.outline_color;
        painter.text({-0.5f * font.width(line, size, text.bold), top + font.ascent(size)}, line, style);
        top += font.line_height(size);
    }
    return strokes;
}

// Each index gets a vertex of its own, so triangles share none and the indices simply count up.
Surface surface_of(const Strokes& strokes, const PaintBatch& batch, float scale) {
    Surface s;
    for (uint32_t i = 0; i < batch.index_count; ++i) {
        const PaintVertex& v = strokes.vertices[strokes.indices[batch.first_index + i]];
        Vec3 light = light_of(v.color);
        s.positions.push_back({v.position.x * scale, -v.position.y * scale, 0});
        s.normals.push_back({0, 0, 1});
        s.tangents.push_back({1, 0, 0, 1});
        s.uv.push_back(v.uv);
        s.colors.push_back({light.r, light.g, light.b, v.color.a});
        s.indices.push_back(i);
    }
    // The screen's y points down: triangles that were right there are turned here.
    for (size_t i = 0; i + 2 < s.indices.size(); i += 3) {
        Vec3 a = s.positions[i], b = s.positions[i + 1], c = s.positions[i + 2];
        if (glm::cross(b - a, c - a).z > 0) std::swap(s.indices[i + 1], s.indices[i + 2]);
    }
    return s;
}

}  // namespace

const Texts::Made& Texts::get(const WorldText& text) {
    Held& held = held_[text.id()];
    const Color &c = text.color, &o = text.outline_color;
    // Everything that paint() and the materials below read from the text has to be in here; a
    // property left out could change without the letters following.
    std::string signature = fmt::format("{}|{}|{}|{},{},{},{}|{},{},{},{}|{}|{}|{}{}{}{}{}|{}", text.text,
                                        text.pixel_size, text.font_size, c.r, c.g, c.b, c.a, o.r, o.g, o.b,
                                        o.a, text.outline, text.wrap_width, text.bold, text.two_sided,
                                        text.lit, text.constant_size, text.over_everything, int(text.facing));
    if (held.signature == signature) return held.made;
    held = {const_cast<WorldText*>(&text), signature, {}};
    Strokes strokes = paint(text);
    held.made.mesh = std::make_shared<Mesh>();
    // Surface and material are added in pairs, since Surfaces finds the one by the number of the
    // other.
    for (const PaintBatch& batch : strokes.batches) {
        held.made.mesh->surfaces.push_back(surface_of(strokes, batch, text.pixel_size / kFiner));
        auto material = std::make_shared<Material>();
        material->program = "world_text";
        material->set("letters", Param(batch.texture));
        material->set("constant", text.constant_size);
        material->two_sided = text.two_sided;
        material->unshaded = !text.lit;
        material->depth_test = !text.over_everything;
        material->fogged = !text.over_everything;
        material->facing = text.facing;
        held.made.materials.push_back(material);
    }
    // What turns to the camera would stand half in the wall behind it.
    float half_width = 0;
    // Lines are centred, so the largest x is half the width. Letters 2 metres wide give 1, and are
    // brought 1.5 nearer.
    for (const Surface& letters : held.made.mesh->surfaces)
        half_width = std::max(half_width, letters.bounds().max.x);
    if (text.facing != Facing::fixed)
        for (const MaterialPtr& material : held.made.materials) material->set("nearer", half_width * 1.5f);
    return held.made;
}

void Texts::sweep() {
    std::erase_if(held_, [](auto& it) { return !it.second.owner; });
}

}  // namespace engine
