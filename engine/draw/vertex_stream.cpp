/*
 * Uploads vertices that change often and draws them as rectangles, either from four vertices each
 * through a shared index buffer or from one vertex each by instancing. Fill has to come first: its
 * first upload that is not empty makes the vertex array, and both draw methods return while there
 * is none.
 */
#include "engine/draw/vertex_stream.h"

#include <cstdint>

#include "engine/draw/gl.h"

namespace {

// The corners of rectangles are the same in all streams.
GpuBuffer corners{GpuBuffer::Use::Indices};
std::size_t quadCount = 0;

// The capacity doubles from 4096 rectangles: a request for 5000 gives 8192, thus 49152 indices.
// Nothing shrinks it.
void BindCorners(std::size_t wanted) {
    if (corners && wanted <= quadCount) return corners.Bind();
    while (quadCount < std::max<std::size_t>(wanted, 4096))
        quadCount = std::max<std::size_t>(quadCount * 2, 4096);
    std::vector<std::uint32_t> indices;
    indices.reserve(quadCount * 6);
    // The second rectangle gets 4 5 6 and 6 5 7, two triangles that share an edge.
    for (std::uint32_t first = 0; first < quadCount * 4; first += 4)
        indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 1, first + 3});
    corners.Fill(indices.data(), indices.size() * sizeof(std::uint32_t));
}

}  // namespace

// Two floats and four shares make a stride of 12, so first = 10 starts the fields at bytes 120 and
// 128.
void DescribeVertices(const std::vector<VertexField>& fields, std::size_t first, bool areSingles) {
    std::size_t stride = 0;
    for (const auto& field : fields) stride += field.Size();
    std::size_t at = first * stride;
    for (unsigned i = 0; i < fields.size(); ++i) {
        const auto& [kind, count] = fields[i];
        const auto* offset = reinterpret_cast<const void*>(at);
        glEnableVertexAttribArray(i);
        // Bytes reach the shader as integers, which needs the call with an I; shares are
        // normalised by the other one.
        if (kind == VertexField::Kind::Byte) {
            glVertexAttribIPointer(i, count, GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride), offset);
        } else {
            const bool isFloat = kind == VertexField::Kind::Float;
            glVertexAttribPointer(i, count, isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE, !isFloat,
                                  static_cast<GLsizei>(stride), offset);
        }
        if (areSingles) glVertexAttribDivisor(i, 1);
        at += fields[i].Size();
    }
}

void VertexStream::Fill(const void* data, std::size_t size) {
    if (!Gpu::IsThere() || size == 0) return;
    vertices_.Fill(data, size);
    if (array_) return;
    array_.Make();
    glBindVertexArray(*array_);
    DescribeVertices(fields_);
}

void VertexStream::DrawQuads(std::size_t first, std::size_t count) {
    if (!array_ || count == 0) return;
    glBindVertexArray(*array_);
    BindCorners(first + count);
    // With first = 2 and count = 3 the corners of 5 rectangles are needed, and 18 indices are read
    // from byte 48 on.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * 6 * sizeof(std::uint32_t)));
}

// Phones cannot begin in the midst of a stream, so it is described anew.
void VertexStream::DrawSingles(std::size_t first, std::size_t count) {
    if (!array_ || count == 0) return;
    glBindVertexArray(*array_);
    vertices_.Bind();
    DescribeVertices(fields_, first, true);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(count));
}
