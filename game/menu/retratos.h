#pragma once
// Pictures of soldiers, vehicles and knives for the menu's pages, each drawn once a run, one after the other.
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/controls.h"

namespace game {
using namespace engine;

class Retratos : public Object {  // one for each page, as its child
public:
    // Kinds: "rosto" and "corpo" of a soldier (his skin, his outfit), "veiculo" (its kind, its paint), "faca"
    // (its model, what its strokes look like). The target gets its picture at once or when it is drawn.
    void pede(Picture& target, std::string_view kind, std::string_view a, std::string_view b = {});
    void limpa_fila() { queue_.clear(); }  // the one that is being drawn is finished

    void frame(float dt) override;

private:
    struct Job {
        Ref<Picture> target;
        std::string kind, a, b;
        std::string key() const { return kind + '|' + a + '|' + b; }
    };
    bool deliver(const Job& job) const;  // false while there is no picture of it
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
};

}  // namespace game
