#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/places.h"

/// The surface of a model as it is drawn, in our space.
struct MeshData {
    struct Vertex {
        Vec3 position;
        Vec3 normal{0, 1, 0};
        Vec2 uv;
        std::uint8_t color[4]{255, 255, 255, 255};  // alpha: how much it shines
        std::uint8_t joints[2]{};                   // the two that pull most
        std::uint8_t weights[2]{};
    };
    struct Part {
        std::uint32_t first = 0, count = 0;  // of the corners
        std::string picture;                 // a PNG file
    };
    struct Piece {
        std::uint32_t first = 0, count = 0;  // of the corners
        Vec3 middle;
        float radius = 0;
    };
    struct Joint {
        std::string name;
        Matrix toJoint;  // from the mesh at rest
    };

    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> corners;  // three make a triangle, counter-clockwise seen from its front
    std::vector<Part> parts;             // each with a material of its own
    std::vector<Piece> pieces;           // of a large model, so that only those in view are drawn
    std::vector<Joint> joints;

    /// All from these on.
    void AddPiece(std::size_t firstVertex, std::size_t firstCorner);

    /// With a surface of its own on each side.
    static MeshData Box(Vec3 middle, Vec3 size);
};

/// A glTF file: the mesh of the node with this name, as it lies in the node, or all meshes at their places.
/// Those without a material are for physics and only come when they are named.
MeshData ReadMesh(const std::string& path, std::string_view node = {});
/// The same below content/: "maps/belfry_square.glb" or "maps/belfry_square.glb/Collision".
MeshData ReadContentMesh(const std::string& address);

/// Where the named nodes of a glTF file lie, each relative to the top.
struct NamedPlace {
    std::string name;
    Vec3 position;
    Quat rotation;
};
std::vector<NamedPlace> ReadPlaces(const std::string& path);
