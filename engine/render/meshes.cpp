/*
 * Turns mesh surfaces into vertex and index data on the graphics card and keeps it until the mesh
 * changes or goes. Meshes::get() compares owner and revision; on a difference it gives the old
 * data back and uploads the surfaces in one of three forms. Whole and plain surfaces share the
 * buffers of the CardStores, skinned ones own theirs. VertexForm describes the same structs to
 * OpenGL once, without buffers, so the structs and its offsets must change together. InstanceStore
 * keeps the per-copy data of instanced and scattered meshes by their ids. All of it needs a
 * current OpenGL context.
 */
#include "engine/render/meshes.h"

#include <cstring>
#include <glm/gtc/packing.hpp>

#include "engine/data/card_only.h"
#include "engine/scene/draw_list.h"

namespace engine {

namespace {

// VertexForm takes offsets and number types from this struct, so a change of a member's type needs
// one there too.
struct Vertex {
    Vec3 position;
    uint32_t normal, tangent;  // 10 bits a number
    uint16_t color[4];         // halves: colours may exceed 1
    Vec4 uv;                   // both pairs
};
// Position and normal must lie at the same offsets as in Vertex, because VertexForm describes them
// for all three forms with the offsets of Vertex.
struct PlainVertex {  // of surfaces without pictures of their own, which are most of a map
    Vec3 position;
    uint32_t normal, color;  // 10 bits a number
};
// The vertex program gets these as whole 32-bit numbers, two for the bones and four for the
// weights, and so has to take them apart: four bones or two weights in each.
struct SkinVertex {
    uint8_t bones[8];
    uint16_t weights[8];
};

// The last number has only two bits, so w can be no more than -1, 0 or 1. Components outside -1 to
// 1 are clamped.
uint32_t pack(Vec3 v, float w) { return glm::packSnorm3x10_1x2(Vec4(v, w)); }

// The cross product of nearly parallel directions is close to zero and cannot be normalised, so a
// steep normal is crossed with the x axis instead. For the normal (0, 1, 0) this gives (0, 0, -1).
Vec3 across(Vec3 normal) {  // any direction along the surface
    return normalise(glm::cross(normal, std::abs(normal.y) < 0.9f ? kUp : Vec3(1, 0, 0)));
}

// Builds one vertex for each position. Shorter lists are allowed: what they lack becomes an upward
// normal, a tangent made from the normal, the default colour or zero uv.
std::vector<Vertex> vertices_of(const Surface& s) {
    std::vector<Vertex> all(s.positions.size());
    for (size_t i = 0; i < all.size(); ++i) {
        Vertex& v = all[i];
        Vec3 normal = i < s.normals.size() ? s.normals[i] : kUp;
        Vec4 tangent = i < s.tangents.size() ? s.tangents[i] : Vec4(across(normal), 1);
        // The squared length is compared, so this replaces tangents shorter than 0.1, zero ones
        // among them, which give no reliable direction.
        if (glm::dot(Vec3(tangent), Vec3(tangent)) < 0.01f) tangent = Vec4(across(normal), 1);
        Color c = i < s.colors.size() ? s.colors[i] : Color();
        v.position = s.positions[i];
        v.normal = pack(normal, 0);
        // Only the sign of w is kept, as that is all two bits can hold; zero counts as positive.
        v.tangent = pack(Vec3(tangent), tangent.w < 0 ? -1 : 1);
        // Reads the colour as four floats in a row, so Color must keep r, g, b and a next to each
        // other in this order.
        for (int k = 0; k < 4; ++k) v.color[k] = glm::packHalf1x16((&c.r)[k]);
        Vec2 uv = i < s.uv.size() ? s.uv[i] : Vec2(0), uv2 = i < s.uv2.size() ? s.uv2[i] : Vec2(0);
        v.uv = Vec4(uv, uv2);
    }
    return all;
}

// True only if the small form loses nothing that matters: PlainVertex has no room for tangents, uv
// or bones, and its colour holds 0 to 1 without alpha. One vertex with a red of 1.2 makes the
// whole surface use Vertex. A surface without colours passes.
bool is_plain(const Surface& s) {
    return s.tangents.empty() && s.uv.empty() && s.uv2.empty() && s.bones_per_vertex == 0 &&
           std::ranges::all_of(s.colors, [](const Color& c) {
               return std::min({c.r, c.g, c.b}) >= 0 && std::max({c.r, c.g, c.b}) <= 1 && c.a == 1;
           });
}

std::vector<PlainVertex> plain_vertices_of(const Surface& s) {
    std::vector<PlainVertex> all(s.positions.size());
    for (size_t i = 0; i < all.size(); ++i) {
        const Color c = i < s.colors.size() ? s.colors[i] : Color();
        all[i] = {s.positions[i], pack(i < s.normals.size() ? s.normals[i] : kUp, 0),
                  glm::packUnorm3x10_1x2(Vec4(c.r, c.g, c.b, 1))};
    }
    return all;
}

// The root of the area on the mesh divided by the area in the picture. A square of 4 m whose uv
// run from 0 to 2 sums to 32 and 8, so a picture is 2 m wide. Zero means that there are no uv or
// that they cover no area. If there are uv, the list must reach as far as the indices do.
float picture_metres_of(const Surface& s) {
    if (s.uv.empty()) return 0;
    double there = 0, in_picture = 0;  // twice the areas
    for (size_t i = 0; i + 2 < s.indices.size(); i += 3) {
        const uint32_t a = s.indices[i], b = s.indices[i + 1], c = s.indices[i + 2];
        const Vec2 along = s.uv[b] - s.uv[a], across = s.uv[c] - s.uv[a];
        there += glm::length(glm::cross(s.positions[b] - s.positions[a], s.positions[c] - s.positions[a]));
        in_picture += std::abs(along.x * across.y - along.y * across.x);
    }
    return in_picture > 0 ? float(std::sqrt(there / in_picture)) : 0;
}

// The lists hold bones_per_vertex entries for one vertex after the other. That number must not
// exceed 8, the room in SkinVertex, and bones must be as long as weights. Unused places keep
// weight 0.
std::vector<SkinVertex> skin_of(const Surface& s) {
    std::vector<SkinVertex> all(s.positions.size(), SkinVertex{});
    size_t per = size_t(s.bones_per_vertex);
    for (size_t i = 0; i < all.size(); ++i)
        for (size_t k = 0; k < per && i * per + k < s.weights.size(); ++k) {
            all[i].bones[k] = uint8_t(std::min<uint16_t>(s.bones[i * per + k], 255));
            // Adding a half rounds to the nearest number: a weight of 0.5 becomes 32768.
            all[i].weights[k] = uint16_t(clamp01(s.weights[i * per + k]) * 65535 + 0.5f);
        }
    return all;
}

// Replaces the buffer's whole contents and adds their size to bytes, so the caller sets the start
// value.
template <class T>
void fill(gl::Buffer& buffer, GLenum target, const std::vector<T>& all, int64_t& bytes) {
    glBindBuffer(target, buffer.get());
    glBufferData(target, GLsizeiptr(all.size() * sizeof(T)), all.data(), GL_STATIC_DRAW);
    bytes += int64_t(all.size() * sizeof(T));
}

}  // namespace

Meshes::Meshes() : whole_(sizeof(Vertex)), plain_(sizeof(PlainVertex)) {}

// A surface without positions or indices leaves levels empty, which get() takes as nothing to
// draw.
void Meshes::upload(const Surface& s, CardSurface& to) {
    if (s.positions.empty() || s.indices.empty()) return;
    // A bound vertex array would record a change of the index buffer, so none may be bound while
    // buffers are filled.
    glBindVertexArray(0);
    using Form = CardSurface::Form;
    to.form = s.bones_per_vertex > 0 ? Form::skinned : is_plain(s) ? Form::plain : Form::whole;
    to.picture_metres = picture_metres_of(s);
    to.vertex_bytes = to.form == Form::plain ? sizeof(PlainVertex) : sizeof(Vertex);
    to.bytes = int64_t(s.positions.size()) * to.vertex_bytes;
    auto keep = [](CardStore& store, const auto& all, CardStore::Room& room) {
        room = store.put(all.data(), all.size());
        return store.buffer(room);
    };
    if (to.form == Form::plain) {
        to.vertices = keep(plain_, plain_vertices_of(s), to.vertex_room);
    } else if (to.form == Form::whole) {
        to.vertices = keep(whole_, vertices_of(s), to.vertex_room);
    } else {
        // The estimate above leaves out the skin; fill() counts both buffers anew.
        to.bytes = 0;
        fill(to.own_vertices, GL_ARRAY_BUFFER, vertices_of(s), to.bytes);
        fill(to.skin, GL_ARRAY_BUFFER, skin_of(s), to.bytes);
        to.vertices = to.own_vertices.get();
    }
    to.first_vertex = GLint(to.vertex_room.first);

    std::vector<uint32_t> indices = s.indices;
    // With 65535 vertices the highest index is 65534, so two bytes are enough. Indices count from
    // the surface's own first vertex, not from the start of the shared buffer, so the size of the
    // store does not matter here.
    const bool small = s.positions.size() <= 65535;
    const size_t size = small ? 2 : 4;
    // All levels lie behind each other in one list, with offsets in bytes. With 300 short indices
    // and a next level of 90, that level starts at byte 600 and the one after it at 780.
    to.levels.push_back({0, GLsizei(s.indices.size())});
    for (const Surface::Level& level : s.levels) {
        to.levels.push_back({indices.size() * size, GLsizei(level.indices.size())});
        indices.insert(indices.end(), level.indices.begin(), level.indices.end());
    }
    to.index_type = small ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    // For a large mesh the range runs from end to end, so nothing is narrowed and the list stays
    // empty.
    const std::vector<uint16_t> halves(small ? indices.begin() : indices.end(), indices.end());
    // Indices go through GL_ARRAY_BUFFER as well, which is not part of a vertex array's state.
    // Returning here keeps the offsets counted from the start of the surface's own buffer.
    if (to.form == Form::skinned) {
        small ? fill(to.own_indices, GL_ARRAY_BUFFER, halves, to.bytes)
              : fill(to.own_indices, GL_ARRAY_BUFFER, indices, to.bytes);
        to.indices = to.own_indices.get();
        return;
    }
    to.indices =
        small ? keep(short_indices_, halves, to.index_room) : keep(long_indices_, indices, to.index_room);
    to.bytes += int64_t(indices.size() * size);
    // The offsets were counted from this surface's first index, but the buffer is shared. If its
    // room starts at index 1000, short indices move by 2000 bytes.
    for (CardSurface::Level& level : to.levels) level.offset += to.index_room.first * size;
}

// Form and index type tell which store a room came from, so they must stay as upload() set them.
// Surfaces that took no room hand back a default one. held.bytes is not cleared, so the caller has
// to replace or erase the entry afterwards.
void Meshes::drop(Held& held) {
    for (CardSurface& it : held.surfaces) {
        (it.form == CardSurface::Form::plain ? plain_ : whole_).give_back(it.vertex_room);
        (it.index_type == GL_UNSIGNED_SHORT ? short_indices_ : long_indices_).give_back(it.index_room);
    }
    bytes_ -= held.bytes;
    held.surfaces.clear();
}

// The pointer stays good until the mesh is uploaded again or swept.
const CardSurface* Meshes::get(const MeshPtr& mesh, size_t surface) {
    if (!mesh) return nullptr;
    Held& held = held_[mesh.get()];
    // A new mesh may get the address of one that is gone, so the address alone proves nothing.
    // Neither owner coming before the other means that both pointers share ownership; a fresh
    // entry has no owner and fails this.
    bool same = !held.owner.owner_before(mesh) && !mesh.owner_before(held.owner);
    if (!same || held.revision != mesh->revision) {
        drop(held);
        held = {mesh, mesh->revision, std::vector<CardSurface>(mesh->surfaces.size()), 0};
        for (size_t i = 0; i < mesh->surfaces.size(); ++i) {
            upload(mesh->surfaces[i], held.surfaces[i]);
            held.bytes += held.surfaces[i].bytes;
        }
        bytes_ += held.bytes;
        // Must follow the loop, which still reads the surfaces.
        drop_triangles(mesh);
    }
    return surface < held.surfaces.size() && !held.surfaces[surface].levels.empty() ? &held.surfaces[surface]
                                                                                    : nullptr;
}

// Rooms are given back before the entries are erased, otherwise they would stay taken in the
// shared stores and in bytes_.
void Meshes::sweep() {
    for (auto& [mesh, held] : held_)
        if (held.owner.expired()) drop(held);
    std::erase_if(held_, [](const auto& it) { return it.second.owner.expired(); });
}

// --- attributes --------------------------------------------------------------------------------------------

VertexForm::VertexForm() {
    InstancedMesh::Instance one = InstancedMesh::instance({});
    using Form = CardSurface::Form;
    for (Form known : {Form::whole, Form::skinned, Form::plain})
        for (int kind = 0; kind < kinds; ++kind) {
            glBindVertexArray(arrays_[int(known)][kind].get());
            // Records only how numbers lie within an element and which binding they come from.
            // Buffers are bound to those bindings later, so one vertex array serves many meshes.
            auto form = [](GLuint at, GLuint binding, int count, GLenum type, bool normal, size_t offset) {
                glEnableVertexAttribArray(at);
                glVertexAttribFormat(at, count, type, normal, GLuint(offset));
                glVertexAttribBinding(at, binding);
            };
            form(0, kVertices, 3, GL_FLOAT, false, offsetof(Vertex, position));
            form(1, kVertices, 4, GL_INT_2_10_10_10_REV, true, offsetof(Vertex, normal));
            if (known == Form::plain) {
                form(3, kVertices, 4, GL_UNSIGNED_INT_2_10_10_10_REV, true, offsetof(PlainVertex, color));
            } else {
                form(2, kVertices, 4, GL_INT_2_10_10_10_REV, true, offsetof(Vertex, tangent));
                form(3, kVertices, 4, GL_HALF_FLOAT, false, offsetof(Vertex, color));
                form(4, kVertices, 4, GL_FLOAT, false, offsetof(Vertex, uv));
            }
            if (known == Form::skinned) {
                glEnableVertexAttribArray(5);
                glVertexAttribIFormat(5, 2, GL_UNSIGNED_INT, offsetof(SkinVertex, bones));
                glVertexAttribBinding(5, kSkin);
                glEnableVertexAttribArray(6);
                glVertexAttribIFormat(6, 4, GL_UNSIGNED_INT, offsetof(SkinVertex, weights));
                glVertexAttribBinding(6, kSkin);
            }
            // Two blocks of four Vec4: attributes 7 to 10 from the object, 11 to 14 from the copy.
            for (GLuint i = 0; i < 4; ++i) {
                form(7 + i, kObjects, 4, GL_FLOAT, false, i * 16);
                form(11 + i, kCopies, 4, GL_FLOAT, false, i * 16);
            }
            // A divisor is the number of instances after which the next element is read. With this
            // one, all instances of a draw of fewer than 2^30 read the same element, while 0 would
            // step with each vertex.
            constexpr GLuint never = 1u << 30;
            // Takes attribute 14 away from kCopies, so it must come after the loop above.
            // Attributes 11 to 13 still come from the single copy.
            if (kind == places) {  // the same everywhere, but for the four numbers
                form(14, kPlaces, 4, GL_FLOAT, false, 0);
                glVertexBindingDivisor(kPlaces, 1);
            }
            glVertexBindingDivisor(kObjects, kind == objects ? 1 : never);
            glVertexBindingDivisor(kCopies, kind == copies ? 1 : never);
            if (kind != copies) {
                glBindBuffer(GL_ARRAY_BUFFER, one_copy_.get());
                glBufferData(GL_ARRAY_BUFFER, sizeof one, &one, GL_STATIC_DRAW);
                glBindVertexBuffer(kCopies, one_copy_.get(), 0, 0);  // for any object
            }
        }
    glBindVertexArray(0);
}

void VertexForm::use(CardSurface::Form form, Kind kind) {
    glBindVertexArray(arrays_[int(form)][kind].get());
    // Plain vertices leave attributes 2 and 4 switched off, which then take the context's current
    // values. Those do not belong to the vertex array, so they are set at each use.
    if (form != CardSurface::Form::plain) return;
    glVertexAttrib4f(2, 1, 0, 0, 1);  // the same for all its vertices
    glVertexAttrib4f(4, 0, 0, 0, 0);
}

// --- copies ------------------------------------------------------------------------------------------------

GLuint InstanceStore::get(InstancedMesh& mesh) {
    Held& held = held_[mesh.id()];
    if (held.revision == mesh.revision_) return held.buffer.get();
    constexpr size_t size = sizeof(InstancedMesh::Instance);
    size_t count = mesh.instances.size();
    glBindBuffer(GL_ARRAY_BUFFER, held.buffer.get());
    // New storage is needed at first and when the list has outgrown it. Otherwise only the changed
    // range is written, and a list that shrank keeps its room.
    if (held.revision < 0 || count > held.room) {
        held.owner = &mesh;
        held.room = count;
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count * size), mesh.instances.data(), GL_DYNAMIC_DRAW);
    } else {
        // The list may have become shorter than the range that was marked. With 40 copies and a
        // range from 10 to 50, the copies 10 to 39 are written.
        size_t from = std::min(mesh.changed_from_, count), to = std::min(mesh.changed_to_, count);
        if (to > from)
            glBufferSubData(GL_ARRAY_BUFFER, GLintptr(from * size), GLsizeiptr((to - from) * size),
                            &mesh.instances[from]);
    }
    // From above to stands for an empty range.
    mesh.changed_from_ = SIZE_MAX, mesh.changed_to_ = 0;
    held.revision = mesh.revision_;
    return held.buffer.get();
}

// Uploads the places once: the revision goes from -1 to 0, and later calls return the buffer as it
// is.
GLuint InstanceStore::get(const ScatteredMesh& mesh) {
    Held& held = held_[mesh.id()];
    if (held.revision >= 0) return held.buffer.get();
    held.owner = const_cast<ScatteredMesh*>(&mesh);
    held.revision = 0;
    glBindBuffer(GL_ARRAY_BUFFER, held.buffer.get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(mesh.places.size() * sizeof(Vec4)), mesh.places.data(),
                 GL_STATIC_DRAW);
    return held.buffer.get();
}

void InstanceStore::sweep() {
    std::erase_if(held_, [](auto& it) { return !it.second.owner; });
}

}  // namespace engine
