/*
 * Turns a glTF file into one MeshData to draw, or into a list of named places. ForEachNode walks
 * the first scene and hands each node to a visitor together with the transforms above it. For
 * meshes the visitor passes chosen nodes to Reader, which appends vertices, corners, parts and
 * joints to the MeshData it shares with its caller. AddPiece comes last for each node, because it
 * rewrites the node's corners and vertices before it records the pieces to draw.
 */
#include "engine/model/mesh_data.h"

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/model/gltf.h"

namespace {

struct Transform {
    Vec3 position;
    Quat rotation;
    Vec3 scale{1, 1, 1};

    // Scales first, then turns, then shifts, as glTF orders them. With scale 2, no turn and
    // position (1, 0, 0), the point (3, 0, 0) comes to (7, 0, 0).
    Vec3 operator*(Vec3 point) const { return position + rotation * (scale * point); }
};

Transform ReadTransform(const tinygltf::Node& node) {
    if (!node.matrix.empty()) throw std::runtime_error(node.name + " has a matrix; export it with parts");
    Transform place;
    const auto number = [](const std::vector<double>& from, int i) { return static_cast<float>(from[i]); };
    if (const auto& t = node.translation; !t.empty())
        place.position = {number(t, 0), number(t, 1), number(t, 2)};
    if (const auto& r = node.rotation; !r.empty())
        place.rotation = {number(r, 0), number(r, 1), number(r, 2), number(r, 3)};
    if (const auto& s = node.scale; !s.empty()) place.scale = {number(s, 0), number(s, 1), number(s, 2)};
    return place;
}

// Visits each node with the places of all above it and its own.
template <class Visit>
void ForEachNode(const tinygltf::Model& file, const Visit& visit) {
    // The list is taken by value, so a child adds its place to a copy that its siblings don't see.
    // The lambda is handed itself in order to recurse.
    const auto go = [&](const auto& self, int index, std::vector<Transform> places) -> void {
        const auto& node = file.nodes.at(index);
        places.push_back(ReadTransform(node));
        visit(node, places);
        for (const int child : node.children) self(self, child, places);
    };
    for (const int top : file.scenes.at(0).nodes) go(go, top, {});
}

// Rounds to the nearest step: 0.5 gives 127.5 + 0.5, thus 128. Without the clamp a share outside 0
// to 1 wouldn't fit the byte.
std::uint8_t ToByte(float share) {
    return static_cast<std::uint8_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f);
}

bool IsDrawn(const tinygltf::Mesh& mesh) {
    return !mesh.primitives.empty() && mesh.primitives[0].material >= 0;
}

class Reader {
public:
    Reader(const tinygltf::Model& file, MeshData& mesh) : file_(file), mesh_(mesh) {}

    void Add(const tinygltf::Node& node, const std::vector<Transform>& places) {
        const auto firstVertex = mesh_.vertices.size(), firstCorner = mesh_.corners.size();
        for (const auto& part : file_.meshes.at(node.mesh).primitives) {
            const auto first = mesh_.vertices.size();
            AddVertices(part, places);
            const auto corners = ReadValues<int>(file_, part.indices);
            // Before the corners are added, since a new part begins at the present end of the
            // list.
            PartWith(PictureOf(part.material)).count += corners.size();
            // Indices count from 0 within each primitive: with 100 vertices already there, 5
            // becomes 105. Negative ones are caught first, as the sum is unsigned.
            for (const int corner : corners) {
                if (corner < 0 || corner + first >= mesh_.vertices.size())
                    throw std::runtime_error("a triangle has a corner that is not there");
                mesh_.corners.push_back(static_cast<std::uint32_t>(corner + first));
            }
        }
        if (node.skin >= 0) AddJoints(file_.skins.at(node.skin));
        for (auto i = firstVertex; i < mesh_.vertices.size(); ++i) {
            // Joint 0 passes even when the mesh has no joints, because vertices that hang on
            // nothing keep 0 there.
            for (const auto joint : mesh_.vertices[i].joints) {
                if (joint > 0 && joint >= mesh_.joints.size())
                    throw std::runtime_error("a vertex hangs on a joint that is not there");
            }
        }
        mesh_.AddPiece(firstVertex, firstCorner);
    }

private:
    void AddVertices(const tinygltf::Primitive& part, const std::vector<Transform>& places) {
        const auto first = mesh_.vertices.size();
        // Without the attribute the vertices keep their defaults, such as white. The first
        // attribute found makes the vertices, and later ones fill in the same ones by their
        // number.
        const auto read = [&]<class T>(const char* name, T, const auto& store) {
            const auto found = part.attributes.find(name);
            if (found == part.attributes.end()) return;
            const auto values = ReadValues<T>(file_, found->second);
            if (first + values.size() > mesh_.vertices.size()) mesh_.vertices.resize(first + values.size());
            for (std::size_t i = 0; i < values.size(); ++i) store(mesh_.vertices[first + i], values[i]);
        };
        read("POSITION", Vec3(), [&](auto& vertex, Vec3 point) {
            // From the node's own place outwards to the top one. Without places the point stays as
            // it lies in the node.
            for (auto place = places.rbegin(); place != places.rend(); ++place) point = *place * point;
            vertex.position = Mirror(point);
        });
        read("NORMAL", Vec3(), [&](auto& vertex, Vec3 normal) {
            for (auto place = places.rbegin(); place != places.rend(); ++place)
                normal = place->rotation * normal;
            vertex.normal = Mirror(normal);
        });
        read("TEXCOORD_0", Vec2(), [](auto& vertex, Vec2 uv) { vertex.uv = uv; });
        read("COLOR_0", Vec4(), [](auto& vertex, Vec4 color) {
            const float shares[] = {color.x, color.y, color.z, color.w};
            std::ranges::transform(shares, vertex.color, ToByte);
        });
        // Gathered first, because joints and weights come as separate lists and Hang needs both.
        // With fewer joints than weights, at() throws.
        std::vector<Vec4> joints;
        read("JOINTS_0", Vec4(), [&](auto&, Vec4 four) { joints.push_back(four); });
        std::size_t next = 0;
        read("WEIGHTS_0", Vec4(),
             [&](auto& vertex, Vec4 weights) { Hang(vertex, joints.at(next++), weights); });
    }

    // Few vertices hang on more than two joints, and a third hardly moves them.
    static void Hang(MeshData::Vertex& vertex, Vec4 joints, Vec4 weights) {
        std::pair<float, float> all[] = {
            {weights.x, joints.x}, {weights.y, joints.y}, {weights.z, joints.z}, {weights.w, joints.w}};
        std::ranges::sort(all, std::greater());
        // The two kept weights are made a whole again: 0.6 and 0.2 become 0.75 and 0.25, as bytes
        // 191 and 64. The lower limit avoids a division by zero when all weights are 0.
        const float sum = std::max(all[0].first + all[1].first, 0.001f);
        for (int i = 0; i < 2; ++i) {
            vertex.joints[i] = static_cast<std::uint8_t>(std::clamp(all[i].second, 0.f, 255.f));
            vertex.weights[i] = ToByte(all[i].first / sum);
        }
    }

    std::string PictureOf(int material) const {
        if (material < 0) return {};
        const int texture = file_.materials.at(material).pbrMetallicRoughness.baseColorTexture.index;
        if (texture < 0) return {};
        const auto& image = file_.images.at(file_.textures.at(texture).source);
        if (image.bufferView < 0) throw std::runtime_error("the pictures of a model belong into its file");
        return std::string(BytesOf(file_, image.bufferView));
    }

    // Neighbours with the same picture are drawn as one.
    MeshData::Part& PartWith(std::string picture) {
        // Only the last part is compared, so pictures A, A, B, A give three parts. The caller
        // raises the count, which begins at 0.
        if (mesh_.parts.empty() || mesh_.parts.back().picture != picture)
            mesh_.parts.push_back({static_cast<std::uint32_t>(mesh_.corners.size()), 0, std::move(picture)});
        return mesh_.parts.back();
    }

    void AddJoints(const tinygltf::Skin& skin) {
        struct Columns {
            Vec4 x, y, z, origin;
        };
        const auto matrices = ReadValues<Columns>(file_, skin.inverseBindMatrices);
        const auto cut = [](const Vec4& column) { return Mirror(Vec3{column.x, column.y, column.z}); };
        for (std::size_t i = 0; i < skin.joints.size(); ++i) {
            const auto& matrix = matrices.at(i);  // mirrored on both sides
            // Mirroring the result changes each column; mirroring the point that goes in changes
            // only the sign of the x column, hence the factor -1.
            mesh_.joints.push_back({.name = file_.nodes.at(skin.joints[i]).name,
                                    .toJoint = {.x = cut(matrix.x) * -1,
                                                .y = cut(matrix.y),
                                                .z = cut(matrix.z),
                                                .origin = cut(matrix.origin)}});
        }
    }

    const tinygltf::Model& file_;
    MeshData& mesh_;
};

// Orders the triangles by the squares of the ground on which they stand, the smallest first, since most lie
// on larger ones and hide them. Returns where each square begins.
std::vector<std::size_t> SortBySquares(MeshData& mesh, std::size_t firstCorner) {
    constexpr float side = 10;
    struct Triangle {
        std::pair<int, int> square;
        float size;
        std::array<std::uint32_t, 3> corners;
    };
    std::vector<Triangle> triangles;
    for (auto i = firstCorner; i + 2 < mesh.corners.size(); i += 3) {
        const std::array corners{mesh.corners[i], mesh.corners[i + 1], mesh.corners[i + 2]};
        const Vec3 a = mesh.vertices[corners[0]].position, b = mesh.vertices[corners[1]].position,
                   c = mesh.vertices[corners[2]].position, sum = a + b + c;
        // Goes by the middle of the triangle: corners at x 4, 8 and 15 give 27 / 3 / 10 = 0.9,
        // thus square 0. A middle at -1 gives square -1, where a plain cast would give 0.
        const auto square = [](float at) { return static_cast<int>(std::floor(at / 3 / side)); };
        triangles.push_back({{square(sum.x), square(sum.z)}, Length(Cross(b - a, c - a)), corners});
    }
    std::ranges::stable_sort(triangles, {},
                             [](const Triangle& one) { return std::tie(one.square, one.size); });
    std::vector<std::size_t> begins;
    for (std::size_t i = 0; i < triangles.size(); ++i) {
        // With firstCorner 300, a new square at triangle 4 begins at corner 312. The triangles
        // hold copies of their corners, so the list can be overwritten in place.
        if (i == 0 || triangles[i].square != triangles[i - 1].square) begins.push_back(firstCorner + i * 3);
        std::ranges::copy(triangles[i].corners, mesh.corners.begin() + firstCorner + i * 3);
    }
    return begins;
}

// The sphere goes around the bounding box: from (0, 0, 0) to (2, 4, 4) the diagonal is 6, so the
// radius is 3. The range needs at least one corner, which starts the box.
MeshData::Piece MakePiece(const MeshData& mesh, std::size_t begin, std::size_t end) {
    Vec3 least = mesh.vertices.at(mesh.corners.at(begin)).position, most = least;
    for (auto i = begin; i < end; ++i) {
        const Vec3 point = mesh.vertices[mesh.corners[i]].position;
        least = {std::min(least.x, point.x), std::min(least.y, point.y), std::min(least.z, point.z)};
        most = {std::max(most.x, point.x), std::max(most.y, point.y), std::max(most.z, point.z)};
    }
    return {.first = static_cast<std::uint32_t>(begin),
            .count = static_cast<std::uint32_t>(end - begin),
            .middle = (least + most) * 0.5f,
            .radius = Length(most - least) / 2};
}

// The driver gets those of a triangle from one place, and often has them at hand already.
void SortVertices(MeshData& mesh, std::size_t first, std::size_t firstCorner) {
    constexpr std::uint32_t none = ~0u;
    // Maps old numbers, less first, to new ones in order of first use: with first 100, corners
    // 107, 103, 107 become 100, 101, 100. These corners must point at vertices from first on;
    // vertices that none of them uses are dropped.
    std::vector<std::uint32_t> places(mesh.vertices.size() - first, none);
    std::vector<MeshData::Vertex> sorted;
    for (auto& corner : std::span(mesh.corners).subspan(firstCorner)) {
        auto& place = places[corner - first];
        if (place == none) {
            place = static_cast<std::uint32_t>(first + sorted.size());
            sorted.push_back(mesh.vertices[corner]);
        }
        corner = place;
    }
    mesh.vertices.resize(first);
    mesh.vertices.insert(mesh.vertices.end(), sorted.begin(), sorted.end());
}

}  // namespace

// A large one that stands still is cut up, so that what is out of view costs nothing.
void MeshData::AddPiece(std::size_t firstVertex, std::size_t firstCorner) {
    constexpr std::size_t large = 5'000;  // vertices
    // True if the last part covers everything from firstCorner on. Sorting moves triangles across
    // that whole range and would otherwise carry them into a part with another picture.
    const bool hasOnePicture = !parts.empty() && parts.back().first <= firstCorner;
    auto begins = joints.empty() && hasOnePicture && vertices.size() - firstVertex > large
                      ? SortBySquares(*this, firstCorner)
                      : std::vector{firstCorner};
    // After the sort by squares, since the new numbers follow the order of the triangles. The
    // count of corners stays the same, so begins remains right.
    SortVertices(*this, firstVertex, firstCorner);
    begins.push_back(corners.size());
    for (std::size_t i = 0; i + 1 < begins.size(); ++i)
        pieces.push_back(MakePiece(*this, begins[i], begins[i + 1]));
}

MeshData MeshData::Box(Vec3 middle, Vec3 size) {
    MeshData box;
    for (const Vec3 normal : {Vec3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
        // Shifting the normal's numbers by one gives a direction at right angles to it. For (1, 0,
        // 0), right is (0, 0, 1) and up is (0, -1, 0).
        const Vec3 right{normal.y, normal.z, normal.x}, up = Cross(normal, right);
        const auto first = static_cast<std::uint32_t>(box.vertices.size());
        for (const Vec2 side : {Vec2{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}) {
            const Vec3 corner = (normal + right * side.x + up * side.y) * 0.5f;
            box.vertices.push_back({.position = middle + corner * size,
                                    .normal = normal,
                                    .uv = {side.x / 2 + 0.5f, side.y / 2 + 0.5f}});
        }
        for (const std::uint32_t corner : {0, 2, 1, 1, 2, 3}) box.corners.push_back(first + corner);
    }
    box.parts = {{0, static_cast<std::uint32_t>(box.corners.size()), {}}};
    box.AddPiece(0, 0);
    return box;
}

MeshData ReadMesh(const std::string& path, std::string_view name) {
    const auto file = ReadGltf(path);
    MeshData mesh;
    Reader reader(file, mesh);
    ForEachNode(file, [&](const tinygltf::Node& node, const std::vector<Transform>& places) {
        if (node.mesh < 0) return;
        // A skinned mesh is read without places, since in glTF its joints alone decide where it
        // lies. If several nodes bear the wanted name, all their meshes are added.
        if (name.empty()) {
            if (IsDrawn(file.meshes.at(node.mesh)))
                reader.Add(node, node.skin < 0 ? places : std::vector<Transform>());
        } else if (node.name == name) {
            reader.Add(node, {});
        }
    });
    if (mesh.corners.empty()) throw std::runtime_error(Join(path, " has no mesh ", name));
    mesh.vertices.shrink_to_fit();
    mesh.corners.shrink_to_fit();
    return mesh;
}

MeshData ReadContentMesh(const std::string& address) {
    constexpr std::string_view ending = ".glb/";
    // In "maps/a.glb/Door" the ending is found at 6, so end is 11: the path is the first 10
    // letters, the node what follows the slash. Without the ending, min turns npos into the size.
    const auto node = std::min(address.find(ending), address.size());
    if (node == address.size()) return ReadMesh(ContentPath(address));
    const auto end = node + ending.size();
    return ReadMesh(ContentPath(address.substr(0, end - 1)), address.substr(end));
}

std::vector<NamedPlace> ReadPlaces(const std::string& path) {
    std::vector<NamedPlace> found;
    ForEachNode(ReadGltf(path), [&](const tinygltf::Node& node, const std::vector<Transform>& places) {
        NamedPlace place{.name = node.name};
        // Builds up from the node's own place to the top one. Mirroring waits until the end,
        // because the places above are still in the file's space.
        for (auto above = places.rbegin(); above != places.rend(); ++above) {
            place.position = *above * place.position;
            place.rotation = above->rotation * place.rotation;
        }
        found.push_back({place.name, Mirror(place.position), Mirror(place.rotation)});
    });
    return found;
}
