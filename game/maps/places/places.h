#pragma once
// The named places of maps, built around a point, and what their builders share.
//
//     Places places(b, land, found);
//     places.build("cidade", {0, 0, 158}, 78);
//
// site.h is the frame in which a place is planned. A new place is a file here, a row in the table of places.cpp and
// a world in tools/worlds/places.cpp, where it stands alone to be looked at.
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/maps/land/land.h"
#include "game/maps/places/london_paving.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

struct MinimapRect {
    float x0 = 0, z0 = 0, x1 = 0, z1 = 0;  // [m], the lower corner first
    Color color;
};

class Places;
struct PlaceKind {  // a row of the table in places.cpp
    std::string_view name;
    bool keeps_rng;  // its random numbers change nothing that is built after it
    void (*build)(Places&, Vec3 c, double r);
};

class Places {
public:
    Places(MapBuilder& builder, const Land& land, Found& finds) : b(builder), m(land), found(finds) {}

    MapBuilder& b;
    const Land& m;
    Found& found;
    LondonPaving paving;
    std::vector<MinimapRect>* plan = nullptr;  // solid things draw themselves on it, where a map shows a plan

    bool build(std::string_view kind, Vec3 c, double r);  // false: no such kind
    void casinha(Vec3 p, int style);                      // a lone house, one of thirteen
    double more_room(int style) const;  // [m] that it takes to each side beyond what such houses usually do
    void _praca(Vec3 c, double size, double ruin);  // a plaza

    static double FLOOR(int storeys) { return storeys * MapBuilder::FLOOR_H; }

    // --- for the builders of places ------------------------------------------------------------------------
    void _keep_rng(const std::function<void()>& f);  // random numbers that f takes change nothing after it
    std::string _name_of(Vec3 c) const;              // for signs; empty: there is no place within a metre

    // Solid boxes that are built between these two calls join one body.
    void _begin_group() { group_ = &b.group_body(); }
    void _end_group() { group_ = nullptr; }
    void _solid(Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0),
                Pattern pattern = Pattern::by_color, bool visible = true);

    // `local` and `ly` are in the frame of a house that stands at p.
    void _chest_at(Vec3 p, double yaw, Vec3 local, double ly, bool rare = false);
    void _loot_at(Vec3 p, double yaw, Vec3 local, std::string_view kind);
    static bool _off_stair(const BuildingResult& info, Vec2 at, Vec2 half);
    bool _inner_prop(const BuildingResult& info, Vec3 p, double yaw, std::string_view item, Vec3 local,
                     double ly);
    void _inner_spots(const BuildingResult& info, Vec3 p, double yaw, double width, double depth, int chests,
                      std::span<const std::string_view> kinds);
    void _church_inside(const BuildingResult& info, Vec3 p, double yaw, double width, double depth);
    void _storage_inside(const BuildingResult& info, Vec3 p, double yaw, double width, double depth,
                         std::span<const std::string_view> items);
    void _model_spots(Vec3 p, double yaw, std::string_view model, int chests,
                      std::span<const std::string_view> kinds);
    void _mess_hall(const BuildingResult& info, Vec3 p, double yaw, double width, double depth);

    void _glass_facade(Vec3 c, Vec3 size, double yaw);
    void _tronco_cone(Vec3 center, double top, double bottom, double height, Color color,
                      Vec3 rotation = Vec3(0), Pattern pattern = Pattern::by_color, int sides = 16);
    // Slopes on which a fighter who falls onto a roof cannot hide. The first is not seen; with four sides it stands
    // cornerwise.
    void _cone_body(Vec3 center, double top, double bottom, double height, Vec3 rotation = Vec3(0),
                    int sides = 16);
    void _solid_cone(Vec3 center, double top, double bottom, double height, Color color,
                     Vec3 rotation = Vec3(0), Pattern pattern = Pattern::by_color, int sides = 16);
    void _fence_chain(Vec3 a, Vec3 z);
    void draw_on_plan(Vec3 at, double width, double depth, Color color, double yaw = 0);  // by quarter turns
    static double _face_yaw(int bx, int bz);  // of a block in a city of three by three

    // --- the places, a file each ---------------------------------------------------------------------------
    void _grid_city(Vec3 c, double r, double ruin);
    void aeroporto(Vec3 c, double r);
    void aldeia_alagada(Vec3 c, double r);
    void canteiro_obras(Vec3 c, double r);
    void castelo(Vec3 c, double r);
    void caves(Vec3 c, double r, double inner, bool lamps, const char* label);  // inner: half of the passage
    void caverna_escura(Vec3 c, double r);
    void caverna_urso(Vec3 c, double r);
    void cavernas(Vec3 c, double r);
    void cemiterio(Vec3 c, double r);
    MapBody& _cemetery_fence();
    void estacao_radar(Vec3 c, double r);
    void estadio(Vec3 c, double r);
    void farol(Vec3 c, double r);
    void favela(Vec3 c, double r);
    void fazenda_grande(Vec3 c, double r);
    void londres(Vec3 c, double r);
    void londres_foto(Vec3 c);
    void mosteiro(Vec3 c, double r);
    void navio_encalhado(Vec3 c, double r);
    void parque_eolico(Vec3 c, double r);
    void pedreira(Vec3 c, double r);
    void ponto(Vec3 c, double r);
    void porto(Vec3 c, double r);
    void posto_militar(Vec3 c, double r);
    void vila_antiga(Vec3 c, double r);
    void praia(Vec3 c, double r);
    void vinhedo(Vec3 c, double r);
    void zoologico(Vec3 c, double r);
    void _watchtower(Vec3 p);
    void conveyor(Vec3 from, Vec3 to);                             // of its belt's ends
    void _big_ben(Vec3 at, double yaw);                            // London's clock tower
    void _ld_modelo(std::string_view name, Vec3 at, double yaw);   // only to be looked at, from afar
    void _londres_modelo(Vec3 at, double yaw);                     // the quarter's streets
    std::optional<int> _londres_textura(const ModelPiece& piece);  // what it wears; none: it is not shown
    static bool londres_sem_colisao(const ModelPiece& piece);
    void _london_eye(Vec3 at, double yaw);

private:
    void _londres_pegada(const ModelPiece& piece, const Transform& model);
    // --- lone_houses.cpp -----------------------------------------------------------------------------------
    double _house_yaw(Vec3 p, double preferred) const;
    void _door_ramp(Vec3 p, double yaw, double front);
    Vec3 _inside_model(std::string_view model, double scale, Vec3 v) const;
    void own_house(Vec3 p, double yaw, int type);
    void model_house(Vec3 p, double yaw, int type);

    MapBody* group_ = nullptr;
    MapBody* _fence_body = nullptr;  // of the cemetery
};

// A point of a house's frame, in the world.
inline Vec3 place_in(Vec3 p, double yaw, Vec3 local) { return p + from_yaw(float(yaw)) * local; }

}  // namespace game
