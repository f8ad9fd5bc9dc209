#pragma once

#include <vector>

#include "engine/draw/gpu.h"

/// One value of a vertex, as the shader receives it.
struct VertexField {
    enum class Kind { Float, Share, Byte };  // Share: bytes that stand for 0 to 1
    Kind kind;
    int count;

    std::size_t Size() const { return kind == Kind::Float ? count * sizeof(float) : count; }
};

/// Tells the driver how vertices lie in the bound buffer: the fields follow each other, and the first one has
/// location 0.
void DescribeVertices(const std::vector<VertexField>& fields, std::size_t first = 0, bool areSingles = false);

/// Vertices that are made anew each frame: the interface, particles, lines.
class VertexStream {
public:
    explicit VertexStream(std::vector<VertexField> fields) : fields_(std::move(fields)) {}

    template <class Vertex>
    void Fill(const std::vector<Vertex>& vertices) {
        Fill(vertices.data(), vertices.size() * sizeof(Vertex));
    }

    /// Draws with the program in use. Each four vertices are a rectangle: 0 1 above, 2 3 below.
    void DrawQuads(std::size_t first, std::size_t count);

    /// Each vertex stands for a whole rectangle, whose corners the shader makes.
    void DrawSingles(std::size_t first, std::size_t count);

private:
    void Fill(const void* data, std::size_t size);

    const std::vector<VertexField> fields_;
    GpuBuffer vertices_{GpuBuffer::Use::Vertices};
    GpuName array_{GpuName::Kind::VertexArray};
};
