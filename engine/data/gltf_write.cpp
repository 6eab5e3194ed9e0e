/*
 * Turns a model into the bytes of a binary glTF file. One object fills a tinygltf document: nodes
 * come first and pull in their meshes, materials, pictures and skins, then clips are added, which
 * find their target nodes by name. Number lists and pictures go into a single buffer, and the
 * document refers to them by index. Maps from what was written to its index let shared meshes,
 * materials, textures and key times be stored once. Nodes must precede clips, for the names and
 * because clip keys lie in a view that has to stay last in the buffer.
 */
#include <fmt/format.h>
#include <tiny_gltf.h>

#include <map>
#include <set>
#include <sstream>

#include "engine/data/gltf_file.h"

namespace engine {
namespace {

using tinygltf::Value;

constexpr int kPhotoSide = 256;  // smaller pictures save nothing

std::vector<double> numbers(Vec3 v) { return {v.x, v.y, v.z}; }

// An int returned by an add method is an index into the matching list of file_, which is how glTF
// entries refer to each other.
class Writer {
public:
    // The model is kept by reference and must outlive the writer.
    explicit Writer(const Model& model) : model_(model) {}

    // Call it once per writer, since a second call would append to what the first left in file_.
    std::vector<std::byte> write() {
        file_.asset.version = "2.0";
        // add_view and add_keys write into buffer 0 without checking for it, so it has to exist
        // before anything is added.
        file_.buffers.emplace_back();
        add_nodes();
        for (const ClipPtr& clip : model_.clips) add_clip(*clip);
        // A model without meshes, pictures, skins or keys leaves no bytes, and glTF forbids a
        // buffer of length zero.
        if (file_.buffers[0].data.empty()) file_.buffers.clear();

        std::ostringstream out;
        tinygltf::TinyGLTF().WriteGltfSceneToStream(&file_, out, false, true);
        std::string text = std::move(out).str();
        auto* begin = reinterpret_cast<const std::byte*>(text.data());
        return {begin, begin + text.size()};
    }

private:
    // --- bytes ---------------------------------------------------------------------------------------------
    int add_view(const void* data, size_t size, int target = 0) {
        std::vector<unsigned char>& all = file_.buffers[0].data;
        // Each view starts at a multiple of 4, as floats and 32-bit indices need: after 5 bytes
        // the buffer is padded to (5 + 3) / 4 * 4 = 8.
        all.resize((all.size() + 3) / 4 * 4);
        tinygltf::BufferView view;
        view.buffer = 0;
        view.byteOffset = all.size();
        view.byteLength = size;
        view.target = target;
        auto* begin = static_cast<const unsigned char*>(data);
        all.insert(all.end(), begin, begin + size);
        file_.bufferViews.push_back(std::move(view));
        return int(file_.bufferViews.size()) - 1;
    }

    // The count is passed apart from the list since one element may span several entries: the
    // bones of 2 vertices are 8 numbers in the list but count as 2 VEC4.
    template <class T>
    int add_list(const std::vector<T>& list, int component, int type, size_t count, int target = 0) {
        tinygltf::Accessor accessor;
        accessor.bufferView = add_view(list.data(), list.size() * sizeof(T), target);
        accessor.componentType = component;
        accessor.type = type;
        accessor.count = count;
        file_.accessors.push_back(std::move(accessor));
        return int(file_.accessors.size()) - 1;
    }

    // Keys of clips share one view: a soldier has thousands of lists.
    template <class T>
    int add_keys(const std::vector<T>& list, int type) {
        // The view is opened at the first key, when all meshes, pictures and skins are in. A later
        // add_view would put other bytes behind it, and the next keys would no longer follow on
        // from the view's end.
        if (keys_view_ < 0) keys_view_ = add_view(nullptr, 0);
        tinygltf::BufferView& view = file_.bufferViews[size_t(keys_view_)];
        tinygltf::Accessor accessor;
        accessor.bufferView = keys_view_;
        // The offset counts from the start of the view, so the length so far is where this list
        // begins. With 10 times and then 10 positions of three floats, the lists start at 0 and
        // 40, and the view ends up 160 bytes long.
        accessor.byteOffset = view.byteLength;
        accessor.componentType = TINYGLTF_COMPONENT_TYPE_FLOAT;
        accessor.type = type;
        accessor.count = list.size();
        file_.accessors.push_back(std::move(accessor));
        auto* begin = reinterpret_cast<const unsigned char*>(list.data());
        size_t size = list.size() * sizeof(T);
        file_.buffers[0].data.insert(file_.buffers[0].data.end(), begin, begin + size);
        view.byteLength += size;
        return int(file_.accessors.size()) - 1;
    }

    int add_times(const std::vector<float>& times) {
        // The key is the whole list of times, so tracks with equal times share one accessor. The
        // index is stored before add_keys runs and holds because add_keys appends exactly one
        // accessor.
        auto [known, fresh] = times_.try_emplace(times, int(file_.accessors.size()));
        if (!fresh) return known->second;
        add_keys(times, TINYGLTF_TYPE_SCALAR);
        // The format requires the smallest and largest time here. Taking the two ends needs a list
        // that is not empty and is sorted upwards.
        file_.accessors.back().minValues = {times.front()};
        file_.accessors.back().maxValues = {times.back()};
        return known->second;
    }

    template <class T>
    int add_reals(const std::vector<T>& list, int type, int target = 0) {
        return add_list(list, TINYGLTF_COMPONENT_TYPE_FLOAT, type, list.size(), target);
    }

    // --- materials -----------------------------------------------------------------------------------------
    int add_texture(const TexturePtr& texture, bool exact) {
        auto [known, fresh] = textures_.try_emplace(texture, int(file_.textures.size()));
        if (!fresh) return known->second;
        // JPEG loses detail and has no alpha, so it is used only for opaque pictures at least 256
        // wide that need not be exact. A picture 128 wide, or one with a single translucent pixel,
        // becomes a PNG.
        bool photo = !exact && texture->image.width >= kPhotoSide && opaque(texture->image);
        std::vector<std::byte> file = photo ? write_jpeg(texture->image, 95) : write_png(texture->image);
        tinygltf::Image image;
        image.name = texture->name;
        image.mimeType = photo ? "image/jpeg" : "image/png";
        image.bufferView = add_view(file.data(), file.size());
        tinygltf::Sampler sampler;
        sampler.wrapS = sampler.wrapT =
            texture->repeat ? TINYGLTF_TEXTURE_WRAP_REPEAT : TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE;
        sampler.magFilter =
            texture->smooth ? TINYGLTF_TEXTURE_FILTER_LINEAR : TINYGLTF_TEXTURE_FILTER_NEAREST;
        sampler.minFilter =
            texture->mipmaps ? TINYGLTF_TEXTURE_FILTER_LINEAR_MIPMAP_LINEAR : sampler.magFilter;
        tinygltf::Texture entry;
        // Image, sampler and texture are pushed together below, so the sizes read here are the
        // indices they are about to get.
        entry.source = int(file_.images.size());
        entry.sampler = int(file_.samplers.size());
        file_.images.push_back(std::move(image));
        file_.samplers.push_back(std::move(sampler));
        file_.textures.push_back(std::move(entry));
        return known->second;
    }

    // The format wants occlusion in red, roughness in green and metal in blue: other pictures are rearranged.
    TexturePtr rearranged(const TexturePtr (&from)[3], const int (&channels)[3]) {
        // The pictures come in the order occlusion, roughness, metal, so k is both the place in
        // the list and the wanted channel. The first one present also gives the name and the
        // repeat mode.
        TexturePtr first = from[0] ? from[0] : from[1] ? from[1] : from[2];
        bool fits = true;
        // A picture can be used as it is if all those present are the same object and each is read
        // from channel k. Roughness from 1 and metal from 2 of one texture fit, while roughness
        // from 0 needs a new picture.
        for (int k = 0; k < 3; ++k) fits = fits && (!from[k] || (from[k] == first && channels[k] == k));
        if (!first || fits) return first;
        // The addresses and channels together identify a combination, so materials that share it
        // get the same result, which add_texture then recognises by its pointer.
        std::string key;
        for (int k = 0; k < 3; ++k)
            key += fmt::format("{} {} ", static_cast<void*>(from[k].get()), channels[k]);
        TexturePtr& made = rearranged_[key];
        if (made) return made;
        IVec2 size(0);
        for (const TexturePtr& t : from) {
            if (t) size = glm::max(size, IVec2(t->image.width, t->image.height));
        }
        Image sum(size.x, size.y);
        // A channel without a picture stays at 255, which reads as 1 and leaves the material's
        // factor unchanged. Alpha stays at 255 too, so the result counts as opaque.
        std::fill(sum.pixels.begin(), sum.pixels.end(), std::byte(255));
        for (int k = 0; k < 3; ++k) {
            if (!from[k]) continue;
            const Image& own = from[k]->image;
            Image image = own.width == size.x && own.height == size.y ? own : own.resized(size.x, size.y);
            for (int y = 0; y < size.y; ++y) {
                for (int x = 0; x < size.x; ++x) {
                    Color c = image.color(x, y);
                    // Channel 4 means the average of red, green and blue; 0 to 3 pick one channel.
                    float v = channels[k] == 4 ? (c.r + c.g + c.b) / 3 : c.rgba()[channels[k]];
                    sum.at(x, y)[k] = uint8_t(clamp01(v) * 255 + 0.5f);
                }
            }
        }
        made = make_texture(first->name, std::move(sum), false, first->repeat);
        return made;
    }

    int add_material(const MaterialPtr& material) {
        if (!material) return -1;
        auto [known, fresh] = materials_.try_emplace(material, int(file_.materials.size()));
        if (!fresh) return known->second;
        // The slot is taken at once so that the index in the map holds; the finished material is
        // moved into it at the end.
        file_.materials.emplace_back();

        const Material& m = *material;
        tinygltf::Material out;
        auto& pbr = out.pbrMetallicRoughness;
        out.name = m.name;
        Color albedo = light(m.color("albedo_color"));
        pbr.baseColorFactor = {albedo.r, albedo.g, albedo.b, albedo.a};
        pbr.metallicFactor = m.real("metallic", 0);
        pbr.roughnessFactor = m.real("roughness", 1);
        out.alphaMode = m.blend == Blend::opaque ? "OPAQUE" : m.blend == Blend::cut_out ? "MASK" : "BLEND";
        out.alphaCutoff = m.blend == Blend::cut_out ? m.cut_at : 0.5;
        out.doubleSided = m.two_sided;
        out.emissiveFactor = {0, 0, 0};

        Value::Object shift;  // of the texture coordinates
        auto pair = [](Vec4 v) { return Value(Value::Array{Value(double(v.x)), Value(double(v.y))}); };
        if (const Param* p = m.find("uv_scale")) shift["scale"] = pair(two(*p));
        if (const Param* p = m.find("uv_offset")) shift["offset"] = pair(two(*p));
        // Absent and empty pictures are skipped and their index stays unset. The shift is repeated
        // for each texture, since glTF keeps it there and not in the material.
        auto use = [&](auto& info, const TexturePtr& texture, bool exact = false) {
            if (!texture || texture->image.pixels.empty()) return;
            info.index = add_texture(texture, exact);
            if (!shift.empty()) info.extensions["KHR_texture_transform"] = Value(shift);
        };
        use(pbr.baseColorTexture, m.texture("albedo_tex"));
        use(out.normalTexture, m.texture("normal_tex"), true);  // polished metal shows every flaw
        out.normalTexture.scale = m.real("normal_scale", 1);
        TexturePtr surface[3] = {m.texture("ao_tex"), m.texture("roughness_tex"), m.texture("metallic_tex")};
        int channels[3] = {int(m.real("ao_channel")), int(m.real("roughness_channel")),
                           int(m.real("metallic_channel"))};
        TexturePtr all = rearranged(surface, channels);
        // Both entries may name the same picture, which is stored once. Without an occlusion
        // picture that entry is left out, since red then holds no occlusion.
        if (surface[0]) use(out.occlusionTexture, all);
        if (surface[1] || surface[2]) use(pbr.metallicRoughnessTexture, all);

        Color emission = light(m.color("emission_color", {0, 0, 0, 1}));
        float energy = m.real("emission_energy", 1),
              brightest = std::max({emission.r, emission.g, emission.b, 1.0f});
        // The format limits this factor to 0..1, so a brighter colour is divided by its largest
        // part, which goes into the strength instead. If light() returns (2, 1, 0) and the energy
        // is 3, the factor is (1, 0.5, 0) and the strength 6. Dimmer colours stay as they are,
        // since brightest is at least 1.
        out.emissiveFactor = numbers(emission.rgb() / brightest);
        use(out.emissiveTexture, m.texture("emission_tex"));
        if (energy * brightest != 1) {
            Value::Object strength{{"emissiveStrength", Value(double(energy * brightest))}};
            out.extensions["KHR_materials_emissive_strength"] = Value(std::move(strength));
        }
        if (m.unshaded) out.extensions["KHR_materials_unlit"] = Value(Value::Object());
        for (auto& [extension, value] : out.extensions) used_extensions_.insert(extension);
        // The shift sits in the texture entries and not in out.extensions, so the loop above does
        // not find it.
        if (!shift.empty()) used_extensions_.insert("KHR_texture_transform");
        file_.extensionsUsed.assign(used_extensions_.begin(), used_extensions_.end());
        file_.materials[size_t(known->second)] = std::move(out);
        return known->second;
    }

    // pair reads only x and y of the result: a single number goes for both axes, and the z of a
    // Vec3 is dropped.
    static Vec4 two(const Param& p) {
        if (auto* v = std::get_if<Vec2>(&p)) return Vec4(*v, 0, 0);
        if (auto* v = std::get_if<Vec3>(&p)) return Vec4(*v, 0);
        if (auto* v = std::get_if<float>(&p)) return Vec4(*v);
        return Vec4(1);
    }

    // --- meshes --------------------------------------------------------------------------------------------
    int add_mesh(const MeshPtr& mesh) {
        auto [known, fresh] = meshes_.try_emplace(mesh, int(file_.meshes.size()));
        if (!fresh) return known->second;
        file_.meshes.emplace_back();
        tinygltf::Mesh out;
        out.name = mesh->name;
        for (const Surface& s : mesh->surfaces) {
            if (!s.indices.empty()) out.primitives.push_back(primitive(s));
        }
        file_.meshes[size_t(known->second)] = std::move(out);
        return known->second;
    }

    tinygltf::Primitive primitive(const Surface& s) {
        constexpr int kVertices = TINYGLTF_TARGET_ARRAY_BUFFER;
        tinygltf::Primitive out;
        out.mode = TINYGLTF_MODE_TRIANGLES;
        out.material = add_material(s.material);
        auto add = [&](const char* name, const auto& list, int type) {
            if (!list.empty()) out.attributes[name] = add_reals(list, type, kVertices);
        };
        add("POSITION", s.positions, TINYGLTF_TYPE_VEC3);
        Aabb box = s.bounds();
        // The format requires the bounds of the positions. accessors.back() is their list only
        // because it was just added, so positions must not be empty and nothing may be added in
        // between.
        file_.accessors.back().minValues = numbers(box.min);
        file_.accessors.back().maxValues = numbers(box.max);
        add("NORMAL", s.normals, TINYGLTF_TYPE_VEC3);
        add("TANGENT", s.tangents, TINYGLTF_TYPE_VEC4);
        add("COLOR_0", s.colors, TINYGLTF_TYPE_VEC4);
        add("TEXCOORD_0", s.uv, TINYGLTF_TYPE_VEC2);
        add("TEXCOORD_1", s.uv2, TINYGLTF_TYPE_VEC2);
        for (int set = 0; set < s.bones_per_vertex / 4; ++set) {  // the format wants them by fours
            std::vector<uint16_t> bones;
            std::vector<float> weights;
            for (size_t v = 0; v < s.positions.size(); ++v) {
                // A vertex has its bones side by side. With 8 per vertex, set 1 of vertex 3 starts
                // at 3 * 8 + 4 = 28 and takes four.
                size_t at = v * size_t(s.bones_per_vertex) + size_t(set) * 4;
                bones.insert(bones.end(), &s.bones[at], &s.bones[at] + 4);
                weights.insert(weights.end(), &s.weights[at], &s.weights[at] + 4);
            }
            size_t count = s.positions.size();
            out.attributes[fmt::format("JOINTS_{}", set)] =
                add_list(bones, TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT, TINYGLTF_TYPE_VEC4, count, kVertices);
            out.attributes[fmt::format("WEIGHTS_{}", set)] =
                add_list(weights, TINYGLTF_COMPONENT_TYPE_FLOAT, TINYGLTF_TYPE_VEC4, count, kVertices);
        }

        std::vector<uint32_t> turned = s.indices;  // the format's front faces run the other way round
        for (size_t i = 0; i + 2 < turned.size(); i += 3) std::swap(turned[i + 1], turned[i + 2]);
        constexpr int kIndices = TINYGLTF_TARGET_ELEMENT_ARRAY_BUFFER;
        // The format forbids 65535 as a 16-bit index, since it restarts a primitive. Below this
        // limit the highest valid index is 65533, so the shorter form holds them all.
        if (s.positions.size() < 65535) {
            std::vector<uint16_t> small(turned.begin(), turned.end());
            out.indices = add_list(small, TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT, TINYGLTF_TYPE_SCALAR,
                                   small.size(), kIndices);
        } else {
            out.indices = add_list(turned, TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT, TINYGLTF_TYPE_SCALAR,
                                   turned.size(), kIndices);
        }
        return out;
    }

    // --- nodes, bones and skins ----------------------------------------------------------------------------
    int add_node(const std::string& name, const Transform& local, int parent) {
        tinygltf::Node out;
        out.name = name;
        Mat3 turn = local.basis;
        Vec3 scale = local.scale();
        // A negative determinant means the node mirrors, which a quaternion cannot express.
        // Negating one axis of the scale moves the mirroring there and leaves a pure rotation in
        // turn.
        if (glm::determinant(turn) < 0) scale.x = -scale.x;
        for (int k = 0; k < 3; ++k) turn[k] /= scale[k];
        Quat q = glm::quat_cast(turn);
        // Rotation and scale are put together again and compared with the original columns. A
        // sheared basis does not come back this way; the error allowed is 0.0001 of the length of
        // the scale.
        Mat3 again = glm::mat3_cast(q);
        float off = 0;
        for (int k = 0; k < 3; ++k) off = std::max(off, glm::length(again[k] * scale[k] - local.basis[k]));
        if (off <= 1e-4f * glm::length(scale)) {  // NaN too takes the other way
            // Parts equal to the format's defaults are left out; a w of 1 or -1 means no rotation.
            if (local.origin != Vec3(0)) out.translation = numbers(local.origin);
            if (std::abs(q.w) < 1) out.rotation = {q.x, q.y, q.z, q.w};
            if (scale != Vec3(1)) out.scale = numbers(scale);
        } else {  // sheared or flat: only a matrix holds it
            for (int column = 0; column < 4; ++column) {
                for (int row = 0; row < 4; ++row) out.matrix.push_back(local.matrix()[column][row]);
            }
        }
        int index = int(file_.nodes.size());
        file_.nodes.push_back(std::move(out));
        parent < 0 ? file_.scenes[0].nodes.push_back(index)
                   : file_.nodes[size_t(parent)].children.push_back(index);
        return index;
    }

    void add_nodes() {
        file_.scenes.emplace_back();
        file_.defaultScene = 0;
        // Both hold indices into file_.nodes: places by the model's node number, bones by skeleton
        // and bone number. Bones become nodes too, so file and model number their nodes
        // differently.
        std::vector<int> places;
        std::vector<std::vector<int>> bones(model_.skeletons.size());
        std::vector<bool> bound(model_.skeletons.size());
        for (const ModelNode& node : model_.nodes) {
            // Parents must come before their children in the model's list, since a place is known
            // only once its node was added.
            int parent = node.parent < 0 ? -1 : places[size_t(node.parent)];
            // Such a node has the skeleton's node as its parent in the model, but in the file it
            // goes under the node of the bone itself.
            if (node.bone >= 0)
                parent = bones[size_t(model_.nodes[size_t(node.parent)].skeleton)][size_t(node.bone)];
            int place = add_node(node.name, node.local, parent);
            places.push_back(place);
            // The first node of a name keeps it, while a bone below takes the name even from a
            // node added earlier.
            named_.try_emplace(node.name, place);
            if (node.is_skeleton) {
                std::vector<int>& own = bones[size_t(node.skeleton)];
                for (const Bone& bone : model_.skeletons[size_t(node.skeleton)]->bones) {
                    own.push_back(
                        add_node(bone.name, bone.rest, bone.parent < 0 ? place : own[size_t(bone.parent)]));
                    named_[bone.name] = own.back();
                }
            }
            if (node.mesh) file_.nodes[size_t(place)].mesh = add_mesh(node.mesh);
            // The skeleton's own node has to come before the meshes bound to it, or its bones have
            // no places yet.
            if (node.skin && node.skeleton >= 0) {
                const SkeletonData& skeleton = *model_.skeletons[size_t(node.skeleton)];
                file_.nodes[size_t(place)].skin =
                    add_skin(*node.skin, skeleton, bones[size_t(node.skeleton)]);
                bound[size_t(node.skeleton)] = true;
            }
        }
        for (size_t i = 0; i < bones.size(); ++i) {  // a skeleton is only known by a skin
            if (bound[i] || bones[i].empty()) continue;
            // This skin is put on no node. Its binds undo the rest pose, so a joint at rest moves
            // nothing.
            Skin skin;
            std::vector<Transform> rest = model_.skeletons[i]->rest_in_skeleton();
            for (size_t b = 0; b < rest.size(); ++b)
                skin.binds.push_back({model_.skeletons[i]->bones[b].name, rest[b].inverse()});
            add_skin(skin, *model_.skeletons[i], bones[i]);
        }
    }

    int add_skin(const Skin& skin, const SkeletonData& skeleton, const std::vector<int>& places) {
        std::map<std::string_view, int> by_name;
        for (size_t i = 0; i < places.size(); ++i) by_name.try_emplace(skeleton.bones[i].name, places[i]);
        tinygltf::Skin out;
        std::vector<Mat4> ways;
        for (const Skin::Bind& bind : skin.binds) {
            auto found = by_name.find(bind.bone);
            // A bind with an unknown bone falls back to the first bone instead of being dropped,
            // because vertices refer to binds by number and the later ones would shift.
            out.joints.push_back(found == by_name.end() ? places.at(0) : found->second);
            ways.push_back(bind.mesh_to_bone.matrix());
        }
        out.inverseBindMatrices = add_reals(ways, TINYGLTF_TYPE_MAT4);
        file_.skins.push_back(std::move(out));
        return int(file_.skins.size()) - 1;
    }

    // --- clips ---------------------------------------------------------------------------------------------
    void add_clip(const Clip& clip) {
        tinygltf::Animation out;
        out.name = clip.name;
        // glTF has no field for looping, so it travels in the free extras.
        if (clip.loop) out.extras = Value(Value::Object{{"loop", Value(true)}});
        for (const Track& track : clip.tracks) {
            auto node = named_.find(track.node);
            // Tracks for names the model lacks are skipped, and a clip left without channels is
            // not written.
            if (node == named_.end()) continue;
            auto add = [&](const char* path, const std::vector<float>& times, int values, bool stepped) {
                tinygltf::AnimationSampler sampler;
                sampler.input = add_times(times);
                sampler.output = values;
                sampler.interpolation = stepped ? "STEP" : "LINEAR";
                tinygltf::AnimationChannel channel;
                channel.sampler = int(out.samplers.size());
                channel.target_node = node->second;
                channel.target_path = path;
                out.samplers.push_back(std::move(sampler));
                out.channels.push_back(std::move(channel));
            };
            if (!track.position.empty()) {
                add("translation", track.position.times, add_keys(track.position.values, TINYGLTF_TYPE_VEC3),
                    track.position.stepped);
            }
            if (!track.rotation.empty()) {
                std::vector<Vec4> turns;
                // The format wants x, y, z, w, whatever order Quat keeps in memory.
                for (Quat q : track.rotation.values) turns.push_back({q.x, q.y, q.z, q.w});
                add("rotation", track.rotation.times, add_keys(turns, TINYGLTF_TYPE_VEC4),
                    track.rotation.stepped);
            }
            if (!track.scale.empty()) {
                add("scale", track.scale.times, add_keys(track.scale.values, TINYGLTF_TYPE_VEC3),
                    track.scale.stepped);
            }
        }
        if (!out.channels.empty()) file_.animations.push_back(std::move(out));
    }

    const Model& model_;
    tinygltf::Model file_;
    std::map<TexturePtr, int> textures_;
    std::map<std::string, TexturePtr> rearranged_;
    std::map<MaterialPtr, int> materials_;
    std::map<MeshPtr, int> meshes_;
    int keys_view_ = -1;  // the last one: it grows
    std::map<std::vector<float>, int> times_;
    std::map<std::string, int> named_;  // bones before other nodes
    std::set<std::string> used_extensions_;
};

}  // namespace

std::vector<std::byte> write_glb(const Model& model) { return Writer(model).write(); }

}  // namespace engine
