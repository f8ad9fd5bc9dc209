/*
 * Reads models, shares them by address and uploads them when first bound. Load returns the living
 * mesh for an address or builds one; the constructor then picks a material for each part and works
 * out a ball around all pieces. Both tables hold weak pointers, so what nobody uses any more is
 * freed and made anew on request.
 */
#include "engine/draw/mesh.h"

#include <map>

#include "engine/data/content_file.h"
#include "engine/draw/gl.h"
#include "engine/draw/vertex_stream.h"
#include "engine/log/log.h"

namespace {

// Models with the same picture share a material, so that they can be drawn together.
Shared<Material> MaterialWith(const std::string& picture) {
    static std::map<std::string, std::weak_ptr<Material>> known;
    auto& material = known[picture];
    if (auto found = material.lock()) return found;
    const auto made = std::make_shared<Material>();
    if (!picture.empty())
        made->Set("_MainTex", std::make_shared<Texture>(Picture::Decode(picture), Texture::Look::Pixels));
    material = made;
    return made;
}

}  // namespace

Shared<Mesh> Mesh::Load(const std::string& address) {
    static std::map<std::string, std::weak_ptr<Mesh>> loaded;
    auto& known = loaded[contentFolder + "/" + address];
    if (auto mesh = known.lock()) return mesh;
    std::shared_ptr<Mesh> mesh;
    try {
        mesh = std::make_shared<Mesh>(ReadContentMesh(address));
    } catch (...) {
        LogException("reading " + address);
        mesh = std::make_shared<Mesh>(MeshData::Box({0, 0.5f, 0}, {1, 1, 1}));
        // MaterialWith may have given the same material to other meshes, so a copy is coloured.
        mesh->materials[0] = Share(Material(*mesh->materials[0]));
        mesh->materials[0]->Set("_Color", Color{1, 0, 1, 1});
    }
    known = mesh;
    return mesh;
}

Mesh::Mesh(MeshData from) : data(std::move(from)) {
    for (const auto& part : data.parts) materials.push_back(MaterialWith(part.picture));
    for (const auto& piece : data.pieces)
        middle = middle + piece.middle / static_cast<float>(data.pieces.size());
    // Needs the finished middle, hence a second loop: a piece 3 away with radius 2 makes it at
    // least 5.
    for (const auto& piece : data.pieces)
        radius = std::max(radius, Length(piece.middle - middle) + piece.radius);
}

void Mesh::Bind() {
    if (array_) return glBindVertexArray(*array_);
    array_.Make();
    // Bound before the buffers are filled, since OpenGL keeps the index buffer and the vertex
    // layout in the array bound at the time.
    glBindVertexArray(*array_);
    vertices_.Fill(data.vertices.data(), data.vertices.size() * sizeof(data.vertices[0]));
    corners_.Fill(data.corners.data(), data.corners.size() * sizeof(data.corners[0]));
    using enum VertexField::Kind;
    DescribeVertices({{Float, 3}, {Float, 3}, {Float, 2}, {Share, 4}, {Byte, 2}, {Share, 2}});
}
