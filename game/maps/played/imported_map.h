#pragma once
// Arenas of deathmatch that come as one whole model. The meshes also say what is solid, and the names of their
// materials which sound it makes.
#include "game/maps/played/tdm_map.h"

namespace game {

class TdmImportado : public TdmMap {
public:
    static constexpr std::string_view DIR = "assets/realistic/props/mapas/";
    struct Row {
        std::string_view id, title;
        float hx, hz;  // [m] half of the field that is played on
        Vec3 center;   // of that field, in the model
        float model_scale;
    };
    static constexpr Row MAPS[] = {{"industrial", "INDUSTRIAL", 50, 47, {32, 0, -7}, 1.25f}};
    static std::vector<std::string_view> available();  // ids of those whose model is there

    explicit TdmImportado(std::string_view id);  // an available one
    Sequence build(MapBuilder& builder) override;
    void keep_connected(const NavMesh& ways) override;
    std::string_view ground_surface(Vec3) const override { return "concreto"; }

    static std::string_view _mesh_surface(const ModelPiece& mesh);

protected:
    void _make_spawns() override;

private:
    const Row& row_;
    std::string file() const;
    std::string place_name() const;  // "Industrial"
    bool beyond(const Aabb& box) const;
    void _new_containers(MapBody& body);
    void _bounds(MapBody& body);
    void plain_minimap();
};

}  // namespace game
