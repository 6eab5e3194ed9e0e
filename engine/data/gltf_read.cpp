#include <fmt/format.h>

#include <map>
#include <unordered_map>

#include "engine/base/jobs.h"
#include "engine/base/log.h"
#include "engine/data/gltf_file.h"

namespace engine {
namespace {

constexpr uint32_t kNone = ~0u;

bool finite(float v) { return std::isfinite(v); }
bool finite(Vec2 v) { return finite(v.x) && finite(v.y); }
bool finite(Vec3 v) { return finite(v.x) && finite(v.y) && finite(v.z); }
bool finite(Vec4 v) { return finite(Vec3(v)) && finite(v.w); }

Vec2 vec2_at(const GltfRows& rows, size_t i) { return {rows.real(i, 0), rows.real(i, 1)}; }
Vec3 vec3_at(const GltfRows& rows, size_t i) { return {rows.real(i, 0), rows.real(i, 1), rows.real(i, 2)}; }
Vec4 vec4_at(const GltfRows& rows, size_t i) { return {vec3_at(rows, i), rows.real(i, 3)}; }
Quat quat_of(Vec4 v) {
    float length = glm::length(v);
    return length > 0 ? Quat(v.w / length, v.x / length, v.y / length, v.z / length) : Quat(1, 0, 0, 0);
}

struct Node {
    std::string name;
    Transform local;
    int mesh = -1, skin = -1;
    int parent = -1;
    std::vector<int> children;
    uint32_t enter = kNone, leave = 0;  // places in depth-first order: what lies between them is below
    bool joint = false;                 // a skin names it
    bool leads = false;                 // a joint, or above one
    int skeleton = -1;                  // the skeleton whose bones begin below it
    int place = -1;                     // in the model, unless it is a bone
    int bone = -1;
};

class Reader {
public:
    Reader(GltfFile file, const GltfOptions& options)
        : file_(std::move(file)), in_(file_.model()), options_(options) {}

    Result<Model> read(std::string name) {
        out_.name = std::move(name);
        bool good =
            take_nodes() && find_skeletons() && add_nodes() && add_meshes() && add_clips() && add_pictures();
        if (!good) return Error{why_};
        return std::move(out_);
    }

private:
    bool fail(std::string why) {
        why_ = "damaged glTF: " + std::move(why);
        return false;
    }
    template <class T>
    bool got(const Result<T>& result) {
        if (!result) why_ = result.why();
        return bool(result);
    }

    // --- nodes ---------------------------------------------------------------------------------------------
    bool take_nodes() {
        for (const tinygltf::Node& from : in_.nodes) {
            Node node;
            node.name = from.name;
            node.mesh = from.mesh;
            node.skin = from.skin;
            node.children = from.children;
            auto part = [&](const std::vector<double>& list, size_t i) { return float(list[i]); };
            if (from.matrix.size() == 16) {
                for (int k = 0; k < 12; ++k) {
                    float v = part(from.matrix, size_t(k / 3 * 4 + k % 3));
                    k < 9 ? node.local.basis[k / 3][k % 3] = v : node.local.origin[k % 3] = v;
                }
            } else {
                const std::vector<double>&t = from.translation, &r = from.rotation, &s = from.scale;
                if (t.size() == 3) node.local.origin = {part(t, 0), part(t, 1), part(t, 2)};
                if (r.size() == 4) {
                    node.local.basis =
                        glm::mat3_cast(quat_of({part(r, 0), part(r, 1), part(r, 2), part(r, 3)}));
                }
                for (int k = 0; k < 3 && s.size() == 3; ++k) node.local.basis[k] *= part(s, size_t(k));
            }
            for (int k = 0; k < 3; ++k) {
                if (!finite(node.local.basis[k]) || !finite(node.local.origin))
                    return fail("a node without a place");
            }
            bool known = node.mesh < int(in_.meshes.size()) && node.skin < int(in_.skins.size());
            if (!known) return fail("a node with a wrong mesh or skin");
            nodes_.push_back(std::move(node));
        }
        for (size_t i = 0; i < nodes_.size(); ++i) {
            for (int child : nodes_[i].children) {
                if (child < 0 || size_t(child) >= nodes_.size()) return fail("a node with a wrong child");
                if (nodes_[size_t(child)].parent >= 0) return fail("a node with two parents");
                nodes_[size_t(child)].parent = int(i);
            }
        }
        for (size_t i = 0; i < nodes_.size(); ++i) {
            if (nodes_[i].parent < 0) roots_.push_back(int(i));
        }
        if (!number_nodes() || order_.size() != nodes_.size()) return fail("nodes in a loop");
        if (in_.scenes.empty()) return true;

        size_t shown = in_.defaultScene < 0 ? 0 : size_t(in_.defaultScene);
        if (shown >= in_.scenes.size()) return fail("a wrong scene");
        roots_ = in_.scenes[shown].nodes;
        for (int root : roots_) {
            bool wrong = root < 0 || size_t(root) >= nodes_.size() || nodes_[size_t(root)].parent >= 0;
            if (wrong) return fail("a scene with a wrong node");
        }
        return number_nodes() || fail("a scene that shows a node twice");
    }

    // Depth first, children in the file's order. False if a node is met twice.
    bool number_nodes() {
        order_.clear();
        for (Node& node : nodes_) node.enter = kNone;
        std::vector<int> open(roots_.rbegin(), roots_.rend());
        while (!open.empty()) {
            int i = open.back();
            open.pop_back();
            Node& node = nodes_[size_t(i)];
            if (node.enter != kNone) return false;
            node.enter = node.leave = uint32_t(order_.size());
            order_.push_back(i);
            open.insert(open.end(), node.children.rbegin(), node.children.rend());
        }
        for (size_t k = order_.size(); k-- > 0;) {
            const Node& node = nodes_[size_t(order_[k])];
            if (node.parent < 0) continue;
            uint32_t& leave = nodes_[size_t(node.parent)].leave;
            leave = std::max(leave, node.leave);
        }
        return true;
    }

    // --- skeletons -----------------------------------------------------------------------------------------
    // A skeleton is a node above all bones of a skin that is no bone itself.
    bool find_skeletons() {
        if (in_.skins.size() * nodes_.size() > 100'000'000) return fail("too many skins");
        for (const tinygltf::Skin& skin : in_.skins) {
            if (skin.joints.empty()) return fail("a skin without bones");
            for (int joint : skin.joints) {
                if (joint < 0 || size_t(joint) >= nodes_.size()) return fail("a skin with a wrong bone");
                if (nodes_[size_t(joint)].enter == kNone) return fail("a bone outside the scene");
                nodes_[size_t(joint)].joint = true;
            }
        }
        std::vector<int> highest_joint(nodes_.size(), -1);
        for (int i : order_) {
            const Node& node = nodes_[size_t(i)];
            int above = node.parent < 0 ? -1 : highest_joint[size_t(node.parent)];
            highest_joint[size_t(i)] = above >= 0 ? above : node.joint ? i : -1;
        }
        std::vector<int> tops;
        std::vector<int> adopted;  // roots that are bones: they get a skeleton to hang on
        for (const tinygltf::Skin& skin : in_.skins) {
            int top = skin.joints[0];
            uint32_t last = 0;
            for (int joint : skin.joints) {
                if (nodes_[size_t(joint)].enter < nodes_[size_t(top)].enter) top = joint;
                last = std::max(last, nodes_[size_t(joint)].enter);
            }
            while (top >= 0 && nodes_[size_t(top)].leave < last) top = nodes_[size_t(top)].parent;
            if (top >= 0 && highest_joint[size_t(top)] >= 0)
                top = nodes_[size_t(highest_joint[size_t(top)])].parent;
            tops.push_back(top);
            if (top >= 0) continue;
            for (int joint : skin.joints) {
                // Found by its place in the order: climbing from each joint could take for ever.
                auto root =
                    std::upper_bound(roots_.begin(), roots_.end(), nodes_[size_t(joint)].enter,
                                     [&](uint32_t enter, int r) { return enter < nodes_[size_t(r)].enter; });
                adopted.push_back(*(root - 1));
            }
        }
        if (!adopted.empty()) adopt(std::move(adopted), tops);

        // One skeleton within another's bones becomes part of it.
        for (int top : tops) nodes_[size_t(top)].skeleton = 0;
        for (int& top : tops) {
            for (int n = nodes_[size_t(top)].parent; n >= 0; n = nodes_[size_t(n)].parent) {
                if (nodes_[size_t(n)].skeleton >= 0) top = n;
            }
        }
        for (Node& node : nodes_) node.skeleton = -1;
        for (int top : tops) {
            Node& node = nodes_[size_t(top)];
            if (node.skeleton < 0) {
                node.skeleton = int(out_.skeletons.size());
                out_.skeletons.push_back(std::make_shared<SkeletonData>());
            }
            skeleton_of_skin_.push_back(node.skeleton);
        }
        for (size_t k = order_.size(); k-- > 0;) {
            Node& node = nodes_[size_t(order_[k])];
            node.leads = node.leads || node.joint;
            if (node.leads && node.parent >= 0) nodes_[size_t(node.parent)].leads = true;
        }
        return true;
    }

    void adopt(std::vector<int> children, std::vector<int>& tops) {
        std::sort(children.begin(), children.end(),
                  [&](int a, int b) { return nodes_[size_t(a)].enter < nodes_[size_t(b)].enter; });
        children.erase(std::unique(children.begin(), children.end()), children.end());
        Node skeleton;
        skeleton.name = "Skeleton";
        int place = int(nodes_.size());
        for (int child : children) nodes_[size_t(child)].parent = place;
        std::vector<int> roots;
        for (int root : roots_) {
            if (nodes_[size_t(root)].parent < 0) roots.push_back(root);
            if (root == children.front()) roots.push_back(place);
        }
        skeleton.children = std::move(children);
        nodes_.push_back(std::move(skeleton));
        roots_ = std::move(roots);
        for (int& top : tops) top = top < 0 ? place : top;
        number_nodes();
    }

    bool add_nodes() {
        std::vector<std::unordered_map<std::string, int>> bone_names(out_.skeletons.size());
        std::vector<int> skeleton_places(out_.skeletons.size(), -1);
        std::vector<int> waiting;  // skinned meshes that stand before their skeleton
        auto add_skinned = [&](int i) {
            const Node& node = nodes_[size_t(i)];
            int skeleton = skeleton_of_skin_[size_t(node.skin)];
            if (skeleton_places[size_t(skeleton)] < 0) {
                waiting.push_back(i);
                return;
            }
            // A skin's own place does not count: its bones place it.
            ModelNode out;
            out.name = name_of(i);
            out.parent = skeleton_places[size_t(skeleton)];
            out.skeleton = skeleton;
            wanted_.push_back({int(out_.nodes.size()), node.mesh, node.skin});
            out_.nodes.push_back(std::move(out));
        };
        for (int i : order_) {
            Node& node = nodes_[size_t(i)];
            bool skinned = node.mesh >= 0 && node.skin >= 0;
            const Node* above = node.parent < 0 ? nullptr : &nodes_[size_t(node.parent)];
            bool is_bone = above && ((above->skeleton >= 0 && node.leads) ||
                                     (above->bone >= 0 && (node.leads || node.mesh < 0)));
            ModelNode out;
            if (is_bone) {
                node.place = above->place;  // of the skeleton
                SkeletonData& skeleton = *out_.skeletons[size_t(out_.nodes[size_t(node.place)].skeleton)];
                auto& names = bone_names[size_t(out_.nodes[size_t(node.place)].skeleton)];
                node.name = name_of(i);
                for (int& count = names[node.name]; count++ > 0;) {
                    std::string other = fmt::format("{}_{}", node.name, count);
                    if (names.contains(other)) continue;
                    node.name = other;
                    names[other] = 1;
                    break;
                }
                node.bone = int(skeleton.bones.size());
                skeleton.bones.push_back({node.name, above->bone, node.local});
                out.bone = node.bone;
            } else {
                out.local = node.local;
                if (above) out.bone = above->bone;
            }
            if (skinned) add_skinned(i);
            // A bone needs a node only for a mesh on it, a skinned mesh only for what hangs on it.
            if (is_bone ? node.mesh < 0 || skinned : skinned && node.children.empty()) continue;
            out.name = name_of(i);
            out.parent = above ? above->place : -1;
            out.skeleton = node.skeleton;
            out.is_skeleton = node.skeleton >= 0;
            int place = int(out_.nodes.size());
            if (out.is_skeleton) skeleton_places[size_t(node.skeleton)] = place;
            if (!is_bone) node.place = place;
            if (node.mesh >= 0 && !skinned) wanted_.push_back({place, node.mesh, -1});
            out_.nodes.push_back(std::move(out));
        }
        for (int i : std::exchange(waiting, {})) add_skinned(i);
        return true;
    }

    std::string name_of(int i) const {
        const Node& node = nodes_[size_t(i)];
        if (!node.name.empty()) return node.name;
        if (node.mesh >= 0 && !in_.meshes[size_t(node.mesh)].name.empty())
            return in_.meshes[size_t(node.mesh)].name;
        return fmt::format("node_{}", i);
    }

    // --- skins and meshes ----------------------------------------------------------------------------------
    struct ReadSkin {
        SkinPtr skin;
        Transform to_rest;  // moves the vertices to where they stand at rest
    };

    bool read_skin(int index, ReadSkin& out) {
        const tinygltf::Skin& from = in_.skins[size_t(index)];
        out.skin = std::make_shared<Skin>();
        GltfRows ways;
        if (from.inverseBindMatrices >= 0) {
            Result<GltfRows> rows = file_.rows(from.inverseBindMatrices, 16);
            if (!got(rows)) return false;
            if (rows->count() < from.joints.size()) return fail("a skin with too few matrices");
            ways = std::move(*rows);
        }
        for (size_t i = 0; i < from.joints.size(); ++i) {
            Transform way;
            for (int k = 0; k < 12 && ways.count() > 0; ++k) {
                float v = ways.real(i, k / 3 * 4 + k % 3);
                if (!finite(v)) return fail("a skin without a place");
                k < 9 ? way.basis[k / 3][k % 3] = v : way.origin[k % 3] = v;
            }
            out.skin->binds.push_back({nodes_[size_t(from.joints[i])].name, way});
        }
        // Vertices may be kept in other units or lie down; only the bones set that right. Seen from the first
        // bone they are brought to where they are shown, so that boxes, hulls and cuts can trust them.
        const SkeletonData& skeleton = *out_.skeletons[size_t(skeleton_of_skin_[size_t(index)])];
        Transform rest;
        for (int b = nodes_[size_t(from.joints[0])].bone; b >= 0; b = skeleton.bones[size_t(b)].parent) {
            rest = skeleton.bones[size_t(b)].rest * rest;
        }
        Transform shown = rest * out.skin->binds[0].mesh_to_bone;
        float size =
            std::max({glm::length(shown.basis[0]), glm::length(shown.basis[1]), glm::length(shown.basis[2])});
        bool stays = glm::length(shown.origin) < 1e-4f;
        for (int k = 0; k < 3; ++k) stays = stays && glm::length(shown.basis[k] - Mat3(1)[k]) < 1e-4f;
        Transform back = shown.inverse();
        bool turns =
            std::abs(glm::determinant(shown.basis)) > 1e-6f * size * size * size && finite(back.origin);
        for (int k = 0; k < 3; ++k) turns = turns && finite(back.basis[k]);
        if (stays || !turns) return true;
        out.to_rest = shown;
        for (Skin::Bind& bind : out.skin->binds) bind.mesh_to_bone = bind.mesh_to_bone * back;
        return true;
    }

    bool add_meshes() {
        std::map<int, ReadSkin> skins;
        std::map<std::pair<int, int>, MeshPtr> meshes;
        for (const Wanted& wanted : wanted_) {
            ModelNode& node = out_.nodes[size_t(wanted.place)];
            ReadSkin* skin = nullptr;
            if (wanted.skin >= 0) {
                auto [known, fresh] = skins.try_emplace(wanted.skin);
                if (fresh && !read_skin(wanted.skin, known->second)) return false;
                skin = &known->second;
                node.skin = skin->skin;
            }
            auto [known, fresh] = meshes.try_emplace({wanted.mesh, wanted.skin});
            if (fresh && !read_mesh(wanted.mesh, skin, known->second)) return false;
            node.mesh = known->second;
        }
        return true;
    }

    bool read_mesh(int index, const ReadSkin* skin, MeshPtr& out) {
        const tinygltf::Mesh& from = in_.meshes[size_t(index)];
        auto mesh = std::make_shared<Mesh>();
        mesh->name = from.name;
        for (const tinygltf::Primitive& primitive : from.primitives) {
            Surface surface;
            if (!read_surface(primitive, skin, surface)) return false;
            if (surface.indices.empty()) continue;
            if (skin && skin->to_rest != Transform{}) {
                Surface placed;
                append(placed, surface, skin->to_rest);
                surface = std::move(placed);
            }
            mesh->surfaces.push_back(std::move(surface));
        }
        mesh->update_bounds();
        if (!mesh->surfaces.empty()) out = std::move(mesh);
        return true;
    }

    // Fills indices with the corners of triangles and used_ with the rows that they take.
    bool read_triangles(const tinygltf::Primitive& from, size_t rows, Surface& out) {
        size_t count = rows;
        GltfRows indices;
        if (from.indices >= 0) {
            Result<GltfRows> read = file_.rows(from.indices, 1);
            if (!got(read)) return false;
            indices = std::move(*read);
            count = indices.count();
        }
        bool list = from.mode == TINYGLTF_MODE_TRIANGLES || from.mode < 0;
        size_t triangles = list ? count / 3 : count < 3 ? 0 : count - 2;
        if (triangles > 0x10000000 || !file_.afford(triangles * 16))
            return fail("an absurd number of triangles");
        used_.clear();
        if (place_.size() < rows) place_.resize(rows, kNone);
        out.indices.reserve(triangles * 3);
        bool inside = true;
        auto corner = [&](size_t i) {
            uint32_t row = from.indices >= 0 ? indices.whole(i, 0) : uint32_t(i);
            if (row >= rows) {
                inside = false;
                return;
            }
            if (place_[row] == kNone) {
                place_[row] = uint32_t(used_.size());
                used_.push_back(row);
            }
            out.indices.push_back(place_[row]);
        };
        for (size_t t = 0; t < triangles && inside;
             ++t) {  // the format's front faces run the other way round
            if (list) {
                corner(3 * t), corner(3 * t + 2), corner(3 * t + 1);
            } else if (from.mode == TINYGLTF_MODE_TRIANGLE_STRIP) {
                corner(t), corner(t + 2 - t % 2), corner(t + 1 + t % 2);
            } else {
                corner(0), corner(t + 2), corner(t + 1);
            }
        }
        for (uint32_t row : used_) place_[row] = kNone;
        return inside || fail("a triangle with a wrong corner");
    }

    bool read_surface(const tinygltf::Primitive& from, const ReadSkin* skin, Surface& out) {
        bool triangles = from.mode < 0 ||
                         (from.mode >= TINYGLTF_MODE_TRIANGLES && from.mode <= TINYGLTF_MODE_TRIANGLE_FAN);
        auto position = from.attributes.find("POSITION");
        if (!triangles || position == from.attributes.end()) return true;
        if (from.extensions.contains("KHR_draco_mesh_compression")) return fail("a mesh in a packed form");
        Result<GltfRows> points = file_.rows(position->second, 3);
        if (!got(points) || !read_triangles(from, points->count(), out)) return false;
        if (!file_.afford(used_.size() * 100)) return fail("an absurd number of vertices");

        auto take = [&](const char* name, int columns, auto& list, auto value, auto spare) {
            auto attribute = from.attributes.find(name);
            if (attribute == from.attributes.end()) return true;
            Result<GltfRows> rows = file_.rows(attribute->second, columns);
            if (!got(rows)) return false;
            if (rows->count() < points->count()) return fail(fmt::format("too few rows of {}", name));
            list.reserve(used_.size());
            for (uint32_t row : used_) {
                list.push_back(value(*rows, row));
                if (!finite(list.back())) list.back() = spare;
            }
            return true;
        };
        out.positions.reserve(used_.size());
        for (uint32_t row : used_) {
            out.positions.push_back(vec3_at(*points, row));
            if (!finite(out.positions.back())) return fail("a vertex without a place");
        }
        std::vector<Vec4> colors;
        bool three = false;  // colours may come without alpha
        auto color = from.attributes.find("COLOR_0");
        if (color != from.attributes.end() && size_t(color->second) < in_.accessors.size()) {
            three = in_.accessors[size_t(color->second)].type == TINYGLTF_TYPE_VEC3;
        }
        auto color_at = [&](const GltfRows& rows, size_t i) {
            return three ? Vec4(vec3_at(rows, i), 1) : vec4_at(rows, i);
        };
        bool good = take("NORMAL", 3, out.normals, vec3_at, Vec3(0)) &&
                    take("TANGENT", 4, out.tangents, vec4_at, Vec4(0)) &&
                    take("TEXCOORD_0", 2, out.uv, vec2_at, Vec2(0)) &&
                    take("TEXCOORD_1", 2, out.uv2, vec2_at, Vec2(0)) &&
                    take("COLOR_0", three ? 3 : 4, colors, color_at, Vec4(1)) &&
                    (!skin || read_weights(from, *skin, points->count(), out));
        if (!good) return false;
        for (Vec4 c : colors) out.colors.push_back({c.r, c.g, c.b, c.a});
        if (from.material >= int(in_.materials.size())) return fail("a wrong material");
        out.material = material(from.material, !colors.empty());

        if (out.normals.empty()) make_normals(out, 0);  // the format's rule
        for (Vec3& n : out.normals) n = n == Vec3(0) ? kUp : normalise(n);
        bool broken = false;
        for (Vec4& t : out.tangents) {
            t = Vec4(normalise(Vec3(t)), t.w < 0 ? -1 : 1);
            broken = broken || Vec3(t) == Vec3(0);
        }
        if ((out.tangents.empty() && out.material->texture("normal_tex")) || broken) make_tangents(out);
        return true;
    }

    bool read_weights(const tinygltf::Primitive& from, const ReadSkin& skin, size_t rows, Surface& out) {
        auto joints = from.attributes.find("JOINTS_0");
        if (joints == from.attributes.end()) return true;
        size_t sets = from.attributes.contains("JOINTS_1") && from.attributes.contains("WEIGHTS_1") ? 2 : 1;
        out.bones_per_vertex = int(4 * sets);
        out.bones.resize(used_.size() * 4 * sets);
        out.weights.resize(out.bones.size());
        float most_further = 0;  // weights beyond the fourth
        for (size_t set = 0; set < sets; ++set) {
            auto weights = from.attributes.find(set == 0 ? "WEIGHTS_0" : "WEIGHTS_1");
            if (weights == from.attributes.end()) return fail("bones without weights");
            Result<GltfRows> bone_rows =
                file_.rows(set == 0 ? joints->second : from.attributes.at("JOINTS_1"), 4);
            Result<GltfRows> weight_rows = file_.rows(weights->second, 4);
            if (!got(bone_rows) || !got(weight_rows)) return false;
            if (bone_rows->count() < rows || weight_rows->count() < rows) return fail("too few weights");
            for (size_t v = 0; v < used_.size(); ++v) {
                for (int k = 0; k < 4; ++k) {
                    float weight = weight_rows->real(used_[v], k);
                    if (!(weight > 0) || !finite(weight)) continue;
                    uint32_t bone = bone_rows->whole(used_[v], k);
                    if (bone >= skin.skin->binds.size()) return fail("a vertex with a wrong bone");
                    size_t at = v * 4 * sets + set * 4 + size_t(k);
                    out.bones[at] = uint16_t(bone);
                    out.weights[at] = weight;
                    if (set > 0) most_further = std::max(most_further, weight);
                }
            }
        }
        if (sets == 2 && most_further == 0) {
            for (size_t i = 0; i < used_.size() * 4; ++i) {
                out.bones[i] = out.bones[i / 4 * 8 + i % 4], out.weights[i] = out.weights[i / 4 * 8 + i % 4];
            }
            out.bones_per_vertex = 4;
            out.bones.resize(used_.size() * 4), out.weights.resize(used_.size() * 4);
        }
        size_t width = size_t(out.bones_per_vertex);
        for (size_t v = 0; v < used_.size(); ++v) {
            float* weights = &out.weights[v * width];
            float sum = 0;
            for (size_t k = 0; k < width; ++k) sum += weights[k];
            if (sum <= 0) weights[0] = sum = 1;
            for (size_t k = 0; k < width; ++k) weights[k] /= sum;
        }
        return true;
    }

    // --- materials -----------------------------------------------------------------------------------------
    MaterialPtr material(int index, bool colored) {
        MaterialPtr& made = materials_[{index, colored}];
        if (made) return made;
        tinygltf::Material plain;
        const tinygltf::Material& from = index < 0 ? plain : in_.materials[size_t(index)];
        const tinygltf::PbrMetallicRoughness& pbr = from.pbrMetallicRoughness;
        made = std::make_shared<Material>();
        made->name = from.name;
        made->blend = from.alphaMode == "MASK"    ? Blend::cut_out
                      : from.alphaMode == "BLEND" ? Blend::alpha
                                                  : Blend::opaque;
        if (made->blend == Blend::cut_out) made->cut_at = float(from.alphaCutoff);
        made->two_sided = from.doubleSided;
        made->unshaded = from.extensions.contains("KHR_materials_unlit");
        if (colored) made->set("vertex_color", 1);

        Color albedo;
        if (pbr.baseColorFactor.size() == 4) {
            albedo = {float(pbr.baseColorFactor[0]), float(pbr.baseColorFactor[1]),
                      float(pbr.baseColorFactor[2]), float(pbr.baseColorFactor[3])};
        }
        made->set("albedo_color", seen(albedo));  // the file holds light
        made->set("metallic", index < 0 ? 0 : pbr.metallicFactor);
        made->set("roughness", pbr.roughnessFactor);
        int coordinates = pbr.baseColorTexture.index >= 0 ? pbr.baseColorTexture.texCoord : 0;
        auto use = [&](const char* param, const auto& info, bool srgb) {
            TexturePtr texture = info.texCoord == coordinates ? this->texture(info.index, srgb) : nullptr;
            if (!texture) return false;
            made->set(param, Param(texture));
            auto shift = info.extensions.find("KHR_texture_transform");
            if (shift != info.extensions.end() && !made->find("uv_scale")) {
                made->set("uv_scale", Param(pair(shift->second, "scale", Vec2(1))));
                made->set("uv_offset", Param(pair(shift->second, "offset", Vec2(0))));
            }
            return true;
        };
        use("albedo_tex", pbr.baseColorTexture, true);
        if (use("normal_tex", from.normalTexture, false)) made->set("normal_scale", from.normalTexture.scale);
        if (use("roughness_tex", pbr.metallicRoughnessTexture, false)) made->set("roughness_channel", 1);
        if (pbr.metallicFactor > 0 && use("metallic_tex", pbr.metallicRoughnessTexture, false))
            made->set("metallic_channel", 2);
        if (use("ao_tex", from.occlusionTexture, false)) made->set("ao_channel", 0);
        if (from.emissiveFactor.size() == 3) {
            Vec3 light(from.emissiveFactor[0], from.emissiveFactor[1], from.emissiveFactor[2]);
            if (light != Vec3(0)) {
                made->set("emission_color", seen({light.r, light.g, light.b, 1}));
                use("emission_tex", from.emissiveTexture, true);
                auto strength = from.extensions.find("KHR_materials_emissive_strength");
                bool given = strength != from.extensions.end() && strength->second.Has("emissiveStrength");
                if (given)
                    made->set("emission_energy",
                              strength->second.Get("emissiveStrength").GetNumberAsDouble());
            }
        }
        return made;
    }

    static Vec2 pair(const tinygltf::Value& from, const char* name, Vec2 otherwise) {
        if (!from.Has(name) || from.Get(name).ArrayLen() != 2) return otherwise;
        const tinygltf::Value& list = from.Get(name);
        return {float(list.Get(0).GetNumberAsDouble()), float(list.Get(1).GetNumberAsDouble())};
    }

    TexturePtr texture(int index, bool srgb) {
        if (index < 0 || size_t(index) >= in_.textures.size()) return nullptr;
        const tinygltf::Texture& from = in_.textures[size_t(index)];
        if (from.source < 0 || size_t(from.source) >= in_.images.size()) return nullptr;
        TexturePtr& made = textures_[{index, srgb}];
        if (made) return made;
        made = std::make_shared<Texture>();
        made->name = in_.images[size_t(from.source)].name;
        if (made->name.empty()) made->name = fmt::format("{} {}", out_.name, from.source);
        made->srgb = srgb;
        if (from.sampler >= 0 && size_t(from.sampler) < in_.samplers.size()) {
            const tinygltf::Sampler& sampler = in_.samplers[size_t(from.sampler)];
            made->repeat = sampler.wrapS != TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE;
            made->smooth = sampler.magFilter != TINYGLTF_TEXTURE_FILTER_NEAREST;
            made->mipmaps = sampler.minFilter != TINYGLTF_TEXTURE_FILTER_NEAREST &&
                            sampler.minFilter != TINYGLTF_TEXTURE_FILTER_LINEAR;
        }
        users_[from.source].push_back(made);
        return made;
    }

    // All that are used, decoded side by side.
    bool add_pictures() {
        if (!options_.pictures) return true;
        std::vector<std::pair<int, std::vector<TexturePtr>>> list(users_.begin(), users_.end());
        std::vector<std::string> problems(list.size());
        size_t pixels = 0;
        for (auto& [index, users] : list) {
            Result<std::span<const std::byte>> file = file_.picture(index);
            if (!got(file)) return false;
            Result<IVec2> size = image_size(*file);
            if (size) pixels += size_t(size->x) * size_t(size->y) * users.size();
        }
        if (pixels > size_t(1) << 28) return fail("an absurd number of pixels");
        Jobs::each(list.size(), [&](size_t i) {
            Result<Image> image = read_image(*file_.picture(list[i].first));
            if (!image) {
                problems[i] = image.why();
                return;
            }
            if (image->format == PixelFormat::r8) {  // the format names channels that a grey one lacks
                Image grey = std::move(*image);
                *image = Image(grey.width, grey.height);
                for (size_t p = 0; p < grey.pixels.size(); ++p) {
                    std::byte v = grey.pixels[p], *to = &image->pixels[p * 4];
                    to[0] = to[1] = to[2] = v, to[3] = std::byte(255);
                }
            }
            std::vector<TexturePtr>& users = list[i].second;
            for (size_t k = 1; k < users.size(); ++k) users[k]->image = *image;
            users[0]->image = std::move(*image);
        });
        for (size_t i = 0; i < list.size(); ++i) {
            if (problems[i].empty()) continue;
            complain("[model] {}: image {} is left out: {}", out_.name, list[i].first, problems[i]);
            for (auto& [key, material] : materials_) drop_textures(*material, list[i].second);
        }
        return true;
    }

    static void drop_textures(Material& material, const std::vector<TexturePtr>& dropped) {
        for (const char* param :
             {"albedo_tex", "normal_tex", "roughness_tex", "metallic_tex", "ao_tex", "emission_tex"}) {
            TexturePtr texture = material.texture(param);
            if (texture && std::find(dropped.begin(), dropped.end(), texture) != dropped.end())
                material.set(param, Param(TexturePtr()));
        }
    }

    // --- clips ---------------------------------------------------------------------------------------------
    bool add_clips() {
        for (const tinygltf::Animation& from : in_.animations) {
            auto clip = std::make_shared<Clip>();
            clip->name = from.name;
            if (from.extras.Has("loop") && from.extras.Get("loop").IsBool())
                clip->loop = from.extras.Get("loop").Get<bool>();
            std::unordered_map<int, size_t> tracks;
            for (const tinygltf::AnimationChannel& channel : from.channels) {
                int target = channel.target_node;
                if (target < 0) continue;
                if (size_t(target) >= in_.nodes.size()) return fail("a clip with a wrong node");
                const Node& node = nodes_[size_t(target)];
                const std::string& path = channel.target_path;
                bool moves = path == "translation" || path == "rotation" || path == "scale";
                if (node.place < 0 || !moves) continue;  // outside the scene, or a skin's own place
                auto [known, fresh] = tracks.try_emplace(target, clip->tracks.size());
                if (fresh) clip->tracks.push_back({name_of(target), {}, {}, {}});
                Track& track = clip->tracks[known->second];
                if (channel.sampler < 0 || size_t(channel.sampler) >= from.samplers.size())
                    return fail("a clip with a wrong sampler");
                const tinygltf::AnimationSampler& sampler = from.samplers[size_t(channel.sampler)];
                bool good = true;
                if (path == "translation") good = read_keys(sampler, track.position, *clip);
                if (path == "rotation") good = read_keys(sampler, track.rotation, *clip);
                if (path == "scale") good = read_keys(sampler, track.scale, *clip);
                if (!good) return false;
            }
            out_.clips.push_back(std::move(clip));
        }
        return true;
    }

    template <class T>
    bool read_keys(const tinygltf::AnimationSampler& from, Keys<T>& out, Clip& clip) {
        constexpr bool kTurns = std::is_same_v<T, Quat>;
        Result<GltfRows> times = file_.rows(from.input, 1), values = file_.rows(from.output, kTurns ? 4 : 3);
        if (!got(times) || !got(values)) return false;
        bool curved = from.interpolation == "CUBICSPLINE";  // each value stands between its two slopes
        size_t count = times->count(), each = curved ? 3 : 1;
        if (values->count() / each < count) return fail("a clip with too few values");
        if (!file_.afford(count * 32)) return fail("an absurd number of keys");
        out = {};
        out.stepped = from.interpolation == "STEP";
        auto raw = [&](size_t row) {
            return kTurns ? vec4_at(*values, row) : Vec4(vec3_at(*values, row), 0);
        };
        auto add = [&](float time, Vec4 value) {
            out.times.push_back(time);
            if constexpr (kTurns) {
                out.values.push_back(quat_of(value));
            } else {
                out.values.push_back(Vec3(value));
            }
        };
        for (size_t i = 0; i < count; ++i) {
            float time = times->real(i, 0);
            Vec4 value = raw(i * each + each / 2);
            if (!finite(time) || !finite(value)) return fail("a key without a value");
            if (!out.times.empty() && time < out.times.back()) return fail("keys out of order");
            if (curved && i > 0) {  // straight pieces of a thirtieth of a second
                float before = times->real(i - 1, 0), span = time - before;
                int pieces = int(std::min(std::ceil(span * 30), 256.0f));
                if (!file_.afford(size_t(pieces) * 32)) return fail("an absurd number of keys");
                Vec4 start = raw((i - 1) * 3 + 1), leaving = raw((i - 1) * 3 + 2) * span,
                     arriving = raw(i * 3) * span;
                for (int k = 1; k < pieces; ++k) {
                    float t = float(k) / float(pieces), t2 = t * t, t3 = t2 * t;
                    Vec4 v = start * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) +
                             value * (3 * t2 - 2 * t3) + arriving * (t3 - t2);
                    if (finite(v)) add(before + span * t, v);
                }
            }
            add(time, value);
        }
        if (!out.times.empty()) clip.length = std::max(clip.length, out.times.back());
        return true;
    }

    struct Wanted {
        int place, mesh, skin;
    };

    GltfFile file_;
    const tinygltf::Model& in_;
    const GltfOptions& options_;
    Model out_;
    std::string why_;
    std::vector<Node> nodes_;
    std::vector<int> roots_, order_;
    std::vector<int> skeleton_of_skin_;
    std::vector<Wanted> wanted_;
    std::vector<uint32_t> place_, used_;  // of the surface that is being read
    std::map<std::pair<int, bool>, MaterialPtr> materials_;
    std::map<std::pair<int, bool>, TexturePtr> textures_;
    std::map<int, std::vector<TexturePtr>> users_;  // of each image
};

}  // namespace

Result<Model> read_gltf(std::span<const std::byte> file, std::string name, const GltfOptions& options) {
    Result<GltfFile> opened = GltfFile::open(file, options);
    if (!opened) return Error{opened.why()};
    return Reader(std::move(*opened), options).read(std::move(name));
}

}  // namespace engine
