#pragma once
// The hall behind the main menu: the player's soldier with the gun that was last in hand, in the light of a few
// lamps. The camera comes close for the play tab, and follows the pointer a little.
#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/graphics.h"
#include "game/player/body/skin_model.h"

namespace game {

class Hangar : public Placed {
public:
    // Degrees and rad. From near, the soldier's head is clear of the bar.
    static constexpr float JOGAR_FOV = 19.4f, JOGAR_TILT = -0.05f;
    static constexpr float OUTRAS_FOV = 34, OUTRAS_TILT = -0.05f;

    void enter() override;
    void frame(float dt) override;

    void _cam_view(bool close);
    // Turns the camera so that the soldier stands `side` of the view's width right of the middle.
    void op_camera(float fov, float pitch, float side);
    // The old model stays until the new one is read.
    void op_mostra_operador(std::string_view skin, std::string_view outfit);
    void op_mostra_veiculo(std::string_view kind, std::string_view paint);  // in place of the soldier
    void _show_hero();  // as the player has equipped it; costs nothing when it looks so already

    SkinModel* hero() const { return hero_.get(); }

private:
    void _build_hangar();
    void set_air();
    void add_walls();
    void add_lamps();
    void add_props();
    void add_plane();
    void add_dust();
    MeshObject& _slab(Vec3 size, Vec3 at, const MaterialPtr& material);
    void _cam_para(float fov, float pitch, float shift);
    void _give_hero_gun();
    void _follow_hero_gun();
    void _alive_hangar(float dt);
    void remove_hero();
    void put_next();

    Camera* camera_ = nullptr;
    Running camera_way_;
    bool _cam_pronta = false;

    std::string next_file_;
    std::function<void()> next_;  // puts the next model there, once its file is read

    Ref<SkinModel> hero_;
    std::string _hero_chave;
    Ref<Placed> gun_;  // it follows the hands
    Ref<Skeleton> skeleton_;
    int right_hand_ = -1, left_hand_ = -1;

    Ref<Placed> vehicle_;
    float _veiculo_giro = 2.5f;  // [rad] goes on from one vehicle to the next

    PointLight* _hangar_lamps[2] = {};
    float _lamp_dip = 0;  // 1 as the first lamp goes out
    float t_ = 0;         // [s] since the menu was entered
};

}  // namespace game
