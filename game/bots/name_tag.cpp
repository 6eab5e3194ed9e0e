#include "game/bots/name_tag.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/scene/graphics.h"
#include "engine/ui/font.h"

namespace game {
namespace {

struct AllTags {
    std::vector<NameTag*> list;
    static std::vector<NameTag*>& get() { return Game::current().scene_state<AllTags>().list; }
};

}  // namespace

void NameTag::enter() {
    WorldText::enter();
    AllTags::get().push_back(this);
}

void NameTag::leave() {
    std::erase(AllTags::get(), this);
    WorldText::leave();
}

NameTag::Spot NameTag::spot() const {
    const Camera& camera = *Graphics::of_current().camera;
    const Vec3 at = camera.world().inverse()(world_position());
    if (at.z > -camera.near) return {};  // behind the player
    const Font& font = Font::standard();
    const float metres = constant_size ? 2 * std::tan(radians(camera.fov) / 2) : world().scale().x / -at.z;
    const Vec2 size{font.width(text, font_size, bold) + outline, font.capital_height(font_size) + outline};
    return {Vec2(at) / -at.z, size * (pixel_size * metres / 2), -at.z};
}

// By one that is nearer and can be read itself. Who has given way once does so until there is room.
bool NameTag::covered() const {
    constexpr float kRoom = 1.15f, kNearer = 0.5f;  // times the size; [m]
    const Spot mine = spot();
    if (mine.away == 0) return false;
    const float needs = gives_way_ ? kRoom : 1, behind = gives_way_ ? kNearer : 0;
    return std::ranges::any_of(AllTags::get(), [&](const NameTag* it) {
        if (it == this || it->gives_way_ || !it->visible_in_world()) return false;
        const Spot other = it->spot();
        const Vec2 apart = glm::abs(other.middle - mine.middle), both = (other.half + mine.half) * needs;
        return other.away > 0 && other.away < mine.away + behind && apart.x < both.x && apart.y < both.y;
    });
}

void NameTag::frame(float dt) {
    constexpr float kFades = 6;  // [1/s]
    if (!visible_in_world() || !Graphics::of_current().camera) return;
    gives_way_ = covered();
    const float now = look().transparency, next = toward(now, gives_way_ ? 1.0f : 0.0f, kFades * dt);
    if (next != now) change().transparency = next;
}

}  // namespace game
