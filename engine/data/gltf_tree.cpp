/*
 * Turns the node list of a file into model nodes, skeletons and a list of meshes to hang. Reader
 * first checks the links, then brings the nodes into depth-first order, where enter and leave tell
 * what lies below a node. On that order find_skeletons() chooses a node above the bones of each
 * skin, and add() walks from parents to children, sending nodes to the bones or to the model.
 * Skinned meshes met before their skeleton wait until the walk is over. Mirroring is taken out of
 * placements on the way down and handed on with the meshes.
 */
#include "engine/data/gltf_tree.h"

#include <fmt/format.h>

#include <unordered_map>

namespace engine {
namespace {

constexpr uint32_t kNotEntered = ~0u;

struct Node {
    std::string name;
    Transform local;
    int mesh = -1, skin = -1;
    int parent = -1;
    std::vector<int> children;
    uint32_t enter = kNotEntered, leave = 0;  // places in depth-first order: what lies between them is below
    bool joint = false;                       // a skin names it
    bool leads = false;                       // a joint, or above one
    int skeleton = -1;                        // the skeleton whose bones begin below it
    int place = -1;                           // in the model; of a bone, that of its skeleton
    int bone = -1;
    Vec3 mirror{1};  // taken out of its placement
};

// A full matrix wins over move, turn and scale; those are combined so that the scale acts first
// and the move last.
Transform local_of(const tinygltf::Node& node) {
    auto number = [](const std::vector<double>& list, int i) { return float(list[size_t(i)]); };
    Transform t;
    if (node.matrix.size() == 16) {
        for (int k = 0; k < 9; ++k) t.basis[k / 3][k % 3] = number(node.matrix, k / 3 * 4 + k % 3);
        for (int k = 0; k < 3; ++k) t.origin[k] = number(node.matrix, 12 + k);
        return t;
    }
    const std::vector<double>&move = node.translation, &turn = node.rotation, &scale = node.scale;
    if (move.size() == 3) t.origin = {number(move, 0), number(move, 1), number(move, 2)};
    if (turn.size() == 4) {
        t.basis =
            glm::mat3_cast(quat_of({number(turn, 0), number(turn, 1), number(turn, 2), number(turn, 3)}));
    }
    for (int k = 0; k < 3 && scale.size() == 3; ++k) t.basis[k] *= number(scale, k);
    return t;
}

Vec3 signs_of(const tinygltf::Node& node, const Transform& local) {
    Vec3 signs(1);
    if (node.matrix.size() == 16) {
        // A matrix does not tell which axis was mirrored, so x stands for it: a negative
        // determinant gives (-1, 1, 1).
        signs.x = glm::determinant(local.basis) < 0 ? -1.0f : 1.0f;
    } else if (node.scale.size() == 3) {
        for (int k = 0; k < 3; ++k) signs[k] = node.scale[size_t(k)] < 0 ? -1.0f : 1.0f;
    }
    return signs;
}

// Files can nest deeply: nothing here calls itself, and nothing climbs once for every node.
class Reader {
public:
    explicit Reader(const tinygltf::Model& file) : in_(file) {}

    Result<GltfTree> read() {
        if (!take_nodes() || !find_roots() || !mark_joints()) return damaged(why_);
        find_skeletons();
        for (int i : order_) add(i);
        // By now add() has placed the skeletons, so nothing is added to waiting_ while this loop
        // runs over it.
        for (int i : waiting_) add_skinned(i);
        // Counts the file's nodes, not nodes_, which may have one more. The lists keep the file's
        // numbering, with an empty name and bone -1 for nodes without a place in the model.
        for (size_t i = 0; i < in_.nodes.size(); ++i) {
            const Node& node = nodes_[i];
            out_.names.push_back(node.place < 0 ? "" : name_of(int(i)));
            out_.bones.push_back(node.bone);
            out_.mirrors.push_back(node.parent < 0 ? Vec3(1) : nodes_[size_t(node.parent)].mirror);
        }
        return std::move(out_);
    }

private:
    bool fail(const char* why) {
        why_ = why;
        return false;
    }
    Node& node(int i) { return nodes_[size_t(i)]; }
    bool known(int i) const { return i >= 0 && size_t(i) < nodes_.size(); }

    bool take_nodes() {
        for (const tinygltf::Node& from : in_.nodes) {
            Node node;
            node.name = from.name;
            node.mesh = from.mesh;
            node.skin = from.skin;
            node.children = from.children;
            node.local = local_of(from);
            node.mirror = signs_of(from, node.local);
            if (!finite(node.local)) return fail("a node without a place");
            if (node.mesh >= int(in_.meshes.size()) || node.skin >= int(in_.skins.size())) {
                return fail("a node with a wrong mesh or skin");
            }
            nodes_.push_back(std::move(node));
        }
        // A second pass, because children may stand before or after their parents in the list. One
        // parent at most is what makes the order below a tree; a child listed twice fails here
        // too.
        for (size_t i = 0; i < nodes_.size(); ++i) {
            for (int child : nodes_[i].children) {
                if (!known(child)) return fail("a node with a wrong child");
                if (node(child).parent >= 0) return fail("a node with two parents");
                node(child).parent = int(i);
            }
        }
        return true;
    }

    bool find_roots() {
        for (size_t i = 0; i < nodes_.size(); ++i) {
            if (nodes_[i].parent < 0) roots_.push_back(int(i));
        }
        // A loop has no node without a parent, so it is not reached from the roots and the order
        // comes out too short.
        if (!put_in_order() || order_.size() != nodes_.size()) return fail("nodes in a loop");
        if (in_.scenes.empty()) return true;

        size_t shown = in_.defaultScene < 0 ? 0 : size_t(in_.defaultScene);
        if (shown >= in_.scenes.size()) return fail("a wrong scene");
        // From here on only the shown scene counts: what it does not reach keeps kNotEntered after
        // the second ordering.
        roots_ = in_.scenes[shown].nodes;
        for (int root : roots_) {
            if (!known(root) || node(root).parent >= 0) return fail("a scene with a wrong node");
        }
        return put_in_order() || fail("a scene that shows a node twice");
    }

    // Depth first, children in the file's order. False if a node is met twice.
    bool put_in_order() {
        order_.clear();
        for (Node& n : nodes_) n.enter = kNotEntered;
        std::vector<int> open(roots_.rbegin(), roots_.rend());
        while (!open.empty()) {
            int i = open.back();
            open.pop_back();
            Node& n = node(i);
            if (n.enter != kNotEntered) return false;
            n.enter = n.leave = uint32_t(order_.size());
            order_.push_back(i);
            open.insert(open.end(), n.children.rbegin(), n.children.rend());
        }
        // Backwards, children come before their parents, so each leave is final when it is passed
        // up. With 1 and 2 below 0 and 3 below 2, the leaves of 0 to 3 are 3, 1, 3, 3.
        for (auto i = order_.rbegin(); i != order_.rend(); ++i) {
            int parent = node(*i).parent;
            if (parent >= 0) node(parent).leave = std::max(node(parent).leave, node(*i).leave);
        }
        return true;
    }

    bool mark_joints() {
        // find_skeletons() may climb the whole depth once for each skin, so the product bounds
        // that work.
        if (in_.skins.size() * nodes_.size() > 100'000'000) return fail("too many skins");
        for (const tinygltf::Skin& skin : in_.skins) {
            if (skin.joints.empty()) return fail("a skin without bones");
            for (int joint : skin.joints) {
                if (!known(joint)) return fail("a skin with a wrong bone");
                if (node(joint).enter == kNotEntered) return fail("a bone outside the scene");
                node(joint).joint = true;
            }
        }
        return true;
    }

    // A skeleton is the lowest node above all bones of a skin that is no bone itself.
    void find_skeletons() {
        std::vector<int> highest_joint(nodes_.size(), -1);  // of itself and all above
        for (int i : order_) {
            int above = node(i).parent < 0 ? -1 : highest_joint[size_t(node(i).parent)];
            highest_joint[size_t(i)] = above >= 0 ? above : node(i).joint ? i : -1;
        }
        std::vector<int> tops;
        std::vector<int> bare_roots;  // with bones from the root on: they get a skeleton to hang on
        for (const tinygltf::Skin& skin : in_.skins) {
            auto earlier = [&](int a, int b) { return node(a).enter < node(b).enter; };
            // Only the first and last joint in the order matter: a node that holds both holds all
            // between.
            auto [first, last] = std::minmax_element(skin.joints.begin(), skin.joints.end(), earlier);
            int top = *first;
            while (top >= 0 && node(top).leave < node(*last).enter) top = node(top).parent;
            // The common node may be a bone or lie below one; then the parent of the highest bone
            // is taken, which is -1 if that bone is a root.
            if (top >= 0 && highest_joint[size_t(top)] >= 0) top = node(highest_joint[size_t(top)]).parent;
            tops.push_back(top);
            // The roots are in order of enter, so the last one that is not after the joint is the
            // root above it.
            for (int joint : top < 0 ? skin.joints : std::vector<int>()) {
                auto after = std::upper_bound(roots_.begin(), roots_.end(), joint, earlier);
                bare_roots.push_back(*(after - 1));
            }
        }
        if (!bare_roots.empty()) hang_on_new_node(std::move(bare_roots), tops);

        // A skeleton among another's bones becomes part of it.
        for (int top : tops) node(top).skeleton = 0;
        // The skeleton marks set just before serve as flags for this climb, which ends with the
        // highest marked node; they are cleared afterwards for the real numbers.
        for (int& top : tops) {
            for (int above = node(top).parent; above >= 0; above = node(above).parent) {
                if (node(above).skeleton >= 0) top = above;
            }
        }
        for (Node& n : nodes_) n.skeleton = -1;
        // Skins with the same top share one skeleton; skeleton_of_skin gets one entry for each
        // skin, in the file's order.
        for (int top : tops) {
            if (node(top).skeleton < 0) {
                node(top).skeleton = int(out_.skeletons.size());
                out_.skeletons.push_back(std::make_shared<SkeletonData>());
            }
            out_.skeleton_of_skin.push_back(node(top).skeleton);
        }
        skeleton_places_.assign(out_.skeletons.size(), -1);
        bone_names_.resize(out_.skeletons.size());
        for (auto i = order_.rbegin(); i != order_.rend(); ++i) {
            Node& n = node(*i);
            n.leads = n.leads || n.joint;
            if (n.leads && n.parent >= 0) node(n.parent).leads = true;
        }
    }

    void hang_on_new_node(std::vector<int> children, std::vector<int>& tops) {
        std::sort(children.begin(), children.end(),
                  [&](int a, int b) { return node(a).enter < node(b).enter; });
        children.erase(std::unique(children.begin(), children.end()), children.end());
        int place = int(nodes_.size());
        // Set before the node exists: the new parent's index is already known, and the loop below
        // tells by it which roots remain.
        for (int child : children) node(child).parent = place;
        std::vector<int> roots;
        for (int root : roots_) {
            if (node(root).parent < 0) roots.push_back(root);
            // The new node takes the place of its first child: roots A, B, C with B and C below it
            // become A, new.
            if (root == children.front()) roots.push_back(place);
        }
        roots_ = std::move(roots);
        for (int& top : tops) top = top < 0 ? place : top;
        // This may move nodes_, so no reference to a node is held across it.
        Node& made = nodes_.emplace_back();
        made.name = "Skeleton";
        made.children = std::move(children);
        put_in_order();
    }

    // --- into the model ------------------------------------------------------------------------------------
    void add(int i) {
        // Parents come earlier in order_, so their place, bone and mirror are final here.
        Node& n = node(i);
        const Node* above = n.parent < 0 ? nullptr : &node(n.parent);
        bool under_skeleton = above && above->skeleton >= 0, under_bone = above && above->bone >= 0;
        // Ends of bones are often named by no skin.
        bool is_bone = (under_skeleton && n.leads) || (under_bone && (n.leads || n.mesh < 0));
        bool skinned = n.mesh >= 0 && n.skin >= 0;
        Vec3 mirror = above ? above->mirror : Vec3(1);
        // Bones and skeletons start again without mirroring and keep their signs in their own
        // transforms.
        n.mirror = is_bone || n.skeleton >= 0 ? Vec3(1) : mirror * n.mirror;
        ModelNode out;
        if (is_bone) {
            n.place = above->place;
            add_bone(i, above->bone);
            out.bone = n.bone;
        } else {
            // Takes the parent's mirroring in and leaves its own out. Below a parent mirrored in
            // x, a move of 3 becomes -3, and the mirror goes on to the children.
            out.local = scaling(mirror) * n.local * scaling(n.mirror);
            if (above) out.bone = above->bone;
        }
        if (skinned) add_skinned(i);
        // A bone needs a node only for a mesh on it, a skinned mesh only for what hangs on it.
        bool needed = is_bone ? n.mesh >= 0 && !skinned : !skinned || !n.children.empty();
        if (!needed) return;
        int place = int(out_.nodes.size());
        out.name = name_of(i);
        out.parent = above ? above->place : -1;
        if (n.skeleton >= 0) {
            out.is_skeleton = true;
            out.skeleton = n.skeleton;
            skeleton_places_[size_t(n.skeleton)] = place;
        }
        if (!is_bone) n.place = place;
        out_.nodes.push_back(std::move(out));
        if (n.mesh < 0 || skinned) return;
        if (n.skeleton >= 0) {  // a skeleton shows nothing itself
            ModelNode& shown = out_.nodes.emplace_back();
            shown.name = name_of(i);
            // The mesh goes to an extra node: for a skeleton at 4 it hangs on node 5, whose parent
            // is 4.
            shown.parent = place++;
        }
        out_.meshes.push_back({place, n.mesh, -1, n.mirror});
    }

    void add_bone(int i, int parent) {
        Node& n = node(i);
        size_t skeleton = size_t(out_.nodes[size_t(n.place)].skeleton);
        // The new name is stored in the node, because read() passes it on in names and the binds
        // of a skin must match the bone.
        n.name = unlike_others(name_of(i), bone_names_[skeleton]);
        n.bone = int(out_.skeletons[skeleton]->bones.size());
        out_.skeletons[skeleton]->bones.push_back({n.name, parent, n.local});
    }

    // A skinned mesh hangs on its skeleton without a place of its own: its bones place it.
    void add_skinned(int i) {
        const Node& n = node(i);
        int skeleton = out_.skeleton_of_skin[size_t(n.skin)];
        int parent = skeleton_places_[size_t(skeleton)];
        if (parent < 0) {  // it stands before its skeleton
            waiting_.push_back(i);
            return;
        }
        out_.meshes.push_back({int(out_.nodes.size()), n.mesh, n.skin});
        ModelNode& out = out_.nodes.emplace_back();
        out.name = name_of(i);
        out.parent = parent;
        out.skeleton = skeleton;
    }

    using Names = std::unordered_map<std::string, int>;  // and how often each was asked for
    // Asked three times for arm, it gives arm, arm_2 and arm_3. The last number is kept under the
    // name, so that many equal names do not count up from the start again.
    static std::string unlike_others(std::string name, Names& names) {
        int before = names[name]++;
        if (before == 0) return name;
        std::string other;
        do other = fmt::format("{}_{}", name, ++before);
        while (names.contains(other));
        names[name] = before;
        names[other] = 1;
        return other;
    }

    std::string name_of(int i) const {
        const Node& n = nodes_[size_t(i)];
        if (!n.name.empty()) return n.name;
        std::string mesh = n.mesh < 0 ? "" : in_.meshes[size_t(n.mesh)].name;
        return mesh.empty() ? fmt::format("node_{}", i) : mesh;
    }

    const tinygltf::Model& in_;
    GltfTree out_;
    const char* why_ = "";
    std::vector<Node> nodes_;
    std::vector<int> roots_, order_;
    std::vector<int> skeleton_places_;
    std::vector<Names> bone_names_;
    std::vector<int> waiting_;
};

}  // namespace

Result<GltfTree> read_tree(const tinygltf::Model& file) { return Reader(file).read(); }

}  // namespace engine
