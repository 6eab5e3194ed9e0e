#pragma once
// From solids to a model: unwraps all parts onto one sheet, bakes light and wear, paints colour, normal and
// packed occlusion, roughness, metal images, and makes nodes with one material.
#include <functional>
#include <string>
#include <vector>

#include "engine/data/model.h"
#include "standin/kit/field.h"

namespace standin {

// A point of the surface that is about to be painted.
struct Spot {
    Vec3 position;  // metres, in the model's space
    Vec3 normal;
    float open = 1;    // 1 in the open, 0 in a closed corner
    float edge = 0;    // 1 on an outer edge, where paint wears off, falling to 0 over wear_width
    float groove = 0;  // 1 in an inner corner, where dirt gathers
    int part = 0;      // place in the list of parts
};

struct Paint {
    Vec3 color{0.5f};  // linear
    float roughness = 0.6f;
    float metallic = 0;
    float height = 0;  // metres; fine relief for the normal image
};
// Painted by position, so that seams of the sheet don't show. Called from several threads.
using Finish = std::function<Paint(const Spot&)>;

struct Part {
    std::string node;  // name of its node; parts of the same name become one mesh
    Solid solid;       // in the model's space
    Vec3 origin{0};    // of the node, in the model's space
    float detail = 1;  // share of the sheet: 2 gives twice the texels a metre
    Field relief{};    // the field that a simplified solid was made from: its fine shape goes into the normal
                       // image
};

struct DressSettings {
    int image = 1024;       // side of the sheet in texels
    float scale = 1;        // from the solids' unit to metres; all that follows is in metres
    float crease = 40;      // degrees: flatter edges are shaded smooth
    float bevel = 0.0007f;  // sharp edges look rounded by this radius
    float wear_width = 0.0025f;
    float shade_reach = 0.05f;  // how far occluders count
    float normal_scale = 1;
    bool drop_hidden = true;  // faces inside other solids of the same node
    std::string material = "corpo";
};
Model dress(std::string name, std::vector<Part> parts, std::vector<Finish> finishes,
            const DressSettings& settings = {});

// One solid in one material without images: glass, lamps, low-detail things. Normals are made; coordinates
// are not.
Surface plain_surface(const Solid& solid, MaterialPtr material, float scale = 1, float crease = 40);
MaterialPtr plain_material(std::string name, Vec3 color, float roughness = 0.6f, float metallic = 0,
                           float alpha = 1);

// --- skin weights
// -------------------------------------------------------------------------------------------- A stretch that
// follows a bone; points follow the nearest ones, softly where two meet.
struct BoneReach {
    int bone;  // in the skeleton
    Vec3 from, to;
    float radius = 0.05f;  // distances count less within it
};
// The reach of every bone of the skeleton, to its children, in the skeleton's space at rest.
std::vector<BoneReach> bone_reaches(const SkeletonData& skeleton);
// How strongly each bone holds a point; they need not sum up to 1.
using Holds = std::vector<float>;
// Fills the 4 strongest bones a vertex. Smoothing passes soften the joints along the surface; neighbours that
// are further away than reach (metres) count little.
void weigh_by(Surface& surface, size_t bones, const std::function<void(Vec3 position, Holds& holds)>& holder,
              int smoothing = 2, float reach = 0.006f);
// The same by the distance to the bones.
void weigh(Surface& surface, const std::vector<BoneReach>& reaches, float softness = 0.04f,
           int smoothing = 6);
SkinPtr make_skin(const SkeletonData& skeleton);  // binds every bone at rest, in its order

// Hangs all meshes of a dressed model on the skeleton, weighed and bound.
void rig(Model& model, SkeletonDataPtr skeleton, const std::vector<BoneReach>& reaches,
         float softness = 0.04f, int smoothing = 6);

}  // namespace standin
