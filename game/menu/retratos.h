#pragma once
// Pictures of soldiers, vehicles and knives for the menu's pages, each drawn once a run, one after the other.
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/view.h"

namespace game {
using namespace engine;

class Retratos : public Object {
public:
    // Kinds: "rosto" and "corpo" of a soldier (his skin, his outfit), "veiculo" (its kind, its paint), "faca"
    // (its model, what its strokes look like). Null while it is being drawn: ask again in the next frame, as a
    // PortraitTile does. Who is not asked for any more is not drawn.
    static TexturePtr get_tex(std::string_view kind, std::string_view a, std::string_view b = {});

    void frame(float dt) override;

private:
    struct Job {
        std::string kind, a, b;
        int64_t asked = 0;  // the last frame in which somebody did
        std::string key() const { return kind + '|' + a + '|' + b; }
    };
    void _monta(const Job& job);
    void set_light(View& view) const;
    void stand_soldier(const Job& job);
    void stand_thing(std::unique_ptr<Placed> thing, float scale_to, bool by_height, Vec3 rotation);
    void look(float fov, Vec3 from, Vec3 at);
    void _enquadra();  // the face, once the soldier stands as he will
    void take(Image picture);

    std::vector<Job> queue_;
    Job now_;
    Ref<View> view_;  // of the job in work
    int frames_ = 0;
    int64_t turn_ = 0;
};

}  // namespace game
