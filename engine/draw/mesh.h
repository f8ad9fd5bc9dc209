#pragma once

#include "engine/draw/material.h"
#include "engine/model/mesh_data.h"

/// A surface that the driver can draw. Meshes are shared; scene files name the model, or one node of it:
///     mesh = models/weapons/bow.glb        mesh = models/weapons/bow.glb/Arrow
class Mesh {
public:
    /// A broken file is logged and shows as a box.
    static Shared<Mesh> Load(const std::string& address);

    explicit Mesh(MeshData data);

    const MeshData data;
    Vec3 middle;
    float radius = 0;
    std::vector<Shared<Material>> materials;  // one for each part

    std::uint32_t CornerCount() const { return static_cast<std::uint32_t>(data.corners.size()); }

    /// From now on it is drawn.
    void Bind();

private:
    GpuBuffer vertices_{GpuBuffer::Use::Vertices};
    GpuBuffer corners_{GpuBuffer::Use::Indices};
    GpuName array_{GpuName::Kind::VertexArray};
};

template <>
struct TypeFor<Shared<Mesh>> {
    static constexpr const Type& type = contentType<Mesh>;
};
