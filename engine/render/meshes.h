#pragma once
// The graphics card's copies of meshes, found by the mesh's address.
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/data/mesh.h"
#include "engine/render/card_store.h"
#include "engine/render/gl.h"
#include "engine/scene/scattered.h"

namespace engine {

struct CardSurface {
    enum class Form : uint8_t { whole, skinned, plain } form = Form::whole;  // which values each vertex has
    GLuint vertices = 0, indices = 0;                                        // buffers
    GLsizei vertex_bytes = 0;
    GLint first_vertex = 0;
    GLenum index_type = GL_UNSIGNED_SHORT;
    struct Level {
        size_t offset;  // bytes in indices
        GLsizei count;
    };
    std::vector<Level> levels;  // the whole mesh first
    float picture_metres = 0;   // [m] width on the mesh of a picture that is laid on it once
    int64_t bytes = 0;
    CardStore::Room vertex_room, index_room;
    gl::Buffer own_vertices, own_indices, skin;  // skinned meshes do not share CardStore's room
};

class Meshes {
public:
    Meshes();
    const CardSurface* get(const MeshPtr& mesh, size_t surface);  // null when there is nothing to draw
    void sweep();
    int64_t bytes() const { return bytes_; }

private:
    struct Held {
        std::weak_ptr<Mesh> owner;
        int64_t revision = 0;
        std::vector<CardSurface> surfaces;
        int64_t bytes = 0;
    };
    void upload(const Surface& from, CardSurface& to);
    void drop(Held& held);
    std::unordered_map<const Mesh*, Held> held_;
    int64_t bytes_ = 0;
    CardStore whole_, plain_, short_indices_{2}, long_indices_{4};
};

// The attributes of surface_vertex.glsl: a mesh's own, the placed objects, the copies of an instanced mesh or of a
// scattered one.
class VertexForm {
public:
    static constexpr GLuint kVertices = 0, kSkin = 1, kObjects = 2, kCopies = 3, kPlaces = 4;
    VertexForm();
    // Each object is drawn once; one object as many copies; or one as many as its program makes of it.
    enum Kind { objects, copies, places, particles, kinds };
    void use(CardSurface::Form form, Kind kind);

private:
    gl::Array arrays_[3][kinds];
    gl::Buffer one_copy_;
};

// The copies of instanced and scattered meshes.
class InstanceStore {
public:
    GLuint get(InstancedMesh& mesh);
    GLuint get(const ScatteredMesh& mesh);
    void sweep();

private:
    struct Held {
        Ref<Drawable> owner;
        gl::Buffer buffer;
        size_t room = 0;
        int64_t revision = -1;
    };
    std::unordered_map<uint64_t, Held> held_;
};

}  // namespace engine
